#include "Client/AuthSystem/ClientErrorHandler.h"

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/NakamaClient.h"

namespace Game
{
using namespace Engine;

namespace
{
bool IsFatal(ClientErrorType type)
{
    using enum ClientErrorType;
    constexpr ClientErrorType Fatal[] = {
        NoInternet,         CantLoadContent,  CantParseContent,        CantAuthToNakamaServer,
        NakamaStorageError, NakamaTokenError, NakamaReconnectionError, TechWork};
    return std::ranges::find(Fatal, type) != std::end(Fatal);
}
}

ClientErrorHandler::ClientErrorHandler(NakamaClient& client, AuthStatusWindow& window, bool showsEveryError)
    : _client(client), _window(window), _showsEveryError(showsEveryError)
{
    client.ErrorOccured().Subscribe([this](const ClientError& error) { Handle(error); }).AddTo(_disposables);
}

void ClientErrorHandler::Handle(const ClientError& error)
{
    _errorReported.Execute(error);
    if (error.Type == ClientErrorType::NakamaSocketError)
        ReconnectNextFrame().AddTo(_disposables);
    else if (IsFatal(error.Type))
        _window.Show(error, [this] { FastReconnect(); }).AddTo(_disposables);
    else if (_showsEveryError || error.Type == ClientErrorType::AccountBan)
        _window.Show(error).AddTo(_disposables);
}

void ClientErrorHandler::FastReconnect()
{
    if (!std::exchange(_isReconnecting, true))
        Reconnect().AddTo(_disposables);
}

Task<> ClientErrorHandler::ReconnectNextFrame()
{
    co_await NextFrame();
    FastReconnect();
}

Task<> ClientErrorHandler::Reconnect()
{
    _sessionRecovery.Execute(Recovery::Attempt);
    const std::optional<MetaSession> session = co_await _client.TryAuthenticateAndWaitUntilSocketIsReady();
    _isReconnecting = false;
    if (session)
        _sessionRecovery.Execute(Recovery::Success);
}
}
