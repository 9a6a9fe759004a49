/*
 * Fills the list cell of one daily task and works out the order in which tasks are listed. The
 * cell reads its task once in `Init`; after that, only the look of an advert task is checked
 * again, once a second. `Look` turns the task's state into an appearance, and both buttons feed
 * one stream of clicks whose effect is up to the subscriber.
 */
#include "Client/DailyTask/DailyTaskScroller.h"

#include "Client/Presets/DailyDifficultyPreset.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Slider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Catalogue.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(DailyTaskScrollerView, ListCell, FIELD(_taskIcon), FIELD(_taskHeader), FIELD(_rewardText),
              FIELD(_difficultyText), FIELD(_difficultyIcon), FIELD(_progressBar), FIELD(_progressText),
              FIELD(_skipPrice), FIELD(_commonButton), FIELD(_advertButton), FIELD(_hintButton), FIELD(_hintText),
              FIELD(_facts), FIELD(_looks));

namespace
{
constexpr float SecondsBetweenLooks = 1;

// None if the task has no content or its difficulty text matches no enumerator. Both callers have
// a fallback for that: a default pair in the cell, and the weight `Last` in the sort.
std::optional<DifficultyType> DifficultyOf(const DailyTask& task)
{
    return ParseEnum<DifficultyType>(task.Content() ? std::string_view(task.Content()->Difficulty) : "", true);
}
}

void DailyTaskScrollerView::Init()
{
    const DailyTask& task = *InputParams();
    const LocalizationSystem& phrases = *Client().LocalizationSystem;
    IconBinding::Show(*_taskIcon, Client().Content->DailyTasks, task.ContentId()).AddTo(Disposables());
    phrases.Localize(_taskHeader, task.Content() ? std::string_view(task.Content()->Title) : "").AddTo(Disposables());
    phrases.Localize(_rewardText, "dailyquest_reward_points", {task.Settings() ? task.Settings()->RewardPoints : 0})
        .AddTo(Disposables());

    const std::optional<DifficultyType> difficulty = DifficultyOf(task);
    const auto pair = difficulty
                          ? Catalogue::Get<DailyDifficultyPreset>(DailyDifficultyPreset::LoadPath)->PairOf(*difficulty)
                          : DailyDifficultyPreset::DifficultyPair();
    _difficultyIcon->SetColor(pair.Color);
    phrases.Localize(_difficultyText, pair.Title).AddTo(Disposables());

    // Progress beyond the target is cut off, so 12 of 10 reads as 10/10 and the bar does not run
    // past its end.
    const int shown = std::min(task.CurrentCount(), task.TargetCount());
    _progressText->SetText(Format("{0:N0}/{1:N0}", shown, task.TargetCount()));
    // Dividing by at least 1 keeps a target of 0 from causing a division by zero.
    _progressBar->SetValue(static_cast<float>(shown) / static_cast<float>(std::max(1, task.TargetCount())));
    _skipPrice->Init(task.SkipPrice()).AddTo(Disposables());
    _looks.ShowAtOnce(Look());
    // An advert may load, or be allowed again, while the window is open.
    if (task.IsOfType(TaskType::VideoTask))
        Streams::Interval(SecondsBetweenLooks, Clock::Real)
            .Subscribe([this, shown = Look()]() mutable {
                // The last look lives in the lambda's own `shown`, and the exchange stores the new
                // one while comparing. The look is thus applied only when it changes, not at every
                // tick.
                if (const DailyTaskLook look = Look(); look != std::exchange(shown, look))
                    _looks.ShowAtOnce(look);
            })
            .AddTo(Disposables());

    // The key of the hint is built from the variant type, so each type used in the game data needs
    // a phrase of its own.
    const std::string_view kind = task.Content() ? std::string_view(task.Content()->VariantType) : "";
    phrases.Localize(_hintText, Format("dailyquest_hint_{0}", kind)).AddTo(Disposables());
    ShowHint(false);
    // The visible side is read from `_facts`, so no extra flag is kept: if the facts are active,
    // the press shows the hint, and the next press brings them back.
    _hintButton->Clicked().Subscribe([this] { ShowHint(_facts->IsActive()); }).AddTo(Disposables());
}

void DailyTaskScrollerView::ShowHint(bool isShown) const
{
    _hintText->GetSceneObject().SetActive(isShown);
    _facts->SetActive(!isShown);
}

DailyTaskLook DailyTaskScrollerView::Look() const
{
    const DailyTask& task = *InputParams();
    // Tested first, so a finished advert task looks completed whatever the state of the adverts.
    if (task.Rewarded())
        return DailyTaskLook::Completed;
    if (!task.IsOfType(TaskType::VideoTask))
        return DailyTaskLook::Skippable;
    const bool isReady = Client().User->VideoAdsController().GetAdvertState() == AdvertState::Ready;
    return isReady ? DailyTaskLook::AdvertReady : DailyTaskLook::AdvertNotReady;
}

Observable<DailyTaskClick> DailyTaskScrollerView::OnClicked()
{
    // The task is captured by value, so each click shares ownership of it and the subscriber can
    // go on using it after the cell was given another task.
    const auto clickOf = [task = InputParams()](const Ref<Button>& button) {
        return button->Clicked().Map([=] { return DailyTaskClick{task, &button->GetSceneObject()}; });
    };
    return Streams::Merge(clickOf(_commonButton), clickOf(_advertButton));
}

std::vector<std::shared_ptr<DailyTask>> InDisplayOrder(const UserDailyTasks& tasks)
{
    constexpr int Last = 10;
    const auto weightOf = [](const std::shared_ptr<DailyTask>& task) {
        const std::optional<DifficultyType> difficulty = DifficultyOf(*task);
        // An advert task weighs 0, a known difficulty 1 plus its enum value, an unknown one 10,
        // and a rewarded task 10 more. An open task of difficulty value 2 thus gets 3, and the
        // same task once rewarded gets 13. A difficulty value of 9 or more would reach into the
        // range of the rewarded tasks.
        const int kind = task->IsOfType(TaskType::VideoTask) ? 0
                         : difficulty                        ? 1 + static_cast<int>(*difficulty)
                                                             : Last;
        return (task->Rewarded() ? Last : 0) + kind;
    };
    std::vector<std::shared_ptr<DailyTask>> ordered;
    for (const auto& [id, task] : tasks.Tasks())
        ordered.push_back(task);
    // The sort is stable, so tasks of equal weight stay in the order of the player's tasks.
    std::ranges::stable_sort(ordered, {}, weightOf);
    return ordered;
}
}
