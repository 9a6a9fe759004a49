/*
 * Fills the row of one bike from its view model: picture, title, category, price, badge and state.
 * It has no code for selection or clicks, which are left to the base class and the window.
 */
#include "Client/UI/Garage/ChooseBikeListItem.h"

#include "Client/Player/BikePreset.h"
#include "Client/UI/Badges/MarkerViews.h"
#include "Client/UI/Garage/UpgradePricesView.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Records/BikeRecords.h"

namespace Game
{
DESCRIBE_TYPE(ChooseBikeListItem, SelectableItemSlot, FIELD(_bikeImage), FIELD(_bikeName), FIELD(_categoryBikeLabel),
              FIELD(_pricesView), FIELD(_markerView), FIELD(_viewStates));

void ChooseBikeListItem::Init()
{
    const ChooseBikeListItemModel& model = Data()->Bike;
    const WebContent::Bikes& bike = model.BikeContent();
    const auto picture = model.IsBikeBought() ? &BikePreset::AvailableBikeSprite : &BikePreset::LockedBikeSprite;
    IconBinding::ShowOf(*_bikeImage, bike.Preset, picture).AddTo(Disposables());
    _bikeName->SetPlainText(std::string(bike.Title));
    TextLabelExtensions::Localize(_categoryBikeLabel, Client().Content, bike.Type).AddTo(Disposables());
    // An owned bike shows an empty price, as there is nothing left to pay.
    _pricesView->Init(model.IsBikeBought() ? Price() : model.Prices()).AddTo(Disposables());
    _markerView->Init({bike.Id}).AddTo(Disposables());
    // The state is read once here. The window makes new rows when the user's bikes update.
    _viewStates.ShowAtOnce(model.GetState());
}
}
