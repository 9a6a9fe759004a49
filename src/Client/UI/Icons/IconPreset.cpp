/*
 * Registers the presets' picture fields; the derived presets name `IconPreset` as their base and
 * list only their own.
 */
#include "Client/UI/Icons/IconPreset.h"

namespace Game
{
DESCRIBE_TYPE(IconPreset, Asset, FIELD(_icon));
DESCRIBE_TYPE(EventPreset, IconPreset, FIELD(_iconNotification), FIELD(_picture));
DESCRIBE_TYPE(StuntCategoryPreset, IconPreset, FIELD(_iconWithOutline));
}
