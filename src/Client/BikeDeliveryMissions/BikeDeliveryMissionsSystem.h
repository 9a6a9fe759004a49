#pragma once

#include "Client/BikeDeliveryMissions/BikeDeliveryMission.h"
#include "Client/Missions/IMissionsSystem.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Initializable.h"
#include "Shared/User/RpcCall.h"

namespace Game
{
class ActiveMissionObserver;
class BikeDeliveryMissionStartPoint;
class CustomRespawner;
class IPlayer;
class MoneyViews;
class RewardClaim;
struct ClientServices;

struct BikeDeliveryMissionsSystemParams
{
    const ClientServices* Client = nullptr;
    Ref<IPlayer> Player;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
    Ref<Game::MoneyViews> MoneyViews;
    Ref<Game::CustomRespawner> CustomRespawner;
};

/// Puts the player on the lent bike and back on their own, reports the ride to the server, and asks it for the next
/// offer when that is due. A world that ends in mid-run reports nothing, so the offer still stands.
class BikeDeliveryMissionsSystem final : public Initializable<BikeDeliveryMissionsSystemParams>, public IMissionsSystem
{
    INITIALIZABLE(BikeDeliveryMissionsSystem, BikeDeliveryMissionsSystemParams)

    /// Null between two rides.
    const ReadOnlyProperty<std::shared_ptr<BikeDeliveryMission>>& RuntimeMission() const { return _mission; }
    /// No hit takes a lent bike below that durability while the handle lasts, so a crash ends no ride.
    [[nodiscard]] Disposable ProtectLentBike(int leastDurability);
    /// Starts the delivery on offer; logs if it cannot.
    void TryStartMission(const BikeDeliveryMissionStartPoint& point);
    /// Ends when the server has answered to the end of the last ride, however late that is.
    const Task<RpcResult>& Report() const { return _report; }
    /// Makes the mark of the delivery on offer.
    std::shared_ptr<IMapActivity> CreateActivity(Vector3 position) const;

    MissionType Type() const override { return MissionType::BikeDelivery; }
    std::shared_ptr<IMission> Mission() const override { return _mission.Value(); }
    Observable<MissionChange> Changed() const override;
    Observable<MissionType> ChangedCountMissions() const override;
    Observable<std::shared_ptr<IMission>> MissionStarted() const override { return _missionStarted; }
    /// The player has their own bike again by then.
    Observable<MissionResult> MissionFinished() const override { return _missionFinished; }
    Observable<> ActiveMissionChanged() const override;
    bool DropCurrentMission() override { return CompleteMission(BikeDeliveryCompletion::CancelledByUser); }
    AnalyticsTask GetAnalyticsTask() const override { return {Mission() ? Mission()->ID() : ""}; }

private:
    void Init() override;
    void ArmRegeneration();
    void WatchDamage(const std::shared_ptr<BikeDeliveryMission>& mission);
    void Damage(BikeDeliveryMission& mission, int amount) const;
    bool CompleteMission(BikeDeliveryCompletion completion);
    void GiveOwnBikeBack(BikeDeliveryCompletion completion);
    void ShowVictoryWindow(const BikeDeliveryMission& mission, std::shared_ptr<RewardClaim> claim);
    void ShowFailureWindow(BikeDeliveryCompletion completion);

    ReactiveProperty<std::shared_ptr<BikeDeliveryMission>> _mission;
    ReactiveCommand<std::shared_ptr<IMission>> _missionStarted;
    ReactiveCommand<MissionResult> _missionFinished;
    Task<RpcResult> _report;
    int _leastDurability = 0;
    DisposableGroup _run;
    /// Active from the start of a ride to the first of its ends.
    DisposableSlot _loan;
    DisposableSlot _regeneration;
};
}
