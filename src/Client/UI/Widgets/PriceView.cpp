#include "Client/UI/Widgets/PriceView.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Runtime/TemplatePool.h"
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
        _moneyAmount->SetText(std::to_string(amount));
    IconBinding::Show(*_moneyIcon, Client().Content->Money, money).AddTo(Disposables());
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
