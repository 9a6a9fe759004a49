#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class UiRect;
}

namespace Game
{
struct TutorialHintWindowParams
{
    /// A phrase key.
    std::string Message;
    /// The buttons of "settings/Input" whose keys fill the phrase's places.
    std::vector<std::string_view> Keys;
    /// Canvas units from the usual place.
    Vector2 Offset;
    /// After the duration that the template gives.
    bool AutoHide = false;
};

/// Says in a sentence what to do. It takes no input.
class TutorialHintWindow final : public TypedWindow<TutorialHintWindow, TutorialHintWindowParams>
{
    OBJECT_TYPE(TutorialHintWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsModal() const override { return false; }
    bool IsFullScreen() const override { return false; }
    bool IsCloseByHardwareButtonAllowed() const override { return false; }
    /// Stays visible over the windows of the garage, which cover the whole screen.
    void SetVisible(bool isVisible) override;

private:
    void Init() override;

    // From the middle of the upper edge.
    Vector2 _defaultPosition;
    /// Over the windows of the garage.
    Vector2 _garagePosition;
    float _duration = 1;
    Ref<UiRect> _container;
    Ref<Label> _messageLabel;
};
}
