#pragma once

// What the riding display does when a collectable has been taken; both stand in "templates/collectables/Notice".

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class IMoneyViews;
class TweenAnimation;

struct RepeatableCollectableNotificationViewParams
{
    Ref<IMoneyViews> MoneyViews;
};

/// A sound, and money that flies to its balance; for a unique collectable too.
class RepeatableCollectableNotificationView final
    : public ClientInitializableComponent<RepeatableCollectableNotificationViewParams>
{
    GAME_COMPONENT(RepeatableCollectableNotificationView, RepeatableCollectableNotificationViewParams)

private:
    void Init() override;
    void ShowFlyingMoney(const std::string& moneyCode);

    /// May be none.
    Ref<TweenAnimation> _audioTween;
};

/// The picture of a unique collectable, and what it has paid.
class UICollectablesNotificationView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(UICollectablesNotificationView, Unit)

private:
    void Init() override;
    void Show(const std::string& collectableCode);

    Ref<Image> _iconImage;
    Ref<Label> _messageText;
    Ref<Image> _moneyImage;
    Ref<TweenAnimation> _shownTween;
};
}
