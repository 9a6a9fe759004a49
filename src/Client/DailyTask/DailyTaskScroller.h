#pragma once

#include "Client/UI/Lists/GenericScroller.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Shared/User/Parts/DailyTask.h"

namespace Engine
{
class Button;
class Image;
class Label;
class Slider;
}

namespace Game
{
class MoneyView;

/// What can be done with a task in the list.
enum class DailyTaskLook
{
    Skippable,
    AdvertReady,
    AdvertNotReady,
    Completed,
};
DESCRIBE_ENUM(DailyTaskLook, Skippable, AdvertReady, AdvertNotReady, Completed)

struct DailyTaskClick
{
    std::shared_ptr<DailyTask> Task;
    /// The button, for a loader to cover.
    Ref<SceneObject> Button;
};

/// A task of the day. A click asks to skip it, or for its advert.
class DailyTaskScrollerView final : public GenericScrollerView<std::shared_ptr<DailyTask>, DailyTaskClick>
{
    OBJECT_TYPE(DailyTaskScrollerView)

    Observable<DailyTaskClick> OnClicked() override;

private:
    void Init() override;
    DailyTaskLook Look() const;
    void ShowHint(bool isShown) const;

    Ref<Image> _taskIcon;
    Ref<Label> _taskHeader;
    Ref<Label> _rewardText;
    Ref<Label> _difficultyText;
    Ref<Image> _difficultyIcon;
    Ref<Slider> _progressBar;
    Ref<Label> _progressText;
    Ref<MoneyView> _skipPrice;
    Ref<Button> _commonButton;
    Ref<Button> _advertButton;
    /// Changes between the facts and a text that tells how the task is done.
    Ref<Button> _hintButton;
    Ref<Label> _hintText;
    Ref<SceneObject> _facts;
    StateLooks<DailyTaskLook> _looks;
};

using DailyTaskScroller = GenericScroller<DailyTaskScrollerView>;

/// Those that are left first, and of each half the advert's, then the easier ones.
std::vector<std::shared_ptr<DailyTask>> InDisplayOrder(const UserDailyTasks& tasks);
}
