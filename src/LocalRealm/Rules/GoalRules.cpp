#include "LocalRealm/Rules/RuleBook.h"

#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Diff.h"

namespace LocalRealm
{
namespace
{
constexpr std::string_view CollectableGoalKind = "specifiedCollectible";

/// What each goal asked for at the player's last sign-in.
constexpr std::string_view GoalTargetsKey = "goalTargets";

// Daily tasks

/// Down to a second digit of 0 or 5 from 100 on, as "850 coins" is easier to keep in mind than "863".
int Rounded(int count)
{
    int step = 1;
    while (count / step >= 100)
        step *= 10;
    if (step > 1)
        step *= 5;
    return count / step * step;
}

void AddTask(PlayerState& player, const WebContent::DailyTasks& task)
{
    const int targetCount = std::max(1, Rounded(player.Context.Random.Range(task.MinCount, task.MaxCount + 1)));
    FindOrAdd(player.Edit(&Diff::dailyTasks).tasksProgress, &TaskProgressDTO::contentId, {task.Id, targetCount});
}

/// No two tasks of a day are of the same group.
void DrawTasks(PlayerState& player)
{
    std::vector<const WebContent::DailyTasks*> choices;
    for (const WebContent::DailyTasks& task : player.GameData.DailyTasks)
        choices.push_back(&task);

    for (const auto& settings : player.GameData.DailySettings->Settings)
    {
        for (int i = 0; i < settings.GenerateCount; ++i)
        {
            const auto* drawn = player.Draw(choices, [&](const WebContent::DailyTasks& task) {
                return task.Difficulty == settings.Difficulty ? task.GenerateWeight : 0;
            });
            if (!drawn)
                break;
            AddTask(player, *drawn);
            std::erase_if(choices, [&](const auto* task) {
                return task == drawn || (!task->GenerateGroup.empty() && task->GenerateGroup == drawn->GenerateGroup);
            });
        }
    }
}

/// What the old day has earned is not lost because nobody came to take it.
void PayUntakenTiers(PlayerState& player, const DailyProgressDTO& progress)
{
    const auto tiers = PlayerRules::DailyTiers(player.GameData);
    for (int index = progress.nextRewardIndex; index < std::ssize(tiers); ++index)
        if (const auto& tier = *tiers[index]; progress.dailyPoints >= tier.PointsRequired)
            player.Earn(tier.MoneyType, tier.MoneyAmount);
}

void GenerateDailyTasks(PlayerState& player, const EmptyRpcParameters&)
{
    DailyTasksDiff& daily = player.Edit(&Diff::dailyTasks);
    Require(player.Now() >= daily.nextGenerationTime, ERR_TOO_EARLY);
    if (daily.dailyProgress)
        PayUntakenTiers(player, *daily.dailyProgress);
    daily = {.nextGenerationTime = player.NextDayStart(), .dailyProgress = DailyProgressDTO()};
    DrawTasks(player);

    const WebContent::DailySettings& settings = *player.GameData.DailySettings;
    const WebContent::DailyTasks* videoTask = player.GameData.DailyTasks.Find(settings.VideoTaskId);
    if (settings.IsVideoTaskAvailable && videoTask)
        AddTask(player, *videoTask);
}

/// Null if it is none of today's.
TaskProgressDTO* FindTask(PlayerState& player, int contentId)
{
    return FindEntry(player.Edit(&Diff::dailyTasks).tasksProgress, &TaskProgressDTO::contentId, contentId);
}

void Advance(PlayerState& player, TaskProgressDTO& task, int increment)
{
    task.currentCount += std::min(increment, task.targetCount - task.currentCount);
    if (task.currentCount < task.targetCount || task.rewarded)
        return;
    task.rewarded = true;
    const auto& settings = Found(PlayerRules::DailyTaskSettings(player.GameData, task.contentId));
    player.Edit(&Diff::dailyTasks).dailyProgress.value().dailyPoints += settings.RewardPoints;
}

/// A report on a finished task, or on one of yesterday, is no fault: it may have left before the client heard of that.
void ReportDailyTask(PlayerState& player, const ReportDailyTaskRpcParameters& call)
{
    Require(call.increment >= 0, ERR_INVALID_VALUE);
    Found(player.GameData.DailyTasks.Find(call.contentId));
    if (TaskProgressDTO* task = FindTask(player, call.contentId))
        Advance(player, *task, call.increment);
}

void SkipDailyTask(PlayerState& player, const SkipDailyTaskRpcParameters& call)
{
    TaskProgressDTO& task = Found(FindTask(player, call.contentId));
    Require(!task.rewarded, ERR_ALREADY_DONE);
    Require(PlayerRules::IsSkippable(player.GameData, task), ERR_NOT_ALLOWED);
    player.Pay({PlayerRules::SkipPrice(player.GameData, task)});
    Advance(player, task, task.targetCount);
}

void TakeDailyReward(PlayerState& player, const EmptyRpcParameters&)
{
    std::optional<DailyProgressDTO>& progress = player.Edit(&Diff::dailyTasks).dailyProgress;
    Require(progress.has_value(), ERR_NOT_EARNED);
    const auto tiers = PlayerRules::DailyTiers(player.GameData);
    Require(progress->nextRewardIndex < std::ssize(tiers), ERR_ALREADY_DONE);
    const auto& tier = *tiers[progress->nextRewardIndex++];
    Require(progress->dailyPoints >= tier.PointsRequired, ERR_NOT_EARNED);
    player.Earn(tier.MoneyType, tier.MoneyAmount);
}

// District goals

/// Whether the player has what the goal asks for. None for the goals that count what happens on a ride, of which the
/// server knows nothing.
std::optional<bool> HasPossession(PlayerState& player, const WebContent::Goals& goal)
{
    if (goal.Kind == PlayerRules::BuyBikeGoalKind)
        return player.OwnsBike(goal.Bike);
    if (goal.Kind == CollectableGoalKind)
        return FindEntry(player.Read(&Diff::collectables).availableCollectables, &CodeEntry::code,
                         std::string_view(goal.CollectableInstanceCode)) != nullptr;
    return std::nullopt;
}

/// The count that is as large a share of the new target as `count` is of the old one, if that was lower.
int KeepShare(int count, int64_t target, int64_t newTarget)
{
    const int64_t kept = target > 0 && target < newTarget ? (count * newTarget + target - 1) / target : count;
    return static_cast<int>(std::min(kept, newTarget));
}

/// Who is on the way to a target that the game data has raised keeps the share that is done, and the rewards that are
/// open by it. Who has passed one that it has lowered has reached it.
void FollowChangedTargets(PlayerState& player)
{
    // The state of a player who last signed in before targets were kept has none. Of the goals that have changed since,
    // these are what they asked for then.
    const Json first = Json::Object({{"301", 10}, {"302", 6}, {"303", 50000}, {"305", 5}, {"306", 20000}, {"307", 3}});
    const Json last = player.Transaction.ReadNote(GoalTargetsKey, first);
    Json targets = Json::Object();
    for (const WebContent::Goals& goal : player.GameData.Goals)
        targets.Add(std::to_string(goal.Id), goal.X);
    if (targets == last)
        return;
    player.Transaction.WritePrivate(GoalTargetsKey, targets);

    for (DistrictsDiff::District& district : ListOf(player.Edit(&Diff::districts).progress))
        for (DistrictsDiff::Goal& progress : district.goals)
            if (const WebContent::Goals* goal = player.GameData.Goals.Find(progress.id))
                if (const Json* target = last.Find(std::to_string(goal->Id)))
                {
                    progress.x = KeepShare(progress.x, target->AsInteger(), goal->X);
                    progress.completed |= progress.x > 0 && progress.x == goal->X;
                }
}

/// Nothing is taken back, not even if the game data has raised the target since.
DistrictsDiff::Goal& RaiseGoal(PlayerState& player, const WebContent::Goals& goal, int count)
{
    auto& goals =
        FindOrAdd(player.Edit(&Diff::districts).progress, &DistrictsDiff::District::id, {goal.DistrictId}).goals;
    auto progress = std::ranges::find(goals, goal.Id, &DistrictsDiff::Goal::id);
    if (progress == goals.end())
        progress = goals.insert(progress, {.id = goal.Id});
    progress->x = std::max(progress->x, std::min(count, goal.X));
    progress->completed |= progress->x >= goal.X;
    return *progress;
}

void SetGoalProgress(PlayerState& player, const DistrictSetGoalProgressRpcParameters& call)
{
    const WebContent::Goals& goal = Found(player.GameData.Goals.Find(call.goalId));
    Require(goal.DistrictId == call.districtId && call.x >= 0, ERR_INVALID_VALUE);
    const std::optional<bool> hasPossession = HasPossession(player, goal);
    Require(hasPossession.value_or(true), ERR_NOT_EARNED);
    RaiseGoal(player, goal, hasPossession ? goal.X : call.x).y = call.y;
}

/// A client reports these goals only in the moment of the purchase or the find, and that moment never comes again.
void CompletePossessionGoals(PlayerState& player)
{
    for (const WebContent::Goals& goal : player.GameData.Goals)
        if (HasPossession(player, goal).value_or(false))
            RaiseGoal(player, goal, goal.X);
}

/// The bike gets the colour whether or not the player has that bike yet.
void GrantRewardColor(PlayerState& player, int colorId)
{
    if (const auto* offer = PlayerRules::FindWonColor(player.GameData, colorId))
        GrantColor(player, offer->BikeId, offer->CustomColorId);
}

/// The one that is not for sale.
void GrantHiddenBike(PlayerState& player)
{
    const auto hidden = std::ranges::find_if(player.GameData.Bikes, &WebContent::Bikes::IsHidden);
    if (hidden != player.GameData.Bikes.end() && !player.OwnsBike(hidden->Id))
        GrantBike(player, *hidden);
}

void GrantReward(PlayerState& player, const WebContent::DistrictGoalRewards& reward)
{
    ListOf(player.Edit(&Diff::districts).receivedRewards).push_back({reward.Id});
    if (reward.RewardType == "color")
        GrantRewardColor(player, reward.Color);
    else if (reward.RewardType == "flag")
        GrantFlag(player, reward.Flag);
    else if (reward.RewardType == "stunt")
        GrantStunt(player, reward.Stunt);
    else if (reward.RewardType == "bike")
        GrantHiddenBike(player);
    else
        player.Earn(reward.MoneyCode, reward.MoneyAmount);
}

void GetGoalReward(PlayerState& player, const DistrictGetGoalRewardRpcParameters& call)
{
    const WebContent::Districts& district = Found(player.GameData.Districts.Find(call.districtId));
    const DistrictsDiff& state = player.Read(&Diff::districts);
    const DistrictsDiff::District* progress = FindEntry(state.progress, &DistrictsDiff::District::id, district.Id);
    const int percent =
        PlayerRules::DistrictPercent(district, progress ? progress->goals : std::span<const DistrictsDiff::Goal>());

    bool hasGranted = false;
    for (const WebContent::DistrictGoalRewards& reward : district.DistrictGoalRewardsResolve)
    {
        const bool isAskedFor = call.rewardId.value_or(reward.Id) == reward.Id;
        if (!isAskedFor || reward.Progress > percent || FindEntry(state.receivedRewards, &IdEntry::id, reward.Id))
            continue;
        GrantReward(player, reward);
        hasGranted = true;
    }
    Require(hasGranted, ERR_NOT_EARNED);
}
}

void AddGoalRules(RuleBook& rules)
{
    rules.OnSignIn(FollowChangedTargets);
    rules.OnSignIn(CompletePossessionGoals);
    rules.Add(Calls::DailyGenerateTasks, GenerateDailyTasks);
    rules.Add(Calls::DailyReportTask, ReportDailyTask);
    rules.Add(Calls::DailySkipTask, SkipDailyTask);
    rules.Add(Calls::DailyTakeReward, TakeDailyReward);
    rules.Add(Calls::DistrictSetGoalProgress, SetGoalProgress);
    rules.Add(Calls::DistrictGetGoalReward, GetGoalReward);
}
}
