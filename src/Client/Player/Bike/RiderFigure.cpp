#include "Client/Player/Bike/RiderFigure.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Layers.h"

namespace Game
{
DESCRIBE_TYPE(RiderFigure, Component, FIELD(_figure), FIELD(_torso), FIELD(_head), FIELD(_tuck));

namespace
{
/// Seconds.
constexpr float BendTime = 0.15f;
// Shares of the bike's angles: the torso hangs into a turn, and works against a wheelie or stoppie.
constexpr float LeanShare = 0.3f;
constexpr float LiftShare = 0.35f;
/// The share of the torso's bend that the head takes back, to keep its eyes on the road.
constexpr float HeadShare = 0.8f;

// A thrown rider is one rigid box: kilograms, and metres from the hips.
constexpr float Mass = 75;
constexpr Vector3 BoxSize{0.5f, 1.25f, 0.55f};
constexpr Vector3 BoxCenter{0, 0.1f, 0.18f};
constexpr float KeptSpeedShare = 0.9f;
/// In m/s, and in rad/s head over heels.
constexpr Vector3 Hop{0, 4, 0};
constexpr Vector3 Tumble{5, 1, 2};
}

void RiderFigure::Init()
{
    _bend = {_tuck.X, 0, 0};
    InputParams().Physics->IsCrashed().Subscribe([this](bool is) { SetThrownOff(is); }).AddTo(Disposables());
    Disposable::FromAction([this] { _thrownCopy.Clear(); }).AddTo(Disposables());
}

void RiderFigure::OnFrame()
{
    const BikePhysics& bike = *InputParams().Physics;
    const float forward =
        Math::Lerp(_tuck.X, _tuck.Y, bike.CurrentSpeedRatio()) - bike.WheeleeVisualAngle() * LiftShare;
    const float sideways = bike.LeanAngle() * LeanShare * bike.Settings().BikeCharacterLeanRelationCoefficient;
    _bend = SmoothDamp(_bend, {forward, 0, -sideways}, _bendVelocity, BendTime, Time::Delta());
    _torso->SetLocalRotation(Quaternion::FromEuler(_bend));
    _head->SetLocalRotation(Quaternion::FromEuler(-_bend * HeadShare));
}

void RiderFigure::SetThrownOff(bool isThrownOff)
{
    _thrownCopy.Clear();
    if (isThrownOff)
    {
        const Transform& seated = _figure->GetTransform();
        const Ref copy = &Instantiate(*_figure, {.Position = seated.Position(), .Rotation = seated.Rotation()});
        Throw(*copy);
        _thrownCopy = Disposable::FromAction([copy] {
            if (copy)
                copy->Destroy();
        });
    }
    _figure->SetActive(!isThrownOff);
}

void RiderFigure::Throw(SceneObject& figure) const
{
    figure.SetLayer(Layers::Named("Ragdoll"));
    figure.AddComponent<BoxCollider>(BoxSize, BoxCenter);
    RigidBody& body = figure.AddComponent<RigidBody>(Mass);
    body.SetInterpolates(true);
    body.SetVelocity(InputParams().Physics->Velocity().WithY(0) * KeptSpeedShare + Hop);
    body.SetLocalAngularVelocity(Tumble);
}
}
