#pragma once

#include "Client/Stunts/Views/StuntResultViews.h"

namespace Game
{
class StuntModel;
class StuntsSystem;

/// The name of a stunt, over a bar that fills while it is held.
class StuntRunningItemView final : public Component
{
    OBJECT_TYPE(StuntRunningItemView)

    static constexpr float MaxScale = 1.3f;

    /// A phrase; without one the line is hidden.
    void SetTitle(std::string_view key);
    void SetRatio(float ratio) const;

private:
    Ref<Label> _titleText;
    Ref<Image> _progressBar;
    Ref<Transform> _scaleAnchor;

    DisposableSlot _title;
};

/// The stunt that is running, and the one before it.
class StuntRunningGroupView final : public ClientInitializableComponent<Ref<StuntsSystem>>
{
    GAME_COMPONENT(StuntRunningGroupView, Ref<StuntsSystem>)

    void ResetView();
    /// With null the names stay, and only their bars are emptied.
    void AddStunt(std::shared_ptr<StuntModel> stunt);
    /// A line without a bar, for what is not held; `title` is a phrase.
    void AddStunt(const std::string& title);

private:
    void Init() override;
    void EmptyBars();

    Ref<StuntRunningItemView> _currentStuntItemView;
    Ref<StuntRunningItemView> _previousStuntItemView;

    std::string _currentStuntTitle;
    DisposableSlot _progress;
};

struct StuntWatcherViewParams
{
    Ref<Game::StuntsSystem> StuntsSystem;
    StuntRewardTargets Targets;
};

/// The score of the present jump and the notices of its results, "templates/stunts/Score".
class StuntWatcherView final : public ClientInitializableComponent<StuntWatcherViewParams>
{
    GAME_COMPONENT(StuntWatcherView, StuntWatcherViewParams)

    /// Seconds from the end of a jump until its score goes.
    static constexpr float WaitTime = 3.5f;

    void SetPanelState(bool isShown) { _isPanelShown.SetValue(isShown); }

private:
    void Init() override;
    void WatchJumps();
    void WatchResults();
    void OnJumpStarted();
    void OnStuntChanged(const std::shared_ptr<StuntModel>& stunt);
    void ShowPoints(int points);
    void ShowMultiplier() const;

    Ref<Label> _pointsText;
    Ref<Label> _multiplierText;
    Ref<TweenAnimation> _onState;
    Ref<TweenAnimation> _offState;
    Ref<TweenAnimation> _pointsGainedTween;
    Ref<TweenAnimation> _baseGainedTween;
    Ref<StuntRunningGroupView> _stuntGroupView;
    Ref<StuntLandingResultView> _landingResultView;
    Ref<StuntDriveResultView> _stuntDriveResultView;
    Ref<StuntRankResultView> _stuntRankResultView;

    /// It outlasts the jump, whose own is back at 1 by the time of the result.
    float _multiplier = 1;
    ReactiveProperty<bool> _isPanelShown;
    DisposableGroup _stuntDisposable;
};
}
