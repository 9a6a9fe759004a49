#pragma once

#include "Client/Player/Bike/DetailPace.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"

namespace Game
{
/// A bike that this device does not simulate: another player's, or one on show. It takes its pose and readings from
/// what the room hears of it, so that views, effects and sounds treat it like the local one.
class RemoteBikePhysics final : public BikePhysics
{
public:
    /// It steps from when the transmission is initialised.
    RemoteBikePhysics(const BikeSettings& settings, const BikeParts& parts);

    Vector3 Velocity() const override { return _velocity; }
    int RoundedSpeedKilometersPerHour() const override { return Math::TruncateToInt(SpeedKilometersPerHour()); }
    const ReadOnlyProperty<bool>& IsRearWheelGrounded() const override { return _isRearWheelGrounded; }
    Vector3 GetGroundNormal() const override { return Vector3::Up; }
    Vector3 GetAdditionalGravity() const override { return Vector3::Zero; }

    void SetInput(const BikeInputSnapshot&) override {}
    void CrushBike() override { _isCrashed.SetValue(true); }
    void ResetState(Vector3, Quaternion) override {}
    void UpdateManeuverability() override {}
    void SyncPlayerNetworkData(SyncBikePhysics& record, bool isForce) override;
    /// For a bike that something else carries along: its wheels and its rider go by it.
    void SetVelocity(Vector3 velocity) { _velocity = velocity; }

private:
    void FollowPose(const Transform& target, bool isForce);
    void ProbeGround();
    void FixedTick();
    void RollWheels();

    Vector3 _velocity;
    /// Where the bike is before it is set on the ground, and the way from there to the ground when it was last probed.
    Vector3 _trailingPosition;
    Vector3 _ontoGround;
    DetailPace _groundProbes;
    ReactiveProperty<bool> _isRearWheelGrounded;
};
}
