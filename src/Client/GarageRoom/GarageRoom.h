#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Garages/IGarageRoom.h"
#include "Client/Player/LobbyBikeModel.h"
#include "Client/Player/LobbyBikeSpawner.h"
#include "Client/UI/Garage/GarageMainWindow.h"

namespace Game
{
class DistrictsConfig;
class GaragesSystem;
class LobbyBikeController;
class LobbyCameraController;
class PlayerInGarageView;

enum class GarageCameraType
{
    Main, ///< behind the main window
    Bike, ///< behind the bike choice and what it opens
    Character,
    Computer,
    None,
};
DESCRIBE_ENUM(GarageCameraType, Main, Bike, Character, Computer, None)

/// One view of the room.
struct GarageCamera
{
    RECORD(GarageCamera)

    Ref<Engine::Camera> Camera;
    /// Where the turntable stands in the room.
    Vector3 BikeSpawnPosition;
    // These are shown and hidden while it has the focus.
    std::vector<Ref<SceneObject>> VisibleObjects;
    std::vector<Ref<SceneObject>> HiddenObjects;
};

struct GarageRoomParams
{
    Ref<IPlayer> Player;
    Ref<PlayerFactories> Factories;
    Ref<Game::GaragesSystem> GaragesSystem;
    Ref<Game::DistrictsConfig> DistrictsConfig;
    /// Without it the main window has no button for stunts.
    std::function<WindowLease<>()> OpenStuntShop;
    /// Without it the main window has no button for the events.
    std::function<WindowLease<>()> OpenEventsWindow;
};

/// The root of the garage's scene, which is loaded beside every world; see docs/garage.md. One use is one visit: it
/// shows the equipped bike, leads through the garage's windows and says where the player rides out.
class GarageRoom final : public ClientInitializableComponent<GarageRoomParams>, public IGarageRoom
{
    GAME_COMPONENT(GarageRoom, GarageRoomParams)

    Observable<SpawnBikeData> OnCloseGarage() const override { return _onCloseGarage; }
    Observable<int> OnBuyBike() const override { return _onBuyBike; }
    void SetShown(bool isShown) override;

    /// Leaves by an own garage, which the player chooses if there are several.
    void TryCloseGarage();
    /// Leaves for that place.
    void CloseGarage(SpawnBikeData spawnBikeData) { _onCloseGarage.Execute(spawnBikeData); }

private:
    void Init() override;
    void FocusOnObjectInGarage(GarageCameraType cameraType);
    void ShowEquippedBike();
    void ChangeCharacterModel();

    void ShowSharedGarageWindow();
    void ChangeBikeWindow();
    void PlayBikePurchaseAnimation();
    void FinishAnimationBikeUnlock();

    /// Furniture, lights and cameras: all that is seen.
    Ref<SceneObject> _interior;
    OrderedMap<GarageCameraType, GarageCamera> _garageCameras;
    Ref<Transform> _turntable;
    Ref<Transform> _bikeSpawnRoot;
    /// Degrees.
    float _startAngleBike = 0;
    std::vector<Ref<PlayerInGarageView>> _playerInGarageViews;
    PanelPointsInGarage _panelPoints;
    Ref<LobbyBikeController> _lobbyBikeController;
    Ref<LobbyCameraController> _lobbyCameraController;
    /// The bike's spin and the camera's move after a purchase.
    Ref<TweenAnimation> _purchaseTween;
    /// Switched on from a purchase until the player has confirmed it.
    Ref<SceneObject> _bikeUnlockEffects;

    LobbyBikeModel _lobbyBikeModel;
    LobbyBikeSpawner _spawner;
    GarageCameraType _currentGarageCameraType = GarageCameraType::None;
    WindowLease<> _garageMainWindow;
    DisposableGroup _mainWindowEvents;
    DisposableGroup _changeBikeWindow;
    DisposableGroup _exitWindow;
    ReactiveCommand<SpawnBikeData> _onCloseGarage;
    ReactiveCommand<int> _onBuyBike;
};
}
