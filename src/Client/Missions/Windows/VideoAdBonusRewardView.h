#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
enum class AdvertState;

/// The button that offers more of a reward for an advert. It can be pressed once; its owner shows the advert.
class VideoAdBonusRewardView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(VideoAdBonusRewardView, Unit)

    Observable<> Watched() const { return _watched; }

private:
    void Init() override;
    void Show(AdvertState state);

    Ref<Button> _watchButton;
    /// Names the multiplier.
    Ref<Label> _offerText;
    StateLooks<AdvertState> _looks;

    ReactiveCommand<> _watched;
};

/// The offer, for an owner that only asks afterwards whether it was taken.
class VideoAdContainerView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(VideoAdContainerView, Unit)

    bool IsWatched() const { return _isWatched; }
    Observable<> ObserveInteraction() const { return _videoAdBonusReward->Watched(); }

private:
    void Init() override;

    Ref<VideoAdBonusRewardView> _videoAdBonusReward;

    bool _isWatched = false;
};
}
