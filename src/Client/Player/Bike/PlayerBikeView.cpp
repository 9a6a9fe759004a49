/*
 * Draws a bike between physics steps and dresses whichever skin it has. The end of a physics step
 * shifts two snapshots of the moving parts, and a frame blends them by the fraction of the step
 * that has passed, so the picture trails the physics by up to one step. When a skin arrives, its
 * paint, flag, cargo and relays are tied to that skin's `Disposables()` and end with it. A local
 * player's paint and cargo go out to the room from here, while a remote player's are read from its
 * network side.
 */
#include "Client/Player/Bike/PlayerBikeView.h"

#include "Client/Player/Bike/ICargoSystem.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/PlayerSync.h"
#include "Client/Player/Bike/Skin/BikeLights.h"
#include "Client/Player/Bike/Skin/EmoticonMesh.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkinCustomization.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserEmoticons.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(PlayerBikeView, PlayerViewCore, FIELD(_rotationRoot), FIELD(_frontWheelRotationRoot));

namespace
{
/// Ids in the content; 0 is the bike's own colour, and no flag.
struct Paint
{
    int Front = 0;
    int Middle = 0;
    int Rear = 0;
    int Flag = 0;
};

// A remote bike takes its paint from the look that came over the network, any other from the
// user's own customization. Where the player, the look, the user or the bike's entry is missing,
// all four ids are 0.
Paint PaintOf(const PlayerObjectParams& owner)
{
    // This is asked before the network type, so a bike without a player gets the plain paint even
    // if the world has a user.
    if (!owner.Player)
        return {};
    if (owner.NetworkType == NetworkType::Remote)
    {
        const Ref<NetworkPlayerCustomizationParams> look = owner.Player->CustomizationParams();
        return look ? Paint{look->ColorFrontId(), look->ColorMiddleId(), look->ColorRearId(), look->FlagId()} : Paint();
    }
    const auto* const own = owner.World.User ? owner.World.User->UserCustomization().FindBike(owner.BikeID) : nullptr;
    if (!own)
        return {};
    const auto [front, middle, rear] = own->SlotsColors;
    // A disabled flag reads as 0, the same as no flag, though the stored `FlagId` keeps its value.
    return {front, middle, rear, own->FlagDisabled ? 0 : own->FlagId};
}

// The type is read from another player's network data, so only these four values count; any other
// value gives false and shows no cargo.
bool IsPackage(DeliveryMissionPackageTypes type)
{
    using enum DeliveryMissionPackageTypes;
    return type == Food || type == Box || type == Documents || type == Special;
}
}

PlayerBikeView::Posture PlayerBikeView::Posture::Of(const BikePhysics& bike)
{
    return {bike.WheeleeVisualAngle(),
            {.Steering = bike.SteerAngle(),
             .FrontTravel = bike.FrontWheel().LocalPositionDelta(),
             .RearTravel = bike.RearWheel().LocalPositionDelta(),
             .FrontSpin = bike.FrontWheel().LocalRotation(),
             .RearSpin = bike.RearWheel().LocalRotation()}};
}

// A share of 0 gives this posture and 1 gives `next`: steering of 10 and 20 degrees at 0.25 gives
// 12.5. Spins are rotations and need `Slerp`. The wheel lift is left out because `UpdateVisual`
// blends it by itself, also for frames that do not pose the skin.
BikePosture PlayerBikeView::Posture::PartsTowards(const Posture& next, float share) const
{
    return {.Steering = Math::Lerp(Parts.Steering, next.Parts.Steering, share),
            .FrontTravel = Lerp(Parts.FrontTravel, next.Parts.FrontTravel, share),
            .RearTravel = Lerp(Parts.RearTravel, next.Parts.RearTravel, share),
            .FrontSpin = Slerp(Parts.FrontSpin, next.Parts.FrontSpin, share),
            .RearSpin = Slerp(Parts.RearSpin, next.Parts.RearSpin, share)};
}

void PlayerBikeView::Init()
{
    _cameraTransform = Owner().World.Camera;
    InputParams()
        .Physics->OnReset()
        .StartWith()
        .Subscribe([this] {
            // `StartWith` runs this at once too, so both snapshots are filled before a frame needs
            // them. After a reset both hold the same posture; otherwise the next frames would
            // sweep the parts from their old state to the new one.
            _stepBefore = _lastStep = Posture::Of(*InputParams().Physics);
            ShowWheelLift(_lastStep.WheelLift);
        })
        .AddTo(Disposables());
    // `std::exchange` returns the old last step while storing the new one, so after steps A, B and
    // C the pair is B and C.
    Streams::Every(Phase::PhysicsStepEnd)
        .Subscribe([this] { _stepBefore = std::exchange(_lastStep, Posture::Of(*InputParams().Physics)); })
        .AddTo(Disposables());
    // The base comes last because in a garage it asks for a skin straight away.
    PlayerViewCore::Init();
}

PlayerBikeSkinParams PlayerBikeView::GetSkinParams()
{
    return {.NetworkType = Owner().NetworkType, .Physics = InputParams().Physics};
}

void PlayerBikeView::OnSkinChanged(PlayerBikeSkin& skin)
{
    _stuntFinished.Follow(skin.StuntFinished());
    _inAirCalculatedTime.Follow(skin.InAirCalculatedTime());
    // This runs when the skin's `Disposables()` end, which may be after the view itself is gone,
    // hence the check of `self`. Without it the relays would stay tied to a skin that has been
    // handed back.
    Disposable::FromAction([self = Ref(this)] {
        if (!self)
            return;
        self->_stuntFinished.Unfollow();
        self->_inAirCalculatedTime.Unfollow();
    }).AddTo(skin.Disposables());

    FollowCustomization(skin);
    FollowCargo(skin);
}

void PlayerBikeView::UpdateVisual()
{
    const float share = Time::PhysicsStepFraction();
    // The lift is set before the early return below, because the rider hangs on these roots as
    // well and must tilt even when the bike has no skin or a remote bike skips its details.
    ShowWheelLift(Math::Lerp(_stepBefore.WheelLift, _lastStep.WheelLift, share));
    const bool isRemote = Owner().NetworkType == NetworkType::Remote;
    // The order matters: `_details` is asked only for a remote bike that has a skin. It gets the
    // position of the root's parent, which the lift does not turn.
    if (!IsShowing() || (isRemote && !_details.IsDue(_rotationRoot->Parent()->Position())))
        return;
    if (Owner().NetworkType != NetworkType::Garage) // there the skin is posed by whoever shows it
        Skin().Value()->ShowPosture(_stepBefore.PartsTowards(_lastStep, share));
    UpdateBikeLights();
}

// Negative degrees turn the rear root and positive ones the front root, while the other gets 0:
// -20 gives -20 and 0, and 15 gives 0 and 15. The two are therefore not tilted at the same time.
void PlayerBikeView::ShowWheelLift(float degrees) const
{
    // Bike and rider hang on these two, and all of that is placed anew after a write.
    const auto turn = [](Transform& root, float angle) {
        // For a turn about the right axis, X is the sine of half the angle, so it is 0 when the
        // root is level. A root that is still tilted gets one more write with 0 to bring it back,
        // and after that a level bike costs no writes.
        if (angle != 0 || root.LocalRotation().X != 0)
            root.SetLocalRotation(Quaternion::FromAngleAxis(angle, Vector3::Right));
    };
    turn(*_rotationRoot, std::min(degrees, 0.0f));
    turn(*_frontWheelRotationRoot, std::max(degrees, 0.0f));
}

// Needs a skin, which `UpdateVisual` has made sure of before it calls this.
void PlayerBikeView::UpdateBikeLights() const
{
    const Ref<BikeLights> lights = Skin().Value()->GetBikeLights();
    if (!lights || !_cameraTransform)
        return;
    const BikePhysics& bike = *InputParams().Physics;
    if (Owner().NetworkType == NetworkType::Local)
        return lights->UpdateLocalBikeLightsInCity(*_cameraTransform, bike);
    lights->UpdateRemoteAndGarageBikeLights(*_cameraTransform, Owner().NetworkType == NetworkType::Garage,
                                            bike.SignedSpeedKilometersPerHour());
}

// The callback holds the skin by reference. That is sound only because the subscription lies in
// the same skin's `Disposables()` and ends with it.
void PlayerBikeView::FollowCustomization(PlayerBikeSkin& skin) const
{
    const PlayerObjectParams& owner = Owner();
    Observable<> changed;
    if (owner.NetworkType != NetworkType::Remote)
        changed = owner.World.User ? owner.World.User->UserCustomization().Updated() : changed;
    else if (const auto look = owner.Player ? owner.Player->CustomizationParams() : nullptr)
        changed = look->CustomizationChanged().AsUnit();
    // `StartWith` paints the skin once right away, also when there is no user or look and so no
    // stream of changes.
    changed.StartWith().Subscribe([this, &skin] { UpdateSkinCustomization(skin); }).AddTo(skin.Disposables());
}

void PlayerBikeView::UpdateSkinCustomization(PlayerBikeSkin& skin) const
{
    const PlayerObjectParams& owner = Owner();
    const Paint paint = PaintOf(owner);
    // A bike that is only on show is none of the room's business.
    if (owner.Player && owner.NetworkType == NetworkType::Local)
        owner.Player->SyncCustomizationParams(owner.BikeID, paint.Front, paint.Middle, paint.Rear, paint.Flag);

    // An id that is not known counts as none, or the skin would keep what its last owner gave it.
    const PlayerBikeSkinCustomization painter(owner.World.Content, owner.BikeID);
    // Only this skin gets the 0; the ids sent to the room above go out as they were chosen.
    const auto known = [&](int colorId) { return painter.TryGetColor(colorId) ? colorId : 0; };
    painter.AskSetFrontBikePartsColor(known(paint.Front), skin);
    painter.AskSetMiddleBikePartsColor(known(paint.Middle), skin);
    painter.AskSetRearBikePartsColor(known(paint.Rear), skin);
    // A flag id that the content lacks is treated like no flag. The flag is then switched off
    // outright, since a reused skin may still carry one.
    if (owner.World.Content && owner.World.Content->CustomFlags.Contains(paint.Flag))
        painter.EnableAndSetBikeFlag(paint.Flag, skin);
    else
        PlayerBikeSkinCustomization::DisableFlag(skin);
}

// The local side only publishes its package and the remote side only shows what it receives. A
// garage bike, a bike without a player and a world without a cargo system do neither.
void PlayerBikeView::FollowCargo(PlayerBikeSkin& skin) const
{
    const PlayerObjectParams& owner = Owner();
    const Ref<ICargoSystem> cargo = owner.World.CargoSystem;
    if (!cargo || !owner.Player || owner.NetworkType == NetworkType::Garage)
        return;
    if (owner.NetworkType == NetworkType::Local)
    {
        // The package type is read when this runs, not when it is set up, so a network player that
        // is bound later gets the package of that moment.
        const auto publish = [cargo](NetworkPlayer& own) {
            own.SyncPlayerCargo().UpdatePlayerCargo(cargo->ActivePackageType().Value());
        };
        PlayerSync::PublishOnChange(*owner.Player, cargo->ActivePackageType().AsUnit(), publish)
            .AddTo(skin.Disposables());
        return;
    }

    // The slot is shared because the callback and the cleanup below both use it after this method
    // has returned.
    const auto shown = std::make_shared<DisposableSlot>();
    const auto changed = [](NetworkPlayer& other) { return other.SyncPlayerCargo().Changed(); };
    const auto show = [cargo, shown, &skin](NetworkPlayer& other) {
        // The old package goes before the type is looked at. A change from `Box` to `Food` thus
        // never shows both, and a change to a type that is no package leaves the container empty.
        shown->Clear();
        if (const DeliveryMissionPackageTypes type = other.SyncPlayerCargo().PackageType(); IsPackage(type))
            *shown = cargo->ShowCargo(type, skin.CargoContainer());
    };
    PlayerSync::ApplyNowAndOnChange(*owner.Player, changed, show).AddTo(skin.Disposables());
    // Ending the subscription alone would leave the last package in the container of a skin that
    // may go on to another bike.
    Disposable::FromAction([shown] { shown->Clear(); }).AddTo(skin.Disposables());
}

void PlayerBikeView::ShowEmoticon(const std::string& emoticonAddress) const
{
    // `Skin()` holds none while nothing is shown, so `IsShowing` has to be asked before its value
    // is used.
    const Ref<EmoticonMesh> display = IsShowing() ? Skin().Value()->GetEmoticonMesh() : nullptr;
    if (display && UserEmoticons().IsAvailable(emoticonAddress))
        display->Show(emoticonAddress);
}

// Without a skin the answer is 0, as the time is kept by the skin and not by the physics.
float PlayerBikeView::GetTimeInAir() const
{
    return IsShowing() ? Skin().Value()->GetTimeInAir() : 0;
}
}
