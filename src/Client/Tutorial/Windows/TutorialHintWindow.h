#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
struct TutorialHintWindowParams
{
    /// A phrase key.
    std::string Message;
    /// The buttons of "settings/Input" whose keys fill the phrase's places.
    std::vector<std::string_view> Keys;
    /// Hides it after the duration that the template gives. Such a text has a place of its own, so that both kinds can
    /// be read.
    bool AutoHide = false;
};

/// Says in a sentence what to do. It takes no input, and in the city it leaves the road free.
class TutorialHintWindow final : public TypedWindow<TutorialHintWindow, TutorialHintWindowParams>
{
    OBJECT_TYPE(TutorialHintWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsModal() const override { return false; }
    bool IsFullScreen() const override { return false; }
    bool IsCloseByHardwareButtonAllowed() const override { return false; }
    /// Over the windows of the garage it is visible only if it began there; over others that fill the screen, such as
    /// the map, it never is. What a step says about the road also waits until no dialog is open. A text that hides
    /// itself cannot wait.
    void SetVisible(bool isVisible) override;

private:
    void Init() override;

    Ref<SceneObject> _cityPlace;
    Ref<SceneObject> _autoHidePlace;
    /// Its place over the windows of the garage.
    Ref<SceneObject> _garagePlace;
    float _duration = 1;
    bool _isForRoad = false;
    /// Is moved from one place to the other.
    Ref<SceneObject> _container;
    Ref<Label> _messageLabel;

    DisposableSlot _text;
};
}
