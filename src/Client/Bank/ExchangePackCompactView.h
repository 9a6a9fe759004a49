/*
 * Extends a money view with two tweens, of which one is restarted according to whether the player
 * can pay the amount.
 */
#pragma once

#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/TweenKit/TweenAnimation.h"

namespace Game
{
/// One side of an exchange.
class ExchangePackCompactView final : public MoneyView
{
    OBJECT_TYPE(ExchangePackCompactView)

    void ToggleAffordableState(bool isAffordable) const
    {
        RestartEither(isAffordable, _affordableTween, _notAffordableTween);
    }

private:
    Ref<TweenAnimation> _affordableTween;
    Ref<TweenAnimation> _notAffordableTween;
};
}
