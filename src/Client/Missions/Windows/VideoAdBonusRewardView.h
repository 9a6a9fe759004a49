#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Shared/User/RewardMoney.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
enum class AdvertState;

/// The button that offers more of a reward for an advert. It can be pressed once; its owner shows the advert.
class VideoAdBonusRewardView final : public ClientInitializableComponent<RewardMoney>
{
    GAME_COMPONENT(VideoAdBonusRewardView, RewardMoney)

    Observable<> Watched() const { return _watched; }

private:
    void Init() override;
    void Show(AdvertState state);

    Ref<Button> _watchButton;
    /// Names the multiplier, or the rest that the day still allows.
    Ref<Label> _offerText;
    StateLooks<AdvertState> _looks;

    ReactiveCommand<> _watched;
};

/// The offer, for an owner that only asks afterwards whether it was taken.
class VideoAdContainerView final : public ClientInitializableComponent<RewardMoney>
{
    GAME_COMPONENT(VideoAdContainerView, RewardMoney)

    bool IsWatched() const { return _isWatched; }
    Observable<> ObserveInteraction() const { return _videoAdBonusReward->Watched(); }

private:
    void Init() override;

    Ref<VideoAdBonusRewardView> _videoAdBonusReward;

    bool _isWatched = false;
};
}
