#pragma once

#include "Client/LocalStorage/ControlSettingsData.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class Slider;
}

namespace Game
{
class SettingsDragableControlView;
class TurnWidget;

/// Lets the player move and resize the controls of one scheme. It shows the riding display's own template, so a control
/// with a `SettingsControlView` needs no entry here. Closing stores the layout, unless a control is misplaced.
class ControlSettingsWindow final : public TypedWindow<ControlSettingsWindow, ControlType>
{
    OBJECT_TYPE(ControlSettingsWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    using Control = SettingsDragableControlView;

    void Init() override;
    void OnCloseButtonClicked() override;
    void LoadStoredLayouts() const;
    void Select(Ref<Control> control);
    void Resize(float slider);
    void Drag(Control& control, Vector2 pixels);
    void OnEdited() const;
    void Reset();
    Task<> AskWhetherToLeave();

    Rect AllowedArea() const;
    bool IsMisplaced(const Control& control) const;
    void ShowFrames() const;

    /// Holds the controls, and is the allowed area up to the header.
    Ref<UiRect> _safeAreaRect;
    Ref<UiRect> _headerRect;
    Ref<TurnWidget> _turnWidget;
    Ref<Control> _frameTemplate;
    Ref<Slider> _sizeSlider;
    Ref<Label> _sizeText;
    Ref<Button> _resetButton;
    Ref<TweenAnimation> _hintVisible;
    Ref<TweenAnimation> _sizeVisible;

    std::vector<Ref<Control>> _dragableControles;
    Ref<Control> _selectedControl;
};
}
