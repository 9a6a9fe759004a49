/*
 * Plays a hit when a wheel lands or the body strikes something, and a loop while the bike is on a
 * surface that has one. In each frame the own bike reads its wheel colliders, while a remote one
 * probes the ground under its rear wheel; both paths end in OnWheelContact or LeaveGround.
 * `_prevWheelCollision` remembers the ground, and so decides when the loop is replaced and whether
 * it is tuned. Body hits come from the physics' collision stream instead, and share PlayHit with
 * the landings.
 */
#include "Client/Player/Bike/Sounds/BikeCollisionSound.h"

#include "Client/Audio/AudioSystem.h"
#include "Client/Audio/Surface/SurfaceAudioSettings.h"
#include "Client/ClientDependenciesAsset.h"
#include "Client/Player/Bike/Effects/OwnAndRemote.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioListener.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/WheelCollider.h"
#include "Runtime/Extensions/CollectionExtensions.h"

namespace Game
{
DESCRIBE(BikeCollisionSound::Hit, FIELD(MinForce), FIELD(VolumeByForce), FIELD(PitchRange));
DESCRIBE_TYPE(BikeCollisionSound, Component, FIELD(_audioType), FIELD(_wheelHit), FIELD(_wheelHitSounds),
              FIELD(_bikeHit), FIELD(_hitAudioSettings), FIELD(_loopAudioSettings), FIELD(_loopVolumeBySpeed),
              FIELD(_loopPitchBySpeed));

namespace
{
constexpr float SecondsBetweenProbes = 0.25f;

Ref<AudioMaterial> SurfaceOf(const Collider& collider)
{
    const Ref<AudioSystem> system = ClientDependenciesAsset::Instance().AudioSystem;
    return system
               ? SurfaceAudioProvider::TryFindAudioMaterial(collider.GetSceneObject(), system->SurfaceAudioSettings())
               : nullptr;
}

// Without a listener nothing is in earshot.
bool IsInEarshot(Vector3 position, const AudioSettings& settings)
{
    const AudioListener* ear = AudioListener::Current();
    return ear && Distance(ear->GetTransform().Position(), position) < settings.Sound3DSettings.MaxDistance;
}
}

void BikeCollisionSound::Init()
{
    const BikePhysics& bike = *InputParams().BikePhysics;
    _frontWheel = bike.FrontWheel().GetSceneObject().Find<WheelCollider>();
    _rearWheel = bike.RearWheel().GetSceneObject().Find<WheelCollider>();
    // A fall from an earlier use must not sound as a landing in this one.
    _fallSpeed = 0;
    bike.OnCollision().Subscribe([this](const BikeCollision& collision) { OnBodyHit(collision); }).AddTo(Disposables());
    AtDispose([this] { LeaveGround(); });
}

void BikeCollisionSound::OnFrame()
{
    const BikePhysics& bike = *InputParams().BikePhysics;
    IsOwnBike(bike) ? FollowOwnWheels() : FollowRemoteWheels();
    if (!_prevWheelCollision)
        return;
    const float speed = bike.SpeedKilometersPerHour();
    _loop.Tune(_loopVolumeBySpeed.Evaluate(speed), _loopPitchBySpeed.Evaluate(speed));
}

void BikeCollisionSound::FollowOwnWheels()
{
    // The front wheel's ground counts first; the rear wheel is asked only while the front one is
    // in the air.
    if (const std::optional<GroundHit>& contact = (_frontWheel->IsGrounded() ? _frontWheel : _rearWheel)->Ground())
        OnWheelContact(*contact);
    else
        LeaveGround();
}

// Its wheels touch nothing here, so its ground is looked for now and then, and its landing judged by its fall.
void BikeCollisionSound::FollowRemoteWheels()
{
    const BikePhysics& bike = *InputParams().BikePhysics;
    if (!bike.IsAnyWheelGrounded().Value())
    {
        // Overwritten in every frame in the air, so the last value before touchdown remains. A
        // vertical velocity of -4 is stored as 4.
        _fallSpeed = -bike.Velocity().Y;
        // Lets the first frame on the ground probe at once, so that the landing is not heard late.
        _secondsToProbe = 0;
        return LeaveGround();
    }
    // At 0.02 seconds a frame, 0.25 is used up in the 13th frame, which probes again.
    if ((_secondsToProbe -= Time::Delta()) > 0)
        return;
    _secondsToProbe = SecondsBetweenProbes;

    // The exchange spends the fall, so only the first probe after it carries a force: 4 times a
    // damper of 1500 gives 6000, and the next probe gives 0.
    const float force = std::exchange(_fallSpeed, 0) * _rearWheel->GetSettings().Damper;
    const Vector3 place = bike.RearWheel().GetTransform().Position();
    // Earshot is tested first, which spares distant bikes the search for ground.
    const auto ground = IsInEarshot(place, _loopAudioSettings) ? FindGroundUnder(bike, place) : std::nullopt;
    if (ground)
        OnWheelContact({ground->Point, ground->Normal, ground->Collider, force});
    else
        LeaveGround();
}

void BikeCollisionSound::OnWheelContact(const GroundHit& contact)
{
    // Only the first contact after LeaveGround is a landing; rolling from one collider to another
    // is not.
    if (!std::exchange(_isWheelGrounded, true))
        PlayHit(_wheelHit, _wheelHitSounds, contact.Force, contact.Point);
    // The new collider is stored in any case. On the same ground the loop is left alone while it
    // exists; otherwise another start is tried.
    if (std::exchange(_prevWheelCollision, contact.Collider) == contact.Collider && _loop.Find())
        return;

    _loop.Clear();
    const Ref<AudioMaterial> surface = contact.Collider ? SurfaceOf(*contact.Collider) : nullptr;
    if (!surface || surface->MovementLoopSounds.empty())
        return;
    const BikePhysics& bike = *InputParams().BikePhysics;
    AudioSettings settings = RankedFor(bike, _loopAudioSettings);
    // Starts at the volume for the present speed; OnFrame tunes volume and pitch from then on.
    settings.Volume = _loopVolumeBySpeed.Evaluate(bike.SpeedKilometersPerHour());
    _loop.Play(_audioType, GetRandomElement(surface->MovementLoopSounds), settings, {.Parent = &GetTransform()});
}

void BikeCollisionSound::LeaveGround()
{
    // Both marks are reset, so that the next contact counts as a landing and chooses its loop
    // afresh.
    _isWheelGrounded = false;
    _prevWheelCollision = nullptr;
    _loop.Clear();
}

void BikeCollisionSound::OnBodyHit(const BikeCollision& collision)
{
    const std::optional<Contact> contact = collision.Collision;
    if (!contact || !contact->OtherCollider)
        return;
    const SceneObject& other = contact->OtherCollider->GetSceneObject();
    // Contact with the bike's own wheels is no hit.
    if (other.IsBelow(_frontWheel->GetSceneObject()) || other.IsBelow(_rearWheel->GetSceneObject()))
        return;
    if (const Ref<AudioMaterial> surface = SurfaceOf(*contact->OtherCollider))
        PlayHit(_bikeHit, surface->HitSounds, contact->Impulse.Length() / Time::PhysicsStep, GetTransform().Position());
}

void BikeCollisionSound::PlayHit(const Hit& hit, const std::vector<Ref<AudioClip>>& clips, float force,
                                 Vector3 position) const
{
    const Ref<AudioLayer> layer = force > hit.MinForce && !clips.empty() ? FindAudioLayer(_audioType) : nullptr;
    if (!layer)
        return;
    AudioSettings settings = RankedFor(*InputParams().BikePhysics, _hitAudioSettings);
    settings.Pitch = Random::Shared().Range(hit.PitchRange.X, hit.PitchRange.Y);
    // The curve begins at the threshold: with a MinForce of 500, a force of 800 is read at 300.
    settings.Volume = hit.VolumeByForce.Evaluate(force - hit.MinForce);
    layer->Play(GetRandomElement(clips), settings, {.Position = position});
}
}
