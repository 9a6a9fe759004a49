// What moves in the scene PhysicsYard.

#include "Engine/Base/Time.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Physics/WheelCollider.h"
#include "Engine/Scene/Instantiate.h"
#include "Runtime/Game.h"

namespace Game
{
/// Moves its transform round its parent's origin, as traffic is moved.
class CirclingCar final : public Component
{
    OBJECT_TYPE(CirclingCar)

private:
    void OnFrame() override
    {
        Transform& car = GetTransform();
        const Quaternion turn = Quaternion::FromEuler(0, _degreesPerSecond * Time::Delta(), 0);
        car.SetLocalPose(turn * car.LocalPosition(), turn * car.LocalRotation());
    }

    float _degreesPerSecond = 45;
};
DESCRIBE_TYPE(CirclingCar, Component, FIELD(_degreesPerSecond));

/// Rides a body on two wheel colliders clockwise round the world's origin. Like a bike's rules, it writes speed,
/// heading and lean in every step, and leaves height and pitch to the suspension.
class CirclingFrame final : public Component
{
    OBJECT_TYPE(CirclingFrame)

private:
    /// The share of the way back to the circle and to level flight, per second.
    static constexpr float CorrectionRate = 2;

    void OnPhysicsStep() override
    {
        const Transform& frame = GetTransform();
        const Vector3 fromCenter = frame.Position().WithY(0);
        const Vector3 outwards = fromCenter.Normalized();
        const Vector3 drift = outwards * ((_radius - fromCenter.Length()) * CorrectionRate);
        const Vector3 heading = (Cross(Vector3::Up, outwards) * _speed + drift).Normalized();
        const Vector3 across = Cross(Vector3::Up, heading);

        float pitchRate = Dot(_body->AngularVelocity(), across);
        if (const std::optional<GroundHit>& ground = _rearWheel->Ground())
            _body->SetVelocity(ProjectOnPlane(heading, ground->Normal).Normalized() * _speed +
                               Project(_body->Velocity(), ground->Normal));
        else if (!_frontWheel->IsGrounded())
            pitchRate = frame.Forward().Y * CorrectionRate;

        const Vector3 leaningUp =
            Quaternion::FromAngleAxis(-_lean, frame.Forward()) * ProjectOnPlane(Vector3::Up, frame.Forward());
        const float roll = Math::Radians(SignedAngle(frame.Up(), leaningUp, frame.Forward()));
        const float yaw = Math::Radians(SignedAngle(frame.Forward().WithY(0), heading, Vector3::Up));
        _body->SetAngularVelocity(across * pitchRate + (frame.Forward() * roll + Vector3::Up * yaw) / Time::Delta());
    }

    void OnLateFrame() override
    {
        for (const Ref<WheelCollider>& wheel : {_frontWheel, _rearWheel})
            for (const SceneObject* tyre : wheel->GetSceneObject().Children())
                tyre->GetTransform().SetPosition(wheel->WorldPosition());
    }

    Ref<RigidBody> _body;
    Ref<WheelCollider> _frontWheel;
    Ref<WheelCollider> _rearWheel;
    /// Metres, metres per second and degrees.
    float _radius = 15;
    float _speed = 10;
    float _lean = 30;
};
DESCRIBE_TYPE(CirclingFrame, Component, FIELD(_body), FIELD(_frontWheel), FIELD(_rearWheel), FIELD(_radius),
              FIELD(_speed), FIELD(_lean));

/// Sets a template up below its object, and replaces it with a fresh copy at intervals.
class Restocker final : public Component
{
    OBJECT_TYPE(Restocker)

private:
    void OnPhysicsStep() override
    {
        if (Time::Now() < _nextTime)
            return;
        _nextTime = Time::Now() + _seconds;
        if (_copy)
            _copy->DestroyImmediate();
        _copy = &Instantiate(*_template, {.Parent = &GetSceneObject()});
    }

    Ref<SceneObject> _template;
    float _seconds = 10;
    Ref<SceneObject> _copy;
    double _nextTime = 0;
};
DESCRIBE_TYPE(Restocker, Component, FIELD(_template), FIELD(_seconds));
}
