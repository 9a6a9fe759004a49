#pragma once

#include "RealtimeNetwork/Sync/SyncComponent.h"

namespace Game
{
/// What a remote bike needs besides its pose, in the units of the bike physics. It is sent whether or not anything has
/// changed, and in real time, so it is also how the room server knows that the player is still there.
class SyncBikePhysics final : public SyncComponent<Realtime::BikePhysicsPayload>
{
    GAME_COMPONENT(SyncBikePhysics, NetworkContainerParams)

    bool IsAnyWheelsGrounded() const { return _state.IsAnyWheelGrounded; }
    /// Says the same as `IsAnyWheelsGrounded`, as the message has only that flag.
    bool IsAllWheelsGrounded() const { return _state.IsAnyWheelGrounded; }
    bool IsRearWheelGrounded() const { return _state.IsRearWheelGrounded; }
    float LeanAngle() const { return _state.LeanAngle; }
    float SteerAngle() const { return _state.SteerAngle; }
    float VisualWheeleeAngle() const { return _state.VisualWheeleeAngle; }
    Vector3 Velocity() const { return _state.Velocity; }
    float DriftPower() const { return _state.DriftPower; }

    /// Stores the values for the next message, unless only the drift power has changed noticeably.
    void UpdateBikePhysics(bool isAnyWheelGrounded, bool isRearWheelGrounded, float leanAngle, float steerAngle,
                           float visualWheeleeAngle, Vector3 velocity, float driftPower);

private:
    void Init() override;
    void Apply(Realtime::BikePhysicsPayload received) override;

    /// Real seconds between two messages.
    float _timeToUpdate = 0.33f;
};
}
