/*
 * Fills the tile of one stunt and keeps it current. Init sets what depends on the stunt alone,
 * such as icon, title and price, and then calls Refresh for what depends on the shop. A change of
 * the shop therefore needs only Refresh.
 */
#include "Client/UI/Garage/Stunts/GarageStuntScroller.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Widgets/PriceView.h"
#include "Engine/Canvas/Button.h"
#include "WebContent/Records/StuntRecords.h"

namespace Game
{
DESCRIBE_TYPE(GarageStuntScrollerView, Component, FIELD(_clickButton), FIELD(_stuntIcon), FIELD(_title),
              FIELD(_buttonNumber), FIELD(_priceWidget), FIELD(_selected), FIELD(_hint), FIELD(_viewStates));
DESCRIBE_TYPE(GarageStuntScrollerRow, ListCell, FIELD(_viewTemplate));

void ShowPriceOf(const WebContent::Stunts& stunt, PriceView& view)
{
    // A stunt can have several prices; each becomes an entry with its own currency, in the
    // content's order.
    std::vector<PriceView::Price> prices;
    for (const WebContent::StuntPrices& price : stunt.StuntPrices)
        prices.push_back({price.MoneyCode, price.MoneyAmount});
    view.Refresh(prices);
}

void GarageStuntScrollerView::Init()
{
    const WebContent::Stunts& stunt = *InputParams().Stunt;
    IconBinding::Show(*_stuntIcon, stunt.Preset).AddTo(Disposables());
    TextLabelExtensions::Localize(_title, Client().Content, stunt.Title).AddTo(Disposables());
    _priceWidget->Init({}).AddTo(Disposables());
    ShowPriceOf(stunt, *_priceWidget);
    Refresh();
}

void GarageStuntScrollerView::Refresh()
{
    const auto& [stunt, shop] = InputParams();
    _viewStates.ShowAtOnce(shop->GetState(*stunt));
    _buttonNumber->SetText(std::to_string(shop->GetNumberSlot(*stunt)));
    // Pointers are compared, so the tile and the shop must refer to the same content record.
    _selected->SetActive(shop->Selected() == stunt);
    _hint->SetActive(shop->IsHinted(*stunt));
}

Observable<StuntShopItem> GarageStuntScrollerView::OnClicked() const
{
    return _clickButton->Clicked().Map([this] { return InputParams(); });
}
}
