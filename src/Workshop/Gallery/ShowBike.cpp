/*
 * Builds a bike, and a rider on it if there is one, and plays a ride by setting poses from curves.
 * Choose fills the fields that OnStarted reads, so it has to come before the start; later changes
 * to them have no effect. After that each frame moves Seconds on, reads the four curves at that
 * second, and gives the same values to the bike's pose and to the rider's animator.
 */
#include "Workshop/Gallery/ShowBike.h"

#include "Client/Player/Bike/Settings/BikeSettings.h"
#include "Client/Player/Bike/Skin/AnimatorParameters.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/Bike/Skin/BikeFlagView.h"
#include "Client/Player/Bike/Skin/BikeLights.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkinCustomization.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Client/Player/StuntOverrideMapper.h"
#include "Client/Presets/BikeTypePreset.h"
#include "Engine/Animation/AnimatorController.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Sprite.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "WebContent/Content.h"

namespace Game
{
// The public fields are described too, so they can be set in a template as well as by code.
DESCRIBE_TYPE(ShowBike, Component, FIELD(_skin), FIELD(_paints), FIELD(_postures), FIELD(_flag), FIELD(RiderSkin),
              FIELD(_speed), FIELD(_lean), FIELD(_steering), FIELD(_wheelLift), FIELD(_isInAir), FIELD(_rideSeconds),
              FIELD(Seconds), FIELD(_stunts), FIELD(Stunt));

namespace
{
constexpr float WheelRadius = 0.3f;
// From the bike's own origin to either axle, along z.
constexpr float AxleDistance = 0.7f;
/// Degrees at full lean and at full lock.
constexpr float MaxLeanAngle = 38;
constexpr float MaxSteerAngle = 30;
}

// The title names both the skin and the rider's postures, so the two assets have to carry the same
// name. The stunts go by the archetype instead. A bike without a colour in slot 0 throws at
// value().
void ShowBike::Choose(const Content& content, const WebContent::Bikes& bike)
{
    const std::string name = bike.Title;
    _skin = Catalogue::Get<PlayerBikeSkin>("templates/bikes/skins/" + name);
    _postures = Catalogue::Get<AnimatorController>("animations/rider/" + name);
    _stunts = Catalogue::Get<BikeTypePreset>(BikeTypePreset::AddressOf(bike.Archetype));
    _paints = {PlayerBikeSkinCustomization(&content, bike.Id).TryGetColor(0).value()};
}

void ShowBike::OnStarted()
{
    _bike = &Instantiate(*_skin, {.Parent = &GetSceneObject()});
    _bike->Init({}).AddTo(_disposables);
    _bike->SetFrontPartsColor(_paints.front());
    // With three paints the index is 1, the middle one; with a single paint all three lines take
    // it. The list must not be empty.
    _bike->SetMiddlePartsColor(_paints[_paints.size() / 2]);
    _bike->SetRearPartsColor(_paints.back());
    if (_flag)
        _bike->SetFlag(_flag);
    // Without a rider the stunt is left out too, since HoldStunt needs both skins.
    if (!RiderSkin)
        return;
    // A child of the bike, so it follows each lean and lift without a pose of its own.
    _rider = &Instantiate(*RiderSkin, {.Parent = &_bike->GetSceneObject()});
    _rider->Init({.BikeSkin = Streams::Return(_bike)}).AddTo(_disposables);
    _rider->GetBikeAnimationController().SetAnimatorOverrideController(_postures);
    if (!Stunt.empty())
        HoldStunt();
}

void ShowBike::HoldStunt() const
{
    // The bike and the rider go through the same steps, so their clips of the stunt match. The
    // clips are in place before the button is set.
    const auto hold = [](const SkinBase& skin, const ClipsByName& clips) {
        BikeAnimationController& animation = skin.GetBikeAnimationController();
        animation.CreateWrapper();
        animation.OverrideClips(clips);
        animation.SetStuntButton(AnimatorParameters::FirstStuntButton);
    };
    const StuntClips clips = StuntOverrideMapper::ClipsIn(*_stunts, {{0, Stunt}});
    hold(*_bike, clips.Bike);
    hold(*_rider, clips.Character);
}

void ShowBike::OnFrame()
{
    // Wraps round at the end: with a ride of 16 seconds, 15.99 plus 0.02 gives 0.01. A start far
    // beyond the ride is brought into it the same way.
    Seconds = Math::Repeat(Seconds + Time::Delta(), _rideSeconds);
    const float speed = _speed.Evaluate(Seconds);
    const float lean = _lean.Evaluate(Seconds);
    const float steering = _steering.Evaluate(Seconds);
    const float lift = _wheelLift.Evaluate(Seconds);
    ShowBikeAt(speed, lean, steering, lift);
    if (!_rider)
        return;
    Animator& animator = _rider->CharacterAnimator();
    animator.SetFloat(AnimatorParameters::Speed, speed);
    animator.SetFloat(AnimatorParameters::Lean, lean);
    animator.SetFloat(AnimatorParameters::Horizontal, steering);
    animator.SetFloat(AnimatorParameters::WheelLift, lift);
    animator.SetBool(AnimatorParameters::InAir, _isInAir);
}

// Needs _bike, so it runs only after OnStarted.
void ShowBike::ShowBikeAt(float speed, float lean, float steering, float lift)
{
    const Quaternion roll = Quaternion::FromEuler(0, 0, -lean * MaxLeanAngle);
    const Quaternion pitch = Quaternion::FromEuler(lift, 0, 0);
    // The wheel that stays down is the pivot: z is 0.7 for a positive lift and -0.7 for a negative
    // one. With no lift the pitch turns nothing, and the choice does not matter.
    const Vector3 axle{0, WheelRadius, Math::Sign(lift) * AxleDistance};
    // Turning about the origin would move the pivot off its place. The offset undoes that, so the
    // axle ends where the roll alone would put it.
    _bike->GetTransform().SetLocalPose(roll * (axle - pitch * axle), roll * pitch);

    // The distance rolled, divided by the radius, is the angle in radians. At 36 km/h, or 10 m/s,
    // a frame of 0.02 seconds rolls 0.2 m, which is 0.67 radians or about 38 degrees. The
    // remainder keeps the angle small however long the page stands open.
    _wheelAngle = Math::Repeat(
        _wheelAngle + Math::Degrees(speed / KilometersPerHourPerMeterPerSecond * Time::Delta() / WheelRadius), 360);
    const Quaternion spin = Quaternion::FromEuler(_wheelAngle, 0, 0);
    _bike->ShowPosture({.Steering = steering * MaxSteerAngle, .FrontSpin = spin, .RearSpin = spin});
    _bike->Flag()->SetSpeed(speed);
    if (const Camera* camera = Camera::Main(); camera && _rider)
        _bike->GetBikeLights()->UpdateRemoteAndGarageBikeLights(camera->GetTransform(), true, speed);
}
}
