#pragma once

#include "Client/UI/Lists/GenericScroller.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class BaseProgressBar;
class DistrictGoalPreset;
class TweenAnimation;
namespace WebContent
{
struct Goals;
}

/// A goal with its progress: a row of the district's window, and what the riding display flashes.
class DistrictGoalListItem final : public GenericScrollerView<const WebContent::Goals*>
{
    OBJECT_TYPE(DistrictGoalListItem)

    /// The total is shown as it is, also beyond the maximum.
    void Show(const WebContent::Goals& goal, int currentProgress, int maxProgress, bool goalCompleted);

private:
    /// Shows the goal as the player's state has it.
    void Init() override;

    /// Comes with the display: read at the first progress, it would hold up the ride.
    Ref<DistrictGoalPreset> _districtGoalPreset;
    Ref<Image> _goalImage;
    Ref<Image> _backgroundImage;
    Ref<Label> _descriptionLabel;
    Ref<Label> _countProgressLabel;
    Ref<BaseProgressBar> _sliderProgressBar;
    Ref<TweenAnimation> _completeState;
    Ref<TweenAnimation> _notCompleteState;
};

using DistrictGoalScroller = GenericScroller<DistrictGoalListItem>;
}
