/*
 * Shows one customization item with its icon, cost and state. The state comes from StatesOf, which
 * works it out again whenever the user's customization or money changes.
 */
#include "Client/UI/Garage/Customization/BikeCustomizationItemView.h"

#include "Client/UI/Garage/UpgradePricesView.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Image.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(BikeCustomizationItemView, Component, FIELD(_itemButton), FIELD(_itemIcon), FIELD(_costView),
              FIELD(_viewStates), FIELD(_selectedTween), FIELD(_notSelectedTween));

void BikeCustomizationItemView::Init()
{
    const CustomizationItem& item = InputParams();
    GetSceneObject().SetName(std::string(item.Title()));
    item.ShowIcon(*_itemIcon).AddTo(Disposables());
    _costView->Init(item.Cost()).AddTo(Disposables());
    StatesOf(item, *Client().User)
        .Subscribe([this](CustomizationItemState state) { _viewStates.ShowAtOnce(state); })
        .AddTo(Disposables());
}

Observable<> BikeCustomizationItemView::Clicked() const
{
    return _itemButton->Clicked();
}

Observable<CustomizationItemState> StatesOf(const CustomizationItem& item, const User& user)
{
    // StartWith gives the present state at once, and SkipRepeats holds back changes that leave it
    // the same, such as a gain of money for an item already affordable. The item is captured by
    // value, so the stream does not depend on the caller's reference.
    return user.UserCustomization()
        .Updated()
        .Merge(user.Money().AnyMoneyChanged())
        .StartWith()
        .Map([item] { return item.GetState(); })
        .SkipRepeats();
}
}
