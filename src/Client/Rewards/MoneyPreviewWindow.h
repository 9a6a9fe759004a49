/*
 * Declares a window whose parameter is the `RewardMoney` itself, with no struct around it.
 */
#pragma once

#include "Client/UI/Windows/TypedWindow.h"
#include "Shared/User/RewardMoney.h"

namespace Game
{
class MoneyView;

/// An amount of money, large.
class MoneyPreviewWindow final : public TypedWindow<MoneyPreviewWindow, RewardMoney>
{
    OBJECT_TYPE(MoneyPreviewWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;

    // `Init` uses it unchecked, so it must be set.
    Ref<MoneyView> _moneyView;
};
}
