#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Label;
}

namespace Game
{
class TweenAnimation;

struct SeparatorViewParams
{
    /// What passing it adds.
    int CountMoney = 0;
    /// Its place along its parent, 0..1.
    float Threshold = 0;
    /// From 1.
    int Number = 1;
};

/// A mark on a progress bar, with the money that is earned there.
class SeparatorView final : public InitializableComponent<SeparatorViewParams>
{
    GAME_COMPONENT(SeparatorView, SeparatorViewParams)

    int Number() const { return InputParams().Number; }
    float Threshold() const { return InputParams().Threshold; }
    bool Passed() const { return _passed; }
    void RefreshState(bool isPassed);

private:
    void Init() override;

    Ref<Label> _countRewardLabel;
    Ref<TweenAnimation> _completedState;
    Ref<TweenAnimation> _availableState;

    bool _passed = false;
};
}
