/*
 * Writes an amount and its currency's icon once, at Init, and offers the icon binding to other
 * currency views as a free function.
 */
#include "Client/UI/Currency/MoneyView.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/AmountText.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(MoneyView, Component, FIELD(_amountText), FIELD(_icon));

void MoneyView::Init()
{
    LoadMoneyIcon(*_icon, InputParams().Code).AddTo(Disposables());
    _amountText->SetText(AmountText(InputParams().Amount));
}

Disposable LoadMoneyIcon(Image& icon, std::string_view moneyCode)
{
    const auto& currencies = MoneyView::Client().Content->Money;
    // An unknown code gives an empty Disposable, so callers can add the result to their own
    // without a check.
    return currencies.Contains(moneyCode) ? IconBinding::Show(icon, currencies, moneyCode) : Disposable();
}
}
