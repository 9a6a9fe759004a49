#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
class TweenAnimation;
namespace WebContent
{
struct Districts;
}

struct DistrictProgressPanelParams
{
    const WebContent::Districts* District = nullptr;
};

/// How far the player is in one district, for a map: "templates/goals/DistrictPanel". A click opens its goals.
class DistrictProgressPanel final : public ClientInitializableComponent<DistrictProgressPanelParams>
{
    GAME_COMPONENT(DistrictProgressPanel, DistrictProgressPanelParams)

    void ToggleVisibility(bool isVisible) const;

private:
    void Init() override;
    void Refresh() const;

    Ref<Label> _titleDistrictLabel;
    Ref<Label> _countPercentLabel;
    Ref<Button> _button;
    Ref<TweenAnimation> _canCollectRewardState;
    Ref<TweenAnimation> _notCanCollectRewardState;
    Ref<TweenAnimation> _visibleTween;
    Ref<TweenAnimation> _notVisibleTween;
};
}
