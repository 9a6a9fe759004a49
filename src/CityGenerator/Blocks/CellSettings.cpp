/*
 * Describes the curbstone measures of BorderSettings as fields of a record.
 */
#include "CityGenerator/Blocks/CellSettings.h"

namespace Game::CityGenerator
{
DESCRIBE(BorderSettings, FIELD(BorderHeight), FIELD(BorderWidth), FIELD(HorizontalOffsetFromEdge),
         FIELD(VerticalOffsetFromEdge));
}
