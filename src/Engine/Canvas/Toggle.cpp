/*
 * Switches between two states by click or call; a change shows the new state's mark before
 * listeners hear of it.
 */
#include "Engine/Canvas/Toggle.h"

namespace Engine
{
DESCRIBE_TYPE(Toggle, Control, FIELD(_isOn), FIELD(_onMark), FIELD(_offMark));

void Toggle::SetOn(bool isOn, Notify notify)
{
    if (std::exchange(_isOn, isOn) == isOn)
        return;
    ShowMarks();
    if (notify == Notify::Yes)
        _changed.Execute(isOn);
}

void Toggle::OnPointerClick(const PointerEvent&)
{
    if (IsInteractable())
        SetOn(!_isOn);
}

void Toggle::OnEnabled()
{
    Control::OnEnabled();
    // The marks may not match yet, as `SetOn` skips an unchanged state.
    ShowMarks();
}

void Toggle::ShowMarks()
{
    if (_onMark)
        _onMark->SetActive(_isOn);
    if (_offMark)
        _offMark->SetActive(!_isOn);
}
}
