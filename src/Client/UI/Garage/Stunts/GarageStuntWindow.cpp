/*
 * Creates one shop state and shares it between the button strip, the list and the action buttons.
 * Presses in the strip or the list change that state, and its notification makes the parts redraw,
 * so they need not know each other. The window itself passes the selection on to the figures and
 * the demo, which do not see the shop.
 */
#include "Client/UI/Garage/Stunts/GarageStuntWindow.h"

#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Garage/Stunts/GarageStuntButtons.h"
#include "Client/UI/Garage/Stunts/GarageStuntDemo.h"
#include "Client/UI/Garage/Stunts/GarageStuntInfo.h"
#include "Client/UI/Garage/Stunts/GarageStuntPanel.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(GarageStuntWindow, Window, FIELD(_moneyViews), FIELD(_stuntPanel), FIELD(_stuntScroller),
              FIELD(_stuntButtons), FIELD(_stuntInfo), FIELD(_stuntDemo));

namespace
{
// Used both to cut the list into rows and to find a target's row, so the two stay in agreement.
constexpr size_t Columns = 2;
}

void GarageStuntWindow::Init()
{
    const auto& [check, stage] = InputParams();
    const auto shop = std::make_shared<StuntShopState>(*Client().Content, Client().User->Stunts(),
                                                       check ? check->TargetStunts() : std::vector<std::string>());
    const WebContent::UiSettings& money = *Client().Content->UiSettings;
    _moneyViews->Init({{money.LikeMoneyCode, money.HardMoneyCode, money.SoftMoneyCode}}).AddTo(Disposables());
    _stuntPanel->Init(shop).AddTo(Disposables());
    InitList(shop);
    _stuntDemo->Init({stage, Client().User->Bikes().EquippedBikeId().Value()}).AddTo(Disposables());
    // StartWith runs this once at subscription, which gives the figures their first Init.
    shop->OnChanged().StartWith().Subscribe([this, shop] { ShowSelected(*shop); }).AddTo(Disposables());
    // ShowSelected initialises the figures again and again, so their release is registered once
    // here and not at each Init.
    _stuntInfo->AddTo(Disposables());
    _stuntButtons->Init(shop).AddTo(Disposables());
}

void GarageStuntWindow::InitList(const std::shared_ptr<StuntShopState>& shop)
{
    std::vector<StuntShopItem> items;
    for (const WebContent::Stunts* stunt : shop->Stunts())
        items.push_back({stunt, shop});
    _stuntScroller.Init(GarageStuntScrollerRow::SeparateByColumnCount(items, Columns)).AddTo(Disposables());
    _stuntScroller.Clicked()
        .Subscribe([shop](const StuntShopItem& item) { shop->Select(*item.Stunt); })
        .AddTo(Disposables());
    shop->OnChanged().Subscribe([this] { _stuntScroller.Refresh(); }).AddTo(Disposables());

    // Opens the list at the row of the first target: index 5 in two columns gives 5 / 2, row 2
    // counted from 0. With no target it opens at the start.
    const auto target =
        std::ranges::find_if(items, [&](const StuntShopItem& item) { return shop->IsTarget(*item.Stunt); });
    if (target == items.end())
        _stuntScroller.ResetPosition();
    else
        _stuntScroller.SnapTo(static_cast<int>((target - items.begin()) / Columns));
}

void GarageStuntWindow::ShowSelected(const StuntShopState& shop)
{
    // Nothing may be selected; the figures and the demo then receive an empty code.
    const std::string code = shop.Selected() ? std::string(shop.Selected()->Code) : "";
    _stuntInfo->Init({shop.StuntOn(shop.SelectedButtonCode()), code});
    _stuntDemo->SetStuntCode(code);
}
}
