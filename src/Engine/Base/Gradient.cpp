/*
 * Sorts the keys by time once, so that `Evaluate` can find the two around a time by binary search.
 */
#include "Engine/Base/Gradient.h"

#include <algorithm>

namespace Engine
{
DESCRIBE(GradientKey, FIELD(Time), FIELD_AS(Value, "Color"));

Gradient::Gradient(std::vector<GradientKey> keys) : _keys(std::move(keys))
{
    // Stable, so of keys at the same time the last one given holds from that time on.
    std::ranges::stable_sort(_keys, {}, &GradientKey::Time);
}

Color Gradient::Evaluate(float time) const
{
    if (_keys.empty())
        return Color::White;
    const auto next = std::ranges::upper_bound(_keys, time, {}, &GradientKey::Time);
    if (next == _keys.end())
        return _keys.back().Value;
    const GradientKey& previous = next == _keys.begin() ? *next : next[-1];
    return Lerp(previous.Value, next->Value, Math::InverseLerp(previous.Time, next->Time, time));
}
}
