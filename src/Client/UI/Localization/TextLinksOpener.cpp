/*
 * Asks the label for the link under a click; a click elsewhere does nothing.
 */
#include "Client/UI/Localization/TextLinksOpener.h"

#include "Engine/Device/Device.h"

namespace Game
{
DESCRIBE_TYPE(TextLinksOpener, Component);

void TextLinksOpener::OnCreated()
{
    _label = GetSceneObject().Find<Label>();
    // Lets the label itself receive the touches.
    _label->SetTouchTarget(true);
}

void TextLinksOpener::OnPointerClick(const PointerEvent& event)
{
    if (const std::optional<std::string> link = _label->LinkAt(event.Position))
        Device::OpenUrl(*link);
}
}
