#pragma once

#include "Engine/Reactive/ReactiveDictionary.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/Parts/DailyProgressItem.h"
#include "Shared/User/Parts/DailyTask.h"
#include "Shared/User/Sections/Goals.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// The day's tasks, the points they have earned, and the rewards that those unlock.
class UserDailyTasks final : public UserPart<DailyTasksDiff>
{
public:
    UserDailyTasks(const UserServices& services, const IUserMoney& money);

    /// Seconds; 0 or less once new tasks are due.
    float TimeBeforeNextGeneration() const { return static_cast<float>(_nextGenerationTime - Now()); }
    /// The content ids of the tasks that a diff has just completed.
    Observable<std::vector<int>> TasksCompleted() const { return _tasksCompleted; }
    /// True from the completion of a task until `DropNotification`.
    const ReadOnlyProperty<bool>& HasNotifications() const { return _hasNotifications; }
    void DropNotification() { _hasNotifications.SetValue(false); }

    const DailyProgress& Progress() const { return _progress; }
    const std::vector<DailyProgressItem>& ProgressItems() const { return _progressItems; }
    /// Whether one can be taken.
    bool HasReward() const;
    /// Keyed by content id.
    const ReactiveDictionary<int, std::shared_ptr<DailyTask>>& Tasks() const { return _tasks; }

    RpcCall GenerateDailyTasks();
    RpcCall ReportDailyTask(int contentId, int increment);
    bool CanSkipTask(int contentId) const;
    RpcCall SkipDailyTask(int contentId);
    /// The server pays the first tier not yet taken, whichever `index` is named.
    RpcCall TakeDailyReward(int index);

private:
    void Apply(const DailyTasksDiff& section) override;
    /// Returns the ids of the tasks that have reached their target by this.
    std::vector<int> ApplyTasks(const DailyTasksDiff& section);
    bool CanReportTask(int contentId) const;

    const IUserMoney& _money;
    int64_t _nextGenerationTime = 0;
    DailyProgress _progress;
    std::vector<DailyProgressItem> _progressItems;
    ReactiveDictionary<int, std::shared_ptr<DailyTask>> _tasks;
    ReactiveProperty<bool> _hasNotifications;
    ReactiveCommand<std::vector<int>> _tasksCompleted;
    int _appliedSections = 0;
};
}
