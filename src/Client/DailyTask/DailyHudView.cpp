/*
 * Queues the ids of finished tasks and plays their titles one after another on the riding display,
 * while a separate countdown can put up a warning about an untaken reward. Both use the same title
 * and tweens, so `_blockNotifications` settles who owns them: a raised warning cancels the running
 * notices and discards later ones until it is dropped. New ids and changes of the free state both
 * lead to `ShowCompletedTasks`, which keeps at most one `PlayNotices` running to drain the queue.
 */
#include "Client/DailyTask/DailyHudView.h"

#include "Client/DailyTask/DailyButtonView.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(DailyHudView, Component, FIELD(_showLine), FIELD(_hideLine), FIELD(_showButton), FIELD(_hideButton),
              FIELD(_taskTitle), FIELD(_dailyButtonView));

void DailyHudView::Init()
{
    _completedTaskIds.clear();
    _blockNotifications = false;
    // These slots are refilled again and again, so they are not in `Disposables()` and must be
    // emptied by hand, or a notice or the timer would outlive the view's subscriptions.
    AtDispose([this] {
        _notice.Clear();
        _title.Clear();
        _criticalTimer.Clear();
    });

    UserDailyTasks& daily = Client().User->DailyTasks();
    daily.TasksCompleted()
        .Subscribe([this](const std::vector<int>& ids) {
            _completedTaskIds.insert(_completedTaskIds.end(), ids.begin(), ids.end());
            ShowCompletedTasks();
        })
        .AddTo(Disposables());
    // `StartWith` runs the check once right away, so a reward that is already waiting gets its
    // timer without an update.
    daily.Updated().StartWith().Subscribe([this] { WatchUntakenRewards(); }).AddTo(Disposables());
    _dailyButtonView->Init({}).AddTo(Disposables());
    // As in the garage.
    _dailyButtonView->GetSceneObject().SetActive(false);
    Client()
        .Tutorial->UnblockOnStep(TutorialIndex::BikeMission)
        .Subscribe([this] { _dailyButtonView->GetSceneObject().SetActive(true); })
        .AddTo(Disposables());

    const auto isFree = [](bool isTutorialDone, bool isRegionBusy) { return isTutorialDone && !isRegionBusy; };
    Streams::CombineLatest(isFree, Client().Tutorial->TutorialCompleted(), InputParams().IsRegionBusy)
        .Subscribe([this](bool isNowFree) {
            _isFree = isNowFree;
            ShowCompletedTasks();
        })
        .AddTo(Disposables());
}

void DailyHudView::ShowCompletedTasks()
{
    // Ids that arrive during the warning are dropped, not kept for later. A running notice needs
    // no restart, as its loop also picks up ids appended meanwhile.
    if (_blockNotifications)
        _completedTaskIds.clear();
    else if (_isFree && !_completedTaskIds.empty() && !_notice.IsActive())
        _notice = PlayNotices();
}

/// One deed can finish several tasks, of which the server tells one by one.
Task<> DailyHudView::PlayNotices()
{
    RestartSafe(_showButton);
    // The button frames the whole batch: two queued ids show it once, play the line twice, then
    // hide it. If the view stops being free, the current title still finishes and the rest stay
    // queued.
    while (_isFree && !_completedTaskIds.empty())
    {
        const WebContent::DailyTasks* task = Client().Content->DailyTasks.Find(_completedTaskIds.front());
        _completedTaskIds.erase(_completedTaskIds.begin());
        ShowTitle(task ? std::string_view(task->Title) : "");
        RestartSafe(_showLine);
        co_await Delay(NotificationShowTime);
        const auto hidden = FirstValue(RestartAsObservable(_hideLine));
        co_await hidden;
    }
    RestartSafe(_hideButton);
}

void DailyHudView::ShowTitle(std::string_view phrase)
{
    _title = Client().LocalizationSystem->Localize(_taskTitle, phrase);
}

void DailyHudView::WatchUntakenRewards()
{
    _criticalTimer.Clear();
    const UserDailyTasks& daily = Client().User->DailyTasks();
    if (!daily.HasReward())
        return DropCriticalNotice();
    // With 1000 seconds left the warning comes after 700; with 200 left the difference is negative
    // and it comes at once.
    const float wait = std::max(0.f, daily.TimeBeforeNextGeneration() - SecondsBeforeCriticalNotification);
    _criticalTimer = Streams::Timer(wait).Subscribe([this] { RaiseCriticalNotice(); });
}

void DailyHudView::RaiseCriticalNotice()
{
    // Later updates start the timer again while the warning is up; the old flag value keeps the
    // tweens from replaying.
    if (std::exchange(_blockNotifications, true))
        return;
    // Must come before the new title, or the running notice would go on to replace it and hide the
    // line.
    _notice.Clear();
    ShowTitle(CriticalTaskTitle);
    RestartSafe(_showButton);
    RestartSafe(_showLine);
}

void DailyHudView::DropCriticalNotice()
{
    // Without a raised warning nothing is hidden, as the line may belong to a notice that is
    // playing.
    if (!std::exchange(_blockNotifications, false))
        return;
    RestartSafe(_hideLine);
    RestartSafe(_hideButton);
}
}
