#pragma once

#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Garage/ChooseBikeListItemModel.h"
#include "Client/UI/Lists/SelectableItemSlotViewBase.h"
#include "Client/UI/TweenKit/StateLooks.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class BikeMarkerView;
class UpgradePricesView;

struct ChooseBikeListItemViewModel final : DtoBase<ChooseBikeListItemViewModel>
{
    explicit ChooseBikeListItemViewModel(ChooseBikeListItemModel bike) : Bike(bike) {}
    size_t HashCode() const override { return Bike.Id(); }

    ChooseBikeListItemModel Bike;
};

/// A bike in the list.
class ChooseBikeListItem final : public SelectableItemSlotViewBase<ChooseBikeListItemViewModel>
{
    OBJECT_TYPE(ChooseBikeListItem)

    float CellSize() const override { return GetRect().Height(); }
    void SetData(std::shared_ptr<ChooseBikeListItemViewModel> row) override;
    TutorialTarget Target() const { return Ref(GetSceneObject().Find<Button>()); }

private:
    Ref<Image> _bikeImage;
    Ref<Label> _bikeName;
    Ref<Label> _categoryBikeLabel;
    Ref<UpgradePricesView> _pricesView;
    Ref<BikeMarkerView> _markerView;
    StateLooks<BikeOfferState> _viewStates;
};
}
