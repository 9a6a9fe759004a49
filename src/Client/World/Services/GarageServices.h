#pragma once

namespace Game
{
/// The garages, and what is bought in them.
struct GarageServices
{
};
}
