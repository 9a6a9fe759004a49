/*
 * Plays through the tutorial by itself, with the keys and the bike, until the gate says that it is
 * completed. The "follow tutorial" step calls the follower once before each run of frames. At
 * intervals the follower presses what the windows or the current step call for, and whenever no
 * window is open it lets a steering rider head for the current goal. Whether money is being earned
 * is looked up at those intervals too and kept in between, as it decides which goal holds.
 */
#include "Workshop/Script/TutorialFollower.h"

#include "Client/ClientDependenciesAsset.h"
#include "Client/Missions/Delivery/DeliveryMissionsSystem.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Missions/MissionsController.h"
#include "Client/Missions/Offer/AcceptMissionWindow.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/Tutorial/Windows/TutorialProgressTextWindow.h"
#include "Client/Tutorial/Windows/TutorialUIPointerWindow.h"
#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Client/UI/Hud/GarageUiProvider.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Time.h"
#include "Engine/Input/Input.h"
#include "Engine/Scene/Scene.h"
#include "Shared/TutorialSteps.h"
#include "Workshop/Script/ScriptPlayer.h"

namespace Game
{
namespace
{
const WorldServices& World()
{
    return Ref(Scene::FindAnywhere<WorldEntryPoint>())->Services();
}

const TutorialGate& Gate()
{
    return *ClientDependenciesAsset::Instance().Tutorial;
}

std::optional<Vector3> NearestDelivery()
{
    // Compares straight distances, not ways along the road; with no offers the result stays empty.
    const Vector3 here = World().Riding.LocalPlayer->WorldPosition();
    std::optional<Vector3> nearest;
    for (const auto& [district, offers] : World().Missions.Deliveries.MissionsOnClient())
        for (const auto& offer : offers)
            if (!nearest || Distance(offer->Position(), here) < Distance(*nearest, here))
                nearest = offer->Position();
    return nearest;
}

/// None while there is nothing to ride for.
std::optional<Vector3> Goal(bool isEarning)
{
    const MissionServices& missions = World().Missions;
    // Earning takes a delivery first, so the nearest offer is the goal; once a mission is active,
    // the tracker's target takes over.
    if (isEarning && !missions.Controller.IsAnyMissionActive())
        return NearestDelivery();
    const auto& target = missions.Tracker.GpsTarget().Value();
    return target ? std::optional(target->GpsArrowTargetPosition()) : std::nullopt;
}

/// A pointer that does not take the press itself stands at a window's back button. But in the garage it stands at the
/// main one, and before an offer still at the brake.
bool IsBackButtonShown()
{
    const auto* pointer = Scene::FindAnywhere<TutorialUIPointerWindow>();
    const Ref<Window> top = ClientDependenciesAsset::Instance().WindowManager->TopFullScreenWindow().Value();
    return pointer && !pointer->IsModal() && top && top->WindowName() != GarageMainWindow::Desc.Name &&
           top->WindowName() != AcceptMissionWindow::Desc.Name;
}

bool IsMenuShown()
{
    const auto& world = World().Scene;
    return world.Hud->SettingsUiProvider().IsMenuShown().Value() ||
           world.GarageHud->SettingsUiProvider().IsMenuShown().Value();
}

void Leave(const MissionFailureWindow& lostMission)
{
    // Of the two ways on from a campaign's, the main one tries it again, which the tutorial never asks for.
    const SceneObject* toGarage = lostMission.GetSceneObject().FindChild("Panel/Buttons/Garage");
    // Where the garage button is not active, Enter takes the window's main way on.
    if (toGarage->IsActiveInScene())
        ClickByKey(*toGarage->Find<Button>());
    else
        Input::Send::Tap(Key::Enter);
}

const Verb follow("follow", [](StepText& text) -> Verb::Action {
    constexpr float UsualTimeLimit = 900;
    const float timeLimit = text.TakeTimeLimit(UsualTimeLimit);
    // Thrown while the step is read, before anything is played.
    if (!text.TakeIf("tutorial"))
        throw std::invalid_argument("expected \"follow tutorial\"");
    return [timeLimit](ScriptPlayer& player) {
        player.Play(Script("wait no LoadingScreen within 60"));
        TutorialFollower follower;
        // Follow runs before the frames, as the rider needs its buttons set by then. The limit is
        // in real time, and completion is looked at first, so a tutorial that ends just at the
        // limit does not fail. Leaving the loop, also by the exception, ends the follower and with
        // it the rider, which lets go of its buttons.
        for (const double end = Time::RealNow() + timeLimit; !Gate().TutorialCompleted().Value(); player.RunFrames())
        {
            if (Time::RealNow() > end)
                throw std::runtime_error("the tutorial has not ended");
            follower.Follow();
        }
    };
});
}

void TutorialFollower::Follow()
{
    constexpr int FramesBetweenPresses = 45;
    const IWindowManager& windows = *ClientDependenciesAsset::Instance().WindowManager;
    const bool isInWindow = windows.TopModalWindow().Value() || windows.TopFullScreenWindow().Value();
    // Only every 45th call presses something; riding goes on in the calls between.
    if (++_frame % FramesBetweenPresses == 0)
    {
        // Not in every frame, as it searches the whole city.
        _isEarning = Scene::FindAnywhere<TutorialProgressTextWindow>();
        PressWhatIsShown(isInWindow);
    }
    if (!isInWindow)
        RideWhereTheArrowLeads();
}

void TutorialFollower::PressWhatIsShown(bool isInWindow)
{
    // The first case that holds wins: an open menu goes before any window, and a window before a
    // lost mission or the step's own key.
    if (IsMenuShown())
        Input::Send::Tap(Key::Escape);
    else if (isInWindow)
        Input::Send::Tap(IsBackButtonShown() ? Key::Escape : Key::Enter);
    else if (const auto* lostMission = Scene::FindAnywhere<MissionFailureWindow>())
        Leave(*lostMission);
    else if (Gate().IsOnStep(TutorialSteps::Nitro.Index) && !Input::IsHeld(Key::E))
        Input::Send::Press(Key::E);
    else
    {
        // Reached in the nitro step too, when E is already held: one turn presses it and the next
        // lets it go, so it is held for 45 calls and free for 45. It also frees the key once that
        // step is over.
        Input::Send::Release(Key::E);
        // Once the bike has been bought, no arrow leads there.
        const bool isLedToGarage =
            Gate().IsOnStep(TutorialSteps::BikeUpgrade.Index) || Gate().IsOnStep(TutorialSteps::BikeBuy.Index);
        // As nothing is being earned here, the goal asked for is the tracker's target.
        if (isLedToGarage && !_isEarning && Goal(_isEarning))
            Input::Send::Tap(Key::G);
    }
}

void TutorialFollower::RideWhereTheArrowLeads()
{
    const std::optional<Vector3> goal = Goal(_isEarning);
    const Ref<PlayerBike> bike = World().Riding.LocalPlayer->Bike().Value();
    if (!goal || !bike)
        return;
    const bool isGate = Gate().IsOnStep(TutorialSteps::SpeedCheck.Index);
    // A rider's way of arriving is fixed when it is made, so a new one is needed when the step
    // changes between gate and no gate. With _stops true at the gate, the two are equal and the
    // rider is replaced; the old one releases its buttons as it goes.
    if (!_rider || _stops == isGate)
    {
        _rider.emplace(SteeringRider::Params{.Stops = _stops = !isGate});
        _isGoingBack = false;
    }
    // Set before every ride, because a new rider has no goal of its own yet and the target may
    // move.
    _rider->SetGoal(_isGoingBack ? World().Scene.Start->Position() : *goal);
    // At the gate an arrival swaps the goal: from the gate back to the start, and from the start
    // to the gate again, until the step is over.
    const bool hasArrived = _rider->Ride(bike->Physics());
    // Who was too slow for the gate needs another run-up, and would else circle in it.
    if (isGate && hasArrived)
        _isGoingBack = !_isGoingBack;
}
}
