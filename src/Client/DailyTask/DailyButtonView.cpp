/*
 * Keeps two separate signs on one button, both driven by the player's daily tasks: a mark for a
 * waiting reward and a pair of tweens for news. A click opens the task window.
 */
#include "Client/DailyTask/DailyButtonView.h"

#include "Client/DailyTask/DailyTaskWindow.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(DailyButtonView, Component, FIELD(_notificationOn), FIELD(_notificationOff), FIELD(_rewardMark),
              FIELD(_actionButton));

void DailyButtonView::Init()
{
    const UserDailyTasks& daily = Client().User->DailyTasks();
    // `StartWith` sets the mark at once, not only after the first update.
    daily.Updated()
        .StartWith()
        .Subscribe([this, &daily] { _rewardMark->SetActive(daily.HasReward()); })
        .AddTo(Disposables());
    daily.HasNotifications()
        .Subscribe([this](bool hasNews) { RestartEither(hasNews, _notificationOn, _notificationOff); })
        .AddTo(Disposables());
    // The window is tied to this button's `Disposables()` as well.
    _actionButton->Clicked()
        .Subscribe([this] { Client().WindowManager->Show<DailyTaskWindow>().AddTo(Disposables()); })
        .AddTo(Disposables());
}
}
