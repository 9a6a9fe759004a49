#include "Engine/Physics/Simulation/Suspension.h"

#include "Engine/Base/Time.h"
#include "Engine/Physics/Simulation/PhysicsWorld.h"
#include "Engine/Physics/Simulation/Search.h"
#include "Engine/Physics/Simulation/Shape.h"
#include "Engine/Physics/WheelCollider.h"
#include "Engine/Scene/SceneObject.h"

#include <LinearMath/btTransformUtil.h>

namespace Engine::Simulation
{
namespace
{
/// A wheel that leans further from the ground's normal, about 78 degrees, lies on its side and carries nothing.
constexpr float SmallestCosine = 0.2f;
/// A face that is turned further than this, 60 degrees, from the ground before it may be the side of a kerb.
constexpr float KerbCosine = 0.5f;
/// How far behind such a face its top is looked for, in metres.
constexpr float KerbInset = 0.02f;
/// Lengths below this, in metres, are rounding.
constexpr float Slack = 0.001f;
/// The wheels of a body push against each other; this many rounds let them agree.
constexpr int SpringRounds = 3;
constexpr int RigidRounds = 8;
}

void Suspension::Strut::SetImpulse(float impulse, Motion& motion)
{
    const float change = std::max(impulse, 0.0f) - Impulse;
    Impulse += change;
    motion.Linear += Response.Linear * change;
    motion.Angular += Response.Angular * change;
}

void Suspension::LiftOff(WheelCollider& wheel)
{
    wheel._ground.reset();
    wheel._extension.reset();
}

void Suspension::Push()
{
    if (!_body->IsAwake())
        return;
    _body->Wake();
    if (!_hasLooked || _body->WasPlaced())
        FindGround();
    for (Strut& strut : _struts)
        strut.StepImpulse = 0;
    if (std::ranges::none_of(_struts, &Strut::SeesGround))
        return;

    btRigidBody& rigid = _body->Rigid();
    Motion motion{rigid.getLinearVelocity(), rigid.getAngularVelocity()};
    PushWithSprings(motion);
    PushRigidly(motion, [](const Strut& strut) {
        return strut.GroundSpeed - std::max(strut.Extension, 0.0f) * strut.Cosine / Time::PhysicsStep;
    });
    for (Strut& strut : _struts)
        strut.StepImpulse += strut.Impulse;
    rigid.setLinearVelocity(motion.Linear);
    rigid.setAngularVelocity(motion.Angular);
}

// The body will move by its final velocity for the whole step, so each sub-step takes the compression that the velocity
// it arrives at would have caused by then. That is stable for any spring, and at rest every sub-step balances exactly.
void Suspension::PushWithSprings(Motion& motion)
{
    const int count = SubStepCount();
    const float length = Time::PhysicsStep / static_cast<float>(count);
    const float weight = _body->Rigid().getMass() * PhysicsWorld::Get().Gravity().Length();
    motion.Linear -= _body->GainedVelocity();
    for (Strut& strut : _struts)
        strut.Impulse = 0;

    for (int subStep = 1; subStep <= count; ++subStep)
    {
        const float elapsed = length * static_cast<float>(subStep);
        motion.Linear += _body->GainedVelocity() / static_cast<float>(count);
        for (Strut& strut : _struts)
            strut.SetImpulse(std::exchange(strut.Impulse, 0.0f), motion); // the last impulse is the first guess

        for (int round = 0; round < SpringRounds; ++round)
        {
            for (Strut& strut : _struts)
            {
                if (!strut.SeesGround)
                    continue;
                const WheelCollider::Settings& wheel = strut.Wheel->_settings;
                const float speed = strut.SpeedOf(motion) - strut.GroundSpeed - strut.Impulse * strut.Yield;
                const bool touches = strut.Extension + speed * elapsed / strut.Cosine <= wheel.SuspensionDistance;
                const float compression = wheel.RestExtension * wheel.SuspensionDistance - strut.Extension;
                const float resistance = (wheel.Spring * elapsed + wheel.Damper) / strut.Cosine;
                const float force = strut.Share * weight + wheel.Spring * compression - resistance * speed;
                strut.SetImpulse(touches ? length * force / (1 + length * resistance * strut.Yield) : 0, motion);
            }
        }
        for (Strut& strut : _struts)
            strut.StepImpulse += strut.Impulse;
    }
}

void Suspension::PushRigidly(Motion& motion, float (*leastSpeed)(const Strut&))
{
    for (Strut& strut : _struts)
        strut.Impulse = 0;
    for (int round = 0; round < RigidRounds; ++round)
    {
        for (Strut& strut : _struts)
            if (strut.SeesGround)
                strut.SetImpulse(strut.Impulse + (leastSpeed(strut) - strut.SpeedOf(motion)) / strut.Yield, motion);
        if (std::ranges::all_of(_struts, [](const Strut& strut) { return strut.Impulse == 0; }))
            return;
    }
}

int Suspension::SubStepCount() const
{
    const float speed = _body->VelocityBeforeStep().length();
    int count = 1;
    for (const Strut& strut : _struts)
    {
        const WheelCollider& wheel = *strut.Wheel;
        count = std::max(count, speed < wheel._subStepSpeed ? wheel._slowSubSteps : wheel._fastSubSteps);
    }
    return count;
}

void Suspension::Settle()
{
    FindGround();
    if (std::ranges::any_of(_struts, [](const Strut& strut) { return strut.SeesGround && strut.Extension < -Slack; }))
    {
        // Solved like a velocity that acts for one second and is then forgotten: the lift adds no energy of motion.
        Motion lift;
        PushRigidly(lift, [](const Strut& strut) { return -strut.Extension * strut.Cosine; });
        btTransform lifted;
        btTransformUtil::integrateTransform(_body->Rigid().getWorldTransform(), lift.Linear, lift.Angular, 1, lifted);
        _body->Rigid().setCenterOfMassTransform(lifted);
        FindGround();
    }
    Report();
}

void Suspension::FindGround()
{
    _hasLooked = true;
    const btTransform& placement = _body->Rigid().getWorldTransform();
    float shares = 0;
    for (Strut& strut : _struts)
    {
        const Pose hub = Pose::Below(_body->Owner().GetTransform(), strut.Wheel->GetTransform(), strut.Wheel->Center());
        const Vector3 arm = hub.Position - _body->CenterOfMass();
        FindGround(strut, placement * ToBullet(arm), placement.getBasis() * ToBullet(hub.Rotation * Vector3::Up));
        // For two wheels this is the law of the lever.
        strut.Share = 1 / std::max(arm.XZ().Length(), Slack);
        shares += strut.Share;
    }
    for (Strut& strut : _struts)
        strut.Share /= shares;
}

void Suspension::FindGround(Strut& strut, const btVector3& top, const btVector3& up)
{
    const btRigidBody& rigid = _body->Rigid();
    const WheelCollider::Settings& wheel = strut.Wheel->_settings;
    const Search search{.Layers = PhysicsWorld::Get().LayersMetBy(strut.Wheel->GetSceneObject().Layer()),
                        .SeesDynamic = false,
                        .IgnoredBody = _body};

    // From the top of the tyre, to find a ramp that rose in one step, and as far down as the next step can go.
    const float reach = 2 * wheel.Radius + wheel.SuspensionDistance + Slack;
    const float lookAhead = rigid.getLinearVelocity().length() * Time::PhysicsStep;
    const std::optional<ShapeHit> hit = search.CastRay(top + up * wheel.Radius, -up, reach + lookAhead);
    const btVector3 normal = hit ? NormalToStandOn(strut, *hit, search) : up;
    strut.SeesGround = hit && normal.dot(up) >= SmallestCosine;
    if (!strut.SeesGround)
        return;

    strut.Ground = &hit->Target->Owner();
    strut.Point = hit->Point;
    strut.Normal = normal;
    strut.Extension = hit->Distance - 2 * wheel.Radius;
    strut.Cosine = normal.dot(up);
    BodyState* ground = hit->Target->Body();
    strut.GroundSpeed = ground ? normal.dot(ground->VelocityAt(hit->Point)) : 0;

    strut.Lever = (hit->Point - rigid.getCenterOfMassPosition()).cross(normal);
    strut.Response = {normal * rigid.getInvMass(), rigid.getInvInertiaTensorWorld() * strut.Lever};
    strut.Yield = strut.SpeedOf(strut.Response);
}

// A leaning wheel meets the side of a kerb before its top. A tyre would roll up it, so the top's normal is taken.
btVector3 Suspension::NormalToStandOn(const Strut& strut, const ShapeHit& hit, const Search& search)
{
    const btVector3 before = strut.SeesGround ? strut.Normal : btVector3(0, 1, 0);
    if (hit.Normal.dot(before) > KerbCosine)
        return hit.Normal;
    const float height = strut.Wheel->Radius();
    const std::optional<ShapeHit> top =
        search.CastRay(hit.Point - hit.Normal * KerbInset + before * height, -before, height);
    return top && top->Normal.dot(before) > KerbCosine ? top->Normal : hit.Normal;
}

void Suspension::Report()
{
    for (const Strut& strut : _struts)
    {
        WheelCollider& wheel = *strut.Wheel;
        const float distance = wheel.SuspensionDistance();
        wheel._extension = strut.SeesGround ? Math::Clamp(strut.Extension, 0, distance) : distance;
        wheel._ground.reset();
        if (strut.SeesGround && strut.Extension <= distance + Slack)
            wheel._ground = {FromBullet(strut.Point), FromBullet(strut.Normal), strut.Ground,
                             strut.StepImpulse / Time::PhysicsStep};
    }
}
}
