#pragma once

namespace Game
{
/// What is shown over the ride.
struct InterfaceServices
{
};
}
