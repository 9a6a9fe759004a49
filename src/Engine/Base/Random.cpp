#include "Engine/Base/Random.h"

#include <random>

namespace Engine
{
Random& Random::Shared()
{
    static Random shared(std::random_device{}());
    return shared;
}

uint64_t Random::NextBits()
{
    // A counter with an odd stride, stirred by two rounds of multiply and fold.
    uint64_t bits = _state += 0x9E3779B97F4A7C15;
    bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EB;
    return bits ^ (bits >> 31);
}

int Random::Range(int min, int max)
{
    if (max <= min)
        return min;
    const uint64_t count = int64_t{max} - min;
    return static_cast<int>(min + static_cast<int64_t>(NextBits() % count));
}

float Random::Range(float min, float max)
{
    return Math::Clamp(Math::LerpUnclamped(min, max, Value()), std::min(min, max), std::max(min, max));
}

float Random::Value()
{
    constexpr uint32_t Steps = (1 << 24) - 1;
    return static_cast<float>(NextBits() & Steps) / Steps;
}

bool Random::Chance(float probability)
{
    return Value() < probability || probability >= 1;
}

Vector2 Random::PointInCircle()
{
    const float angle = Range(0.0f, 2 * Math::Pi);
    return Vector2{std::cos(angle), std::sin(angle)} * std::sqrt(Value());
}

Vector3 Random::PointInBall()
{
    const Vector3 direction = Direction();
    return direction * std::cbrt(Value());
}

Vector3 Random::Direction()
{
    const float height = Range(-1.0f, 1.0f);
    const float angle = Range(0.0f, 2 * Math::Pi);
    return Vector3::FromXZ(Vector2{std::cos(angle), std::sin(angle)} * std::sqrt(1 - height * height), height);
}
}
