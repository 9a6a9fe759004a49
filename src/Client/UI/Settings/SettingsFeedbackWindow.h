#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class InputField;
}

namespace Game
{
/// A form whose text goes to the makers by mail. It closes once the mail server has taken the text, and else keeps it.
class SettingsFeedbackWindow final : public TypedWindow<SettingsFeedbackWindow>
{
    OBJECT_TYPE(SettingsFeedbackWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

    Observable<> OnSentFeedback() const { return ForThisShowing<Unit>(_onSentFeedback); }

private:
    void Init() override;
    void RefreshConfirmButton() const;
    void Warn(std::string_view key);
    Task<> Send();

    Ref<InputField> _messageInputField;
    Ref<Label> _warningText;
    Ref<Button> _confirmButton;
    Ref<Button> _cancelButton;

    bool _isSending = false;
    ReactiveCommand<> _onSentFeedback;
};
}
