#pragma once

#include "Client/Missions/IMissionsSystem.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Initializable.h"

namespace Game
{
class IWindowManager;
class UserSettings;

struct MissionsControllerParams
{
    /// Where several have a mission, that of the first is the current one.
    std::vector<Ref<IMissionsSystem>> Systems;
    Ref<IWindowManager> Windows;
    Ref<UserSettings> Settings;
};

/// The mission systems as one: which mission is the current one, and what has happened to missions. Whether another may
/// begin is for the `ActiveMissionObserver` to say. All of it can be used before `Init`, and then has no systems yet.
class MissionsController final : public Initializable<MissionsControllerParams>
{
    INITIALIZABLE(MissionsController, MissionsControllerParams)

    const std::vector<Ref<IMissionsSystem>>& Systems() const { return InputParams().Systems; }
    /// The first of that kind, or none.
    Ref<IMissionsSystem> SystemOf(MissionType type) const;

    std::shared_ptr<IMission> Mission() const;
    bool IsAnyMissionActive() const { return Mission() != nullptr; }

    // Those of all systems.
    Observable<MissionChange> Changed() const;
    Observable<MissionType> ChangedCountMissions() const;
    Observable<std::shared_ptr<IMission>> MissionStarted() const;
    Observable<MissionResult> MissionFinished() const;
    Observable<> ActiveMissionChanged() const;

    /// Counts each time that the window of rewards comes to the top.
    Observable<int> CompletedMissionsAmount() const;

    /// Drops the current mission of every system.
    void DropCurrentMission();

    // What the system of the current mission's kind reports.
    AnalyticsTask GetAnalyticsTask() const;
    int GetAnalyticsProgress() const;

private:
    void Init() override;
    Ref<IMissionsSystem> ReportingSystem() const;
    template <class T>
    Observable<T> OfAllSystems(Observable<T> (IMissionsSystem::*signal)() const) const;

    ReactiveProperty<bool> _hasSystems;
};
}
