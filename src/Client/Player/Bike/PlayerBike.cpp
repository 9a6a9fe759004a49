#include "Client/Player/Bike/PlayerBike.h"

#include "Client/Player/Bike/CameraFollowTarget.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/LocalBikePhysics.h"
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Bike/Settings/BikeCompositeSettings.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"

namespace Game
{
DESCRIBE_TYPE(PlayerBike, Component, FIELD(_parts), FIELD(_view), FIELD(_cameraFollowTarget));
DESCRIBE_TYPE(BikePreset, Asset, FIELD(Bike));

PlayerBike::PlayerBike() = default;
PlayerBike::~PlayerBike() = default;

BikeSettings PlayerBike::BaseSettings() const
{
    BikeSettings settings = Ref(GetSceneObject().Find<BikePhysicsSettings>())->Values;
    settings.Derive(_parts.RearWheel->Circumference(), _parts.Transmission->MinGearRatio());
    return settings;
}

void PlayerBike::Init()
{
    Disposables().Clear();
    _parts.Body->SetDetectsCollisions(true);
    _parts.Body->SetKinematic(false);
    _bikeSettings =
        std::make_unique<BikeCompositeSettings>(InputParams().User, InputParams().Content, BaseSettings(), Id());
    _physics = std::make_unique<LocalBikePhysics>(_bikeSettings->Values(), _parts);
    Disposable::Of(_physics.get()).AddTo(Disposables());
    _view->Init({.Physics = _physics.get()}).AddTo(Disposables());

    _physics->UpdateManeuverability();
    _parts.FrontWheel->Init({NetworkType::Local}).AddTo(Disposables());
    _parts.RearWheel->Init({NetworkType::Local}).AddTo(Disposables());
    _parts.Transmission->Init({.Physics = _physics.get()}).AddTo(Disposables());
}

Observable<bool> FollowBike(const IPlayer& player, const ReadOnlyProperty<bool>& (BikePhysics::*flag)() const)
{
    return player.Bike().SwitchToLatest([flag](Ref<PlayerBike> bike) -> Observable<bool> {
        if (!bike)
            return {};
        return (bike->Physics().*flag)();
    });
}
}
