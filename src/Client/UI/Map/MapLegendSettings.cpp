/*
 * Registers the fields of a legend entry and of the asset that lists the entries.
 */
#include "Client/UI/Map/MapLegendSettings.h"

#include "Engine/Canvas/Sprite.h"

namespace Game
{
DESCRIBE(MapLegendData, FIELD(Element), FIELD(LocalizationKey), FIELD(IconSprite), FIELD(BackgroundSprite),
         FIELD(SymbolOnIcon), FIELD(IconColor), FIELD(BackgroundColor));
DESCRIBE_TYPE(MapLegendSettings, Asset, FIELD(Data));
}
