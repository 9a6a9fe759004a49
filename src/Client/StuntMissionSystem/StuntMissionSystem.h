#pragma once

#include "Client/Missions/IMissionsSystem.h"
#include "Client/StuntMissionSystem/StuntMissionController.h"
#include "Client/StuntMissionSystem/StuntMissionGenerator.h"
#include "Engine/Base/EnumDesc.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Initializable.h"
#include "Shared/User/RpcCall.h"

namespace Game
{
class ActiveMissionObserver;
class IPlayer;
class IServerTimeSystem;
class RewardClaim;
class SceneStuntMissionData;
class StuntMissionWrapper;
class UserDiffHandler;
class UserStuntMissions;

/// How a stunt mission has ended. Its name is the result that is reported.
enum class CompleteType
{
    None, ///< something else has taken the player away
    Success,
    Failure,
    Canceled,
};
DESCRIBE_ENUM(CompleteType, None, Success, Failure, Canceled)

struct StuntMissionSystemParams
{
    Ref<UserStuntMissions> MetaModel;
    Ref<UserDiffHandler> Server;
    Ref<IServerTimeSystem> ServerTime;
    std::vector<Ref<SceneStuntMissionData>> Zones;
    std::shared_ptr<const StuntMissionGenerator> Generator;
    StuntMissionRider Rider;
    Ref<IPlayer> Player;
    Ref<ActiveMissionObserver> Observer;
};

/// The stunt missions of the city: it has new ones registered when their time has come, and runs one. The server owns
/// their states; the points and the windows are the `StuntMissionPointsController`'s.
class StuntMissionSystem final : public Initializable<StuntMissionSystemParams>, public IMissionsSystem
{
    INITIALIZABLE(StuntMissionSystem, StuntMissionSystemParams)

    /// Null while none is running.
    const ReadOnlyProperty<std::shared_ptr<StuntMissionModel>>& ActiveMission() const { return _activeMission; }
    /// Fires once for each mission, while it is still the active one. One that is won has been claimed by then.
    Observable<CompleteType> OnCompleted() const { return _onCompleted; }
    /// What becomes of the pay for the one that was won last.
    const std::shared_ptr<RewardClaim>& Pay() const { return _pay; }
    /// The player's mission with that id; null if there is none, or its zone is not in this world.
    std::shared_ptr<StuntMissionWrapper> Find(const std::string& missionId) const;

    /// It begins once the server has agreed, unless a mission is running or about to.
    void StartMission(const std::string& missionId);
    /// The server did not agree.
    Observable<> StartRefused() const { return _startRefused; }
    bool DropCurrentMissionNotReason() { return Finish(CompleteType::None); }
    /// Works out anew when missions are due.
    void Refresh();

    MissionType Type() const override { return MissionType::Stunt; }
    std::shared_ptr<IMission> Mission() const override { return _mission; }
    Observable<MissionChange> Changed() const override;
    Observable<MissionType> ChangedCountMissions() const override;
    Observable<std::shared_ptr<IMission>> MissionStarted() const override { return _missionStarted; }
    Observable<MissionResult> MissionFinished() const override;
    Observable<> ActiveMissionChanged() const override { return _activeMission.AsUnit(); }
    /// The player gives up, and is told so.
    bool DropCurrentMission() override { return Finish(CompleteType::Canceled); }
    AnalyticsTask GetAnalyticsTask() const override;

private:
    void Init() override;
    int64_t SecondsToGeneration() const;
    Task<> AskForMissions();
    RpcCall Generate();
    Observable<> OffersChanged() const;
    Ref<SceneStuntMissionData> ZoneOf(const std::string& missionId) const;
    void Begin(const std::string& missionId);
    bool Finish(CompleteType result);

    ReactiveProperty<std::shared_ptr<StuntMissionModel>> _activeMission;
    std::shared_ptr<IMission> _mission;
    std::shared_ptr<RewardClaim> _pay;
    bool _isStarting = false;
    bool _isFinishing = false;

    ReactiveCommand<std::shared_ptr<IMission>> _missionStarted;
    ReactiveCommand<> _startRefused;
    ReactiveCommand<CompleteType> _onCompleted;
    DisposableSlot _generateDisposable;
    DisposableGroup _runDisposables;
};
}
