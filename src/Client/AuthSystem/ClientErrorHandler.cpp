#include "Client/AuthSystem/ClientErrorHandler.h"

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Engine/Base/Time.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "MetaNetwork/NakamaClient.h"

#include <algorithm>

namespace Game
{
using namespace Engine;

namespace
{
/// In a row; then the player is asked, so that a server in trouble is not hammered.
constexpr int MostSocketErrors = 3;
/// A socket that stood for this long ends the row. One that is closed as soon as it opens does not.
constexpr double LastingSocketSeconds = 10;

bool IsFatal(ClientErrorType type)
{
    using enum ClientErrorType;
    constexpr ClientErrorType Fatal[] = {
        NoInternet,       CantLoadContent,         CantParseContent, CantAuthToNakamaServer, NakamaStorageError,
        NakamaTokenError, NakamaReconnectionError, TechWork,         DoubleLoginError};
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
        OnSocketError();
    else if (error.Type == ClientErrorType::AccountBan)
        _window.Show(error, [this] { StartNewGame(); }).AddTo(_disposables);
    else if (error.Type == ClientErrorType::ExpiredContent)
        _window.Show(error, [this] { _restartRequested.Execute(); }).AddTo(_disposables);
    else if (IsFatal(error.Type))
        _window.Show(error, [this] { FastReconnect(); }).AddTo(_disposables);
    else if (_showsEveryError)
        _window.Show(error).AddTo(_disposables);
}

void ClientErrorHandler::OnSocketError()
{
    const std::optional<double> connectedAt = std::exchange(_connectedAt, std::nullopt);
    if (connectedAt && Time::RealNow() - *connectedAt >= LastingSocketSeconds)
        _socketErrorCount = 0;
    if (++_socketErrorCount < MostSocketErrors)
    {
        ReconnectNextFrame().AddTo(_disposables);
        return;
    }
    _socketErrorCount = 0;
    Handle(ClientError(ClientErrorType::NakamaReconnectionError));
}

void ClientErrorHandler::StartNewGame()
{
    DeviceIdProvider::StartNewGame();
    _restartRequested.Execute();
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
    if (!session)
        co_return;
    _connectedAt = Time::RealNow();
    _sessionRecovery.Execute(Recovery::Success);
}
}
