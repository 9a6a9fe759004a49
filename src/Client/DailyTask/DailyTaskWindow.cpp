/*
 * Shows the day's tasks, points and reward tiers, and acts on presses. `Init` makes the
 * subscriptions that last as long as the window, while `Refresh` rebuilds the contents from
 * `UserDailyTasks` and keeps their handles in `_refreshDisposable`, which it empties first each
 * time. A press on a task leads to an advert or a purchase, one on a tier to a claim or a hint.
 * Progress is not written into the views by these handlers; it shows with the next update.
 */
#include "Client/DailyTask/DailyTaskWindow.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/Bank/RewardClaim.h"
#include "Client/DailyTask/DailyProgressView.h"
#include "Client/Rewards/BonusFactory.h"
#include "Client/Rewards/ReceivedRewardWindow.h"
#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "MetaNetwork/KeptCalls.h"
#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(DailyTaskWindow, Window, FIELD(_moneyViews), FIELD(_dailyPointsText), FIELD(_stateText), FIELD(_timer),
              FIELD(_dailyProgressViews), FIELD(_dailyTaskScroller));

namespace
{
// Both the check for a claim under way and the claim itself take the name from here, as they must
// agree for the check to find it.
std::string NextRewardThing()
{
    return KeptCalls::ThingOf(Calls::DailyTakeReward, {});
}

// Gives the first tier that can be taken, or null if there is none. The pointer leads into the
// tiers' own list, so it should not be held across an update.
const DailyProgressItem* NextReward(const UserDailyTasks& daily)
{
    const auto& tiers = daily.ProgressItems();
    const auto next = std::ranges::find(tiers, RewardState::CanTakeReward, &DailyProgressItem::State);
    return next == tiers.end() ? nullptr : &*next;
}
}

void DailyTaskWindow::Init()
{
    // Forgetting the places lets the first refresh use the display order as it is.
    _places.clear();
    AtDispose([this] {
        _claim.Clear();
        _refreshDisposable.Clear();
    });
    const WebContent::UiSettings& codes = *Client().Content->UiSettings;
    _moneyViews->Init({{std::string(codes.HardMoneyCode), std::string(codes.SoftMoneyCode)}}).AddTo(Disposables());

    UserDailyTasks& daily = Client().User->DailyTasks();
    // The time left can fall below zero while new tasks are still awaited, and the countdown then
    // stays at 0.
    _timer->Init({[&daily] { return std::max(0.0, static_cast<double>(daily.TimeBeforeNextGeneration())); }})
        .AddTo(Disposables());
    _dailyTaskScroller.Clicked()
        .Subscribe([this](const DailyTaskClick& click) { OnTaskClicked(click); })
        .AddTo(Disposables());
    // The shorter list sets the bound, so five tiers with three views give three subscriptions and
    // no index runs past either end. `Refresh` uses the same bound.
    const size_t tiers = std::min(daily.ProgressItems().size(), _dailyProgressViews.size());
    for (size_t index = 0; index < tiers; ++index)
        _dailyProgressViews[index]
            ->OnClick()
            .Subscribe([this, index] { OnProgressClicked(index); })
            .AddTo(Disposables());
    // Late, as the balance of the same diff decides what can be skipped.
    BetweenClicks(daily.Updated().SampleAtEndOfFrame(), GetSceneObject())
        .StartWith()
        .Subscribe([this] { Refresh(); })
        .AddTo(Disposables());
}

void DailyTaskWindow::Refresh()
{
    // Lets go of what the last refresh set up before the same views are initialised again, or
    // their subscriptions would pile up with each update.
    _refreshDisposable.Clear();
    UserDailyTasks& daily = Client().User->DailyTasks();
    _dailyPointsText->SetText(Format("<size=130%><color=#F8EF21>{0}</color></size>/{1}", daily.Progress().DailyPoints,
                                     daily.Progress().TotalPoints));
    const size_t tiers = std::min(daily.ProgressItems().size(), _dailyProgressViews.size());
    for (size_t index = 0; index < tiers; ++index)
        _dailyProgressViews[index]->Init({&daily.ProgressItems()[index]}).AddTo(_refreshDisposable);
    std::vector<std::shared_ptr<DailyTask>> tasks = InDisplayOrder(daily);
    KeepPlaces(tasks);
    _dailyTaskScroller.Init(std::move(tasks)).AddTo(_refreshDisposable);
    daily.DropNotification();
    ShowState();
}

/// While the window is open no task moves under the pointer, or a second press would pay for skipping another one.
void DailyTaskWindow::KeepPlaces(std::vector<std::shared_ptr<DailyTask>>& tasks)
{
    // A task without a place gets the index past the last one, so newcomers follow the known
    // tasks, in display order thanks to the stable sort. With places 7, 3, 9, the list 3, 12, 9, 7
    // gets the keys 1, 3, 2, 0 and becomes 7, 3, 9, 12. With no places yet, all keys are 0 and
    // nothing moves.
    const auto placeOf = [this](const std::shared_ptr<DailyTask>& task) {
        return std::ranges::find(_places, task->ContentId()) - _places.begin();
    };
    std::ranges::stable_sort(tasks, {}, placeOf);
    // Rebuilt from the result, so tasks that are gone lose their place and new ones hold theirs
    // from now on.
    _places.clear();
    for (const std::shared_ptr<DailyTask>& task : tasks)
        _places.push_back(task->ContentId());
}

void DailyTaskWindow::ShowState()
{
    const UserDailyTasks& daily = Client().User->DailyTasks();
    const bool hasTasksLeft =
        std::ranges::any_of(daily.Tasks(), [](const auto& entry) { return !entry.Value->Rewarded(); });
    // A reward to collect comes before open tasks. Waiting is shown only if no tier can be taken
    // and no task is left, which includes an empty list.
    const char* state = NextReward(daily) ? "dailyquest_state_collect"
                        : hasTasksLeft    ? "dailyquest_state_earn"
                                          : "dailyquest_state_wait";
    Client().LocalizationSystem->Localize(_stateText, state).AddTo(_refreshDisposable);
}

void DailyTaskWindow::OnTaskClicked(const DailyTaskClick& click)
{
    const std::shared_ptr<DailyTask> task = click.Task;
    UserDailyTasks& daily = Client().User->DailyTasks();
    // The cell may still show an older state when it is pressed, so the task itself is asked.
    if (task->Rewarded())
        return;
    if (task->IsOfType(TaskType::VideoTask))
    {
        // Its progress comes back through the daily tasks.
        Client()
            .User->VideoAdsController()
            .ShowMissionAdvert(std::string(Client().Content->UiSettings->HardMoneyCode), 0, AdvertSource)
            .Subscribe([] {})
            .AddTo(Disposables());
        // Leaving here keeps an advert task from going on to the purchase below.
        return;
    }
    const RewardMoney price = task->SkipPrice();
    // The id and the amount are copied at the press, so the report names the price that was
    // offered even if the task changes during the purchase.
    const auto report = [analytics = Client().Analytics, id = task->ContentId(), amount = price.Amount] {
        analytics->SendDailyTaskAction(id, amount, AnalyticsDailyTaskActionType::Skip);
    };
    Client()
        .PurchaseFlow
        ->Buy({.Price = {price},
               .Call = [&daily, id = task->ContentId()] { return daily.SkipDailyTask(id); },
               .IsDone = [task] { return task->Rewarded(); },
               .LoaderAnchor = click.Button,
               .Report = report})
        .AddTo(Disposables());
}

void DailyTaskWindow::OnProgressClicked(size_t index)
{
    const UserDailyTasks& daily = Client().User->DailyTasks();
    // A tier in any other state only plays its hint. Otherwise a claim starts unless one of the
    // same name is under way or this window's own is still active. `NextReward` cannot give null
    // at that point, as the pressed tier itself can be taken.
    if (daily.ProgressItems()[index].State() != RewardState::CanTakeReward)
        _dailyProgressViews[index]->PlayHint();
    else if (!RewardClaim::TellIfUnderWay(NextRewardThing()) && !_claim.IsActive())
        _claim = TakeReward(NextReward(daily));
}

/// Whichever was pressed, as the server hands them out in their order.
Task<> DailyTaskWindow::TakeReward(const DailyProgressItem* tier)
{
    // Money and index are copied before anything is awaited, because an update in the meantime may
    // change the list that `tier` points into.
    const RewardMoney money{std::string(tier->Content().MoneyType), tier->Content().MoneyAmount};
    const int index = tier->Index();
    // Captures values and not the window, so the answer can still be reported after closing.
    // Analytics counts tiers from one, so index 0 is sent as 1.
    const auto take = [money, index] {
        const RpcCall taken = Client().User->DailyTasks().TakeDailyReward(index);
        // It counts also if the window has closed by then.
        std::ignore = taken.OnSuccess().Subscribe(
            [=] { Client().Analytics->SendDailyTaskRewarded(money.Code, money.Amount, index + 1); });
        return taken;
    };
    const auto claim = ClaimReward(BonusFactory(*Client().Content).GetInfoForMoney(money.Code, money.Amount),
                                   _moneyViews, WindowCoinsFlyEffectType::DailyTasks, take, NextRewardThing());
    co_await claim;
}
}
