#pragma once

#include "Client/UI/Chat/ChatProvider.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class InputField;
}

namespace Game
{
class CustomScrollView;

/// The room's recent messages, and a field that has the keyboard from the first frame on. Enter sends and goes on
/// writing; with nothing written it closes the window, as Escape does.
class ChatWindow final : public TypedWindow<ChatWindow>
{
    OBJECT_TYPE(ChatWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;
    void ShowAudience(const std::optional<ChatProvider::Audience>& audience);
    void DisplayMessage(const ChatMessage& message);
    void ShowCount(std::string_view text) const;
    void OnSubmitted(std::string_view text);
    void OnEndEdit();
    void SendMessageToChat(std::string_view text) const;

    Ref<CustomScrollView> _scrollRect;
    Ref<Label> _chatText;
    /// Stands in for the messages while there are none.
    Ref<SceneObject> _emptyHint;
    Ref<Label> _audienceLabel;
    Ref<InputField> _inputField;
    Ref<Label> _inputCountLimitLabel;
    Ref<Button> _sendButton;
    /// Not the window's own show animation, during which it would take no typing.
    Ref<TweenAnimation> _appearTween;

    Disposable _audienceText;
};
}
