#include "Shared/User/Parts/UserDailyTasks.h"

#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserDailyTasks::UserDailyTasks(const UserServices& services, const IUserMoney& money)
    : UserPart(services, &Diff::dailyTasks), _money(money)
{
    int previousPoints = 0;
    for (const auto* tier : PlayerRules::DailyTiers(_content))
    {
        _progressItems.emplace_back(static_cast<int>(_progressItems.size()), *tier, previousPoints, _progress);
        previousPoints = tier->PointsRequired;
    }
}

void UserDailyTasks::Apply(const DailyTasksDiff& section)
{
    const bool isFirstSection = _appliedSections++ == 0;
    _nextGenerationTime = section.nextGenerationTime;
    const DailyProgressDTO progress = section.dailyProgress.value_or(DailyProgressDTO());
    _progress = {.NextRewardIndex = progress.nextRewardIndex, .DailyPoints = progress.dailyPoints};
    for (const TaskProgressDTO& entry : EntriesOrNone(section.tasksProgress))
        if (const auto* settings = PlayerRules::DailyTaskSettings(_content, entry.contentId))
            _progress.TotalPoints += settings->RewardPoints;

    const std::vector<int> completed = ApplyTasks(section);
    if (!completed.empty() && !isFirstSection)
    {
        _hasNotifications.SetValue(true);
        _tasksCompleted.Execute(completed);
    }
    _updated.Execute();
}

std::vector<int> UserDailyTasks::ApplyTasks(const DailyTasksDiff& section)
{
    std::vector<int> completed;
    Synchronise(
        _tasks, section.tasksProgress, WhenAbsent::Empty, &TaskProgressDTO::contentId,
        [this](const TaskProgressDTO& entry) {
            return std::make_shared<DailyTask>(_content, _money, entry.contentId, entry.targetCount);
        },
        [&](const std::shared_ptr<DailyTask>& task, const TaskProgressDTO& entry) {
            if (task->CurrentCount() < entry.targetCount && entry.currentCount >= entry.targetCount)
                completed.push_back(entry.contentId);
            // The target too: a task that is drawn two days running may have another one.
            task->_progress = entry;
            task->_reportedCount = 0;
        });
    return completed;
}

bool UserDailyTasks::HasReward() const
{
    return std::ranges::count(_progressItems, RewardState::CanTakeReward, &DailyProgressItem::State) > 0;
}

RpcCall UserDailyTasks::GenerateDailyTasks()
{
    return Call(Calls::DailyGenerateTasks);
}

bool UserDailyTasks::CanReportTask(int contentId) const
{
    const std::shared_ptr<DailyTask>* found = _tasks.Find(contentId);
    if (!found)
        return false;
    const DailyTask& task = **found;
    return task.Content() && task.PredictCurrentCount() <= task.TargetCount() && !task.Rewarded();
}

RpcCall UserDailyTasks::ReportDailyTask(int contentId, int increment)
{
    if (!CanReportTask(contentId))
        return RpcCall::NotAllowed();
    const std::shared_ptr<DailyTask> task = _tasks.At(contentId);
    task->_reportedCount += increment;

    const RpcCall call = Call(Calls::DailyReportTask, {contentId, increment});
    return Then(call, [this, task, increment, sectionsAtReport = _appliedSections](const RpcResult& result) {
        const bool isStillPredicted = _appliedSections == sectionsAtReport;
        if (!result.Succeeded() && isStillPredicted)
            task->_reportedCount -= increment;
    });
}

bool UserDailyTasks::CanSkipTask(int contentId) const
{
    const std::shared_ptr<DailyTask>* task = _tasks.Find(contentId);
    return task && (*task)->CanSkip();
}

RpcCall UserDailyTasks::SkipDailyTask(int contentId)
{
    return CallIf(CanSkipTask(contentId), Calls::DailySkipTask, {contentId});
}

RpcCall UserDailyTasks::TakeDailyReward(int index)
{
    const bool isReady =
        index >= 0 && index < std::ssize(_progressItems) && _progressItems[index].State() == RewardState::CanTakeReward;
    return CallIf(isReady, Calls::DailyTakeReward, {}, {"dailyquest_reward", std::to_string(index)});
}
}
