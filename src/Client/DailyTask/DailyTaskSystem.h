#pragma once

#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
class Content;
class DailyTaskHandlerBase;
class IAnalytics;
class UserDailyTasks;
class UserDiffHandler;

/// Keeps the player's daily tasks going: it has each new day's tasks drawn, after the rewards of the old day were
/// taken, and reports what counts for them.
class DailyTaskSystem final : public Object
{
public:
    /// All of it must outlast the system's `Dispose`. The work begins at once.
    DailyTaskSystem(UserDailyTasks& tasks, UserDiffHandler& server, const Content& content, IAnalytics& analytics);
    void Dispose() { _disposables.Clear(); }

    /// Reports the deed for each task that it counts for: `TryReportDailyTask(JumpDailyTaskHandler(1.5f))`.
    void TryReportDailyTask(const DailyTaskHandlerBase& deed);

private:
    Task<> RunDays();
    Task<> TakeReadyRewards();

    UserDailyTasks& _tasks;
    UserDiffHandler& _server;
    const Content& _content;
    IAnalytics& _analytics;
    DisposableGroup _disposables;
};
}
