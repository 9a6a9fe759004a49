#pragma once

#include "Client/UI/Localization/PhraseValue.h"
#include "Engine/Input/FirstPress.h"
#include "Engine/Reactive/Observable.h"
#include "Engine/Scene/Component.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
/// The key cap on a button of the riding display: it shows the key that "settings/Input" gives the button.
class ButtonKey final : public Component
{
    OBJECT_TYPE(ButtonKey)

    /// The name of the first key of a button of "settings/Input", for the player.
    static std::string CapOf(std::string_view inputName);
    /// The same for the places of a phrase: now, and whenever the keyboard has got another layout.
    static Observable<PhraseValues> CapsOf(std::vector<std::string_view> inputNames);
    /// Whether it was pressed in this frame. It is for the riding display: no window has a claim to the key.
    static bool WasPressed(std::string_view inputName);

private:
    void OnCreated() override;
    /// Late, so that a field which the click opens does not take the same press as typing.
    void OnLateFrame() override;

    /// A named button of "settings/Input".
    std::string _inputName;
    Ref<Label> _label;
    /// The key clicks it, unless a window has a claim to it. None for a control that reads its key itself.
    Ref<Button> _button;
    /// The press of Enter that a window took.
    FirstPress _windowPress;
};
}
