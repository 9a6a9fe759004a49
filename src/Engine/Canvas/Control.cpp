/*
 * Turns pointer events and the control's own flag into a shade on a graphic. Each callback updates
 * the state and then calls one method that picks the shade from all of it, so the order of events
 * does not matter to the look.
 */
#include "Engine/Canvas/Control.h"

#include "Engine/Canvas/Canvas.h"

namespace Engine
{
namespace
{
// Shades multiply the graphic's colours, so values above 1 brighten.
constexpr Color HoveredShade{1.15f, 1.15f, 1.15f};
constexpr Color PressedShade{0.8f, 0.8f, 0.8f};
constexpr Color SwitchedOffShade{0.7f, 0.7f, 0.7f, 0.5f};
}

DESCRIBE_DERIVED(Control, UiElement, FIELD(_interactable), FIELD(_shaded));

bool Control::IsInteractable() const
{
    return _interactable && CanvasGroup::AllowsInteraction(GetSceneObject());
}

void Control::SetInteractable(bool interactable)
{
    _interactable = interactable;
    ShowState();
}

void Control::OnPointerDown(const PointerEvent&)
{
    // Counted rather than flagged, so that with two pointers down, lifting one leaves the control
    // pressed.
    ++_pressCount;
    ShowState();
}

void Control::OnPointerUp(const PointerEvent&)
{
    // Disabling resets the count, so a release can arrive with nothing left to take away; the
    // floor keeps the next press from being swallowed.
    _pressCount = std::max(_pressCount - 1, 0);
    ShowState();
}

void Control::OnPointerEnter(const PointerEvent&)
{
    _isHovered = true;
    ShowState();
}

void Control::OnPointerExit(const PointerEvent&)
{
    _isHovered = false;
    ShowState();
}

void Control::OnEnabled()
{
    UiElement::OnEnabled();
    ShowState();
}

void Control::OnDisabled()
{
    UiElement::OnDisabled();
    _pressCount = 0;
    ShowState();
}

void Control::ShowState()
{
    Graphic* graphic = _shaded ? _shaded.Get() : GetSceneObject().Find<Graphic>();
    if (!graphic)
        return;
    // A locked group leaves the look alone: windows lock while they fade.
    if (!_interactable)
        graphic->SetShade(SwitchedOffShade);
    else
        graphic->SetShade(IsPressed() ? PressedShade : _isHovered ? HoveredShade : Color::White);
}
}
