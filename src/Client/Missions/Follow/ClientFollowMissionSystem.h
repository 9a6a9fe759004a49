#pragma once

#include "Client/Missions/Follow/FollowMission.h"
#include "Client/Missions/IMissionsSystem.h"
#include "Client/Respawn/RespawnPoints.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Initializable.h"

#include <map>

namespace Engine
{
class SceneObject;
}

namespace Game
{
class ActiveMissionObserver;
class CurrentFollowMissionUi;
class CustomRespawner;
class FollowMissionPoint;
class FollowTargetSpawner;
class IServerPlayer;
class IWindowManager;
class MoneyViews;
class RewardClaim;
class ServerFollowMissionSystem;
class TemplatePool;
class TutorialGate;

struct ClientFollowMissionSystemParams
{
    Ref<IServerPlayer> LocalPlayer;
    Ref<Game::CustomRespawner> CustomRespawner;
    Ref<FollowTargetSpawner> TargetSpawner;
    Ref<CurrentFollowMissionUi> Ui;
    Ref<ServerFollowMissionSystem> Server;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
    Ref<IWindowManager> Windows;
    Ref<TutorialGate> Tutorial;
    Ref<Game::MoneyViews> MoneyViews;
    std::string SoftMoneyCode;

    Ref<TemplatePool> Pool;
    Ref<FollowMissionPoint> PointTemplate;
    /// The parent of the points.
    Ref<SceneObject> City;
    /// The world is about to end.
    Observable<> Leaving;
};

/// The pursuits of the city: it shows a point for each offer of the player's state, lets the player take one, runs it
/// and has it paid. One that is running does not survive a restart.
class ClientFollowMissionSystem final : public Initializable<ClientFollowMissionSystemParams>, public IMissionsSystem
{
    INITIALIZABLE(ClientFollowMissionSystem, ClientFollowMissionSystemParams)

    using Offer = std::shared_ptr<FollowMission>;

    /// All but the one that is running. Empty until the tutorial allows pursuits.
    const std::vector<Offer>& AvailableMissions() const { return _availableMissions; }
    /// Null while none is running.
    const ReadOnlyProperty<std::shared_ptr<ActiveFollowMission>>& ActiveMission() const { return _activeMission; }
    bool IsMissionActive() const { return _activeMission.Value() != nullptr; }

    /// Takes it as if the player had accepted, unless a mission is running or it is not on offer.
    void ForceMissionStart(const std::string& missionId);
    /// Drops the running one, and tells the player so.
    void RejectMission();

    MissionType Type() const override { return MissionType::Follow; }
    std::shared_ptr<IMission> Mission() const override { return _activeMission.Value(); }
    Observable<MissionChange> Changed() const override;
    Observable<MissionType> ChangedCountMissions() const override;
    Observable<std::shared_ptr<IMission>> MissionStarted() const override { return _missionStarted; }
    Observable<MissionResult> MissionFinished() const override { return _missionFinished; }
    Observable<> ActiveMissionChanged() const override;
    bool DropCurrentMission() override;
    AnalyticsTask GetAnalyticsTask() const override;
    int GetAnalyticsProgress() const override;

private:
    void Init() override;

    void UpdateAvailableMissions();
    void SetOffers(std::vector<Offer> offers);
    void ShowPoint(const Offer& mission, DisposableGroup& shown);
    Observable<bool> Ask(const FollowMission& mission) const;

    void Ride(const FollowMissionGeneratedData& terms);
    void OnOver();
    void OfferAgain(const FollowMissionGeneratedData& terms, FollowMissionFailureReason reason);
    void ShowReward(const ActiveFollowMission& mission, std::shared_ptr<RewardClaim> claim);
    bool Finish(std::string_view result);

    std::vector<Offer> _availableMissions;
    ReactiveProperty<std::shared_ptr<ActiveFollowMission>> _activeMission;
    bool _isFinishing = false;

    ReactiveCommand<> _offersChanged;
    ReactiveProperty<size_t> _offerCount;
    ReactiveCommand<std::shared_ptr<IMission>> _missionStarted;
    ReactiveCommand<MissionResult> _missionFinished;

    /// The point of each offer, and its window while that is open.
    std::map<Offer, DisposableGroup> _activePoints;
    DisposableGroup _runDisposables;
    /// Where the player took the pursuit that he rides or may try again.
    RespawnPointData::AnchorData _start;
    /// What belongs to the window after a ride.
    DisposableGroup _aftermath;
};
}
