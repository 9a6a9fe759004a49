/*
 * Declares a row of the garage's bike list and the data it is built from. The row reads its bike
 * through the base class, and offers its button as a target for the tutorial.
 */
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

struct ChooseBikeListItemViewModel final : DtoBase
{
    explicit ChooseBikeListItemViewModel(ChooseBikeListItemModel bike) : Bike(bike) {}

    // A copy of the model, which still refers to the live user and so answers with the present
    // state.
    ChooseBikeListItemModel Bike;
};

/// A bike in the list.
class ChooseBikeListItem final : public SelectableItemSlotViewBase<ChooseBikeListItemViewModel>
{
    OBJECT_TYPE(ChooseBikeListItem)

    TutorialTarget Target() const { return Ref(GetSceneObject().Find<Button>()); }

private:
    void Init() override;

    Ref<Image> _bikeImage;
    Ref<Label> _bikeName;
    Ref<Label> _categoryBikeLabel;
    Ref<UpgradePricesView> _pricesView;
    Ref<BikeMarkerView> _markerView;
    StateLooks<BikeOfferState> _viewStates;
};
}
