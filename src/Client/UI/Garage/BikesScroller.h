#pragma once

#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Garage/ChooseBikeListItemModel.h"
#include "Client/UI/Lists/GenericScroller.h"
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

struct ChooseBikeListItemViewModel
{
    ChooseBikeListItemModel Bike;
    /// Tells its present value to a new subscriber.
    Observable<int> SelectedBikeId;
};

/// A bike in the list. A click gives its id.
class ChooseBikeListItem final : public GenericScrollerView<ChooseBikeListItemViewModel, int>
{
    OBJECT_TYPE(ChooseBikeListItem)

    Observable<int> OnClicked() override;
    TutorialTarget Target() const { return _bikeButton; }

private:
    void Init() override;

    Ref<Image> _bikeImage;
    Ref<Button> _bikeButton;
    Ref<Label> _bikeName;
    Ref<Label> _categoryBikeLabel;
    Ref<UpgradePricesView> _pricesView;
    Ref<BikeMarkerView> _markerView;
    StateLooks<BikeOfferState> _viewStates;
    Ref<TweenAnimation> _selectedTween;
    Ref<TweenAnimation> _unselectedTween;
};

class BikesScroller final : public GenericScroller<ChooseBikeListItemViewModel, ChooseBikeListItem, int>
{
    GAME_COMPONENT(BikesScroller, ScrollerParams<ChooseBikeListItemViewModel>)

    /// At once; a bike that is not listed changes nothing.
    void ScrollToBike(int bikeId);
    /// None while it is not in view.
    Ref<ChooseBikeListItem> GetBikeCell(int bikeId) const;
};
}
