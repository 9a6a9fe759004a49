/*
 * Declares the stunt tile, the list row made of such tiles, and the price helper that the tiles
 * share with the buy buttons.
 */
#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Garage/Stunts/StuntShopState.h"
#include "Client/UI/Lists/GenericScrollerRow.h"
#include "Client/UI/TweenKit/StateLooks.h"

namespace Engine
{
class Button;
class Image;
class Label;
}

namespace Game
{
class PriceView;

struct StuntShopItem
{
    // Not owned, and the tile dereferences it without a check, so an item needs a stunt.
    const WebContent::Stunts* Stunt = nullptr;
    // Keeps the shop alive as long as an item is held. It is const because a tile only reads it;
    // whoever hears the click changes the selection.
    std::shared_ptr<const StuntShopState> Shop;
};

void ShowPriceOf(const WebContent::Stunts& stunt, PriceView& view);

/// The tile of one stunt.
class GarageStuntScrollerView final : public ClientInitializableComponent<StuntShopItem>
{
    GAME_COMPONENT(GarageStuntScrollerView, StuntShopItem)

    void Refresh();
    Observable<StuntShopItem> OnClicked() const;

private:
    void Init() override;

    Ref<Button> _clickButton;
    Ref<Image> _stuntIcon;
    Ref<Label> _title;
    Ref<Label> _buttonNumber;
    Ref<PriceView> _priceWidget;
    Ref<SceneObject> _selected;
    Ref<SceneObject> _hint;
    StateLooks<StuntUIState> _viewStates;
};

class GarageStuntScrollerRow final : public GenericScrollerRow<StuntShopItem, GarageStuntScrollerView>
{
    OBJECT_TYPE(GarageStuntScrollerRow)
};

using GarageStuntScroller = GenericScroller<GarageStuntScrollerRow>;
}
