#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

/// The numeric rules of the whole program. Angles are in degrees unless a name says otherwise.
namespace Engine::Math
{
constexpr float Pi = 3.14159265358979f;
constexpr float Infinity = std::numeric_limits<float>::infinity();
/// The smallest float above zero.
constexpr float Epsilon = std::numeric_limits<float>::denorm_min();
/// A vector no longer than this has no direction.
constexpr float ShortestDirection = 1e-5f;
/// Two positions whose squared distance is below this are the same place.
constexpr float SamePlaceSquared = 1e-10f;

constexpr float Radians(float degrees)
{
    return degrees * (Pi / 180);
}
constexpr float Degrees(float radians)
{
    return radians * (180 / Pi);
}

/// Unlike `std::clamp` it is defined for crossed limits: `min` is tested first.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> min, std::type_identity_t<T> max)
{
    if (value < min)
        return min;
    return value > max ? max : value;
}
constexpr float Clamp01(float value)
{
    return Clamp(value, 0, 1);
}
/// 1 for zero as well.
constexpr float Sign(float value)
{
    return value >= 0 ? 1.0f : -1.0f;
}

constexpr float LerpUnclamped(float from, float to, float t)
{
    return from + (to - from) * t;
}
/// `t` is clamped to 0..1.
constexpr float Lerp(float from, float to, float t)
{
    return LerpUnclamped(from, to, Clamp01(t));
}
/// Where `value` lies between the two, clamped to 0..1; 0 if they are equal.
constexpr float InverseLerp(float from, float to, float value)
{
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}
/// Like `Lerp`, but sets off and arrives at rest.
float SmoothStep(float from, float to, float t);

/// Never overshoots; a negative `maxDelta` moves away.
float MoveTowards(float current, float target, float maxDelta);
/// One step of a critically damped spring that arrives in about `smoothTime` seconds and never overshoots.
/// The caller keeps `velocity` between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                 float maxSpeed = Infinity);

/// Wraps into 0..length, negative values too.
float Repeat(float value, float length);
/// Goes from 0 to `length` and back as `value` grows.
float PingPong(float value, float length);

/// The shortest turn between two angles, above -180 and up to 180.
float DeltaAngle(float from, float to);
float LerpAngle(float from, float to, float t);
float MoveTowardsAngle(float current, float target, float maxDelta);
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float deltaTime,
                      float maxSpeed = Infinity);

/// Equal but for the last digits.
bool Approximately(float a, float b);

// Results beyond the range of the integer saturate, and not-a-number gives 0.

/// Half to even: the rounding to use where no other is asked for.
float Round(float value);
int RoundToInt(double value);
int64_t RoundToLong(double value);
int RoundHalfAwayToInt(double value);
/// Rounds up.
int CeilToInt(double value);
/// Rounds down.
int FloorToInt(double value);
/// Rounds towards zero.
int TruncateToInt(double value);
int64_t TruncateToLong(double value);

/// Smooth gradient noise, 0..1, the same in every run; 0.5 at whole coordinates.
float Noise(float x, float y);
}
