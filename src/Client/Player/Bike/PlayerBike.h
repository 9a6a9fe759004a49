#pragma once

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Scene/Asset.h"

namespace Game
{
class BikeCompositeSettings;
class CameraFollowTarget;
class Content;
class IPlayer;
class PlayerBikeView;
class User;

struct PlayerBikeParams
{
    /// In the content.
    int BikeID = 0;
    /// Without these two the bike has no upgrades.
    Ref<Game::User> User;
    const Game::Content* Content = nullptr;
};

/// The root of a bike's template. Initialised, it is ridden by this device's physics; it reads no input itself.
class PlayerBike final : public InitializableComponent<PlayerBikeParams>
{
    GAME_COMPONENT(PlayerBike, PlayerBikeParams)

    PlayerBike();
    ~PlayerBike() override;

    int Id() const { return InputParams().BikeID; }
    /// From the first `Init` on. After `Dispose` it still gives its last readings.
    BikePhysics& Physics() const { return *Ref(_physics.get()); }
    CameraFollowTarget& GetCameraFollowTarget() const { return *_cameraFollowTarget; }
    /// Without upgrades; a template has them too.
    BikeSettings BaseSettings() const;

protected:
    void Init() override;

private:
    BikeParts _parts;
    Ref<PlayerBikeView> _view;
    Ref<CameraFollowTarget> _cameraFollowTarget;

    std::unique_ptr<BikeCompositeSettings> _bikeSettings;
    std::unique_ptr<BikePhysics> _physics;
};

/// A flag of whichever bike the player has: `FollowBike(player, &BikePhysics::IsCrashed)`. Silent without a bike.
Observable<bool> FollowBike(const IPlayer& player, const ReadOnlyProperty<bool>& (BikePhysics::*flag)() const);

/// What the `Preset` address of a bike in the content names.
class BikePreset final : public Asset
{
    OBJECT_TYPE(BikePreset)

    Ref<PlayerBike> Bike;
};
}
