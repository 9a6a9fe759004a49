#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/DistrictGoal/DistrictGoalSystem.h"

namespace Engine
{
class Button;
}

namespace Game
{
class DistrictGoalListItem;
class TweenAnimation;

struct DistrictGoalInHudPanelParams
{
    Ref<Game::DistrictGoalSystem> DistrictGoalSystem;
};

/// The district goals on the riding display: it flashes the goal that has just come forward, and has a button while a
/// reward is ready in some district.
class DistrictGoalInHudPanel final : public ClientInitializableComponent<DistrictGoalInHudPanelParams>
{
    GAME_COMPONENT(DistrictGoalInHudPanel, DistrictGoalInHudPanelParams)

    /// The button asks for the district whose reward is ready.
    Observable<const WebContent::Districts*> OnGoalsDistrictOpen() const { return _onGoalsDistrictOpen; }
    /// True while a goal is shown.
    const ReadOnlyProperty<bool>& IsAnimationActive() const { return _isAnimationActive; }

private:
    void Init() override;
    /// The key opens the same window, and without a reward that of the district which the bike is in. Whoever rides by
    /// keys is back on the street after it.
    void OnLateFrame() override;
    void ShowProgress(const DistrictGoalSystem::Progress& progress);
    void PlayProgress();
    const WebContent::Districts* DistrictWithReward() const;

    Ref<Button> _button;
    Ref<DistrictGoalListItem> _districtGoalListItem;
    Ref<TweenAnimation> _rewardReadyState;
    Ref<TweenAnimation> _notVisibleRewardState;
    /// Shows the goal for a while, and hides it again.
    Ref<TweenAnimation> _goalProgressState;

    ReactiveProperty<const WebContent::Districts*> _takeRewardDistrict;
    ReactiveCommand<const WebContent::Districts*> _onGoalsDistrictOpen;
    ReactiveProperty<bool> _isAnimationActive;
    /// A goal came forward during the tutorial, and is shown at its end.
    bool _isAwaiting = false;
    DisposableSlot _animation;
};
}
