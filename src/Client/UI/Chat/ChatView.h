#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Chat/PlayerConnectedProvider.h"
#include "Client/UI/Windows/WindowLease.h"

namespace Engine
{
class Button;
class CanvasGroup;
}

namespace Game
{
class AuthSystem;
class ChatItemView;
class StackedViews;

/// The chat on the riding display: the newest messages and arrivals for a few seconds each, and the button that opens
/// and closes the `ChatWindow`.
class ChatView final : public ClientInitializableComponent<Ref<AuthSystem>>
{
    GAME_COMPONENT(ChatView, Ref<AuthSystem>)

    static constexpr std::string_view ConnectedPlayerLocalizationKey = "connected_player_message";

    void SetActive(bool isActive) const;

private:
    void Init() override;
    void AddItem(std::string text) const;
    void ToggleChatWindow();

    Ref<Button> _chatButton;
    Ref<StackedViews> _stackedViews;
    /// Hides the entries while the window is open.
    Ref<CanvasGroup> _entries;
    Ref<ChatItemView> _chatItemView;

    PlayerConnectedProvider _playerConnectedProvider;
    std::string _connectedPlayerMessageFormat;
    WindowLease<> _chatWindow;
};
}
