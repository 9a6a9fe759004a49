/*
 * Lists the fields that make up a control's stored layout.
 */
#include "Client/LocalStorage/ControlSettingsData.h"

namespace Game
{
DESCRIBE(ControlSettingsData, FIELD(ControllerType), FIELD(AnchoredPositionX), FIELD(AnchoredPositionY), FIELD(Size));
}
