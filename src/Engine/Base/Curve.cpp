/*
 * Keeps keys sorted by time and evaluates the cubic between the two neighbours of a given time.
 * Evaluate finds that pair by binary search, so whatever changes _keys must keep the order.
 * Constructors sort, AddKey inserts in place, and FromStored refuses keys that go back in time.
 */
#include "Engine/Base/Curve.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Engine
{
namespace
{
float Hermite(const CurveKey& from, const CurveKey& to, float time)
{
    // Infinite slopes must be caught here, before they enter the arithmetic below.
    if (std::isinf(from.OutTangent) || std::isinf(to.InTangent))
        return from.Value;
    const float span = to.Time - from.Time;
    const float t = (time - from.Time) / span;
    const float rise = to.Value - from.Value;
    // Slopes are per unit of time; times the span they become slopes per unit of t.
    const float leaving = from.OutTangent * span;
    const float arriving = to.InTangent * span;
    // From 0 to 1 with level tangents, t = 0.25 gives 0.25 * 0.25 * (3 - 0.5) = 0.15625.
    return from.Value + t * (leaving + t * (3 * rise - 2 * leaving - arriving + t * (leaving + arriving - 2 * rise)));
}
}

Curve::Curve(std::vector<CurveKey> keys) : _keys(std::move(keys))
{
    // Stable, so keys of equal time keep the given order, which decides the side of the jump each
    // is on.
    std::ranges::stable_sort(_keys, {}, &CurveKey::Time);
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue)
{
    return Linear({{startTime, startValue}, {endTime, endValue}});
}

Curve Curve::Linear(std::vector<CurveKey> keys)
{
    Curve curve(std::move(keys));
    for (size_t index = 1; index < curve._keys.size(); ++index)
    {
        CurveKey& from = curve._keys[index - 1];
        CurveKey& to = curve._keys[index];
        // Two keys at the same time form a jump and have no slope, so 0 avoids the division by
        // zero.
        from.OutTangent = to.InTangent = to.Time > from.Time ? (to.Value - from.Value) / (to.Time - from.Time) : 0;
    }
    return curve;
}

Curve Curve::Ease(float startTime, float startValue, float endTime, float endValue)
{
    return Curve({{startTime, startValue}, {endTime, endValue}});
}

Curve Curve::Constant(float startTime, float endTime, float value)
{
    return Ease(startTime, value, endTime, value);
}

float Curve::Evaluate(float time) const
{
    if (_keys.empty())
        return 0;
    // The first key later than time. At a jump this picks the last key of that time as the start,
    // and the span in Hermite is above 0.
    const auto next = std::ranges::upper_bound(_keys, time, {}, &CurveKey::Time);
    if (next == _keys.begin())
        return _keys.front().Value;
    if (next == _keys.end())
        return _keys.back().Value;
    return Hermite(next[-1], *next, time);
}

Curve::Stored Curve::ToStored() const
{
    Stored keys;
    for (const CurveKey& key : _keys)
        keys.push_back({key.Time, key.Value, key.InTangent, key.OutTangent});
    return keys;
}

Curve Curve::FromStored(const Stored& keys)
{
    Curve curve;
    for (const std::vector<float>& key : keys)
    {
        if ((key.size() != 2 && key.size() != 4) || (!curve.IsEmpty() && key[0] < curve.EndTime()))
            throw std::invalid_argument("keys like [time, value] or [time, value, in, out], in the order of time");
        curve._keys.push_back({key[0], key[1]});
    }
    // Straight slopes go in first, and keys with four numbers then replace their own. The order
    // checked above keeps the indexes of both lists in step.
    curve = Linear(std::move(curve._keys));
    for (size_t index = 0; index < keys.size(); ++index)
        if (const std::vector<float>& key = keys[index]; key.size() == 4)
            curve._keys[index] = {key[0], key[1], key[2], key[3]};
    return curve;
}

void Curve::AddKey(CurveKey key)
{
    _keys.insert(std::ranges::upper_bound(_keys, key.Time, {}, &CurveKey::Time), key);
}
}
