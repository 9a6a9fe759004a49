#pragma once

#include "Client/LocalStorage/ControlSettingsData.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Engine/Base/Rect.h"
#include "Engine/Canvas/Pointer.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class SettingsControlView;

enum class ControlFrame
{
    Gray,
    Yellow, ///< selected, or waiting to be
    Red,    ///< misplaced
};
DESCRIBE_ENUM(ControlFrame, Gray, Yellow, Red)

/// A frame that lies over one control in the editor, as its child, and takes the pointer in its place.
class SettingsDragableControlView final : public InitializableComponent<Ref<SettingsControlView>>,
                                          public IPressHandler,
                                          public IDragHandler
{
    GAME_COMPONENT(SettingsDragableControlView, Ref<SettingsControlView>)

    ControlUIElementType ControllerType() const;
    /// The layout as it is shown, which is not yet stored.
    const ControlSettingsData& Layout() const { return _layout; }
    void SetLayout(const ControlSettingsData& layout);
    void SetSize(float size);
    void Move(Vector2 pixels);

    /// False for the controls of another scheme.
    bool IsShown() const { return GetSceneObject().IsActiveInScene(); }
    Rect ScreenRect() const;
    void ShowFrame(ControlFrame frame) const { _frames.Show(frame); }

    Observable<> OnSelected() const { return _onSelected; }
    /// Pixels.
    Observable<Vector2> OnDragObservable() const { return _onDrag; }

    void OnPointerDown(const PointerEvent&) override { _onSelected.Execute(); }
    void OnDragged(const PointerEvent& event) override { _onDrag.Execute(event.Delta); }

private:
    StateLooks<ControlFrame> _frames;

    ControlSettingsData _layout;
    ReactiveCommand<> _onSelected;
    ReactiveCommand<Vector2> _onDrag;
};
}
