/*
 * Makes tweens that jolt a value about its place of rest and bring it back there. Punches and
 * shakes differ only in how they compute their list of offsets, `Swings` or `Jolts`; one track
 * then plays either list for all types of value, and the overloads of `Displaced` say what an
 * offset means for each.
 */
#include "Engine/Base/Random.h"
#include "Engine/Tween/Timeline.h"
#include "Engine/Tween/Tweens.h"

namespace Engine
{
DESCRIBE(PunchParams, FIELD(Vibrato), FIELD(Elasticity));
DESCRIBE(ShakeParams, FIELD(Strength), FIELD(Vibrato), FIELD(Randomness), FIELD(FadeOut));

namespace
{
constexpr int MostJolts = 10'000;

Vector2 Displaced(Vector2 rest, Vector3 offset)
{
    return rest + offset.XY();
}
Vector3 Displaced(Vector3 rest, Vector3 offset)
{
    return rest + offset;
}
Quaternion Displaced(Quaternion rest, Vector3 degrees)
{
    return rest * Quaternion::FromEuler(degrees);
}

/// Leaves the place of rest, turns at each of the offsets and comes back.
template <class T>
class JoltTrack final : public TweenTrack
{
public:
    JoltTrack(TweenProperty<T> property, std::vector<Vector3> offsets)
        : _property(std::move(property)), _offsets(std::move(offsets))
    {
        // Rest at both ends makes n offsets into n + 1 legs, and leaves one leg even if there are
        // no offsets.
        _offsets.insert(_offsets.begin(), Vector3::Zero);
        _offsets.push_back(Vector3::Zero);
    }

    void Begin(bool) override { _rest = _property.Get(); }

    void Show(float progress) override
    {
        // Three offsets make four legs: progress 0.6 is place 2.4, so 0.4 of the time from the
        // second offset to the third has passed. Progress 1 may wrap to 0, which is rest as well.
        // The clamp keeps `leg + 1` within the list.
        const int legs = static_cast<int>(_offsets.size()) - 1;
        const float place = Math::Repeat(progress, 1) * legs;
        const int leg = Math::Clamp(Math::FloorToInt(place), 0, legs - 1);
        _property.Set(Displaced(_rest, Lerp(_offsets[leg], _offsets[leg + 1], Math::SmoothStep(0, 1, place - leg))));
    }

private:
    TweenProperty<T> _property;
    std::vector<Vector3> _offsets;
    T _rest;
};

template <class T>
Tween Jolt(TweenProperty<T> property, std::vector<Vector3> offsets, float seconds)
{
    // `SmoothStep` already eases each leg; another ease would make the legs unequally long.
    return StartTrack<JoltTrack<T>>(seconds, std::move(property), std::move(offsets)).SetEase(Ease::Linear);
}

float FadeOut(int index, int count)
{
    return 1 - static_cast<float>(index) / count;
}

std::vector<Vector3> Swings(Vector3 first, const PunchParams& params)
{
    // Here `Vibrato` is the whole number of swings, at least one. With 4 swings, an elasticity of
    // 0.5 and a first offset of 10, they reach 10, -3.75, 5 and -1.25.
    const int count = Math::Clamp(params.Vibrato, 1, MostJolts);
    std::vector<Vector3> offsets;
    for (int swing = 0; swing < count; ++swing)
        offsets.push_back(first * FadeOut(swing, count) * (swing % 2 == 0 ? 1 : -Math::Clamp01(params.Elasticity)));
    return offsets;
}

std::vector<Vector3> Jolts(float seconds, const ShakeParams& params, bool isFlat)
{
    // Seeded with one draw, so that the length of a shake does not shift what others draw.
    Random random(Random::Shared().NextBits());
    // Here `Vibrato` counts per second: 10 over half a second gives 5 jolts.
    const int count = Math::Clamp(Math::RoundToInt(params.Vibrato * seconds), 2, MostJolts);
    float heading = random.Range(0.0f, 360.0f);
    std::vector<Vector3> offsets;
    for (int jolt = 0; jolt < count; ++jolt)
    {
        // Each jolt heads roughly against the one before; with a randomness of 0 they stay on one
        // line.
        heading += 180 + random.Range(-params.Randomness, params.Randomness);
        // A tilt would turn part of the jolt into z, which a `Vector2` drops, and so weaken it.
        const float tilt = isFlat ? 0 : random.Range(-params.Randomness, params.Randomness);
        const float strength = params.Strength * (params.FadeOut ? FadeOut(jolt, count) : 1);
        offsets.push_back(Quaternion::FromEuler(0, tilt, heading) * Vector3::Right * strength);
    }
    return offsets;
}
}

Tween Tweens::Punch(TweenProperty<Vector2> property, Vector2 offset, float seconds, const PunchParams& params)
{
    return Jolt(std::move(property), Swings(Vector3::FromXY(offset), params), seconds);
}
Tween Tweens::Punch(TweenProperty<Vector3> property, Vector3 offset, float seconds, const PunchParams& params)
{
    return Jolt(std::move(property), Swings(offset, params), seconds);
}
Tween Tweens::Punch(TweenProperty<Quaternion> property, Vector3 degrees, float seconds, const PunchParams& params)
{
    return Jolt(std::move(property), Swings(degrees, params), seconds);
}
Tween Tweens::Shake(TweenProperty<Vector2> property, float seconds, const ShakeParams& params)
{
    return Jolt(std::move(property), Jolts(seconds, params, true), seconds);
}
Tween Tweens::Shake(TweenProperty<Vector3> property, float seconds, const ShakeParams& params)
{
    return Jolt(std::move(property), Jolts(seconds, params, false), seconds);
}
// The offsets are angles here, so `Strength` is in degrees.
Tween Tweens::Shake(TweenProperty<Quaternion> property, float seconds, const ShakeParams& params)
{
    return Jolt(std::move(property), Jolts(seconds, params, false), seconds);
}
}
