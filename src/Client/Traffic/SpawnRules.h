#pragma once

#include "Engine/Base/Random.h"
#include "Runtime/Game.h"

#include <functional>

namespace Game
{
/// The rider around whom traffic appears.
struct SpawnViewer
{
    /// Behind him things may always appear. Ahead they do only where his bike leaves him time to see them: he outruns
    /// all that appears behind, so without those he would ride through an empty city.
    bool Allows(Vector3 place) const;

    Vector3 Position;
    Vector3 Forward;
    /// His own, on foot. From 10 m/s on nothing appears ahead at all.
    Vector3 Velocity;
    /// Metres a second.
    float BikeSpeed = 0;
};

/// Calls `take` with the indices of up to `wanted` of `count` candidates, each as likely as any other. Locked ones are
/// passed over, unless only one is wanted.
void TakeAtRandom(int wanted, int count, const std::function<bool(int)>& isLocked,
                  const std::function<void(int)>& take);

namespace RandomUtils
{
/// The index of one element, each as likely as its `Probability` says; -1 if none is drawn.
template <class List>
int GetRandomWeightedElement(const List& list)
{
    float sum = 0;
    for (const auto& element : list)
        sum += static_cast<float>(element.Probability);
    const float drawn = sum * Random::Shared().Value();
    float before = 0;
    for (int index = 0; index < std::ssize(list); ++index)
    {
        const float after = before + static_cast<float>(list[index].Probability);
        if (before <= drawn && drawn < after)
            return index;
        before = after;
    }
    return -1;
}
}
}
