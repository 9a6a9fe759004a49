/*
 * Runs a visit to the garage: it turns the views on and off, puts a bike on the turntable and
 * leads from one window to the next. Init opens the main window, whose closing leads to
 * TryCloseGarage; that either fires OnCloseGarage at once or shows a map of the owned garages
 * first. The main, bike choice and exit windows each have a DisposableGroup that holds the window
 * with its subscriptions, so clearing the group ends both. The focused camera type is shared
 * state: it decides whether a change of the equipped bike is shown at once.
 */
#include "Client/GarageRoom/GarageRoom.h"

#include "Client/Garages/GaragesSystem.h"
#include "Client/Player/Character/PlayerInGarageView.h"
#include "Client/UI/Garage/ChangingBikeInGarageWindow.h"
#include "Client/UI/Garage/LobbyBikeController.h"
#include "Client/UI/Garage/LobbyCameraController.h"
#include "Client/UI/Garage/MapExitFromGarageWindow.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Rendering/Camera.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE(GarageCamera, FIELD(Camera), FIELD(BikeSpawnPosition), FIELD(VisibleObjects), FIELD(HiddenObjects));
DESCRIBE_TYPE(GarageRoom, Component, FIELD(_interior), FIELD(_garageCameras), FIELD(_turntable), FIELD(_bikeSpawnRoot),
              FIELD(_startAngleBike), FIELD(_playerInGarageViews), FIELD(_panelPoints), FIELD(_lobbyBikeController),
              FIELD(_lobbyCameraController), FIELD(_purchaseTween), FIELD(_bikeUnlockEffects));

namespace
{
SpawnBikeData ExitOf(IGarage& garage)
{
    return {garage.GaragePointData.Point, garage.GaragePointData.DirectionExit};
}

// Hidden objects get the opposite state, so they come back when the view loses the focus.
void SetFocused(const GarageCamera& view, bool isFocused)
{
    view.Camera->GetSceneObject().SetActive(isFocused);
    for (const Ref<SceneObject>& object : view.VisibleObjects)
        object->SetActive(isFocused);
    for (const Ref<SceneObject>& object : view.HiddenObjects)
        object->SetActive(!isFocused);
}
}

void GarageRoom::SetShown(bool isShown)
{
    _interior->SetActive(isShown);
}

void GarageRoom::Init()
{
    // First, as the end of a window would open the next.
    AtDispose([this] {
        _mainWindowEvents.Clear();
        _exitWindow.Clear();
        _changeBikeWindow.Clear();
        // Leaves the tween finished and the effects off, so the next visit does not begin in the
        // middle of a purchase.
        FinishAnimationBikeUnlock();
        FocusOnObjectInGarage(GarageCameraType::None);
    });
    // Must come before the subscription to EquippedBikeId. That property gives its current value
    // on subscribing, and the filter lets it through only while Main has the focus; otherwise the
    // turntable would start without a bike.
    FocusOnObjectInGarage(GarageCameraType::Main);
    _lobbyBikeModel.YRotation
        .Subscribe([this](float angle) { _turntable->SetRotation(Quaternion::FromEuler(0, angle, 0)); })
        .AddTo(Disposables());
    // The spawner and the bike controller have to be ready before the equipped bike is first
    // reported, as ShowEquippedBike uses both.
    _spawner
        .Init({.Factories = InputParams().Factories,
               .Player = InputParams().Player,
               .Anchor = _bikeSpawnRoot,
               .Camera = &_garageCameras.At(GarageCameraType::Bike).Camera->GetTransform()})
        .AddTo(Disposables());
    _lobbyBikeController->Init({&_lobbyBikeModel, &_spawner}).AddTo(Disposables());
    _lobbyCameraController->Init({}).AddTo(Disposables());

    const User& user = *Client().User;
    user.Bikes()
        .EquippedBikeId()
        .Filter([this] { return _currentGarageCameraType == GarageCameraType::Main; })
        .Subscribe([this] { ShowEquippedBike(); })
        .AddTo(Disposables());
    user.ProfileSettings().Gender().Subscribe([this] { ChangeCharacterModel(); }).AddTo(Disposables());
    ShowSharedGarageWindow();
}

void GarageRoom::FocusOnObjectInGarage(GarageCameraType cameraType)
{
    // The old view is switched off before the new one is switched on, so an object listed in both
    // ends up as the new view wants it. Asking for the same view twice also leaves it on.
    if (const GarageCamera* before = _garageCameras.Find(std::exchange(_currentGarageCameraType, cameraType)))
        SetFocused(*before, false);
    if (const GarageCamera* view = _garageCameras.Find(cameraType))
    {
        SetFocused(*view, true);
        _turntable->SetLocalPosition(view->BikeSpawnPosition);
    }
}

void GarageRoom::ShowEquippedBike()
{
    // Undoes any turning by the player, so the equipped bike is shown from the same angle each
    // time.
    _lobbyBikeController->SetAngle(_startAngleBike);
    _spawner.Spawn(Client().User->Bikes().EquippedBikeId().Value());
}

void GarageRoom::ChangeCharacterModel()
{
    const GenderType gender = Client().User->ProfileSettings().GetCurrentGender();
    for (const Ref<PlayerInGarageView>& figure : _playerInGarageViews)
        figure->GetSceneObject().SetActive(figure->GenderType() == gender);
}

void GarageRoom::ShowSharedGarageWindow()
{
    // Also called when the exit map is closed, so whatever is left of the previous main window
    // goes first.
    _mainWindowEvents.Clear();
    GarageMainWindowParams params{.OnShowChangeBikeWindow = [this] { ChangeBikeWindow(); },
                                  .PanelPoints = _panelPoints,
                                  .MainCameraInGarage = _garageCameras.At(GarageCameraType::Main).Camera};
    if (InputParams().OpenStuntShop)
        params.StuntClickedCallback = [this] { InputParams().OpenStuntShop().AddTo(_mainWindowEvents); };
    if (InputParams().OpenEventsWindow)
        params.EventsClickedCallback = [this] { InputParams().OpenEventsWindow().AddTo(_mainWindowEvents); };
    _garageMainWindow = Client().WindowManager->Show<GarageMainWindow>(std::move(params));
    // Waits in two steps: the window has to begin closing before its OnClosed counts, and only
    // then does TryCloseGarage run.
    const auto leaveOnceClosed = [this] {
        _garageMainWindow.OnClosed().Subscribe([this] { TryCloseGarage(); }).AddTo(_mainWindowEvents);
    };
    // A window that the end of the game takes away is never closing, and nobody rides out then.
    _garageMainWindow->State().When(WindowState::Closing).Subscribe(leaveOnceClosed).AddTo(_mainWindowEvents);
    _garageMainWindow.AddTo(_mainWindowEvents);
}

// The number of owned garages decides. With none the player is let out at the first garage in the
// list, or at a default place if the list is empty; with one they leave by it unasked; with two or
// more they choose on the map, and closing the map leads back to the main window.
void GarageRoom::TryCloseGarage()
{
    _exitWindow.Clear();
    const GaragesSystem& system = *InputParams().GaragesSystem;
    const std::vector<Garage>& all = system.GaragesOnClient();
    std::vector<Garage> owned;
    std::ranges::copy_if(all, std::back_inserter(owned), [&](IGarage& one) { return system.IsPurchased(one.Code); });
    if (owned.empty())
    {
        Log::Error("Not purchased garages on the user. The player is let out at the first garage of the world");
        return CloseGarage(all.empty() ? SpawnBikeData() : ExitOf(all.front()));
    }
    if (owned.size() == 1)
        return CloseGarage(ExitOf(owned.front()));

    _mainWindowEvents.Clear();
    const auto window =
        Client().WindowManager->Show<MapExitFromGarageWindow>({.PurchasedGarages = owned,
                                                               .SelectedCode = system.GarageOnPoint().Value(),
                                                               .DistrictsConfig = InputParams().DistrictsConfig});
    window->OnExitInCity().Subscribe([this](const SpawnBikeData& exit) { CloseGarage(exit); }).AddTo(_exitWindow);
    window->OnCloseWindow().Subscribe([this] { ShowSharedGarageWindow(); }).AddTo(_exitWindow);
    window.AddTo(_exitWindow);
}

void GarageRoom::ChangeBikeWindow()
{
    _changeBikeWindow.Clear();
    // Hidden and not closed, because closing the main window would lead to TryCloseGarage.
    _garageMainWindow->GetSceneObject().SetActive(false);
    FocusOnObjectInGarage(GarageCameraType::Bike);
    // Holds a Ref that is checked on each call instead of a bare this, as the window may report a
    // purchase after the room has gone.
    const auto reportPurchase = [room = Ref(this)](int bikeId) {
        if (room)
            room->_onBuyBike.Execute(bikeId);
    };
    const auto window = Client().WindowManager->Show<ChangingBikeInGarageWindow>(
        {_lobbyBikeController, _lobbyCameraController, reportPurchase});
    window.OnClosed()
        .Subscribe([this] {
            FocusOnObjectInGarage(GarageCameraType::Main);
            if (_garageMainWindow)
                _garageMainWindow->GetSceneObject().SetActive(true);
            // Puts the equipped bike back in place of one that was only looked at. It also catches
            // up with a bike equipped during the choice, which the filter in Init passed over.
            ShowEquippedBike();
        })
        .AddTo(_changeBikeWindow);
    // What follows reaches into the window itself, so an empty lease has to stop here.
    if (!window)
        return;
    window->SelectedModel().Subscribe([this](int bikeId) { _spawner.Spawn(bikeId); }).AddTo(_changeBikeWindow);
    window->OnBuyBike().Subscribe([this] { PlayBikePurchaseAnimation(); }).AddTo(_changeBikeWindow);
    window->OnConfirmPurchasedBike()
        .Subscribe([this] { _bikeUnlockEffects->SetActive(false); })
        .AddTo(_changeBikeWindow);
    // Added after its subscriptions, so clearing the group drops the OnClosed handler before the
    // window goes and the main view is not brought back by it.
    window.AddTo(_changeBikeWindow);
}

void GarageRoom::PlayBikePurchaseAnimation()
{
    // Has to come first, as it switches the effects off. A second purchase during the animation
    // thus starts from the finished pose.
    FinishAnimationBikeUnlock();
    _bikeUnlockEffects->SetActive(true);
    RestartSafe(_purchaseTween);
}

void GarageRoom::FinishAnimationBikeUnlock()
{
    // Completed and not just stopped, so that nothing is left halfway through its move.
    if (_purchaseTween->IsPlaying())
        _purchaseTween->Complete();
    _bikeUnlockEffects->SetActive(false);
}
}
