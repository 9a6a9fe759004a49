/*
 * Separates storing from sending. On the owner's side UpdateBikePhysics only fills `_state`, and a
 * real-time timer sends whatever is there; elsewhere a received message replaces `_state` once its
 * numbers pass a range check.
 */
#include "RealtimeNetwork/Sync/SyncBikePhysics.h"

#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(SyncBikePhysics, NetworkContainerComponent, FIELD(_timeToUpdate));

void SyncBikePhysics::Init()
{
    SyncComponent::Init();
    if (IsMy())
        Streams::Interval(_timeToUpdate, Clock::Real).Subscribe([this] { Send(); }).AddTo(Disposables());
}

void SyncBikePhysics::UpdateBikePhysics(bool isAnyWheelGrounded, bool isRearWheelGrounded, float leanAngle,
                                        float steerAngle, float visualWheeleeAngle, Vector3 velocity, float driftPower)
{
    static constexpr float Unnoticed = 0.01f;
    const auto isNear = [](float a, float b) { return std::abs(a - b) < Unnoticed; };
    // Compares with the stored values, not with the last call's, so slow changes add up: a lean
    // that grows by 0.004 a call is stored at the third, when it is 0.012 away.
    if (isAnyWheelGrounded == _state.IsAnyWheelGrounded && isRearWheelGrounded == _state.IsRearWheelGrounded &&
        isNear(leanAngle, _state.LeanAngle) && isNear(steerAngle, _state.SteerAngle) &&
        isNear(visualWheeleeAngle, _state.VisualWheeleeAngle) && Distance(velocity, _state.Velocity) < Unnoticed)
        return;
    _state = {velocity, isAnyWheelGrounded, leanAngle, steerAngle, visualWheeleeAngle, driftPower, isRearWheelGrounded};
}

void SyncBikePhysics::Apply(Realtime::BikePhysicsPayload received)
{
    // Whoever smooths towards such a value would never recover from it.
    constexpr float Largest = 1e6f;
    // The negated test also refuses NaN, for which every comparison is false. Throwing here leaves
    // the old `_state` whole.
    for (const float value : {received.Velocity.Length(), received.LeanAngle, received.SteerAngle,
                              received.VisualWheeleeAngle, received.DriftPower})
        if (!(std::abs(value) < Largest))
            throw Realtime::MessageError("A bike's value is out of all range");
    _state = received;
}
}
