#pragma once

#include "Engine/Canvas/Control.h"

namespace Engine
{
class Button : public Control
{
    OBJECT_TYPE(Button)

    const Observable<Unit>& Clicked() const { return _clicked; }
    /// Acts as if the player had clicked: nothing happens unless the button is running and interactable.
    void Click();

    void OnPointerClick(const PointerEvent&) override { Click(); }

private:
    ReactiveCommand<> _clicked;
};
}
