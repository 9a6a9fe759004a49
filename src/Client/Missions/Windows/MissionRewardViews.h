#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Missions/Windows/MissionRewardLine.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class CounterUi;
class TweenAnimation;

/// An amount of money that counts up when an advert has raised it.
class MissionTotalRewardView final : public ClientInitializableComponent<RewardMoney>
{
    GAME_COMPONENT(MissionTotalRewardView, RewardMoney)

    /// Counts from the amount of its record.
    void PlayRewardedAnimation(int newAmount) const;

private:
    void Init() override;

    Ref<Image> _moneyIconImage;
    Ref<CounterUi> _counterUi;
    Ref<TweenAnimation> _rewardedTween;
    // Seconds.
    float _duration = 0.8f;
    float _delay = 0;
};

/// A line of the reward window: what is paid for, and how much.
class MissionRewardView final : public ClientInitializableComponent<MissionRewardLine>
{
    GAME_COMPONENT(MissionRewardView, MissionRewardLine)

    void PlayRewardedAnimation(int newAmount) const { _amountView->PlayRewardedAnimation(newAmount); }

private:
    void Init() override;

    Ref<Label> _titleText;
    Ref<MissionTotalRewardView> _amountView;
};
}
