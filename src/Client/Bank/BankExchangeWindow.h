#pragma once

#include "Client/UI/Windows/TypedWindow.h"
#include "Shared/User/RewardMoney.h"

namespace Engine
{
class Image;
}

namespace Game
{
class ExchangePackCompactView;
class MetaMoneyView;

struct BankExchangeWindowParams
{
    std::string MoneyCode;
    int MoneyDeficitAmount = 0;
};

/// Offers what is missing of one currency for another.
class BankExchangeWindow final : public TypedWindow<BankExchangeWindow, BankExchangeWindowParams>
{
    OBJECT_TYPE(BankExchangeWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

    /// Fires once, as the showing ends: whether an exchange has covered the missing amount.
    Observable<bool> WaitUntilExchangeFinished() const { return ForThisShowing<bool>(_waitUntilExchangeFinished); }

private:
    void Init() override;
    void Offer(const RewardMoney& cost);
    Task<> PerformExchange(RewardMoney cost, int neededBalance);

    Ref<Button> _cancelButton;
    Ref<Button> _exchangeButton;
    Ref<Image> _iconNeededCurrency;
    Ref<Label> _countText;
    /// Holds the two packs.
    Ref<SceneObject> _offer;
    Ref<ExchangePackCompactView> _targetPackView;
    Ref<ExchangePackCompactView> _sourcePackView;
    /// The balance of the currency that is given.
    Ref<MetaMoneyView> _ownedView;

    ReactiveCommand<bool> _waitUntilExchangeFinished;
    bool _isExchangeDone = false;
};
}
