/*
 * Turns the bike's drift power into marks, smoke and sound, anew in each late frame. It finds the
 * point under the tyre, by the wheel's own contact for the own bike and by a probe for another
 * player's, and passes it to the matching Skidmarks together with the index that the last call
 * returned. No drift or no ground ends all three effects.
 */
#include "Client/Player/Bike/Effects/WheelSkid.h"

#include "Client/Player/Bike/Effects/OwnAndRemote.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Physics/WheelCollider.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"

namespace Game
{
DESCRIBE_TYPE(WheelSkid, Component, FIELD(_smokeParticleSystem), FIELD(_audioClip), FIELD(_audioChannel),
              FIELD(_audioSettings), FIELD(_markWidth));

namespace
{
/// The opacity of the lightest drift, and the drift power that adds 1 to it.
constexpr float LeastOpacity = 0.3f;
// A drift power of 3.5 gives 0.3 + 0.5 = 0.8, and from 4.9 on the mark has full opacity.
constexpr float PowerPerOpacity = 7;

/// The body is shown between two steps, so the mark goes under the tyre that is seen rather than to the step's hit.
std::optional<SkidPoint> UnderOwnTyre(const BikePhysics& bike, Vector3 tyre)
{
    const std::optional<GroundHit> hit = bike.RearWheel().GetSceneObject().Find<WheelCollider>()->Ground();
    if (!hit)
        return std::nullopt;
    // Moves the hit along the ground's plane to below the seen tyre, so the mark keeps the height
    // of the contact.
    return SkidPoint{hit->Point + ProjectOnPlane(tyre - hit->Point, hit->Normal), hit->Normal};
}

std::optional<SkidPoint> UnderRemoteTyre(const BikePhysics& bike, Vector3 tyre)
{
    if (!bike.IsAnyWheelGrounded().Value())
        return std::nullopt;
    const std::optional<CastHit> hit = FindGroundUnder(bike, tyre);
    return hit ? std::optional(SkidPoint{hit->Point, hit->Normal}) : std::nullopt;
}
}

void WheelSkid::OnLateFrame()
{
    const BikePhysics& bike = *InputParams().Physics;
    const float power = std::abs(bike.IsDrifting().Value());
    if (power == 0)
        return StopSkidding();
    const bool isOwn = IsOwnBike(bike);
    std::optional<SkidPoint> point = (isOwn ? UnderOwnTyre : UnderRemoteTyre)(bike, GetTransform().Position());
    if (!point)
        return StopSkidding();

    point->GroundType = bike.IsOnGroundType().Value();
    point->MarkWidth = _markWidth;
    // Smoke and sound below do not depend on whether a mark was added.
    if (const Ref<Skidmarks> marks = isOwn ? InputParams().LocalSkidmarks : InputParams().NetworkSkidmarks)
        _lastSkid = marks->AddSkidMark(*point, LeastOpacity + power / PowerPerOpacity, _lastSkid);
    if (_smokeParticleSystem)
    {
        _smokeParticleSystem->SourceVelocity = bike.Velocity();
        _smokeParticleSystem->Play();
    }
    // Runs each frame of the drift, so a sound is started only when the slot holds none.
    if (_audioClip && !_sound.Find())
        _sound.Play(_audioChannel, _audioClip, RankedFor(bike, _audioSettings), {.Parent = &GetTransform()});
}

void WheelSkid::StopSkidding()
{
    // Without this the next drift could be joined to the end of this one.
    _lastSkid = Skidmarks::NoSection;
    if (_smokeParticleSystem)
        _smokeParticleSystem->Stop();
    _sound.FadeOut();
}
}
