/*
 * Ties two bodies together with a constraint of the library that holds the pivot in place and
 * limits the turns. The rest pose is stored relative to the objects when the link is made, while
 * the constraint itself comes and goes with the bodies. Connect may be called again at any time
 * and does nothing until both ends are ready.
 */
#include "Engine/Physics/Simulation/JointLink.h"

#include "Engine/Physics/Simulation/BodyState.h"
#include "Engine/Scene/Transform.h"

namespace Engine::Simulation
{
namespace
{
/// A chain of limbs needs more rounds of the solver than loose bodies do.
constexpr int SolverRounds = 24;
/// The share of a gap in the joint that one step closes.
constexpr float GapClosing = 0.6f;
/// At 90 degrees the angles of the joint have no meaning.
constexpr float WidestSwing = 80;
/// The constraint counts three shifts and then three turns.
constexpr int FirstTurn = 3;

Pose FrameIn(const RigidBody& body, const Pose& pivot)
{
    const Pose pose = Pose::InWorld(body.GetTransform());
    return {pose.Rotation.Inverse() * (pivot.Position - pose.Position), pose.Rotation.Inverse() * pivot.Rotation};
}
}

JointLink::JointLink(RigidBody& limb, RigidBody& parent, const RagdollJoint::Settings& settings) : _settings(settings)
{
    const Transform& transform = limb.GetTransform();
    // Both ends store this one pivot, each in its own space, so the angles of the joint are zero
    // in the present pose.
    const Pose pivot{transform.PointToWorld(settings.Anchor),
                     transform.Rotation() * Quaternion::FromTo(Vector3::Right, settings.Axis)};
    _limb = {&limb, FrameIn(limb, pivot)};
    _parent = {&parent, FrameIn(parent, pivot)};
}

bool JointLink::Holds(const BodyState& body) const
{
    return _constraint && (&_constraint->getRigidBodyA() == body.GetActor().Object ||
                           &_constraint->getRigidBodyB() == body.GetActor().Object);
}

void JointLink::Connect(btDynamicsWorld& world)
{
    if (_constraint || !_limb.Body || !_parent.Body)
        return;
    BodyState& limb = BodyState::Of(*_limb.Body);
    BodyState& parent = BodyState::Of(*_parent.Body);
    if (!limb.IsInWorld() || !parent.IsInWorld() || !(limb.IsDynamic() || parent.IsDynamic()))
        return;

    // The library counts from the centre of mass, which is fixed into the constraint here. A body
    // that is put together anew therefore needs a new constraint.
    const auto frameOf = [](const End& end, const BodyState& body) {
        return Pose{end.Frame.Position - body.CenterOfMass(), end.Frame.Rotation}.ToPlacement();
    };
    _constraint = std::make_unique<btGeneric6DofSpring2Constraint>(limb.Rigid(), parent.Rigid(), frameOf(_limb, limb),
                                                                   frameOf(_parent, parent));
    const float swing = Math::Radians(Math::Clamp(_settings.Swing, 0, WidestSwing));
    _constraint->setAngularLowerLimit({Math::Radians(_settings.MinBend), -swing, -swing});
    _constraint->setAngularUpperLimit({Math::Radians(_settings.MaxBend), swing, swing});
    for (int shift = 0; shift < FirstTurn; ++shift)
        _constraint->setParam(BT_CONSTRAINT_STOP_ERP, GapClosing, shift);
    // The motor's target speed stays zero, so it acts as a brake, with the friction as its
    // greatest torque.
    for (int turn = FirstTurn; turn < FirstTurn + 3; ++turn)
    {
        _constraint->enableMotor(turn, _settings.Friction > 0);
        _constraint->setMaxMotorForce(turn, _settings.Friction);
    }
    _constraint->setOverrideNumSolverIterations(SolverRounds);
    // True turns off collisions between the two bodies, which would otherwise push against the
    // joint where they overlap.
    world.addConstraint(_constraint.get(), true);
}

void JointLink::Disconnect(btDynamicsWorld& world)
{
    if (!_constraint)
        return;
    // Sleeping bodies would stay hanging as if the joint still held them.
    _constraint->getRigidBodyA().activate();
    _constraint->getRigidBodyB().activate();
    world.removeConstraint(_constraint.get());
    _constraint.reset();
}
}
