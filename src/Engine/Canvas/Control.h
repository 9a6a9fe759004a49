#pragma once

#include "Engine/Canvas/Graphic.h"
#include "Engine/Canvas/Pointer.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
/// Whether setting a control's value is told to its subscribers. A value that does not change never is.
enum class Notify
{
    No,
    Yes,
};

/// Base of what the player operates. It shades a graphic to show hover, press and being switched off.
/// Overrides of the callbacks call the versions here.
class Control : public UiElement, public IPressHandler, public IHoverHandler
{
    RECORD(Control)

    /// Whether its own flag and those of all groups above it allow that.
    bool IsInteractable() const;
    void SetInteractable(bool interactable);
    bool IsPressed() const { return _pressCount > 0; }
    bool IsHovered() const { return _isHovered; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowState();

    bool _interactable = true;
    /// None for the graphic on the same object.
    Ref<Graphic> _shaded;

    int _pressCount = 0;
    bool _isHovered = false;
};
}
