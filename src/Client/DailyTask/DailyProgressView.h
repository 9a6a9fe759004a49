#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Shared/User/Parts/DailyProgressItem.h"

namespace Engine
{
class Button;
class Label;
class Slider;
}

namespace Game
{
class MoneyView;

struct DailyProgressViewParams
{
    const DailyProgressItem* Model = nullptr;
};

/// One of the day's rewards, and the way to it from the one before.
class DailyProgressView final : public ClientInitializableComponent<DailyProgressViewParams>
{
    GAME_COMPONENT(DailyProgressView, DailyProgressViewParams)

    Observable<> OnClick() const;
    /// Points out how many points are missing.
    void PlayHint() const { RestartSafe(_cantTakeRewardHintTween); }

private:
    void Init() override;

    Ref<Slider> _progressBar;
    Ref<Label> _pointsText;
    Ref<Label> _shortageText;
    Ref<MoneyView> _reward;
    StateLooks<RewardState> _looks;
    Ref<TweenAnimation> _cantTakeRewardHintTween;
    Ref<Button> _actionButton;
};
}
