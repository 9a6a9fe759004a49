#pragma once

#include <vector>

namespace Engine
{
struct CurveKey
{
    float Time = 0;
    float Value = 0;
    /// The slope before the key. An infinite one makes a step: the earlier value holds until the later key.
    float InTangent = 0;
    float OutTangent = 0; ///< The slope after the key, which may be infinite, too.

    bool operator==(const CurveKey&) const = default;
};

/// A function given by keys: cubic Hermite between them, the end values outside, 0 without keys.
class Curve
{
public:
    Curve() = default;
    /// The keys may come in any order.
    explicit Curve(std::vector<CurveKey> keys);

    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    /// Straight lines through the keys, whatever their tangents.
    static Curve Linear(std::vector<CurveKey> keys);
    /// Level at both ends.
    static Curve Ease(float startTime, float startValue, float endTime, float endValue);
    static Curve Constant(float startTime, float endTime, float value);

    float Evaluate(float time) const;

    /// In the order of their times.
    const std::vector<CurveKey>& Keys() const { return _keys; }
    void AddKey(CurveKey key);
    bool IsEmpty() const { return _keys.empty(); }
    /// The time of the last key, or 0.
    float EndTime() const { return _keys.empty() ? 0 : _keys.back().Time; }

    bool operator==(const Curve&) const = default;

    /// In files a key is `[time, value]`, with straight lines to its neighbours, or `[time, value, in, out]`.
    using Stored = std::vector<std::vector<float>>;
    Stored ToStored() const;
    static Curve FromStored(const Stored& keys);

private:
    std::vector<CurveKey> _keys;
};
}
