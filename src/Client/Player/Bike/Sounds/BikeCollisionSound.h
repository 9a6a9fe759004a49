#pragma once

#include "Client/Audio/AudioSlot.h"
#include "Client/Player/Bike/Effects/BikeFx.h"

namespace Engine
{
class Collider;
class WheelCollider;
struct GroundHit;
}

namespace Game
{
struct BikeCollision;

/// What a bike sounds like against the world: its landings, its tyres on the surface, and blows to its body.
class BikeCollisionSound final : public BikeFx
{
    GAME_COMPONENT(BikeCollisionSound, BikeFxParams)

protected:
    void Init() override;

private:
    /// A kind of blow. Forces are in newtons.
    struct Hit
    {
        RECORD(Hit)

        /// Up to this it is silent.
        float MinForce = 4000;
        /// The volume over the force beyond `MinForce`.
        Curve VolumeByForce;
        Vector2 PitchRange{1, 1};
    };

    void OnFrame() override;
    void FollowOwnWheels();
    void FollowRemoteWheels();
    void OnWheelContact(const GroundHit& contact);
    void LeaveGround();
    void OnBodyHit(const BikeCollision& collision);
    void PlayHit(const Hit& hit, const std::vector<Ref<AudioClip>>& clips, float force, Vector3 position) const;

    AudioTypes _audioType = AudioTypes::CollisionSound;
    Hit _wheelHit;
    std::vector<Ref<AudioClip>> _wheelHitSounds;
    Hit _bikeHit;
    AudioSettings _hitAudioSettings;
    AudioSettings _loopAudioSettings;
    /// The volume over km/h.
    Curve _loopVolumeBySpeed;
    Curve _loopPitchBySpeed;

    Ref<WheelCollider> _frontWheel;
    Ref<WheelCollider> _rearWheel;
    bool _isWheelGrounded = false;
    Ref<Collider> _prevWheelCollision;
    AudioSlot _loop;
    // For another player's bike: its m/s downwards when it was last in the air, and the seconds until its ground is
    // probed.
    float _fallSpeed = 0;
    float _secondsToProbe = 0;
};
}
