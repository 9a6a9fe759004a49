#pragma once

#include "Client/FastTrackMissions/FastTrackMission.h"
#include "Client/Missions/IMissionsSystem.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Initializable.h"

namespace Game
{
class ActiveMissionObserver;
class FastTrackMissionStartPointContent;
class IServerTimeSystem;
class MarkerPointTracker;
class PlayerMissionPointsInteractor;
class UserDiffHandler;

struct FastTrackMissionsSystemParams
{
    std::vector<Ref<FastTrackMissionStartPointContent>> Roots;
    Ref<Game::User> User;
    Ref<UserDiffHandler> Server;
    const Game::Content* Content = nullptr;
    Ref<IServerTimeSystem> ServerTimeSystem;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
    Ref<PlayerMissionPointsInteractor> Points;
    Ref<MarkerPointTracker> Tracker;
};

/// Shows the start points of the fast tracks that the player can still better, and counts a run. It opens no window,
/// and pays nothing: see `FastTrackMissionsTriggerSystem` and `FastTrackMissionsRewardSystem`.
class FastTrackMissionsSystem final : public Initializable<FastTrackMissionsSystemParams>, public IMissionsSystem
{
    INITIALIZABLE(FastTrackMissionsSystem, FastTrackMissionsSystemParams)

    /// No start point is shown before this.
    void OpenStartPoints();
    /// Fires when a new day has brought other fast tracks.
    Observable<> Redrawn() const;

    /// The codes of those that are the player's today, stand in this world, and have not been ridden to their end. One
    /// that is about to be paid waits for that, as only then it is known what more it can pay.
    std::vector<std::string> AvailableMissions() const;
    /// The player's most points so far.
    int BestOf(std::string_view code) const;
    /// None if this world has no such start.
    Ref<FastTrackMissionStartPointContent> GetMissionSceneContent(std::string_view code) const;
    /// Describes a mission that is available.
    std::shared_ptr<IMapActivity> CreateActivity(const std::string& code) const;
    /// Seconds until the server draws the next ones.
    int64_t GetRegenerationTimeleftSec() const;

    bool IsRequiredBikeEquipped(std::string_view code) const;
    bool CanStartMission(std::string_view code) const;
    /// Does nothing unless `CanStartMission`.
    void StartMission(const std::string& code);
    /// None between two runs.
    Observable<Ref<IFastTrackRun>> RunningMission() const;
    /// The run that is under way; null between two.
    std::shared_ptr<const FastTrackMission> Run() const { return _mission.Value(); }
    /// Fires once for each run, when all that it had changed is undone.
    Observable<FastTrackResult> RunEnded() const { return _runEnded; }

    MissionType Type() const override { return MissionType::FastTrack; }
    std::shared_ptr<IMission> Mission() const override { return _mission.Value(); }
    Observable<MissionChange> Changed() const override;
    Observable<MissionType> ChangedCountMissions() const override;
    Observable<std::shared_ptr<IMission>> MissionStarted() const override { return _missionStarted; }
    Observable<MissionResult> MissionFinished() const override { return _missionFinished; }
    Observable<> ActiveMissionChanged() const override;
    bool DropCurrentMission() override { return CompleteMission(FastTrackResult::Type::None); }

private:
    void Init() override;
    /// Looks again at what is available.
    void RefreshStartPoints();
    void ResetRoots() const;
    void Judge();
    bool CompleteMission(FastTrackResult::Type type);

    bool _areStartPointsOpen = false;
    bool _isEnding = false;
    ReactiveProperty<std::shared_ptr<FastTrackMission>> _mission;
    ReactiveCommand<std::shared_ptr<IMission>> _missionStarted;
    ReactiveCommand<MissionResult> _missionFinished;
    ReactiveCommand<FastTrackResult> _runEnded;
    ReactiveCommand<> _offersChanged;
    DisposableSlot _refresh;
    DisposableGroup _run;
};
}
