#include "Client/DailyTask/DailyTaskSystem.h"

#include "Analytics/IAnalytics.h"
#include "Client/DailyTask/DailyTaskHandlers.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/AskUntilAnswered.h"
#include "Shared/User/Parts/UserDailyTasks.h"

namespace Game
{
namespace
{
// Seconds.

/// The client counts whole seconds and may be almost one ahead of the server, which refuses to draw tasks too early.
constexpr float SafeTimeCorrection = 1;
/// Between two days, in case the server agrees and yet tells of no new one.
constexpr float ShortestDay = 10;
}

DailyTaskSystem::DailyTaskSystem(UserDailyTasks& tasks, UserDiffHandler& server, const Content& content,
                                 IAnalytics& analytics)
    : _tasks(tasks), _server(server), _content(content), _analytics(analytics)
{
    RunDays().AddTo(_disposables);
}

Task<> DailyTaskSystem::RunDays()
{
    const auto isDue = [this] { return _tasks.TimeBeforeNextGeneration() <= -SafeTimeCorrection; };
    while (true)
    {
        // By the server's clock, as game time falls behind in slow motion and stands while the machine sleeps.
        const auto due = FirstValue(Streams::EveryPhysicsStep().StartWith().Filter(isDue));
        co_await due;
        const auto taken = TakeReadyRewards();
        co_await taken;
        const auto generated = AskUntilAnswered(
            _server, [this, isDue] { return isDue() ? _tasks.GenerateDailyTasks() : RpcCall::NotAllowed(); });
        co_await generated;
        co_await Delay(ShortestDay);
    }
}

/// One after the other, as the server hands out the next tier at each call.
Task<> DailyTaskSystem::TakeReadyRewards()
{
    for (const DailyProgressItem& tier : _tasks.ProgressItems())
    {
        if (tier.State() != RewardState::CanTakeReward)
            continue;
        const RpcCall taken = _tasks.TakeDailyReward(tier.Index());
        co_await taken;
    }
}

void DailyTaskSystem::TryReportDailyTask(const DailyTaskHandlerBase& deed)
{
    for (const auto& [contentId, increment] : deed.GetValidTaskIds(_content, _tasks))
        _tasks.ReportDailyTask(contentId, increment)
            .OnSuccess()
            .Subscribe([this, id = contentId] {
                _analytics.SendDailyTaskAction(id, _tasks.Progress().DailyPoints,
                                               AnalyticsDailyTaskActionType::Progress);
            })
            .AddTo(_disposables);
}
}
