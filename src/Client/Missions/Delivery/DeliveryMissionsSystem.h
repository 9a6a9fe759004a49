#pragma once

#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Client/Missions/IMissionsSystem.h"
#include "Client/Missions/PointInteractingStateMachine.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Initializable.h"
#include "Runtime/Made.h"
#include "Shared/Missions/DeliveryMissionGenerator.h"

#include <map>
#include <set>

namespace Game
{
class DeliveryMissionPoint;
class DeliveryRun;
class DeliveryRunner;
class DistrictsConfig;
class IWindowManager;
class MoneyViews;
class RewardClaim;
class TutorialGate;
class UserMissions;
struct DeliveryReward;

struct DeliveryMissionsSystemParams
{
    Ref<DeliveryRunner> Runner;
    std::vector<DeliveryMissionBuildingData> MissionBuildings;
    /// Without districts nothing is offered.
    Ref<Game::DistrictsConfig> DistrictsConfig;
    Ref<Game::UserMissions> UserMissions;
    Ref<IWindowManager> Windows;
    Ref<TutorialGate> Tutorial;
    Ref<Game::MoneyViews> MoneyViews;
    /// The name of this world.
    std::string World;
    /// The world is about to end.
    Observable<> Leaving;
};

/// The deliveries of the city: it keeps each district's offers, lets the player take one, stores the one that is being
/// ridden so that it survives a restart, and has it paid. docs/missions.md follows one through it.
class DeliveryMissionsSystem final : public Initializable<DeliveryMissionsSystemParams>, public IMissionsSystem
{
    INITIALIZABLE(DeliveryMissionsSystem, DeliveryMissionsSystemParams)

    using Delivery = std::shared_ptr<DeliveryMission>;

    /// The id under which deliveries are listed that begin in no district.
    static constexpr int NoDistrict = -1;

    /// Keyed by the id of their district, in the order of addition; the one that is being ridden is among them.
    const OrderedMap<int, std::vector<Delivery>>& MissionsOnClient() const { return _missionsOnClient; }
    /// The one that is being ridden, or else the offer whose start the player is in.
    const ReadOnlyProperty<Delivery>& MissionOnPoint() const { return _missionOnPoint; }
    /// True from the acceptance until it has failed, or the window of its reward has closed.
    const ReadOnlyProperty<bool>& IsMissionActive() const { return _isMissionActive; }
    /// Null unless one is active.
    Delivery CurrentMission() const { return _isMissionActive.Value() ? _missionOnPoint.Value() : nullptr; }
    Observable<> MissionRejected() const { return _missionRejected; }
    Observable<> MissionPointPassed() const { return _missionPointPassed; }
    int DistrictIdAt(Vector3 position) const;

    /// Fills up every district with offers, whatever the tutorial says.
    void RestartSystem();
    /// Offers one that was made elsewhere.
    void AddCustomMission(Delivery mission, int districtId);
    /// Takes it as if the player had accepted, unless a mission is running.
    void ForceMissionStart(Delivery mission);
    /// Takes up the delivery that an earlier game has stored, if there is one and it still has time.
    void AskRestoreActiveMissionFromServer();

    /// Reports the active delivery as lost, and says why. It stays until it is rejected.
    void ShowMissionFailedWindow(MissionFailureReasons reason);
    /// Removes the mission on the point without a report.
    bool RejectCurrentMission();

    MissionType Type() const override { return MissionType::Delivery; }
    std::shared_ptr<IMission> Mission() const override { return _missionOnPoint.Value(); }
    Observable<MissionChange> Changed() const override;
    Observable<MissionType> ChangedCountMissions() const override { return _changedCountMissions; }
    Observable<std::shared_ptr<IMission>> MissionStarted() const override { return _missionStarted; }
    Observable<MissionResult> MissionFinished() const override { return _missionFinished; }
    Observable<> ActiveMissionChanged() const override;
    bool DropCurrentMission() override;
    AnalyticsTask GetAnalyticsTask() const override;
    int GetAnalyticsProgress() const override;

private:
    void Init() override;

    // The offers.
    void Refill();
    void Remove(Delivery mission);
    void RemoveAll();

    // At a start point.
    void WatchStartPoints();
    void OnStartEntered(const DeliveryMissionPoint& point);
    void LeaveOffer();
    void ShowOffer();

    // The ride.
    void Take(Delivery mission, const std::optional<DeliveryProgress>& stored);
    void Save();
    Task<> SaveWhileDue();
    void OnStateChanged(MissionStates state);
    bool Finish(std::string_view result);
    std::shared_ptr<RewardClaim> Pay(const DeliveryReward& reward, int mechanismProgress);
    void ShowReward(const DeliveryReward& reward, bool hasSideTaskLine, std::shared_ptr<RewardClaim> claim);

    Made<DeliveryMissionGenerator> _generator;
    Made<PointInteractingStateMachine> _stop;

    OrderedMap<int, std::vector<Delivery>> _missionsOnClient;
    ReactiveProperty<Delivery> _missionOnPoint;
    ReactiveProperty<bool> _isMissionActive;
    /// Set while a mission is active.
    std::shared_ptr<DeliveryRun> _run;
    /// The end of that run has been reported.
    bool _isFinished = false;
    /// On `Time::RealNow`.
    double _lastSyncTime = 0;
    Task<> _saving;
    bool _isSaveDue = false;
    /// The stored record of one that was ridden here may lag behind its end, and must not bring it back.
    std::set<std::string> _takenIds;

    ReactiveCommand<> _missionsUpdated;
    ReactiveCommand<MissionType> _changedCountMissions;
    ReactiveCommand<std::shared_ptr<IMission>> _missionStarted;
    ReactiveCommand<MissionResult> _missionFinished;
    ReactiveCommand<> _missionRejected;
    ReactiveCommand<> _missionPointPassed;
    ReactiveCommand<> _targetChanged;

    /// The start point of each offer, and the watch on its life.
    std::map<Delivery, DisposableGroup> _offerDisposables;
    /// An offer that is shown, or a start that waits for the tutorial.
    DisposableSlot _answer;
    DisposableGroup _runDisposables;
};
}
