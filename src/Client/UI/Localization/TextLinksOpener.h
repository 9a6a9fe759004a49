#pragma once

#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Pointer.h"
#include "Runtime/Game.h"

namespace Game
{
/// Opens the clicked link of the label on its object in the browser, if it is an http or https address.
class TextLinksOpener final : public Component, public IPressHandler
{
    OBJECT_TYPE(TextLinksOpener)

    void OnPointerClick(const PointerEvent& event) override;

private:
    void OnCreated() override;

    Ref<Label> _label;
};
}
