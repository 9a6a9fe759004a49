#pragma once

#include "Client/Garages/Garage.h"
#include "Client/Graphics/GraphicsSettingsController.h"
#include "Client/UI/Windows/WindowLease.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game
{
class ActiveMissionObserver;
class BikeUiProvider;
class CustomRespawner;
class DistrictsConfig;
class EnvironmentView;
class GarageBuilding;
class IGarageRoom;
class IPlayer;
class ISectorLoading;
class MarkerPointTracker;
class WorldCamera;
struct ClientServices;

struct GaragesSystemParams
{
    const ClientServices* Client = nullptr;
    std::vector<Ref<GarageBuilding>> GarageBuildings;
    Ref<IPlayer> Player;
    Ref<IGarageRoom> GarageRoom;
    /// Begins a visit of the room, which lasts as long as the handle.
    std::function<Disposable()> InitGarageRoom;
    Ref<WorldCamera> CityCamera;
    Ref<Game::EnvironmentView> EnvironmentView;
    Ref<ISectorLoading> SectorManager;
    Ref<Game::DistrictsConfig> DistrictsConfig;
    Ref<Game::BikeUiProvider> BikeUiProvider;
    // What it asks of the riding display.
    std::function<void(bool isShown)> ShowDisplay;
    std::function<void(bool isShown)> ShowCurrency;
    Ref<Game::CustomRespawner> CustomRespawner;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
    Ref<Game::MarkerPointTracker> MarkerPointTracker;
};

/// The player's way between the city and the garage room; see docs/garage.md. It decides where the game begins, sets a
/// point before every garage, and sells those that the player lacks. Its streams can be followed before `Init`.
class GaragesSystem final : public Initializable<GaragesSystemParams>, public IGarageState
{
    INITIALIZABLE(GaragesSystem, GaragesSystemParams)

    /// True from the start, until the player is first in the city.
    const ReadOnlyProperty<bool>& IsGarageOpen() const override { return _isGarageOpen; }
    /// Takes the player out of the city, from wherever the bike is. Does nothing while the player is in the room.
    void OpenGarageRoom(bool sendAnalyticsLevelFinish);
    /// Stands the bike there, out of the room if need be. `CityLoadingWindowClosed` tells when the city is around it.
    void BringToCity(const SpawnBikeData& place);

    /// Fires once, when the player has a bike and it is decided where the game begins.
    Observable<> PlayerReady() const { return _playerReady; }
    /// The player has left the room, and the city is uncovered.
    Observable<> CityLoadingWindowClosed() const { return _cityLoadingWindowClosed; }
    /// Fires with the bike's id.
    Observable<int> OnBuyBike() const { return _onBuyBike; }

    /// Those that have a point, one for each code. The list only grows.
    const std::vector<Garage>& GaragesOnClient() const { return _garages; }
    /// One was added, or bought.
    Observable<> GaragesChanged() const { return _garagesChanged; }
    /// Null if it has no point. Holds until the next one is added.
    IGarage* GetGarageByCode(std::string_view code) const;
    bool IsPurchased(std::string_view code) const;
    /// The code of the garage that the player is at, or has last stopped at or left by; empty if there is none.
    const ReadOnlyProperty<std::string>& GarageOnPoint() const { return _garageOnPoint; }
    /// False without a bike.
    bool IsBikeStationary() const;

    /// While it says no, only the player's first garage gets a point.
    void SetCustomCheck(std::function<bool()> check) { _customCheck = std::move(check); }
    /// Adds the garages' points that are missing.
    void RestartSystem();
    /// Gives that garage its point whatever the check says, and tells where its building is; none if there is none.
    std::optional<Vector3> AddCustomGarage(std::string_view code);

    /// Shows the garage's room, or hides it while a stage takes over the picture.
    void ToggleGarageEnvironment(bool isOn) const;
    /// Shows or hides the city's display, mini-map and camera.
    void ToggleCityEnvironment(bool isOn) const;

private:
    void Init() override;
    void Start();
    void PlacePlayerAtStart();

    /// A world without one, such as a race track, has no way out of the room.
    bool OwnsAGarageHere() const;
    bool AddGarage(const GarageBuilding& building, int number);
    void ShowOwnership();
    void OnPointEntered(const std::string& code);
    void OnPointLeft();
    void Interact();
    void ShowEnterButton(bool isShown) const;

    void ShowPurchaseWindow();
    void PurchaseGarage(const std::string& code, Ref<SceneObject> loaderAnchor);
    void AskToGoBack();

    void OnCloseGarageRoom(const SpawnBikeData& exit);
    void PlaceBike(const SpawnBikeData& place) const;
    void EnterCity();
    void ShowLoading();
    void ShowLoadingAround(Transform& bike);
    std::string GarageCodeForAnalytics() const;

    ReactiveProperty<bool> _isGarageOpen{true};
    ReactiveProperty<std::string> _garageOnPoint;
    ReactiveCommand<> _playerReady;
    ReactiveCommand<> _cityLoadingWindowClosed;
    ReactiveCommand<> _garagesChanged;
    ReactiveCommand<int> _onBuyBike;

    std::vector<Garage> _garages;
    std::function<bool()> _customCheck;
    /// Runs while the bike is in a point and has not stopped yet.
    DisposableSlot _stopWatch;
    /// True from the stop in a point until the bike has left it.
    bool _isInteracting = false;
    bool _isInRoom = false;
    /// True from the way out of the room until the bike has left that garage's point.
    bool _isAtDoor = false;
    DisposableGroup _visit;
    DisposableGroup _question;
    DisposableGroup _loading;
    WindowLease<> _purchaseWindow;
};
}
