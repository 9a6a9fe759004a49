/*
 * Converts vectors to whole numbers, reshapes curves and damps rotations. A curve is inverted by
 * sampling it at even times and swapping time and value, after which the tangents may be replaced
 * by smoothed ones.
 */
#include "Runtime/Extensions/MathExtensions.h"

#include "Engine/Base/Time.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

namespace Game
{
namespace
{
/// How far a smoothed tangent leans from the mean of its two sides towards the earlier one, 0..1.
constexpr float SmoothingWeight = 0.1f;

float Slope(const CurveKey& from, const CurveKey& to)
{
    return (to.Value - from.Value) / (to.Time - from.Time);
}
}

Vector2Int ToXZInt(Vector3 vector)
{
    return {Math::TruncateToInt(vector.X), Math::TruncateToInt(vector.Z)};
}

Vector3Int ToVector3Int(Vector3 vector)
{
    return {Math::TruncateToInt(vector.X), Math::TruncateToInt(vector.Y), Math::TruncateToInt(vector.Z)};
}

Curve WithSmoothTangents(const Curve& source)
{
    std::vector<CurveKey> keys = source.Keys();
    const size_t count = keys.size();
    for (size_t i = 0; count > 1 && i < count; ++i)
    {
        // An end key has a segment on one side only and uses its slope for both sides.
        const float before = i > 0 ? Slope(keys[i - 1], keys[i]) : Slope(keys[0], keys[1]);
        const float after = i + 1 < count ? Slope(keys[i], keys[i + 1]) : before;
        // The weight is (1 + 0.1) / 2 = 0.55, so slopes of 2 before and 4 after give 4 + (2 - 4) *
        // 0.55 = 2.9.
        keys[i].InTangent = keys[i].OutTangent = Math::Lerp(after, before, (1 + SmoothingWeight) / 2);
    }
    return Curve(std::move(keys));
}

Curve Inverse(const Curve& source, bool smoothTangents, int samplesCount)
{
    if (source.IsEmpty())
        throw std::out_of_range("A curve without keys has no inverse");
    // Two samples at least, or the division by count - 1 below would be by zero.
    const int count = std::max(samplesCount, 2);
    const float endTime = source.EndTime();
    const float startValue = source.Evaluate(0);

    Curve inverse;
    for (int i = 0; i < count; ++i)
    {
        // Both ends are sampled: an end time of 2 with 5 samples gives 0, 0.5, 1, 1.5 and 2.
        const float time = endTime * i / (count - 1);
        const float value = source.Evaluate(time);
        const float tangent = (endTime / count) / (value - startValue);
        // A repeated value would put two keys at one time of the inverse, so the earliest sample
        // wins, as on a flat stretch.
        if (std::ranges::count(inverse.Keys(), value, &CurveKey::Time) == 0)
            inverse.AddKey({value, time, tangent, tangent});
    }
    return smoothTangents ? WithSmoothTangents(inverse) : inverse;
}

Quaternion SmoothDampTo(Quaternion rot, Quaternion target, Vector4& deriv, float time)
{
    const float deltaTime = Time::Delta();
    // A frame of almost no length leaves the rotation and its rate as they were.
    if (deltaTime < Math::Epsilon)
        return rot;

    // A quaternion and its negative are the same rotation; taking the sign nearer to the current
    // one makes the turn go the short way.
    const Vector4 goal = std::bit_cast<Vector4>(target) * (Dot(rot, target) > 0 ? 1.0f : -1.0f);
    const Vector4 moved{Math::SmoothDamp(rot.X, goal.X, deriv.X, time, deltaTime),
                        Math::SmoothDamp(rot.Y, goal.Y, deriv.Y, time, deltaTime),
                        Math::SmoothDamp(rot.Z, goal.Z, deriv.Z, time, deltaTime),
                        Math::SmoothDamp(rot.W, goal.W, deriv.W, time, deltaTime)};
    // Damping the four numbers separately leaves the unit sphere, so the result is scaled back to
    // it.
    const Vector4 result = moved.Normalized();
    if (result != Vector4::Zero) // the rate stays tangent to the sphere of unit quaternions
        deriv -= result * (Dot(deriv, result) / Dot(result, result));
    return std::bit_cast<Quaternion>(result);
}
}
