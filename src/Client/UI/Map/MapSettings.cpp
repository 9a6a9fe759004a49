/*
 * Registers the asset's table of mark templates, from which `MapMarkFactory` picks one for each
 * mark it makes.
 */
#include "Client/UI/Map/MapSettings.h"

namespace Game
{
DESCRIBE_TYPE(MapSettings, Asset, FIELD(PlayerMark), FIELD(NavigationMark), FIELD(CheckMarks), FIELD(GaragePointMark),
              FIELD(NotPurchasedGaragePointMark), FIELD(GaragePointWithArrowMark), FIELD(EventPointMark),
              FIELD(MissionPointMarks), FIELD(StuntZoneMark));
}
