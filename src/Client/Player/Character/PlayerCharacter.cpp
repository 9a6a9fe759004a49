/*
 * Switches a player's rider between riding, lying as a ragdoll and walking. `Init` hangs the rider
 * on the bike, sets up the view and listens for the bike's crash. Changes of state pass through
 * `SetOnBike`, which sets the motor, the view and the observable flag together. A crash frees the
 * ragdoll and then pushes it with an impulse worked out from the contact.
 */
#include "Client/Player/Character/PlayerCharacter.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Character/CharacterMotor.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
DESCRIBE_TYPE(PlayerCharacter, Component, FIELD(_view), FIELD(_cameraTarget), FIELD(_characterMotor));

namespace
{
/// In newton seconds along the bike's up: it lifts the rider clear of the handlebars.
constexpr float CrashLift = 5;
}

void PlayerCharacter::Init()
{
    Disposables().Clear();
    const Params& given = InputParams();
    GetSceneObject().SetParent(&given.Bike->CharacterAnchor().GetSceneObject());
    _view->Init({given.Owner, given.ViewSkinFactory, given.Bike, _characterMotor}).AddTo(Disposables());
    // A crash without a collision passes an empty contact, for which `CrashImpulse` has its own
    // values.
    given.Bike->Physics()
        .OnCrash()
        .Subscribe([this](const BikeCollision& crash) { OnCrash(crash.Collision.value_or(Contact())); })
        .AddTo(Disposables());
    // Comes after the view's `Init`, since it reaches into the view.
    ResetState();
}

bool PlayerCharacter::IsCrashed() const
{
    return InputParams().Bike && InputParams().Bike->Physics().IsCrashed().Value();
}

Vector3 PlayerCharacter::Velocity() const
{
    return _characterMotor->Velocity();
}

Transform& PlayerCharacter::CameraTarget() const
{
    const Ref<PlayerCharacterSkin> skin = _view->Skin().Value();
    return skin ? skin->CameraTarget() : *_cameraTarget;
}

PlayerCharacter::PositionAndDirection PlayerCharacter::GetPlayerPositionAndDirection() const
{
    const Transform& view = _view->GetTransform();
    // Only the turn about the vertical is kept, so a leaning or pitching rider still gives a level
    // direction.
    return {view.Position(), Quaternion::FromEuler(0, view.Rotation().ToEuler().Y, 0) * Vector3::Forward};
}

void PlayerCharacter::ResetState()
{
    SetRagdollEnabled(false);
}

void PlayerCharacter::SetRagdollEnabled(bool isRagdollEnabled)
{
    Ref(GetSceneObject().Find<RigidBody>())->SetInterpolates(isRagdollEnabled);
    SetOnBike(!isRagdollEnabled);
}

void PlayerCharacter::SetOnBike(bool isOnBike)
{
    // After a crash the ragdoll moves the rider, so the motor stays off although he is off the
    // bike.
    _characterMotor->SetEnabled(!isOnBike && !IsCrashed());
    if (isOnBike)
        GetTransform().SetLocalPose(Vector3::Zero, Quaternion());
    _view->SetOnBike(isOnBike);
    // Set last, so that whoever observes it finds the motor and the view already switched.
    _isOnBike.SetValue(isOnBike);
}

void PlayerCharacter::SetInput(Vector3 inputAxes) const
{
    _characterMotor->SetInput(inputAxes);
}

void PlayerCharacter::OnCrash(const Contact& contact)
{
    // The limbs must be free before the push, as they are kinematic until then.
    SetRagdollEnabled(true);
    _view->AddForceToRagdoll(
        CrashImpulse(contact, _view->GetTransform().Rotation(), InputParams().Bike->GetTransform().Up()));
}

Vector3 PlayerCharacter::CrashImpulse(const Contact& contact, Quaternion rider, Vector3 bikeUp)
{
    const bool isTouch = !contact.Points().empty();
    const Vector3 normal = isTouch ? contact.Points().front().Normal : Vector3::Up;
    // Without a contact an upright rider on an upright bike gets -1 from the normal and 5 from the
    // lift, so 4 straight up.
    const Vector3 velocity = isTouch ? contact.RelativeVelocity : rider * -Vector3::Forward;
    const Vector3 along = velocity.Normalized();
    // The rider glances off what is overhead, and flies on over anything else.
    const bool isOverhead = Dot(normal, rider * Vector3::Up) < 0;
    // Against a wall with normal (0, 0, -1) at 10 m/s the rider gets (0, 0, 10) plus the lift: (0,
    // 5, 10). Under a ceiling with normal (0, -1, 0), a relative direction of (0, -0.6, -0.8)
    // becomes (0, -0.6, 0.8): down and onwards.
    const Vector3 direction = isOverhead ? normal * (2 * Dot(normal, along)) - along : -normal;
    return direction * velocity.Length() + bikeUp * CrashLift;
}

void PlayerCharacter::SetStuntButton(int stuntButton) const
{
    _view->SetStuntButton(stuntButton);
}

void PlayerCharacter::InterruptStunt() const
{
    _view->InterruptStunt();
}

void PlayerCharacter::OverrideClips(const ClipsByName& clips) const
{
    _view->OverrideClips(clips);
}
}
