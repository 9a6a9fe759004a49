#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class InputField;
}

namespace Game
{
/// The phrase key of what is wrong with a nickname; empty if nothing is.
std::string_view NicknameFault(std::string_view nickname, int minLength, int maxLength);

/// Asks for a new nickname, and stays until the server has taken one. `User::Username` then tells the others.
class SettingsProfileChangeNameWindow final : public TypedWindow<SettingsProfileChangeNameWindow>
{
    OBJECT_TYPE(SettingsProfileChangeNameWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;
    /// Shows what is wrong; true if nothing is.
    bool Check(std::string_view nickname);
    /// An empty key takes the hint away.
    void ShowHint(std::string_view key);
    /// Closes the window, or lets the player type another.
    Task<> Confirm();
    Task<bool> TryNickname();

    Ref<InputField> _nameInputField;
    Ref<Label> _descriptionText;
    Ref<Label> _warningHintText;
    Ref<Button> _confirmButton;

    Disposable _hint;
    bool _isSending = false;
};
}
