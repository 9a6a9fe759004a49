/*
 * Fills the cell of a bike and finds bikes in the list by id. A cell sets its picture, price,
 * badge and state in Init, and then follows the selected id that its view model streams in. The
 * scroller searches all its models to scroll to a bike, but only the active cells to return one.
 */
#include "Client/UI/Garage/BikesScroller.h"

#include "Client/Player/BikePreset.h"
#include "Client/UI/Badges/MarkerViews.h"
#include "Client/UI/Garage/UpgradePricesView.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Records/BikeRecords.h"

namespace Game
{
DESCRIBE_TYPE(ChooseBikeListItem, ListCell, FIELD(_bikeImage), FIELD(_bikeButton), FIELD(_bikeName),
              FIELD(_categoryBikeLabel), FIELD(_pricesView), FIELD(_markerView), FIELD(_viewStates),
              FIELD(_selectedTween), FIELD(_unselectedTween));
DESCRIBE_TYPE(BikesScroller, GenericScrollerBase);

void ChooseBikeListItem::Init()
{
    const ChooseBikeListItemModel& model = InputParams().Bike;
    const WebContent::Bikes& bike = model.BikeContent();
    const auto picture = model.IsBikeBought() ? &BikePreset::AvailableBikeSprite : &BikePreset::LockedBikeSprite;
    IconBinding::ShowOf(*_bikeImage, bike.Preset, picture).AddTo(Disposables());
    _bikeName->SetPlainText(std::string(bike.Title));
    TextLabelExtensions::Localize(_categoryBikeLabel, Client().Content, bike.Type).AddTo(Disposables());
    // An owned bike has nothing left to pay, so the view gets an empty price.
    _pricesView->Init(model.IsBikeBought() ? Price() : model.Prices()).AddTo(Disposables());
    _markerView->Init({bike.Id}).AddTo(Disposables());
    _viewStates.ShowAtOnce(model.GetState());
    // The stream tells its present value on subscribing, so a new cell plays a tween at once: with
    // 7 selected, bike 7 plays the selected one and any other bike the unselected one.
    InputParams()
        .SelectedBikeId
        .Subscribe(
            [this, id = bike.Id](int selected) { RestartEither(selected == id, _selectedTween, _unselectedTween); })
        .AddTo(Disposables());
}

Observable<int> ChooseBikeListItem::OnClicked()
{
    // The id is taken now, so a later click does not read InputParams() again.
    return _bikeButton->Clicked().Map([id = InputParams().Bike.Id()] { return id; });
}

void BikesScroller::ScrollToBike(int bikeId)
{
    const auto& rows = *InputParams().Models;
    const auto row = std::ranges::find(rows, bikeId, [](const auto& other) { return other.Bike.Id(); });
    if (row != rows.end())
        SnapTo(static_cast<int>(row - rows.begin()));
}

Ref<ChooseBikeListItem> BikesScroller::GetBikeCell(int bikeId) const
{
    for (const Ref<ChooseBikeListItem>& cell : GetActiveItems())
        if (cell->InputParams().Bike.Id() == bikeId)
            return cell;
    return nullptr;
}
}
