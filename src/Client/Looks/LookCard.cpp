/*
 * Fills a card with the icon, title and kind of one look and, where the card has room for it, the
 * bike's picture and name. Init takes the item from the input parameters and hands its bindings to
 * Disposables, which holds them for the card.
 */
#include "Client/Looks/LookCard.h"

#include "Client/Player/BikePreset.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(LookCard, Component, FIELD(_itemIcon), FIELD(_itemTitleText), FIELD(_customizationTypeText),
              FIELD(_bikeIcon), FIELD(_bikeNameText));

void LookCard::Init()
{
    const CustomizationItem& item = InputParams();
    const Content* content = Client().Content;
    item.ShowIcon(*_itemIcon).AddTo(Disposables());
    TextLabelExtensions::Localize(_itemTitleText, content, item.Title()).AddTo(Disposables());
    TextLabelExtensions::Localize(_customizationTypeText, content, item.CustomizationType()).AddTo(Disposables());
    // The icon stands for both bike fields, so a template must set the two together or leave both
    // out.
    if (!_bikeIcon)
        return;
    const WebContent::Bikes& bike = content->Bikes.At(item.BikeId());
    IconBinding::ShowOf(*_bikeIcon, bike.Preset, &BikePreset::AvailableBikeSprite).AddTo(Disposables());
    TextLabelExtensions::Localize(_bikeNameText, content, bike.Title).AddTo(Disposables());
}
}
