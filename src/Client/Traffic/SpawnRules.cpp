/*
 * Decides where traffic may appear around the rider, and draws candidates at random.
 */
#include "Client/Traffic/SpawnRules.h"

namespace Game
{
namespace
{
/// Metres a second.
constexpr float FastRider = 10;
/// Metres.
constexpr float LeastWayBehind = 0.2f;
constexpr float LeastSecondsAhead = 2;
}

bool SpawnViewer::Allows(Vector3 place) const
{
    if (Dot(Forward, place - Position) <= -LeastWayBehind)
        return true;
    // At a bike speed of 8 m/s, a place ahead must be at least 16 m away.
    return Velocity.Length() < FastRider && Distance(place, Position) >= BikeSpeed * LeastSecondsAhead;
}

void TakeAtRandom(int wanted, int count, const std::function<bool(int)>& isLocked, const std::function<void(int)>& take)
{
    Random& random = Random::Shared();
    if (wanted == 1 && count > 0)
        return take(random.Range(0, count));

    // For 2 of 5 the first has a chance of 2/5, and if it is taken the next has 1/4. Locked ones
    // can leave fewer than wanted.
    for (int index = 0; index < count && wanted > 0; ++index)
        if (!isLocked(index) && random.Value() <= static_cast<float>(wanted) / static_cast<float>(count - index))
        {
            take(index);
            --wanted;
        }
}
}
