/*
 * Computes easing, wrapping, angles, rounding and noise without any state of its own; damping
 * keeps its velocity with the caller. The angle versions first reduce the way to its shortest
 * turn, then move along that like the plain ones. Conversions to integers round as doubles and
 * share one saturating cast.
 */
#include "Engine/Base/Math.h"

#include <algorithm>

namespace Engine::Math
{
namespace
{
template <class Integer>
Integer Saturate(double whole)
{
    using Limits = std::numeric_limits<Integer>;
    // Not-a-number fails both comparisons below and would reach the cast, which is undefined for
    // it.
    if (std::isnan(whole))
        return 0;
    // The largest int64_t becomes 2^63 as a double, one too many to cast, so equality must
    // saturate too.
    if (whole >= static_cast<double>(Limits::max()))
        return Limits::max();
    if (whole <= static_cast<double>(Limits::min()))
        return Limits::min();
    return static_cast<Integer>(whole);
}

/// The height at an offset from a lattice point, on that point's pseudo-random slope.
float Slope(int cellX, int cellY, float offsetX, float offsetY)
{
    uint32_t hash = static_cast<uint32_t>(cellX) * 0x9E3779B1u ^ static_cast<uint32_t>(cellY) * 0x85EBCA77u;
    hash = (hash ^ (hash >> 15)) * 0xC2B2AE3Du;
    hash ^= hash >> 13;
    // Two bits of the hash pick one of four diagonal slopes; the height at the point itself is 0.
    return (hash & 1 ? offsetX : -offsetX) + (hash & 2 ? offsetY : -offsetY);
}
}

float SmoothStep(float from, float to, float t)
{
    t = Clamp01(t);
    return LerpUnclamped(from, to, t * t * (3 - 2 * t));
}

float MoveTowards(float current, float target, float maxDelta)
{
    if (std::abs(target - current) <= maxDelta)
        return target;
    return current + Sign(target - current) * maxDelta;
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime, float maxSpeed)
{
    if (deltaTime <= 0)
        return current;

    constexpr float ShortestTime = 1e-4f;
    smoothTime = std::max(ShortestTime, smoothTime);
    const float frequency = 2 / smoothTime;
    const float decay = std::exp(-frequency * deltaTime);
    // Limits the speed by treating a far target as a nearer one.
    const float offset = Clamp(current - target, -maxSpeed * smoothTime, maxSpeed * smoothTime);
    const float drift = (velocity + frequency * offset) * deltaTime;

    velocity = (velocity - frequency * drift) * decay;
    const float next = current - offset + (offset + drift) * decay;
    // From 0 to 10, a next of 9 is returned as it is; 10.5 has passed the target, so the result is
    // 10 and the spring stops there.
    if ((target > current) != (next > target))
        return next;

    velocity = 0;
    return target;
}

float Repeat(float value, float length)
{
    // -30 in a length of 360 gives 330. Rounding can lift a tiny negative value to the length
    // itself; the clamp stops anything beyond.
    return length > 0 ? Clamp(value - std::floor(value / length) * length, 0, length) : 0;
}

float PingPong(float value, float length)
{
    return length - std::abs(Repeat(value, 2 * length) - length);
}

float DeltaAngle(float from, float to)
{
    // From 350 to 10 the wrapped difference is 20; from 10 to 350 it is 340, which becomes -20.
    const float turn = Repeat(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}

float LerpAngle(float from, float to, float t)
{
    return from + DeltaAngle(from, to) * Clamp01(t);
}

float MoveTowardsAngle(float current, float target, float maxDelta)
{
    const float turn = DeltaAngle(current, target);
    return std::abs(turn) < maxDelta ? target : MoveTowards(current, current + turn, maxDelta);
}

float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float deltaTime, float maxSpeed)
{
    return SmoothDamp(current, current + DeltaAngle(current, target), velocity, smoothTime, deltaTime, maxSpeed);
}

bool Approximately(float a, float b)
{
    // The second bound lets 0 equal 0, where the relative one is 0 as well.
    return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * Epsilon);
}

float Round(float value)
{
    return std::nearbyint(value);
}
int RoundToInt(double value)
{
    return Saturate<int>(std::nearbyint(value));
}
int64_t RoundToLong(double value)
{
    return Saturate<int64_t>(std::nearbyint(value));
}
int RoundHalfAwayToInt(double value)
{
    return Saturate<int>(std::round(value));
}
int CeilToInt(double value)
{
    return Saturate<int>(std::ceil(value));
}
int FloorToInt(double value)
{
    return Saturate<int>(std::floor(value));
}
int TruncateToInt(double value)
{
    return Saturate<int>(value);
}
int64_t TruncateToLong(double value)
{
    return Saturate<int64_t>(value);
}

float Noise(float x, float y)
{
    const int left = FloorToInt(x);
    const int bottom = FloorToInt(y);
    // Adding 1 before the conversion lets the result saturate; left + 1 would overflow at the
    // largest int.
    const int right = FloorToInt(x + 1.0);
    const int top = FloorToInt(y + 1.0);
    x -= std::floor(x);
    y -= std::floor(y);
    const float lower = SmoothStep(Slope(left, bottom, x, y), Slope(right, bottom, x - 1, y), x);
    const float upper = SmoothStep(Slope(left, top, x, y - 1), Slope(right, top, x - 1, y - 1), x);
    return 0.5f + 0.5f * SmoothStep(lower, upper, y);
}
}
