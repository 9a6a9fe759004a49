#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Button;
}

namespace Game
{
class TweenAnimation;

/// The button that opens the daily tasks, marked while one has been finished that the player has not looked at,
/// and while a reward waits.
class DailyButtonView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(DailyButtonView, Unit)

private:
    void Init() override;

    Ref<TweenAnimation> _notificationOn;
    Ref<TweenAnimation> _notificationOff;
    Ref<SceneObject> _rewardMark;
    Ref<Button> _actionButton;
};
}
