/*
 * Watches the toggle's value itself while the row is enabled, and restarts the tween that belongs
 * to the new state.
 */
#include "Client/UI/Lists/DropdownItem.h"

#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(DropdownItem, Component, FIELD(_toggle), FIELD(_selectedTween), FIELD(_notSelectedTween));

void DropdownItem::OnEnabled()
{
    _watch = Streams::Watch([this] { return _toggle->IsOn(); }).Subscribe([this](bool isOn) {
        RestartEither(isOn, _selectedTween, _notSelectedTween);
    });
}
}
