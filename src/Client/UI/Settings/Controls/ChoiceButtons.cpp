#include "Client/UI/Settings/Controls/ChoiceButtons.h"

namespace Game
{
DESCRIBE_TYPE(ControlSlotView, Component, FIELD(_value), FIELD(_button), FIELD(_selectedTween),
              FIELD(_notSelectedTween));
DESCRIBE_TYPE(SensitivityButton, Component, FIELD(_value), FIELD(_button), FIELD(_selectedTween),
              FIELD(_notSelectedTween));
}
