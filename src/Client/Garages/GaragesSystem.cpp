/*
 * Moves the player between the city and the garage room, and sells garages at their doors. Start
 * makes a ring for each allowed building and places the player once bike and character are ready.
 * Entering a ring starts a wait for the bike to stand still; Interact then shows the enter button,
 * the purchase window or a refusal. _isInRoom pairs OpenGarageRoom with OnCloseGarageRoom, so
 * neither runs twice in a row, and _garageOnPoint carries the current garage's code to the
 * purchase, the analytics and the exit map.
 */
#include "Client/Garages/GaragesSystem.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/CameraSystem/WorldCamera.h"
#include "Client/City/CityMarkers.h"
#include "Client/Environment/EnvironmentView.h"
#include "Client/Garages/BackToTheGarageWindow.h"
#include "Client/Garages/GaragePoint.h"
#include "Client/Garages/IGarageRoom.h"
#include "Client/Garages/PurchaseGarageWindow.h"
#include "Client/Markers/MarkerSystem.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Respawn/CustomRespawner.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Windows/CityLoadingWindow.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserGarages.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
constexpr const char* PointTemplate = "templates/garage/Point";

std::string FirstOwnedCode(const User& user)
{
    const auto& owned = user.Garages().AvailableGarages();
    return owned.Count() > 0 ? owned.begin()->Code : "";
}

bool Owns(const User& user, std::string_view code)
{
    return std::ranges::count(user.Garages().AvailableGarages(), code, &UserGarages::Garage::Code) > 0;
}

/// The first that has a price; null if none has.
const WebContent::GaragePriceSets* PriceSetOf(const WebContent::Garages& garage)
{
    // Sets with an empty price list are passed over.
    for (const WebContent::GaragePriceSets& priceSet : garage.GaragePriceSets)
        if (!priceSet.GaragePrices.empty())
            return &priceSet;
    return nullptr;
}
}

void GaragesSystem::Init()
{
    const Params& given = InputParams();
    given.GarageRoom->SetShown(false);
    given.GarageRoom->OnCloseGarage()
        .Subscribe([this](const SpawnBikeData& exit) { OnCloseGarageRoom(exit); })
        .AddTo(Disposables());
    given.GarageRoom->OnBuyBike().Subscribe([this](int bikeId) { _onBuyBike.Execute(bikeId); }).AddTo(Disposables());
    given.Client->User->Garages().Updated().Subscribe([this] { ShowOwnership(); }).AddTo(Disposables());

    // By the next frame the riding display has been set up.
    Streams::FrameTimer(1).Subscribe([this] { Start(); }).AddTo(Disposables());
    AtDispose([this] {
        _visit.Clear();
        _question.Clear();
        _loading.Clear();
        _stopWatch.Clear();
        _garages.clear();
        // Without this, a later use would take the player to be inside already, and OpenGarageRoom
        // would do nothing.
        _isInRoom = false;
    });
}

void GaragesSystem::Start()
{
    BikeInputUi& controls = InputParams().BikeUiProvider->BikeInputUi();
    controls.EnterInGarageButtonPressed().Subscribe([this] { OpenGarageRoom(true); }).AddTo(Disposables());
    // Fills _garages, which PlacePlayerAtStart needs to decide between the room and the city.
    RestartSystem();
    // The garages just added have already fired their changes, so StartWith makes the check run
    // once at the start. First then ends the wait, so the way back is offered a single time,
    // whether the garage is owned now or bought later.
    GaragesChanged()
        .StartWith()
        .First([this] { return OwnsAGarageHere(); })
        .Subscribe([this, &controls] { controls.OfferBackToGarage([this] { AskToGoBack(); }).AddTo(Disposables()); })
        .AddTo(Disposables());
    InputParams()
        .Player->WaitUntilBikeAndCharacterReady()
        .Subscribe([this] { PlacePlayerAtStart(); })
        .AddTo(Disposables());
}

// An owner of a garage here starts in the room. Whoever owns none at all is moved to a tutorial
// spawn point, and whoever owns garages only elsewhere stays where they are; both of these enter
// the city. _playerReady fires after each of the three.
void GaragesSystem::PlacePlayerAtStart()
{
    const Params& given = InputParams();
    if (OwnsAGarageHere())
        OpenGarageRoom(false);
    else
    {
        if (given.Client->User->Garages().AvailableGarages().Count() == 0)
            given.CustomRespawner->RespawnToSpawnPointOfType(CustomRespawner::PointType::Tutorial, "",
                                                             given.Player->WorldPosition());
        EnterCity();
    }
    _playerReady.Execute();
}

// The points

bool GaragesSystem::OwnsAGarageHere() const
{
    // Looks only at garages added in this world, so owning one elsewhere gives false.
    return std::ranges::any_of(_garages, [this](IGarage& garage) { return IsPurchased(garage.Code); });
}

// The pointer leads into _garages and may dangle once another garage is added, so use it at once
// and don't keep it.
IGarage* GaragesSystem::GetGarageByCode(std::string_view code) const
{
    const auto found = std::ranges::find(_garages, code, &Garage::Code);
    return found == _garages.end() ? nullptr : &*found;
}

bool GaragesSystem::IsPurchased(std::string_view code) const
{
    // Answers false as long as the system has no client.
    return InputParams().Client && Owns(*InputParams().Client->User, code);
}

void GaragesSystem::RestartSystem()
{
    const bool isAllowed = !_customCheck || _customCheck();
    const std::string firstCode = FirstOwnedCode(*InputParams().Client->User);
    int number = 0;
    // The number goes up for skipped buildings too, so it stays the building's place in the list:
    // if only the third is allowed, it gets 3 and not 1. Running this again is fine, as AddGarage
    // passes over garages that are already there.
    for (const Ref<GarageBuilding>& building : InputParams().GarageBuildings)
        if (++number; isAllowed || building->Code() == firstCode)
            AddGarage(*building, number);
}

// Gives the building's position even if its garage was there before, because AddGarage reports
// success for that too. The result is empty if no building has the code or the content has no
// record of it.
std::optional<Vector3> GaragesSystem::AddCustomGarage(std::string_view code)
{
    for (const Ref<GarageBuilding>& building : InputParams().GarageBuildings)
        if (building && building->Code() == code && AddGarage(*building, 0))
            return building->GetTransform().Position();
    return std::nullopt;
}

bool GaragesSystem::AddGarage(const GarageBuilding& building, int number)
{
    const ClientServices& client = *InputParams().Client;
    const std::string& code = building.Code();
    const WebContent::Garages* record = client.Content->Garages.Find(code);
    // True means that the garage is known, not that it is new. A second ring is never made for the
    // same code.
    if (!record || GetGarageByCode(code))
        return record != nullptr;

    const GaragePointData door{building.EntryInGaragePoint(), building.DirectionExit()};
    GaragePoint& point = client.TemplatePool->Get(Catalogue::Get<GaragePoint>(PointTemplate), door);
    point.ChangeStatePoint(IsPurchased(code), code);
    // Without SkipCurrent the new ring would report at once that nobody is inside, and OnPointLeft
    // would clear the code that OnCloseGarageRoom sets just before RestartSystem.
    point.OnBikeState()
        .SkipCurrent()
        .Subscribe([this, code](bool isInside) { isInside ? OnPointEntered(code) : OnPointLeft(); })
        .AddTo(Disposables());
    point.AddTo(Disposables());

    const WebContent::GaragePriceSets* priceSet = PriceSetOf(*record);
    const RewardMoney price = priceSet ? PriceOf(priceSet->GaragePrices).front() : RewardMoney();
    _garages.push_back({code, number, price.Code, price.Amount, door, &point});
    _garagesChanged.Execute();
    return true;
}

void GaragesSystem::ShowOwnership()
{
    for (IGarage& garage : _garages)
        garage.GaragePoint->ChangeStatePoint(IsPurchased(garage.Code), garage.Code);
    // Also when the answer has come too late for the purchase flow.
    if (IsPurchased(_garageOnPoint.Value()))
    {
        _purchaseWindow.Close();
        // The bike may still be standing in the ring after the purchase, so the button appears
        // without leaving and entering again.
        ShowEnterButton(_isInteracting && !InputParams().ActiveMissionObserver->HasActiveMission());
    }
    // Fires although the list itself is unchanged, so that the wait in Start notices a first
    // purchase.
    _garagesChanged.Execute();
}

bool GaragesSystem::IsBikeStationary() const
{
    const Ref<BikePhysics> bike = InputParams().Player->BikePhysicsProvider().Value();
    // Without a bike the answer is false, so the wait in OnPointEntered goes on.
    return bike && !bike->IsMoving().Value();
}

void GaragesSystem::OnPointEntered(const std::string& code)
{
    _isInteracting = false;
    _garageOnPoint.SetValue(code);
    // Checked on every frame until the bike stands still, so riding through a ring opens nothing.
    _stopWatch = Streams::EveryFrame().First([this] { return IsBikeStationary(); }).Subscribe([this] { Interact(); });
}

void GaragesSystem::OnPointLeft()
{
    // The code is kept if the rider has stopped there and cleared if they only rode through. After
    // a stop at garage A, A remains the one that the analytics and the exit map use.
    if (!std::exchange(_isInteracting, false))
        _garageOnPoint.SetValue("");
    _isAtDoor = false;
    _stopWatch.Clear();
    ShowEnterButton(false);
}

void GaragesSystem::Interact()
{
    _isInteracting = true;
    const ActiveMissionObserver& missions = *InputParams().ActiveMissionObserver;
    if (missions.HasActiveMission())
    {
        // Whoever rides out in the midst of an event has not asked to come in.
        if (!_isAtDoor)
            GetNotificationWindow()->InfoNotifier(missions.RefusalPhrase());
    }
    else if (IsPurchased(_garageOnPoint.Value()))
        ShowEnterButton(true);
    else
        ShowPurchaseWindow();
}

void GaragesSystem::ShowEnterButton(bool isShown) const
{
    InputParams().BikeUiProvider->BikeInputUi().SetEnterInGarageButtonEnabled(isShown);
}

// The two questions that are asked in the city

void GaragesSystem::ShowPurchaseWindow()
{
    const Params& given = InputParams();
    // A copy, so that the purchase still concerns this garage if the rider's current one changes.
    const std::string code = _garageOnPoint.Value();
    // Comes before the currency is hidden, as the closing of an earlier purchase window could show
    // it again.
    _question.Clear();
    given.ShowCurrency(false);
    _purchaseWindow = given.Client->WindowManager
                          ->Show<PurchaseGarageWindow>(
                              {.GaragesOnClient = _garages,
                               .Garage = *GetGarageByCode(code),
                               .DistrictsConfig = given.DistrictsConfig,
                               .OnPurchase = [this, code](Ref<SceneObject> button) { PurchaseGarage(code, button); }})
                          .AddTo(_question);
    _purchaseWindow.OnClosed().Subscribe([show = given.ShowCurrency] { show(true); }).AddTo(_question);
}

void GaragesSystem::PurchaseGarage(const std::string& code, Ref<SceneObject> loaderAnchor)
{
    const ClientServices& client = *InputParams().Client;
    // Chosen as in AddGarage, so the set that is bought is the one whose first price was listed.
    // Without any price the id is 0 and the price is empty.
    const WebContent::GaragePriceSets* priceSet = PriceSetOf(client.Content->Garages.At(code));
    const int priceSetId = priceSet ? priceSet->Id : 0;
    // The functions below run later, so they hold copies of the user, the code and the set's id.
    const Ref<User> user = client.User;
    client.PurchaseFlow
        ->Buy({.Price = priceSet ? PriceOf(priceSet->GaragePrices) : Price(),
               .Call = [=] { return user->Garages().BuyGarage(code, priceSetId, {"garage_purchase", code}); },
               .IsDone = [=] { return Owns(*user, code); },
               .LoaderAnchor = loaderAnchor,
               .Celebrate = [] { GetNotificationWindow()->SmallWithIconNotifier("garage_buy_purchased_text"); }})
        .AddTo(_question);
}

// A mission that is already running does not take the question away, as SkipCurrent passes over
// the present state; only one that begins while the question is open does.
void GaragesSystem::AskToGoBack()
{
    const Params& given = InputParams();
    _question.Clear();
    given.Client->WindowManager->Show<BackToTheGarageWindow>({given.ActiveMissionObserver})
        .AddTo(_question)
        ->EnterInGarage()
        .Subscribe([this] {
            InputParams().MarkerPointTracker->ClearTrack();
            OpenGarageRoom(false);
        })
        .AddTo(_question);
    // A race that begins takes the bike to its grid; the answer would take it from there.
    given.ActiveMissionObserver->HasActiveMissionReactive()
        .SkipCurrent()
        .When(true)
        .Subscribe([this] { _question.Clear(); })
        .AddTo(_question);
}

// In and out

void GaragesSystem::OpenGarageRoom(bool sendAnalyticsLevelFinish)
{
    // A second request during a visit changes nothing, so there is one room in _visit at a time.
    if (std::exchange(_isInRoom, true))
        return;
    const Params& given = InputParams();
    if (sendAnalyticsLevelFinish)
        given.Client->Analytics->SendLevelFinish(GarageCodeForAnalytics());
    // No question or loading window from the city may stay open over the room.
    _question.Clear();
    _loading.Clear();

    ShowEnterButton(false);
    // Lifted again by AllowInput in OnCloseGarageRoom.
    given.BikeUiProvider->PhysicsInputHandler().BlockInput();
    given.Player->SetActive(false);
    ToggleCityEnvironment(false);
    given.EnvironmentView->GetSceneObject().SetActive(false);
    ToggleGarageEnvironment(true);
    given.Player->SetUserActiveState(UserActiveState::InGarage);
    _isGarageOpen.SetValue(true);

    // What has come within reach on the ride gets its badge.
    given.Client->MarkerSystem->Dump();
    given.Client->MarkerSystem->Parse();
    // Last, when the city is already dark and the interior is on. Clearing _visit ends this use of
    // the room.
    given.InitGarageRoom().AddTo(_visit);
}

void GaragesSystem::BringToCity(const SpawnBikeData& place)
{
    // From the room the whole way out is needed. In the city it is enough to move the bike, as the
    // display and the camera are already on.
    if (_isInRoom)
        return OnCloseGarageRoom(place);
    _question.Clear();
    ShowEnterButton(false);
    PlaceBike(place);
    ShowLoading();
}

void GaragesSystem::OnCloseGarageRoom(const SpawnBikeData& exit)
{
    // Ignores an exit that is reported when nobody is inside, such as a second one from the same
    // visit.
    if (!std::exchange(_isInRoom, false))
        return;
    const Params& given = InputParams();
    _visit.Clear();
    // The room goes dark before the city is lit, the reverse of the way in, so the two are not
    // shown together.
    ToggleGarageEnvironment(false);
    given.EnvironmentView->GetSceneObject().SetActive(true);
    ToggleCityEnvironment(true);

    // An exit is only a place, so the garage is found by distance: 2 units from A and 300 from B
    // gives A. EnterCity reads the code for its analytics, so it has to be set before that.
    const auto nearest = std::ranges::min_element(
        _garages, {}, [&](IGarage& garage) { return Distance(garage.GaragePointData.Point, exit.Point); });
    _garageOnPoint.SetValue(nearest == _garages.end() ? "" : nearest->Code);
    // Set before the bike is placed, because it will stand in the ring and Interact must know that
    // it came from inside.
    _isAtDoor = true;
    given.Player->SetActive(true);
    PlaceBike(exit);
    given.BikeUiProvider->PhysicsInputHandler().AllowInput();
    EnterCity();
    // The check for allowed garages may answer differently after the visit. Garages that are now
    // allowed are added, and none is removed.
    RestartSystem();
    ShowLoading();
}

void GaragesSystem::PlaceBike(const SpawnBikeData& place) const
{
    InputParams().CustomRespawner->Respawn(place.Point, Quaternion::LookRotation(place.Direction), "");
}

void GaragesSystem::EnterCity()
{
    _isGarageOpen.SetValue(false);
    InputParams().Player->SetUserActiveState(UserActiveState::InCity);
    InputParams().Client->Analytics->SendLevelStart(GarageCodeForAnalytics());
}

void GaragesSystem::ShowLoading()
{
    // There may be no bike yet after a respawn, so the window waits for one. The wait is kept in
    // _loading, so entering the garage cancels it too.
    _loading.Clear();
    InputParams()
        .Player->Bike()
        .First([](Ref<PlayerBike> bike) { return bike != nullptr; })
        .Subscribe([this](Ref<PlayerBike> bike) { ShowLoadingAround(bike->GetTransform()); })
        .AddTo(_loading);
}

void GaragesSystem::ShowLoadingAround(Transform& bike)
{
    const Params& given = InputParams();
    const WindowLease<> window =
        given.Client->WindowManager->Show<CityLoadingWindow>({given.SectorManager, &bike, given.EnvironmentView});
    // Before the window, so that one that is taken away reports nothing.
    window.OnClosed()
        .Subscribe([this] {
            InputParams().Client->Analytics->SendTechnical("step_name_12_tech_cityloading_finish");
            _cityLoadingWindowClosed.Execute();
        })
        .AddTo(_loading);
    window.AddTo(_loading);
}

void GaragesSystem::ToggleGarageEnvironment(bool isOn) const
{
    InputParams().GarageRoom->SetShown(isOn);
}

void GaragesSystem::ToggleCityEnvironment(bool isOn) const
{
    InputParams().ShowDisplay(isOn);
    InputParams().CityCamera->GetSceneObject().SetActive(isOn);
}

std::string GaragesSystem::GarageCodeForAnalytics() const
{
    // Falls back to the first owned garage if the rider is at none; the result is empty if they
    // own none either.
    return _garageOnPoint.Value().empty() ? FirstOwnedCode(*InputParams().Client->User) : _garageOnPoint.Value();
}
}
