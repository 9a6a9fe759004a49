#pragma once

#include "Client/City/CitySpacialMap.h"
#include "Client/Player/OfflinePlayer.h"
#include "Client/Respawn/BikeCrashAutoResetter.h"
#include "Client/Respawn/CustomRespawner.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikeInputUi;
class BikePreset;
class BikeUiProvider;
class WorldCamera;

struct OfflineRideParams
{
    /// Where the ride starts, on the ground.
    Vector3 Position;
    Quaternion Rotation;
};

/// An offline player with the game's camera and controls, in "templates/yard/OfflineRide". It needs only ground.
class OfflineRide final : public InitializableComponent<OfflineRideParams>
{
    GAME_COMPONENT(OfflineRide, OfflineRideParams)

    /// Puts that bike with its rider where the one before was, or at the start.
    void ChangeBike(const BikePreset& preset);

    // These exist while it is initialised.
    OfflinePlayer& Player() { return _player.value(); }
    IBikeResetter& Resetter() { return _resetter; }
    BikePhysicsInputHandler& PhysicsInputHandler() const;
    BikeInputUi& Controls() const;
    WorldCamera& GetWorldCamera() const { return *_worldCamera; }

protected:
    void Init() override;

private:
    void RemoveBike();

    Ref<WorldCamera> _worldCamera;
    Ref<BikeUiProvider> _hud;
    Ref<Skidmarks> _skidmarks;

    /// Has no cells, but tells the views their size.
    CitySpacialMap _spacialMap;
    std::optional<OfflinePlayer> _player;
    CustomRespawner _respawner;
    BikeCrashAutoResetter _resetter;
    /// The parent of bike, rider and skins.
    Ref<SceneObject> _copies;
};
}
