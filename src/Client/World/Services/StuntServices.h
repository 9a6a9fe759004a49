#pragma once

namespace Game
{
/// Stunts, and the checks of skill in the city.
struct StuntServices
{
};
}
