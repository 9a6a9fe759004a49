/*
 * Runs a bike delivery from the loan of the bike to the closing window, and asks for a new offer
 * once the cooldown is over. TryStartMission lends the bike and listens for the finish, a wreck
 * and the end of the time; the first of them leads to CompleteMission, which returns the own bike,
 * reports to the server and has the result shown. `_mission` is the current ride, `_loan` tells
 * whether it can still be ended, and `_run` holds what stops with it. What must outlast the ride
 * goes into Disposables().
 */
#include "Client/BikeDeliveryMissions/BikeDeliveryMissionsSystem.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryOffer.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"
#include "Client/BikeDeliveryMissions/LentBike.h"
#include "Client/ClientDependenciesAsset.h"
#include "Client/Garages/BackToTheGarageWindow.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/ShowMissionRewards.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Respawn/CustomRespawner.h"
#include "Engine/Base/Format.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Layers.h"
#include "Runtime/Log.h"
#include "Shared/User/AskUntilAnswered.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
namespace
{
using enum BikeDeliveryCompletion;

/// Seconds in which a bike that has just been put down takes no damage.
constexpr float SettlingTime = 1;
/// Seconds in which the player sees the crash that has wrecked the bike, before the own one stands there.
constexpr float SecondsToSeeCrash = 1.5f;
/// Real seconds after which a failure is told without the server's answer: by then the player may begin something else.
constexpr float SecondsUntilLate = 1;
/// Seconds from the end of the question about the garage to the window of the failure.
constexpr float PauseAfterQuestion = 0.5f;

// Joins single collisions, which carry the crash flag, with contacts that last. The physics may
// report several lasting contacts in one frame, so these are sampled at its end and cost
// durability once per frame at most.
Observable<BikeDeliveryHit> HitsOf(const Ref<PlayerBike>& bike)
{
    const BikePhysics& physics = bike->Physics();
    const auto single = physics.OnCollision().Map([](const BikeCollision& hit) {
        return BikeDeliveryHit{.Speed = hit.SpeedKilometersPerHourBeforeCollision, .IsCrash = hit.IsCrash};
    });
    const auto lasting =
        Streams::Merge(physics.MainColliderCollisionStay(), physics.OtherColliderCollisionStay())
            .Map([](const BikeCollision& contact) {
                return BikeDeliveryHit{.Speed = contact.SpeedKilometersPerHourBeforeCollision, .IsSingle = false};
            });
    return single.Merge(lasting.SampleAtEndOfFrame());
}

/// Who has gone there is told no more how the ride has ended, nor after the next ride-out.
Observable<Game::UserActiveState> InGarage(const IPlayer& player)
{
    return player.UserActiveState().When(UserActiveState::InGarage);
}

const char* GetFailureReasonCode(BikeDeliveryCompletion completion)
{
    switch (completion)
    {
    case FailedByTime: return "quest_failscreen_reson_timer";
    case FailedByCrash: return "quest_failscreen_reson_motodurability";
    // Serves the rider's own cancellation. A completed ride does not get here, since
    // CompleteMission shows the victory and returns.
    default: return "quest_failscreen_reson_cancel";
    }
}
}

void BikeDeliveryMissionsSystem::Init()
{
    const Observable<> updated = InputParams().Client->User->BikeDeliveryMissions().Updated();
    updated.StartWith().Subscribe([this] { ArmRegeneration(); }).AddTo(Disposables());
    // A ride that is cut off here does not pass through CompleteMission: this code sends no report
    // and opens no window.
    AtDispose([this] {
        _regeneration.Clear();
        _run.Clear();
        _loan.Clear();
        _mission.SetValue(nullptr);
    });
}

// A player who has never had an offer is due one at once.
void BikeDeliveryMissionsSystem::ArmRegeneration()
{
    UserBikeDeliveryMissions& offer = InputParams().Client->User->BikeDeliveryMissions();
    // The extra second takes the time left below zero, as the check below demands: with 10 seconds
    // left the timer runs for 11, after which -1 is left. At exactly 0 the offer is not yet due.
    const auto seconds = static_cast<float>(offer.GetRegenerationTimeLeft() + 1);
    // Assigning replaces the timer before it, so each update of the offer starts the wait afresh
    // and no two run side by side.
    _regeneration = Streams::Timer(seconds, Clock::Real).Subscribe([this, &offer] {
        // An offer that has not been ridden outlasts its cooldown.
        if (offer.GetRegenerationTimeLeft() >= 0)
            ArmRegeneration();
        else
            _regeneration = AskUntilAnswered(*InputParams().Client->UserDiffHandler, [this, &offer] {
                // Asked when the call is made and not when the timer is set, so that a ride begun
                // in the meantime does not lose its offer.
                return Mission() ? RpcCall::NotAllowed() : offer.TryRegenerateMission();
            });
    });
}

std::shared_ptr<IMapActivity> BikeDeliveryMissionsSystem::CreateActivity(Vector3 position) const
{
    const ClientServices& client = *InputParams().Client;
    UserBikeDeliveryMissions& offer = client.User->BikeDeliveryMissions();
    // Unlike the lookups with `Find`, this one leaves no null to test: the offer's code has to be
    // in the game data when an activity is created.
    return std::make_shared<BikeDeliveryActivity>(client.Content->BikeDeliveryMissions.At(offer.MissionCode().Value()),
                                                  position, &offer);
}

// The ride

Disposable BikeDeliveryMissionsSystem::ProtectLentBike(int leastDurability)
{
    // There is one floor and not a stack of them: a later call replaces the value, and disposing a
    // handle sets it to 0.
    _leastDurability = leastDurability;
    return Disposable::FromAction([system = Ref(this)] {
        if (system)
            system->_leastDurability = 0;
    });
}

void BikeDeliveryMissionsSystem::Damage(BikeDeliveryMission& mission, int amount) const
{
    // Cuts the damage to what lies above the floor. At durability 30 and a floor of 20, a hit of
    // 25 costs only 10 and leaves 20; with a floor of 0 it leaves 5. A floor above 0 therefore
    // keeps the bike from being wrecked, even by water.
    mission.ApplyDamage(std::min(amount, mission.Durability().Value() - _leastDurability));
}

// Checks the conditions anew, since they may have changed while the player was reading the offer.
// If one fails it logs and leaves `_mission` as it was, which is how the scene controller notices.
void BikeDeliveryMissionsSystem::TryStartMission(const BikeDeliveryMissionStartPoint& point)
{
    const Params& given = InputParams();
    const ClientServices& client = *given.Client;
    UserBikeDeliveryMissions& offer = client.User->BikeDeliveryMissions();
    const auto* record = client.Content->BikeDeliveryMissions.Find(offer.MissionCode().Value());
    if (!record || !offer.CanStartMission() || given.ActiveMissionObserver->CurrentActiveMission())
        return Log::Error(
            Format("[BikeDeliveryMissionsSystem] Unable to start mission. Expected {0} to be on offer and no other "
                   "activity to run",
                   offer.MissionCode().Value()));

    const auto mission = std::make_shared<BikeDeliveryMission>(*record, point.Route(), &offer);
    _mission.SetValue(mission);
    // Belongs to `_run`, so that the registration ends with the ride.
    given.ActiveMissionObserver->SetActiveMission(mission, [this] { DropCurrentMission(); }).AddTo(_run);

    // The bikes are exchanged while the player is inactive, and the respawn comes after the player
    // is active again. GiveOwnBikeBack keeps to the same order.
    given.Player->SetActive(false);
    _loan = LendBike(client.User->Bikes(), *client.Content, record->BikeId);
    given.Player->SetActive(true);
    given.CustomRespawner->Respawn(mission->Position(), Quaternion::LookRotation(point.OriginDirection()), "");

    point.ObserveCheckpointCollection().Subscribe([mission] { mission->CollectCheckpoint(); }).AddTo(_run);
    point.ActivateLinkedPoints(_run);
    WatchDamage(mission);

    // A frame later, because the bike that tells of a stop or a hit is taken away at the end.
    point.ObserveFinishPointReach()
        .Map([] { return Completed; })
        .Merge(mission->Durability().When(0).Map([] { return FailedByCrash; }))
        .Merge(Streams::Timer(static_cast<float>(record->DurationSec)).Map([] { return FailedByTime; }))
        .First()
        .DelayFrames(1)
        .SwitchToLatest([player = given.Player](BikeDeliveryCompletion completion) {
            // Read only now, after the frame's delay, and there may be no bike by then; the result
            // is in that case not held back.
            const Ref<PlayerBike> bike = player->Bike().Value();
            const bool hasCrashed = bike && bike->Physics().IsCrashed().Value();
            // The outcome is already settled, and only its telling waits for the crash to be seen.
            // If the bike is wrecked with one second left, the ride still ends as FailedByCrash
            // 1.5 seconds later, although the time has run out in between.
            return Streams::Timer(hasCrashed ? SecondsToSeeCrash : 0).Map([completion] { return completion; });
        })
        .Subscribe([this](BikeDeliveryCompletion completion) { CompleteMission(completion); })
        .AddTo(_run);

    // The ride does not wait for this answer, which is only logged. It is kept outside `_run` so
    // that a very short ride does not cut it off.
    offer.TryStartMission()
        .OnSuccess()
        .Subscribe([] { Log::Info("[BikeDeliveryMissionsSystem] Mission started."); })
        .AddTo(Disposables());
    // Fired last, when the bike, the checkpoints and the endings are all in place for listeners.
    _missionStarted.Execute(mission);
}

void BikeDeliveryMissionsSystem::WatchDamage(const std::shared_ptr<BikeDeliveryMission>& mission)
{
    const Ref<IPlayer> player = InputParams().Player;
    player->OnTriggerEntered()
        .Filter([](const Ref<Collider>& other) {
            return other && other->GetSceneObject().Layer() == Layers::Named("Water");
        })
        .Subscribe([this, mission] { Damage(*mission, BikeDeliveryMission::FullDurability); })
        .AddTo(_run);

    const auto* settings = InputParams().Client->Content->BikeDeliveryMissionSettings.First();
    // Without settings collisions cost nothing. The rule for water needs none, and so it is set up
    // before this.
    if (!settings)
        return;
    // The player may be without a bike for a while, so this waits for the first one that is there
    // and then stops looking.
    const auto stableBike = [player] {
        return player->Bike().First([](const Ref<PlayerBike>& bike) { return static_cast<bool>(bike); });
    };
    // Hits are listened to only after the settling time, and only on the bike found then. Those
    // before it are not made up for.
    Streams::Timer(SettlingTime)
        .SwitchToLatest(stableBike)
        .SwitchToLatest(HitsOf)
        .Subscribe([this, mission, settings](const BikeDeliveryHit& hit) { Damage(*mission, hit.DamageBy(*settings)); })
        .AddTo(_run);
}

/// False if there was no ride to end.
bool BikeDeliveryMissionsSystem::CompleteMission(BikeDeliveryCompletion completion)
{
    // GiveOwnBikeBack clears the loan, so a second ending does nothing, such as a cancellation in
    // the frame between reaching the finish and its handling.
    if (!_loan.IsActive())
        return false;
    // Keeps the ride alive to the end of this method, as `_mission` is emptied before the report
    // and the victory window read from it.
    const std::shared_ptr<BikeDeliveryMission> mission = _mission.Value();
    GiveOwnBikeBack(completion);
    // Told before `_mission` is emptied, so listeners can still find the ride there.
    _missionFinished.Execute({mission, EnumText(completion)});
    // Comes before `_mission` turns null, so that whoever reacts to the null no longer finds this
    // ride registered as active.
    _run.Clear();
    _mission.SetValue(nullptr);

    const bool isVictory = completion == Completed;
    // Checkpoints count only for a ride that was completed: one that fails after 3 of them reports
    // 0.
    const RpcCall report = InputParams().Client->User->BikeDeliveryMissions().TryFinishMission(
        isVictory, isVictory ? mission->Checkpoints().Value() : 0);
    // Set only after `_mission` has turned null, which is why the scene controller lets a frame
    // pass before it asks for the report.
    _report = report;
    const std::shared_ptr<RewardClaim> claim = RewardClaim::Follow(report, EndOfBikeDelivery(isVictory));
    if (isVictory)
    {
        ShowVictoryWindow(*mission, claim);
        return true;
    }
    // A failed ride pays nothing, so neither a late answer nor a refusal is worth a notice.
    claim->KeepSilent();
    // Waits for the answer, but for one real second at most, and gives up if the player goes to
    // the garage first. `_run` is already cleared here, so the wait belongs to Disposables().
    Streams::Merge(report.Completed(), Streams::Timer(SecondsUntilLate, Clock::Real))
        .First()
        .DelayFrames(1)
        .TakeUntil(InGarage(*InputParams().Player))
        .Subscribe([this, completion] { ShowFailureWindow(completion); })
        .AddTo(Disposables());
    return true;
}

/// It stands upright where the lent one was; or on the road, clear of what that was wrecked at.
void BikeDeliveryMissionsSystem::GiveOwnBikeBack(BikeDeliveryCompletion completion)
{
    IPlayer& player = *InputParams().Player;
    // Position and heading are taken before the loan ends, because the lent bike goes with it.
    // Only the turn about the vertical axis is kept: a bike lying at (80, 90, 40) is replaced by
    // one standing at (0, 90, 0).
    const Ref<PlayerBike> lent = player.Bike().Value();
    const Vector3 position = lent ? lent->GetTransform().Position() : player.WorldPosition();
    const float heading = player.WorldRotation().ToEuler().Y;

    player.SetActive(false);
    _loan.Clear();
    // Outside the city the player is left inactive, and nothing is respawned.
    if (player.UserActiveState().Value() != UserActiveState::InCity)
        return;
    player.SetActive(true);
    CustomRespawner& respawner = *InputParams().CustomRespawner;
    if (completion == FailedByCrash)
        respawner.RespawnToClosestRoad("", position);
    else
        respawner.Respawn(position, Quaternion::FromEuler(0, heading, 0), "");
}

// The windows

void BikeDeliveryMissionsSystem::ShowVictoryWindow(const BikeDeliveryMission& mission,
                                                   std::shared_ptr<RewardClaim> claim)
{
    // The bonus line is worked out from the checkpoints of the finished ride, so it reads 0 if
    // none was collected.
    const WebContent::BikeDeliveryMissions& record = mission.Record();
    ShowMissionRewards(InputParams().Client->WindowManager, InputParams().MoneyViews, BikeDeliveryMission::TitleCode,
                       {{"quest_reward", record.BaseRewardMoneyCode, record.BaseRewardMoneyAmount},
                        {"quest_reward_pointsbonus", record.BonusRewardMoneyCode, mission.Bonus()}},
                       std::move(claim), Disposables());
}

// Shows the window at once unless the question about the garage is on top. In that case it waits
// until something else or nothing is on top, pauses, and calls itself again, because the question
// may have come back during the pause.
void BikeDeliveryMissionsSystem::ShowFailureWindow(BikeDeliveryCompletion completion)
{
    const IWindowManager& windows = *InputParams().Client->WindowManager;
    const auto isAnswered = [](const Ref<Window>& top) {
        // No window on top counts as answered too.
        return !top || top->WindowName() != BackToTheGarageWindow::Desc.Name;
    };
    if (isAnswered(windows.TopModalWindow().Value()))
        windows.Show<MissionFailureWindow>({{BikeDeliveryMission::TitleCode}, GetFailureReasonCode(completion)})
            .AddTo(Disposables());
    else
        windows.TopModalWindow()
            .First(isAnswered)
            .Delay(PauseAfterQuestion)
            .TakeUntil(InGarage(*InputParams().Player))
            .Subscribe([this, completion] { ShowFailureWindow(completion); })
            .AddTo(Disposables());
}

// Signals

Observable<> BikeDeliveryMissionsSystem::ActiveMissionChanged() const
{
    // A ride signals with its checkpoints, and no ride signals once, so that the end of one is
    // noticed as well. Switching to the latest drops the checkpoints of the ride before.
    const auto progress = [](const std::shared_ptr<BikeDeliveryMission>& mission) {
        return mission ? mission->Checkpoints().AsUnit() : Streams::Return(Unit());
    };
    // The map asks also where an earlier step of loading has failed, which is told only after the last one.
    const ClientServices* client = InputParams().Client;
    const Observable<> updated = client ? BikeDeliveryOfferChanged(*client->User) : Streams::Never();
    return _mission.SwitchToLatest(progress).Merge(updated);
}

Observable<MissionChange> BikeDeliveryMissionsSystem::Changed() const
{
    // The ID is read when the signal comes, and is empty when no ride is on.
    return ActiveMissionChanged().Map([this] { return MissionChange{Type(), Mission() ? Mission()->ID() : ""}; });
}

Observable<MissionType> BikeDeliveryMissionsSystem::ChangedCountMissions() const
{
    // Follows the start and end of a ride but not its checkpoints, which leave the number of
    // missions as it is.
    return _mission.Map([this] { return Type(); });
}
}
