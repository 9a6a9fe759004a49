/*
 * Gives the steps of the tutorial their common tools: reports, waits, pointers, hints and guards
 * over the bike, the map and the time. What is shown or blocked comes back as a handle, and ending
 * the handle undoes it, so a step gathers handles in a group and lets them go together. Waits look
 * at the state of the windows and the world until a condition holds. GuidedAccept builds on
 * GuidedPress, which builds on ShowUIPointer. One pointer and one hint view are shared by all
 * callers, so a new one replaces the one before.
 */
#include "Client/Tutorial/TutorialGuide.h"

#include "Analytics/IAnalytics.h"
#include "Client/Garages/GaragesSystem.h"
#include "Client/Missions/Delivery/DeliveryMissionsSystem.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Missions/MissionsController.h"
#include "Client/Missions/Offer/AcceptMissionWindow.h"
#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Respawn/CustomRespawner.h"
#include "Client/Stunts/Checks/StuntCheckModel.h"
#include "Client/Stunts/Views/StuntControlView.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/Tutorial/Windows/TutorialHintWindow.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Hud/GarageUiProvider.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Windows/CityLoadingWindow.h"
#include "Engine/Base/Text.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Tasks/Waits.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
// Takes the second part of a step's name: "306_05_gasbtn" splits into 306, 05 and gasbtn, which
// gives 5. A name without an underscore, or with no number after it, throws.
int NumberIn(std::string_view step)
{
    return std::stoi(Text::Split(step, '_').at(1));
}

/// The text that the player's settings keep for a step that was not skipped.
constexpr const char* NotSkipped = "True";

/// None in a window that fills the screen.
TutorialTarget PanelOf(const WindowLease<>& dialog)
{
    // Without a window or a child of that name the target has no place.
    SceneObject* const panel = dialog ? dialog->GetSceneObject().FindChild("Panel") : nullptr;
    return TutorialTarget(panel ? Ref(&UiRect::Of(*panel)) : nullptr);
}
}

void TutorialGuide::Dispose()
{
    // The pointer is not among the disposables, so it needs a call of its own.
    HideUIPointer();
    _disposables.Clear();
}

TutorialGate& TutorialGuide::Gate() const
{
    return *Client().Tutorial;
}

// Reports

void TutorialGuide::SendTutorial(std::string_view step, bool isSkipped) const
{
    Client().Analytics->SendTutorial(std::string(step), NumberIn(step), isSkipped ? "1" : "0");
}

void TutorialGuide::AddSentAnalyticsTutorialStep(std::string_view step) const
{
    // HasSentAnalyticsTutorialStep compares name, number and this text together, so both methods
    // have to build them alike.
    Client().User->Settings().AddSentAnalyticsTutorialStep(std::string(step), NumberIn(step), NotSkipped);
}

bool TutorialGuide::HasSentAnalyticsTutorialStep(std::string_view step) const
{
    const AnalyticsTutorialStep sent{std::string(step), NumberIn(step), NotSkipped};
    return std::ranges::count(Client().User->Settings().GetSentAnalyticsTutorialSteps(), sent) > 0;
}

void TutorialGuide::TryDropLockConnection() const
{
    const Ref<RealtimeClient> room = Client().RealtimeClient;
    // Without a room, or with one that does not keep other players out, there is nothing to drop
    // and no reason to reconnect.
    if (!room || !room->IsOtherPlayersSpawnBlocked())
        return;
    room->DropConnectionLock();
    // Reconnects with a copy of the room's own connect info.
    room->Reconnect(ConnectInfo(room->GetConnectInfo()));
}

// Waits

Ref<Window> TutorialGuide::FindOpenWindow(std::string_view name) const
{
    // While the menu is shown no window counts as open, so waits and pointers built on this hold
    // back until it closes.
    if (IsMenuShown())
        return nullptr;
    const IWindowManager& windows = *Client().WindowManager;
    // The modal window is asked first, as it lies over the full-screen one. A window that is on
    // top but not in the Shown state is passed over.
    for (const Ref<Window>& top : {windows.TopModalWindow().Value(), windows.TopFullScreenWindow().Value()})
        if (top && top->WindowName() == name && top->State().Value() == WindowState::Shown)
            return top;
    return nullptr;
}

Task<> TutorialGuide::WaitForWindow(std::string_view name) const
{
    // Keeps only a view of the name, so its characters must live until the wait ends.
    const Task<> opening = WaitUntil([this, name] { return static_cast<bool>(FindOpenWindow(name)); });
    co_await opening;
}

WindowLease<AcceptMissionWindow> TutorialGuide::FindOffer(MissionType type) const
{
    const auto offer = OpenWindow<AcceptMissionWindow>();
    // An offer of another type gives an empty lease, just as no offer does.
    return offer && offer->MissionType() == type ? offer : WindowLease<AcceptMissionWindow>();
}

Task<> TutorialGuide::WaitForOffer(MissionType type) const
{
    const Task<> offering = WaitUntil([this, type] { return static_cast<bool>(FindOffer(type)); });
    co_await offering;
}

Task<> TutorialGuide::WaitForAllWindowClosed() const
{
    const Ref<IWindowManager> windows = Client().WindowManager;
    const Task<> closing =
        WaitUntil([windows] { return !windows->TopModalWindow().Value() && !windows->TopFullScreenWindow().Value(); });
    co_await closing;
}

Task<> TutorialGuide::WaitForPlayerReady() const
{
    const Task<> arrival = WaitUntil([this] { return IsPlayerReady(); });
    co_await arrival;
    // The window that loads the city comes with the bike, but whoever heard of the bike first is here before it.
    co_await NextFrame();
    const Task<> loading = WaitUntil([this] { return IsPlayerReady(); });
    co_await loading;
}

bool TutorialGuide::IsPlayerReady() const
{
    // Ready means that there is a bike, that the garage is not open and that the window loading
    // the city is not on top.
    const Ref<Window> top = Client().WindowManager->TopFullScreenWindow().Value();
    return _world.Player->Bike().Value() && !IsGarageOpen() &&
           !(top && top->WindowName() == CityLoadingWindow::Desc.Name);
}

bool TutorialGuide::IsGarageOpen() const
{
    return _world.Garages->IsGarageOpen().Value();
}

bool TutorialGuide::IsMenuShown() const
{
    // The street and the garage each have a HUD with its own menu.
    return _world.Hud->SettingsUiProvider().IsMenuShown().Value() ||
           _world.GarageHud->SettingsUiProvider().IsMenuShown().Value();
}

bool TutorialGuide::IsAnyMissionActive() const
{
    return _world.Missions->IsAnyMissionActive();
}

// Pointers

WindowLease<TutorialUIPointerWindow> TutorialGuide::ShowUIPointer(TutorialUIPointerWindowParams pointer)
{
    // At most one pointer exists. Whoever still holds the earlier one loses it here, which
    // GuidedPress notices as a pointer that has gone.
    HideUIPointer();
    _pointer = Client().WindowManager->Show<TutorialUIPointerWindow>(std::move(pointer));
    // The shade of the pointer shall not lie over the text that explains it.
    if (_pointer && _hintWindow)
        _hintWindow->SetSortingLayer(_pointer->SortingLayer() + 1);
    return _pointer;
}

void TutorialGuide::HideUIPointer()
{
    if (_pointer)
        _pointer->Dispose();
}

Observable<> TutorialGuide::Pointing(TutorialUIPointerWindowParams pointer)
{
    // Nothing appears until somebody subscribes, and the pointer goes when the subscription ends.
    // That lets SwitchToLatest exchange one pointer for the next.
    return Streams::Defer([this, pointer] {
        const auto shown = ShowUIPointer(pointer);
        return Observable<>(_silence).Finally([shown] {
            if (shown)
                shown->Dispose();
        });
    });
}

Disposable TutorialGuide::PointAtControl(const TutorialTarget& control, bool leavesOnlyThat)
{
    // Any window on top hides the pointer, and it comes back once the player is in the city with
    // no window and no menu.
    const auto isFree = [this] {
        return IsPlayerReady() && !IsMenuShown() && !Client().WindowManager->TopWindow().Value();
    };
    const auto point = [this, control, leavesOnlyThat](bool isInUse) {
        return isInUse ? Pointing({.Target = PlaceOf(control),
                                   .Pointer = PointerTypes::Circle,
                                   .LeavesOnlyTarget = leavesOnlyThat})
                       : Streams::Never();
    };
    return Streams::Watch(isFree).SwitchToLatest(point).Subscribe([] {});
}

// Points at the target and waits for a click on it, then reports the step and presses the target
// itself. True means that the press went through, false that the pointer or the window went away
// first.
Task<bool> TutorialGuide::GuidedPress(WindowLease<> window, TutorialTarget target, const char* step,
                                      TutorialTarget subject, Sides arrowSide)
{
    // A target without a place cannot be pointed at, so its step is reported and pressed straight
    // away.
    if (target.Place())
    {
        DisposableGroup showing;
        // The rest of the interface is blocked meanwhile. Without a subject of its own the pointer
        // gets the window's panel.
        const auto pointer = ShowUIPointer({.Target = PlaceOf(target),
                                            .Subject = PlaceOf(subject.Place() ? subject : PanelOf(window)),
                                            .Pointer = PointerTypes::Focus,
                                            .BlockUI = true,
                                            .ArrowSide = arrowSide})
                                 .AddTo(showing);
        // Shared, because the click's subscription writes it and the wait reads a copy of the
        // pointer to it.
        const auto isPressed = std::make_shared<bool>();
        if (pointer)
            pointer->Clicked().Subscribe([isPressed] { *isPressed = true; }).AddTo(showing);
        // Also ends without a click if the pointer could not be shown, was replaced or lost its
        // window, so that nobody waits for a click that cannot come.
        const Task<> press = WaitUntil([=] { return *isPressed || !pointer || !window; });
        co_await press;
        if (!*isPressed)
        {
            showing.Clear();
            // Lets a frame pass before giving up, so that a caller that tries again in a loop does
            // not do so within the same frame.
            co_await NextFrame();
            co_return false;
        }
    }
    // Report and animation come before the press, which may close the window that holds the
    // button.
    SendTutorial(step);
    if (target.Place())
        if (auto* const button = target.Place()->GetSceneObject().Find<ButtonAnimation>())
            button->ShowPress();
    target.Press();
    co_return true;
}

Task<> TutorialGuide::GuidedAccept(MissionType type, std::function<bool()> hasBegun, const char* step)
{
    // Starts over if the offer is closed without being accepted, and returns at once if the
    // mission has begun before the call.
    while (!hasBegun())
    {
        // Either wait may have ended, and the offer may be gone again, so it is looked up anew
        // below.
        co_await FirstOf(WaitForOffer(type), WaitUntil(hasBegun));
        if (const auto offer = FindOffer(type))
        {
            DisposableSlot block;
            // The bike stands still only while the offer is open. The block ends with this scope,
            // before the frames are waited for.
            block = BlockBike();
            co_await GuidedPress(offer, offer->TutorialAcceptTarget(), step);
        }
        // The mission begins once its window has answered.
        co_await DelayFrames(2);
    }
}

// Texts

Disposable TutorialGuide::ShowHintView(std::string message, std::vector<std::string_view> keys)
{
    // A new hint takes the place of the old one, so the handle of an earlier hint may refer to a
    // window that has already gone.
    if (_hintWindow)
        _hintWindow->Dispose();
    _hintWindow = Client().WindowManager->Show<TutorialHintWindow>({std::move(message), std::move(keys)});
    _hintWindow.AddTo(_disposables);
    return _hintWindow ? _hintWindow->AsDisposable() : Disposable();
}

Task<> TutorialGuide::ShowHintWindowAutoClose(std::string message, std::vector<std::string_view> keys)
{
    // Hints of this kind follow one another: a second call waits until the first window has
    // closed. They are kept apart from the hint view, so neither replaces the other.
    const Task<> others = WaitUntil([this] { return !_ownHint; });
    co_await others;
    _ownHint =
        Client()
            .WindowManager
            ->Show<TutorialHintWindow>({.Message = std::move(message), .Keys = std::move(keys), .AutoHide = true})
            .AddTo(_disposables);
    // The menu opens where it stands.
    DisposableSlot makingRoom;
    // Hides the hint instead of closing it, so it is back when the menu closes. The slot ends this
    // watch together with the coroutine.
    makingRoom = Streams::Watch([this] { return IsMenuShown(); }).Subscribe([shown = _ownHint](bool isCovered) {
        if (shown)
            shown->SetVisible(!isCovered);
    });
    // The task ends when the window has gone, which makes the call something a step can wait for.
    const Task<> reading = WaitUntil([shown = _ownHint] { return !shown; });
    co_await reading;
}

// Guards

Disposable TutorialGuide::ShowGPSArrow(std::string code, Vector3 position) const
{
    // The lambdas below keep the tracker and the gate by value, as they run long after this call
    // has returned.
    const Ref<MarkerPointTracker> tracker = _world.Tracker;
    const Ref<TutorialGate> gate = &Gate();
    const auto track = [=] {
        tracker->TryTrackCode(code, position);
        gate->ForceMapRedraw();
    };
    // A mission that has begun here is tracked under the same code.
    const auto clear = [=, missions = _world.Missions] {
        // Clears just what this arrow set. Another code stays tracked, and so does a mission in
        // progress.
        if (tracker->TrackedPointCode().Value() == code && !missions->IsAnyMissionActive())
            tracker->ClearTrack();
        gate->ForceMapRedraw();
    };
    // The arrow gives way to a point that the player has chosen, and returns when nothing is
    // tracked any more or that other point has been reached. During a mission or in the garage it
    // does not interfere.
    const auto isFree = [this, tracker, code] {
        const MarkerPointTracker::Code& tracked = tracker->TrackedPointCode().Value();
        return IsPlayerReady() && !IsAnyMissionActive() && (!tracked || (tracked != code && IsAtTrackedPoint()));
    };
    // Once right away, whatever is tracked now; after that, each time the condition turns true.
    track();
    return Streams::Watch(isFree).When(true).Finally(clear).Subscribe(track);
}

bool TutorialGuide::IsAtTrackedPoint() const
{
    // In the world's units and exclusive: 14.9 away counts as being there, 15 does not.
    constexpr float Radius = 15;
    return Distance(_world.Player->WorldPosition(), _world.Tracker->TrackedPosition().Value()) < Radius;
}

Disposable TutorialGuide::ShowGPSArrowToOwnGarage() const
{
    // Takes the first purchased garage in the list. A player who owns none gets an empty handle
    // and no arrow.
    for (const Garage& garage : _world.Garages->GaragesOnClient())
        if (_world.Garages->IsPurchased(garage.Code))
            return ShowGPSArrow(garage.Code, garage.GaragePointData.Point);
    return {};
}

Disposable TutorialGuide::EnlargeGPSMark() const
{
    const Ref<MarkerPointTracker> tracker = _world.Tracker;
    // A plain flag without a count, so one such handle at a time: the first to end makes the mark
    // small.
    tracker->IsLargeIconUsed.SetValue(true);
    return Disposable::FromAction([tracker] { tracker->IsLargeIconUsed.SetValue(false); });
}

Disposable TutorialGuide::BlockTimeForMission() const
{
    Gate().SetTimeFreeze(true);
    return Disposable::FromAction([gate = Ref(&Gate())] { gate->SetTimeFreeze(false); });
}

Disposable TutorialGuide::BlockBike() const
{
    // Looked up at each use instead of being kept, so it is whatever handler the HUD has at that
    // moment.
    const auto handler = [hud = _world.Hud]() -> BikePhysicsInputHandler& {
        return hud->BikeUiProvider().PhysicsInputHandler();
    };
    // The garage has a block of its own.
    const auto allow = [this, handler] {
        // If the block ends while the garage is open, the input is left as it is.
        if (!IsGarageOpen())
            handler().AllowInput();
    };
    // In every frame, as the end of a fast brake lifts it.
    return Streams::EveryFrame().StartWith().Finally(allow).Subscribe([handler] { handler().BlockInput(); });
}

// What the player would do by hand

void TutorialGuide::SpawnInCity() const
{
    _world.Respawner->RespawnToSpawnPointOfType(CustomRespawner::PointType::Tutorial, "tutorial",
                                                _world.Player->WorldPosition());
}

void TutorialGuide::OpenGarage() const
{
    _world.Garages->OpenGarageRoom(false);
}

Task<> TutorialGuide::FastBrake() const
{
    // Passes on the handler's own task, so a caller that needs the bike at rest has to await it.
    return _world.Hud->BikeUiProvider().PhysicsInputHandler().FastBrake();
}

void TutorialGuide::TrackMission(const IMapActivity& mission) const
{
    _world.Tracker->TryTrackActivity(mission);
}

void TutorialGuide::TrackClosestDeliveryMission() const
{
    const Vector3 place = _world.Player->WorldPosition();
    std::shared_ptr<DeliveryMission> closest;
    // Goes through the missions of all districts on the client. Of two at the same distance the
    // first found stays, and with no mission at all the tracking is left unchanged.
    for (const auto& [district, missions] : _world.Deliveries->MissionsOnClient())
        for (const std::shared_ptr<DeliveryMission>& mission : missions)
            if (!closest || Distance(mission->Position(), place) < Distance(closest->Position(), place))
                closest = mission;
    if (closest)
        TrackMission(*closest);
}

// Watchers

Disposable TutorialGuide::BindWindowExitButton(std::string_view name)
{
    // A window over it is modal.
    const auto find = [this, name] {
        const Ref<Window> window = FindOpenWindow(name);
        return window == Client().WindowManager->TopModalWindow().Value() ? window : Ref<Window>();
    };
    const auto pointAtExit = [this](const Ref<Window>& window) {
        // A function rather than a fixed rect, so the pointer can ask again when the button moves.
        // Without a window it gives no rect.
        const auto exit = [window] { return window ? window->CloseButtonScreenRect() : std::nullopt; };
        return window ? Pointing({.Target = exit}) : Streams::Never();
    };
    return Streams::Watch(find).SwitchToLatest(pointAtExit).Subscribe([] {});
}

Disposable TutorialGuide::BindStopButtonHint(StopAreaType area)
{
    const auto pointAtBrake = [this, area](StopAreaType entered) {
        const TutorialTarget brake = _world.Hud->BikeUiProvider().BikeInputUi().BrakeTutorialTarget();
        // Decided when an area is announced: another kind of area, or a window on top at that
        // moment, leads to the silent stream and so removes the pointer.
        return entered == area && !Client().WindowManager->TopWindow().Value()
                   ? Pointing({.Target = PlaceOf(brake), .Pointer = PointerTypes::Circle})
                   : Streams::Never();
    };
    return _world.StopAreas.SwitchToLatest(pointAtBrake).Subscribe([] {});
}

Disposable TutorialGuide::BindStuntCheckButtonWatcher()
{
    const Ref<StuntCheckModel> check = _world.StuntCheck;
    const auto pointAtStunt = [this, check] {
        // Read anew on every signal, since the required stunt changes as the check goes on. The
        // button has no place if the controls do not show that stunt.
        const TutorialTarget button = _world.StuntControls->TutorialGetStuntButtonWithCode(check->RequiredStunt());
        return check->MetaModel() && check->AirPanelState().Value() && button.Place()
                   ? Pointing({.Target = PlaceOf(button), .Pointer = PointerTypes::Circle})
                   : Streams::Never();
    };
    // Both signals are needed: the panel's state tells when the stunt buttons come and go, the
    // completed index when the next stunt is due while the panel stays open.
    return Streams::Merge(check->AirPanelState(), check->CompletedIndex()).SwitchToLatest(pointAtStunt).Subscribe([] {
    });
}
}
