/*
 * Finds the bindings of buttons and axes by name with a linear, case-sensitive search, in which
 * the first of several equal names wins. The references returned point into the asset's own
 * vectors, so changing those vectors can leave them dangling.
 */
#include "Engine/Input/InputBindings.h"

#include "Engine/Base/Format.h"

namespace Engine
{
DESCRIBE(ButtonBinding, FIELD(Name), FIELD(Keys), FIELD(MenuKeys));
DESCRIBE(AxisBinding, FIELD(Name), FIELD(Negative), FIELD(Positive));
DESCRIBE_TYPE(InputBindings, Asset, FIELD(Buttons), FIELD(Axes), FIELD(DeadZone), FIELD(PointerSpeed));

const ButtonBinding& InputBindings::ButtonNamed(std::string_view name) const
{
    for (const ButtonBinding& button : Buttons)
        if (button.Name == name)
            return button;
    throw std::invalid_argument(Format("{0} has no button \"{1}\"", Address(), name));
}

const AxisBinding& InputBindings::AxisNamed(std::string_view name) const
{
    for (const AxisBinding& axis : Axes)
        if (axis.Name == name)
            return axis;
    throw std::invalid_argument(Format("{0} has no axis \"{1}\"", Address(), name));
}
}
