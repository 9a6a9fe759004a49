/*
 * Predicts a jump by laying a parabola through the body's current position and velocity and
 * casting rays along its chords until one meets a listed layer. `Init` runs this whenever the last
 * wheel leaves the ground and publishes the result, skipping the state found on subscribing.
 */
#include "Client/Player/Bike/Physics/TrajectoryInAirHelper.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Settings/BikeSlowMotionSettings.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
DESCRIBE_TYPE(TrajectoryInAirHelper, Component, FIELD(_calculateTrajectoryInAir), FIELD(_slowMotionSettings));

namespace
{
constexpr int Samples = 100;
constexpr float SampleSeconds = 0.1f;
constexpr float SlowMotionAllowance = 2.5f;
}

void TrajectoryInAirHelper::Init()
{
    InputParams()
        .BikePhysics->IsAnyWheelGrounded()
        .SkipCurrent()
        .When(false)
        .Subscribe([this] { _calculatedJumpTime.Execute(GetTimeInAir()); })
        .AddTo(Disposables());
}

float TrajectoryInAirHelper::GetTimeInAir() const
{
    static const LayerMask endsAFlight =
        LayerMask::FromStored({"Default", "Boundary", "Water", "Terrain", "Road", "Building", "Ramp"});
    const Ref<BikePhysics> bike = InputParams().BikePhysics;
    if (!bike || !_calculateTrajectoryInAir || !_slowMotionSettings)
        return 0;
    const BikeSlowMotionSettings& settings = *_slowMotionSettings;
    const RigidBody& body = bike->Rigidbody();
    const Vector3 gravity = Physics::Gravity() + bike->GetAdditionalGravity();
    const auto placeAt = [&](float t) { return body.Position() + body.Velocity() * t + gravity * (t * t / 2); };

    // The first tenth of a second is not tested, which keeps the ground just left out of the
    // search.
    float time = SampleSeconds;
    Vector3 from = placeAt(time);
    for (int sample = 1; sample < Samples; ++sample)
    {
        time += SampleSeconds;
        const Vector3 way = placeAt(time) - from;
        // Past this point samples lie further apart: a scale of 0.2 adds 0.08 s to each 0.1 s. The
        // addition comes after `way` is measured, so it lengthens the next chord and `from` stays
        // on the arc.
        if (time > settings.Delay + settings.TimeChangeDuration)
            time += (1 - settings.MinTimeScale) * SampleSeconds;
        if (Physics::CastRay({from, way.Normalized()}, way.Length(), {.Layers = endsAFlight, .Ignored = &body}))
            return time * SlowMotionAllowance;
        from += way;
    }
    return time;
}
}
