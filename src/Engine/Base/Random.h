#pragma once

#include "Engine/Base/Vector3.h"

#include <iterator>
#include <stdexcept>
#include <utility>

namespace Engine
{
/// A seedable generator that gives the same numbers on every machine. Not for secrets.
class Random
{
public:
    explicit Random(uint64_t seed = 0) : _state(seed) {}

    /// The main loop's generator. It starts differently in every run; seed it to repeat one.
    static Random& Shared();

    void Seed(uint64_t seed) { _state = seed; }
    uint64_t NextBits();

    /// Draws from `min` to below `max`; `min` if there is no such number.
    int Range(int min, int max);
    /// Both ends are possible.
    float Range(float min, float max);
    /// 0..1, both ends possible.
    float Value();
    /// Never for 0, always for 1.
    bool Chance(float probability);

    // Evenly spread, and of radius or length 1.
    Vector2 PointInCircle();
    Vector3 PointInBall();
    Vector3 Direction();

    template <class List>
    void Shuffle(List& list)
    {
        for (int count = static_cast<int>(std::size(list)); count > 1; --count)
            std::swap(list[count - 1], list[Range(0, count)]);
    }

    /// Throws if the list is empty.
    template <class List>
    auto& Pick(List& list)
    {
        if (std::empty(list))
            throw std::out_of_range("There is nothing to pick from");
        return list[Range(0, static_cast<int>(std::size(list)))];
    }

private:
    uint64_t _state;
};
}
