/*
 * Assembles a bike from its parts and gives it the physics that suits its network type: simulated
 * for the local player, following received data otherwise. `Init` creates settings and physics
 * first and then hands the physics to the transmission, the view and the skid marks. Stunts, clips
 * and emoticons are passed straight to the view.
 */
#include "Client/Player/Bike/PlayerBike.h"

#include "Client/Player/Bike/CameraFollowTarget.h"
#include "Client/Player/Bike/Effects/WheelSkid.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikeSlowMotionInAir.h"
#include "Client/Player/Bike/Physics/LocalBikePhysics.h"
#include "Client/Player/Bike/Physics/RemoteBikePhysics.h"
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Bike/Settings/BikeCompositeSettings.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
DESCRIBE_TYPE(PlayerBike, Component, FIELD(_parts), FIELD(_view), FIELD(_wheelSkid), FIELD(_characterAnchor),
              FIELD(_cameraFollowTarget));

PlayerBike::PlayerBike() = default;
PlayerBike::~PlayerBike() = default;

BikeSettings PlayerBike::BaseSettings() const
{
    // A copy, so that deriving values from the wheel and the gears leaves the stored component
    // unchanged.
    BikeSettings settings = Ref(GetSceneObject().Find<BikePhysicsSettings>())->Values;
    settings.Derive(_parts.RearWheel->Circumference(), _parts.Transmission->MinGearRatio());
    return settings;
}

BikeSpecs PlayerBike::SpecsWith(const BikeSkillSums& upgrades) const
{
    const BikeSettings settings = upgrades.AddedTo(BaseSettings());
    return {settings, _parts.Transmission->WheelRpmAfter(BikeSpecs::SecondsOfAcceleration, settings)};
}

std::unique_ptr<BikeCompositeSettings> PlayerBike::CreateBikeCompositeSettings() const
{
    const PlayerWorld& world = InputParams().Owner.World;
    // The user's upgrades are not another player's.
    const Ref<User> user = GetNetworkType() == NetworkType::Remote ? nullptr : world.User;
    // Without a user no upgrades are looked up. A garage bike does get the user, like the local
    // one.
    return std::make_unique<BikeCompositeSettings>(user, world.Content, BaseSettings(), Id());
}

void PlayerBike::Init()
{
    // A repeated `Init` first ends what the last one set up, since those subscriptions use the
    // physics that `CreatePhysics` is about to destroy.
    Disposables().Clear();
    const PlayerObjectParams& owner = InputParams().Owner;
    // Must come before the calls below, which take the raw pointer to the new physics.
    CreatePhysics();
    _parts.FrontWheel->Init({owner.NetworkType}).AddTo(Disposables());
    _parts.RearWheel->Init({owner.NetworkType}).AddTo(Disposables());
    _parts.Transmission->Init({.Physics = _physics.get()}).AddTo(Disposables());
    _view->Init({owner, InputParams().ViewSkinFactory, _physics.get()}).AddTo(Disposables());
    _wheelSkid
        ->Init({.LocalSkidmarks = owner.World.LocalSkidmarks,
                .NetworkSkidmarks = owner.World.NetworkSkidmarks,
                .Physics = _physics.get()})
        .AddTo(Disposables());
}

void PlayerBike::CreatePhysics()
{
    const bool isLocal = GetNetworkType() == NetworkType::Local;
    _parts.Body->SetDetectsCollisions(isLocal);
    // Only the local body is moved by forces and contacts; the others are placed from outside.
    _parts.Body->SetKinematic(!isLocal);
    _parts.Body->SetInterpolates(GetNetworkType() != NetworkType::Garage);

    // The old physics goes before the settings object it was built from is replaced.
    _physics.reset();
    _bikeSettings = CreateBikeCompositeSettings();
    if (isLocal)
    {
        auto physics = std::make_unique<LocalBikePhysics>(_bikeSettings->Values(), _parts);
        // The lambda keeps the slow motion alive until disposal, and the shared pointer keeps the
        // lambda copyable. Moving `physics` afterwards hands over ownership but not the object, so
        // the reference stays valid.
        AtDispose([slowMotion = std::make_shared<BikeSlowMotionInAir>(*physics)] { slowMotion->Dispose(); });
        _physics = std::move(physics);
    }
    else
        _physics = std::make_unique<RemoteBikePhysics>(_bikeSettings->Values(), _parts);
    Disposable::Of(_physics.get()).AddTo(Disposables());
    // `StartWith` makes the first update happen right away, so the physics need not wait for a
    // change in the settings.
    _bikeSettings->Changed().StartWith().Subscribe([this] { _physics->UpdateManeuverability(); }).AddTo(Disposables());
}

const ReadOnlyProperty<Ref<PlayerBikeSkin>>& PlayerBike::BikeSkin() const
{
    return _view->Skin();
}

void PlayerBike::SetStuntButton(int stuntButton) const
{
    _view->SetStuntButton(stuntButton);
}

void PlayerBike::InterruptStunt() const
{
    _view->InterruptStunt();
}

void PlayerBike::OverrideClips(const ClipsByName& clips) const
{
    _view->OverrideClips(clips);
}

void PlayerBike::ShowEmoticon(const std::string& emoticonAddress) const
{
    _view->ShowEmoticon(emoticonAddress);
}

// Follows one flag across changes of bike: when the player gets another, the old bike's flag is
// dropped for the new one's. Passing `&BikePhysics::IsRearWheelGrounded` works for local and
// remote bikes alike, because the call through the pointer is still virtual.
Observable<bool> FollowBike(const IPlayer& player, const ReadOnlyProperty<bool>& (BikePhysics::*flag)() const)
{
    return player.Bike().SwitchToLatest([flag](Ref<PlayerBike> bike) -> Observable<bool> {
        if (!bike)
            return {};
        return (bike->Physics().*flag)();
    });
}
}
