#include "Client/DistrictGoal/DistrictGoalSystem.h"

#include "Client/Districts/DistrictsConfig.h"
#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Client/Missions/Follow/FollowMission.h"
#include "Client/StuntMissionSystem/StuntMissionSystem.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "WebContent/Content.h"

namespace Game
{
using enum DistrictGoalType;

void DistrictGoalSystem::Init()
{
    _pending.clear();
    WatchMissions();
    WatchEvents();
    WatchRide();
}

// The deeds

void DistrictGoalSystem::WatchMissions()
{
    const PlayerDeeds& deeds = InputParams().Deeds;
    deeds.BikeBought.Subscribe([this](int bikeId) { CompleteGoalsOfBike(bikeId); }).AddTo(Disposables());

    const auto countMission = [this](const MissionResult& end) {
        const auto* district = end.Mission ? GetDistrictForPoint(end.Mission->Position()) : nullptr;
        if (const auto* delivery = dynamic_cast<const DeliveryMission*>(end.Mission.get()); delivery && end.IsWon())
            Count(district, {.Type = completeMissionDelivery, .IsMeant = [delivery](const WebContent::Goals& goal) {
                                 const auto* cargo = goal.CargoCode.empty() ? nullptr : goal.Cargo();
                                 return !cargo || cargo->Code == EnumText(delivery->PackageType());
                             }});
        if (const auto* pursuit = dynamic_cast<const FollowMission*>(end.Mission.get()); pursuit && end.IsWon())
            Count(district, {.Type = completeMissionFollow, .IsMeant = [pursuit](const WebContent::Goals& goal) {
                                 const auto* target = goal.MissionTarget();
                                 return target && target->Code == EnumText(pursuit->Data().TargetType);
                             }});
        const auto* show = dynamic_cast<const StuntMissionWrapper*>(end.Mission.get());
        if (show && end.Result == EnumText(CompleteType::Success))
            Count(district, {.Type = completeMissionStunts});
    };
    deeds.MissionFinished.Subscribe(countMission).AddTo(Disposables());
    deeds.FastTrackEnded
        .Subscribe([this](const PlayerDeeds::FastTrackRun& run) {
            const auto isLongEnough = [&run](const WebContent::Goals& goal) { return run.PointsReached >= goal.Y; };
            Count(GetDistrictForPoint(run.Start),
                  {.Type = completeMissionTime, .Y = run.PointsReached, .IsMeant = isLongEnough});
        })
        .AddTo(Disposables());
}

void DistrictGoalSystem::WatchEvents()
{
    const PlayerDeeds& deeds = InputParams().Deeds;
    const auto countStart = [this](const Observable<std::shared_ptr<IMission>>& started, DistrictGoalType type) {
        started
            .Subscribe([this, type](const std::shared_ptr<IMission>& event) {
                Count(GetDistrictForPoint(event->Position()), {.Type = type});
            })
            .AddTo(Disposables());
    };
    countStart(deeds.RaceStarted, raceParticipate);
    countStart(deeds.EventStarted, eventParticipate);
    deeds.RaceFinished
        .Subscribe([this](const PlayerDeeds::Race& race) {
            const auto isGoodPlace = [&race](const WebContent::Goals& goal) {
                return goal.Y < 1 || race.Place <= goal.Y;
            };
            Count(GetDistrictForPoint(race.Mission->Position()),
                  {.Type = racePosition, .Y = race.Place, .IsMeant = isGoodPlace});
        })
        .AddTo(Disposables());
}

void DistrictGoalSystem::WatchRide()
{
    const PlayerDeeds& deeds = InputParams().Deeds;
    const Content& content = *InputParams().Content;
    deeds.StuntCheckPassed.Subscribe([this] { CountHere({.Type = stuntCheckRewards}); }).AddTo(Disposables());
    deeds.JumpCheckPassed.Subscribe([this] { CountHere({.Type = jumpCheckRewards}); }).AddTo(Disposables());
    deeds.SpeedCheckPassed
        .Subscribe([this](int levels) { CountHere({.Type = speedCheckRewards, .Increment = levels}); })
        .AddTo(Disposables());

    deeds.CollectableTaken
        .Subscribe([this, &content](const std::string& code) {
            const WebContent::Collectables* taken = content.Collectables.Find(code);
            CountHere({.Type = collectibles, .IsMeant = [taken](const WebContent::Goals& goal) {
                           return goal.CollectableCode.empty() ||
                                  (taken && goal.CollectableCode == taken->CollectableTypeCode);
                       }});
            CountHere({.Type = specifiedCollectible, .IsMeant = [&code](const WebContent::Goals& goal) {
                           return goal.CollectableInstanceCode == code;
                       }});
        })
        .AddTo(Disposables());

    deeds.MoneyChanged
        .Subscribe([this](const UserMoney::BalanceChange& change) {
            const auto isThatMoney = [&change](const WebContent::Goals& goal) { return goal.MoneyType == change.Code; };
            if (const int gain = change.NewAmount - change.OldAmount; gain >= 1)
                CountHere({.Type = earnMoney, .Increment = gain, .IsMeant = isThatMoney});
        })
        .AddTo(Disposables());

    const auto countScore = [this](int points) {
        if (points >= 1)
            CountHere({.Type = earnScore, .Increment = points});
    };
    deeds.JumpScored
        .Subscribe([this, countScore, &content](const StuntsResult& jump) {
            countScore(jump.Points);
            for (const std::string& code : jump.FinishedStunts)
                if (const WebContent::Stunts* stunt = content.Stunts.Find(code))
                    CountHere({.Type = doStunts, .IsMeant = [stunt](const WebContent::Goals& goal) {
                                   return goal.StuntCategoryCode == stunt->Category;
                               }});
        })
        .AddTo(Disposables());
    deeds.NearMissScored.Subscribe(countScore).AddTo(Disposables());
}

void DistrictGoalSystem::CompleteGoalsOfBike(int bikeId)
{
    for (const WebContent::Districts& district : InputParams().Content->Districts)
        for (const WebContent::Goals& goal : district.DistrictGoalsResolve)
            if (goal.Bike == bikeId)
                Send(goal, std::max(1, goal.X), 0);
}

// The goals

const WebContent::Districts* DistrictGoalSystem::CurrentDistrict() const
{
    const std::optional<Vector3> position = InputParams().BikePosition();
    return position ? GetDistrictForPoint(*position) : nullptr;
}

const WebContent::Districts* DistrictGoalSystem::GetDistrictForPoint(Vector3 point) const
{
    const std::string title = InputParams().DistrictsConfig->GetTechTitleDistrictByPoint(point);
    for (const WebContent::Districts& district : InputParams().Content->Districts)
        if (!title.empty() && district.TechTitle == title)
            return &district;
    return nullptr;
}

void DistrictGoalSystem::Count(const WebContent::Districts* district, const Deed& deed)
{
    if (!district)
        return;
    for (const WebContent::Goals& goal : district->DistrictGoalsResolve)
        if (goal.Kind == EnumText(deed.Type) && (!deed.IsMeant || deed.IsMeant(goal)))
            SetGoalProgress(goal, deed.Increment, deed.Y);
}

void DistrictGoalSystem::SetGoalProgress(const WebContent::Goals& goal, int addCountProgress, int progressY)
{
    const UserDistrictGoals& goals = *InputParams().Goals;
    const auto sent = _pending.find(goal.Id);
    const int total =
        sent == _pending.end() ? goals.GetGoalCurrentProgress(goal.DistrictId, goal.Id) : sent->second.Total;
    const bool isReachedSoon = sent != _pending.end() && total >= goal.X;
    if (!isReachedSoon && !goals.CheckGoalCompleted(goal.DistrictId, goal.Id))
        Send(goal, total + addCountProgress, progressY);
}

/// The total of several deeds in a row must not wait for the replies in between.
void DistrictGoalSystem::Send(const WebContent::Goals& goal, int total, int progressY)
{
    _changeGoalProgress.SetValue({&goal, total});
    Pending& pending = _pending[goal.Id];
    pending.Total = total;
    ++pending.Calls;
    InputParams()
        .Goals->SetGoalProgress(goal.DistrictId, goal.Id, total >= goal.X, total, progressY)
        .Completed()
        .Subscribe([this, id = goal.Id] {
            if (--_pending.at(id).Calls == 0)
                _pending.erase(id);
        })
        .AddTo(Disposables());
}
}
