#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Label;
class Slider;
}

namespace Game
{
class TweenAnimation;

struct GarageStuntInfoItemParams
{
    /// A phrase key.
    std::string Title;
    /// What a full bar stands for.
    float MaxValue = 1;
    // Shown on the front bar, and on the one behind it.
    float ValueA = 0;
    float ValueB = 0;
    /// The step to which values are rounded.
    float Precision = 1;
};

/// A line that compares two values of a stunt or a bike, as bars and as a signed difference:
/// "templates/garage/SpecLine".
class GarageStuntInfoItem final : public ClientInitializableComponent<GarageStuntInfoItemParams>
{
    GAME_COMPONENT(GarageStuntInfoItem, GarageStuntInfoItemParams)

    /// A smaller difference counts as none.
    static constexpr float MinDiff = 0.01f;

    /// Writes this value in place of the maximum; the bars keep their scale.
    void OverrideMax(float value) const;
    void SetFrontBar(float value) const;
    /// Shows this difference in place of that between the bars.
    void RefreshIncrement(float difference, bool isLessBetter = false);
    void ToggleIndicator(bool isShown) const;
    /// Whether it shows a difference.
    bool IsIncrement() const { return _isIncrement; }
    float RoundValue(float value) const;

    void TutorialPlayAnimation() const;
    void TutorialStopAnimation() const;

private:
    void Init() override;

    Ref<Label> _titleText;
    Ref<Label> _maxText;
    Ref<Label> _incrementText;
    Ref<TweenAnimation> _positiveIncrement;
    Ref<TweenAnimation> _negativeIncrement;
    Ref<TweenAnimation> _pulseAnimation;
    Ref<Slider> _frontBar;
    Ref<Slider> _backBar;
    Ref<SceneObject> _indicatorRoot;

    bool _isIncrement = false;
};
}
