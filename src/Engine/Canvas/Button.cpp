/*
 * Passes a click on to subscribers while the button accepts it.
 */
#include "Engine/Canvas/Button.h"

namespace Engine
{
DESCRIBE_TYPE(Button, Control);

void Button::Click()
{
    if (IsRunning() && IsInteractable())
        _clicked.Execute();
}
}
