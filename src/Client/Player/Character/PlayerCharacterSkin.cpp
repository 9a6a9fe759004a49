/*
 * Shows the rider's model in its three states: on the bike, on foot and as a ragdoll. `SetOnBike`
 * chooses the state from its argument and the bike's crash flag, then sets the bodies, the
 * animator and the two animation controllers to match. On the bike an IK solver fits the pose to
 * the current bike skin, which may arrive or change at any time. `OnFrame` keeps remembering the
 * riding velocity, which the limbs take over when they are freed. Disposal puts the bodies, the
 * jacket and the solver back, so that `Init` can run again.
 */
#include "Client/Player/Character/PlayerCharacterSkin.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Skin/AnimatorParameters.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/Character/CharacterMotor.h"
#include "Client/Player/Character/CharacterOnFootAnimationController.h"
#include "Client/Player/Character/IKSolverRiding.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"

namespace Game
{
DESCRIBE_TYPE(PlayerCharacterSkin, SkinBase, FIELD(_genderType), FIELD(_jacket), FIELD(_renderers),
              FIELD(_characterAnimator), FIELD(_cameraTarget), FIELD(_characterOnFootAnimationController),
              FIELD(_ikSolver));

namespace
{
/// The fastest that a limb is set turning, in rad/s. Without it the rider would fly off still sitting.
constexpr float Flailing = 22;
/// Metres from the skin's object, in any pose that a clip gives.
constexpr float ArmsReach = 3;
}

void PlayerCharacterSkin::OnCreated()
{
    // Bodies on inactive objects are included, or they would be missed when the ragdoll is
    // switched.
    _ragdollBodies = GetSceneObject().FindAllBelow<RigidBody>(Inactive::Include);
    Wear(_jacket);
    SkinBase::OnCreated();
}

void PlayerCharacterSkin::Init()
{
    Disposables().Clear();
    _isOnBike = true;
    _ridingVelocity = Vector3::Zero;
    // First, or the hips would be fitted to a seat far away, and whoever is thrown off at once would fall there.
    HangOnAnchor();
    Follow(InputParams().Physics, InputParams().NetworkType);
    _characterOnFootAnimationController->Init({_characterAnimator, InputParams().Motor}).AddTo(Disposables());
    _characterOnFootAnimationController->SetEnabled(false);
    InputParams()
        .BikeSkin
        .Subscribe([this](Ref<PlayerBikeSkin> skin) {
            _bikeSkin = skin;
            HoldBike();
            // Another player's jacket follows the paint for as long as the subscription lives, so
            // a repainted bike recolours its rider too.
            if (skin && InputParams().NetworkType == NetworkType::Remote)
                _paint = skin->MiddlePaint().Subscribe([this](Color paint) { Wear(paint); });
        })
        .AddTo(Disposables());

    AtDispose([this] {
        // The paint goes first, or a later change of it could colour the jacket again.
        _paint.Clear();
        Wear(_jacket);
        SetBodiesFree(false);
        _bikeSkin = nullptr;
        _ikSolver->Dispose();
    });
}

// A skin may go down with its scene while it is in use.
void PlayerCharacterSkin::OnDestroyed()
{
    // The dispose callback is taken off first, so it does not run for an object that is being
    // destroyed.
    SetOnDispose(nullptr);
    Dispose();
    SkinBase::OnDestroyed();
}

void PlayerCharacterSkin::OnFrame()
{
    if (const Ref<BikePhysics> bike = InputParams().Physics)
        _ridingVelocity = bike->Velocity();
}

void PlayerCharacterSkin::OnLateFrame()
{
    const bool isWaiting = !_characterAnimator->IsEnabled() || _characterAnimator->IsWaiting();
    for (const Ref<SkinnedVisual>& body : _renderers)
    {
        body->HoldPose(isWaiting && _isOnBike && InputParams().NetworkType == NetworkType::Remote);
        // A ragdoll's limbs travel while the skin's object stays behind, so no fixed distance from
        // it would hold them.
        body->Reach = _isRagdoll ? Math::Infinity : ArmsReach;
    }
}

void PlayerCharacterSkin::SetOnBike(bool isOnBike)
{
    const Ref<BikePhysics> bike = InputParams().Physics;
    // Off the bike, the crash flag alone decides between ragdoll and walking; a rider without
    // physics counts as walking.
    const bool isThrown = !isOnBike && bike && bike->IsCrashed().Value();
    const bool isOnFoot = !isOnBike && !isThrown;
    // Set before the ragdoll is switched, because `HoldBike` reads it there to start or dispose
    // the solver.
    _isOnBike = isOnBike;
    SetRagdollEnabled(isThrown);
    GetBikeAnimationController().SetEnabled(isOnBike);
    _characterOnFootAnimationController->SetEnabled(isOnFoot);
    _characterAnimator->SetBool(AnimatorParameters::OnFoot, isOnFoot);
}

void PlayerCharacterSkin::SetRagdollEnabled(bool isEnabled)
{
    if (isEnabled)
    {
        // Clips and physics would otherwise both drive the limbs. The solver rests with the
        // animator, so it needs no disposal here.
        _characterAnimator->SetEnabled(false);
        GetSceneObject().SetParent(nullptr);
        return SetBodiesFree(true);
    }
    // The order matters: `HoldBike` does nothing while the bodies are free, and the solver fits
    // the hips as soon as it starts, so the skin must already hang in place.
    SetBodiesFree(false);
    HangOnAnchor();
    GetBikeAnimationController().SetAnimatorActive(true);
    HoldBike();
}

void PlayerCharacterSkin::HangOnAnchor()
{
    if (const Ref<Transform> anchor = InputParams().ViewAnchor)
    {
        GetSceneObject().SetParent(&anchor->GetSceneObject());
        GetTransform().SetLocalPose(Vector3::Zero, Quaternion::Identity);
    }
}

void PlayerCharacterSkin::SetBodiesFree(bool isFree)
{
    // A repeated call changes nothing, so limbs that are already flying do not get their starting
    // velocity again.
    if (std::exchange(_isRagdoll, isFree) == isFree)
        return;
    for (const Ref<RigidBody>& body : _ragdollBodies)
    {
        body->SetKinematic(!isFree);
        body->SetDetectsCollisions(isFree);
        body->SetDetection(isFree ? CollisionDetection::ContinuousForAll : CollisionDetection::Discrete);
        if (!isFree)
            continue;
        // Only level speed is taken over; lift comes from the crash impulse. Velocities follow the
        // switch from kinematic, since a kinematic body does not take them up.
        body->SetVelocity(_ridingVelocity.WithY(0));
        body->SetAngularVelocity(_random.PointInBall() * Flailing);
    }
    // At speed the limbs that hit something stay behind for a moment.
    for (const Ref<SkinnedVisual>& body : _renderers)
        body->KeepJointed(isFree ? _cameraTarget : nullptr);
    // A fall has also pulled the joints a little apart, which no clip puts right.
    if (!isFree)
        _renderers.front()->BuildSkeleton();
}

void PlayerCharacterSkin::AddForceToRagdoll(Vector3 impulse)
{
    const Vector3 level = impulse.WithY(0);
    const Vector3 way = level.Normalized();
    // Tops level speed up instead of adding to it. With an impulse of (0, 5, 10), a 1 kg limb
    // already going 6 m/s that way gets (0, 5, 4) and ends at 10. At 15 m/s it gets only the 5
    // upwards, and one moving the other way gets everything.
    for (const Ref<RigidBody>& body : _ragdollBodies)
        body->AddImpulse(impulse - way * Math::Clamp(Dot(body->Velocity(), way) * body->Mass(), 0, level.Length()));
}

void PlayerCharacterSkin::Wear(Color jacket)
{
    for (const Ref<SkinnedVisual>& body : _renderers)
        if (body)
            body->Properties.SetColor("_jacket", jacket);
}

void PlayerCharacterSkin::HoldBike()
{
    if (_isRagdoll)
        return;
    // Runs again whenever the bike's skin changes, so the solver aims at the present model;
    // without a model the rider keeps the clip's pose.
    if (_isOnBike && _bikeSkin)
        _ikSolver->Init({_characterAnimator, _bikeSkin->IkSettings()});
    else
        _ikSolver->Dispose();
}
}
