#include "Client/UI/Chat/ChatView.h"

#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Chat/ChatItemView.h"
#include "Client/UI/Chat/ChatWindow.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Canvas/Canvas.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(ChatView, Component, FIELD(_chatButton), FIELD(_stackedViews), FIELD(_entries), FIELD(_chatItemView));

void ChatView::Init()
{
    const auto keepFormat = [this](const std::string& format) { _connectedPlayerMessageFormat = format; };
    Client().LocalizationSystem->Localize(ConnectedPlayerLocalizationKey, keepFormat).AddTo(Disposables());
    Client().TemplatePool->Prewarm(*_chatItemView, Client().Content->ChatSettings->MaxConnectedPlayerStrokeVisible);
    _stackedViews->Init({_chatItemView, Client().TemplatePool}).AddTo(Disposables());
    _chatButton->Clicked().Subscribe([this] { ToggleChatWindow(); }).AddTo(Disposables());
    _chatButton->GetSceneObject().SetActive(false);
    Client()
        .Tutorial->UnblockOnStep(TutorialIndex::BikeCollect)
        .Subscribe([this] { SetActive(GetSceneObject().IsActive()); })
        .AddTo(Disposables());

    ChatProvider(Client().RealtimeClient)
        .NewMessageReceived()
        .Subscribe([this](const ChatMessage& message) { AddItem(ChatProvider::Formatted(message)); })
        .AddTo(Disposables());
    _playerConnectedProvider.Init({Client().RealtimeClient}).AddTo(Disposables());
    _playerConnectedProvider.NewPlayerConnected()
        .Subscribe([this](const std::string& nickname) {
            AddItem(Format(_connectedPlayerMessageFormat, ChatProvider::Harmless(nickname)));
        })
        .AddTo(Disposables());
}

void ChatView::SetActive(bool isActive) const
{
    GetSceneObject().SetActive(isActive);
    // Before other riders appear nobody would read it, and a newcomer's Enter is meant for the tutorial.
    const bool hasReaders = Client().Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect);
    _chatButton->GetSceneObject().SetActive(isActive && hasReaders);
}

void ChatView::AddItem(std::string text) const
{
    const float seconds = Client().Content->ChatSettings->ConnectedPlayerMessageVisibilityDuration;
    _stackedViews->Add(*_chatItemView, {std::move(text), seconds});
}

void ChatView::ToggleChatWindow()
{
    if (Client().WindowManager->IsWindowOpened<ChatWindow>())
    {
        _chatWindow.Close();
        return;
    }
    _entries->SetAlpha(0);
    _chatWindow = Client().WindowManager->Show<ChatWindow>(InputParams()).AddTo(Disposables());
    _chatWindow.OnClosed().Subscribe([this] { _entries->SetAlpha(1); }).AddTo(Disposables());
}
}
