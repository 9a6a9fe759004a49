/*
 * Presents a list of mission systems as one source of missions and signals. Questions about the
 * current mission walk the list and take the first answer. Signals go through OfAllSystems, which
 * follows the _hasSystems flag: while it is false a subscriber hears nothing, and when Init raises
 * it the same subscriber is joined to the merged signals of the systems. Init also ties the count
 * of completed missions to the showing of the rewards window.
 */
#include "Client/Missions/MissionsController.h"

#include "Client/Missions/Windows/MissionRewardsWindow.h"
#include "Shared/User/Parts/UserSettings.h"

namespace Game
{
void MissionsController::Init()
{
    const IWindowManager& windows = *InputParams().Windows;
    // A window that is both modal and full-screen becomes the top of both; it is one mission all the same.
    const auto showingOf = [](const Ref<Window>& window) { return std::pair(window, window->ShowingSerial()); };
    // The filter stands before SkipRepeats, so another window that covers the rewards for a while
    // does not make the same showing count again. A new serial does count, even for the same
    // window object.
    Streams::Merge(windows.TopModalWindow(), windows.TopFullScreenWindow())
        .Filter([](const Ref<Window>& top) { return top && top->WindowName() == MissionRewardsWindow::Desc.Name; })
        .Map(showingOf)
        .SkipRepeats()
        .Subscribe([this] { InputParams().Settings->UpdateCompletedMissionsAmount(); })
        .AddTo(Disposables());

    _hasSystems.SetValue(true);
    AtDispose([this] { _hasSystems.SetValue(false); });
}

Ref<IMissionsSystem> MissionsController::SystemOf(MissionType type) const
{
    const auto found = std::ranges::find_if(Systems(), [type](const auto& system) { return system->Type() == type; });
    return found == Systems().end() ? nullptr : *found;
}

std::shared_ptr<IMission> MissionsController::Mission() const
{
    for (const Ref<IMissionsSystem>& system : Systems())
        if (std::shared_ptr<IMission> mission = system->Mission())
            return mission;
    return nullptr;
}

template <class T>
Observable<T> MissionsController::OfAllSystems(Observable<T> (IMissionsSystem::*signal)() const) const
{
    // The list is read at each switch and not when the signal is asked for, which is what lets a
    // caller subscribe before Init.
    return _hasSystems.SwitchToLatest([this, signal](bool hasSystems) {
        // When the world ends, the systems have been disposed before this.
        if (!hasSystems)
            return Streams::Never<T>();
        std::vector<Observable<T>> signals;
        for (const Ref<IMissionsSystem>& system : Systems())
            signals.push_back((*system.*signal)());
        return Streams::Merge(signals);
    });
}

Observable<MissionChange> MissionsController::Changed() const
{
    return OfAllSystems(&IMissionsSystem::Changed);
}

Observable<MissionType> MissionsController::ChangedCountMissions() const
{
    return OfAllSystems(&IMissionsSystem::ChangedCountMissions);
}

Observable<std::shared_ptr<IMission>> MissionsController::MissionStarted() const
{
    return OfAllSystems(&IMissionsSystem::MissionStarted);
}

Observable<MissionResult> MissionsController::MissionFinished() const
{
    return OfAllSystems(&IMissionsSystem::MissionFinished);
}

Observable<> MissionsController::ActiveMissionChanged() const
{
    return OfAllSystems(&IMissionsSystem::ActiveMissionChanged);
}

Observable<int> MissionsController::CompletedMissionsAmount() const
{
    // The settings are reached inside the lambda, so an early subscriber waits for the flag
    // instead of reading them before Init.
    return _hasSystems.When(true).SwitchToLatest(
        [this] { return Observable<int>(InputParams().Settings->CompletedMissionsAmount()); });
}

void MissionsController::DropCurrentMission()
{
    // Goes on after the first hit, since several systems may hold a mission at once.
    for (const Ref<IMissionsSystem>& system : Systems())
        if (system->Mission())
            system->DropCurrentMission();
}

Ref<IMissionsSystem> MissionsController::ReportingSystem() const
{
    const std::shared_ptr<IMission> mission = Mission();
    // Looks the system up by the mission's kind, not by who holds it. A campaign's mission names
    // the kind that it reuses, so a campaign delivery is reported by the first system of kind
    // Delivery.
    return mission ? SystemOf(mission->Type()) : nullptr;
}

AnalyticsTask MissionsController::GetAnalyticsTask() const
{
    const Ref<IMissionsSystem> system = ReportingSystem();
    return system ? system->GetAnalyticsTask() : AnalyticsTask();
}

int MissionsController::GetAnalyticsProgress() const
{
    const Ref<IMissionsSystem> system = ReportingSystem();
    return system ? system->GetAnalyticsProgress() : 0;
}
}
