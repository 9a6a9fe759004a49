#include "Client/UI/Widgets/PriceView.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Scene/Palette.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(PriceViewItem, Component, FIELD(_moneyAmount), FIELD(_moneyIcon), FIELD(_separator));
DESCRIBE_TYPE(PriceView, Component, FIELD(_viewTemplate), FIELD(_viewAnchor));

void PriceViewItem::Init()
{
    const auto& [money, amount, separator] = InputParams();
    if (_separator)
        _separator->SetActive(separator);
    _moneyIcon->GetSceneObject().SetActive(amount != 0);
    if (amount == 0)
        Client().LocalizationSystem->Localize(_moneyAmount, "price_free").AddTo(Disposables());
    else
        _moneyAmount->SetText(AmountText(amount));
    IconBinding::Show(*_moneyIcon, Client().Content->Money, money).AddTo(Disposables());
    if (!Client().User)
        return;
    Client()
        .User->Money()
        .AnyMoneyChanged()
        .StartWith()
        .Subscribe([this] {
            const int owned = Client().User->Money().GetAmount(InputParams().MoneyCode);
            _moneyAmount->SetColor(Palette::Named(owned < InputParams().MoneyAmount ? "Danger" : "Text"));
        })
        .AddTo(Disposables());
}

void PriceView::Refresh(const std::vector<Price>& prices)
{
    Disposables().Clear();
    for (size_t index = 0; index < prices.size(); ++index)
    {
        const bool isBetween = index > 0 && index + 1 < prices.size();
        const PriceViewItemParams item{prices[index].MoneyCode, prices[index].MoneyAmount, isBetween};
        Client().TemplatePool->Get(_viewTemplate, item, _viewAnchor.Get()).AddTo(Disposables());
    }
}
}
