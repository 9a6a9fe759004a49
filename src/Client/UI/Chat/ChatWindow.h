#pragma once

#include "Client/UI/Chat/ChatProvider.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class InputField;
}

namespace Game
{
class AuthSystem;
class CustomScrollView;
class LocalizedText;

/// The room's recent messages, and a field that has the keyboard from the first frame on. Enter sends and goes on
/// writing; with nothing written it closes the window, as Escape does. A player who has not yet chosen a nickname can
/// read, and is led to the profile on beginning to write.
class ChatWindow final : public TypedWindow<ChatWindow, Ref<AuthSystem>>
{
    OBJECT_TYPE(ChatWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;
    void ShowAudience(const std::optional<ChatProvider::Audience>& audience);
    void DisplayLastMessages();
    void DisplayMessage(const ChatMessage& message);
    void ShowCount(std::string_view text) const;
    void OnSubmitted(std::string_view text);
    void WriteIfNamed() const;
    void OnStartEdit();
    void OnEndEdit();
    void SendMessageToChat(std::string_view text) const;

    Ref<CustomScrollView> _scrollRect;
    Ref<Label> _chatText;
    /// Stands in for the messages while there are none.
    Ref<SceneObject> _emptyHint;
    Ref<Label> _audienceLabel;
    Ref<InputField> _inputField;
    Ref<LocalizedText> _placeholder;
    Ref<Label> _inputCountLimitLabel;
    Ref<Button> _sendButton;
    /// Not the window's own show animation, during which it would take no typing.
    Ref<TweenAnimation> _appearTween;

    Disposable _audienceText;
    WindowLease<> _profileWindow;
};
}
