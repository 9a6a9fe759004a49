/*
 * Sorts the errors of the meta link into quiet reconnects, window messages and silence. A lost
 * socket starts a chain: `OnSocketError` notes the loss, `ReconnectAfterPause` waits, and
 * `Reconnect` signs in. A sign-in that fails comes back through `Handle` and continues the chain
 * while the loss is recent. `_lostAt`, `_connectedAt` and `_failureCount` carry the state between
 * these steps.
 */
#include "Client/AuthSystem/ClientErrorHandler.h"

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Engine/Base/Time.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "MetaNetwork/NakamaClient.h"
#include "MetaNetwork/RetryPause.h"

#include <algorithm>

namespace Game
{
using namespace Engine;

namespace
{
/// How long a lost link is the game's own affair.
constexpr double SecondsUntilTold = 8;
/// A socket that stood for less has been of no use,
constexpr double UsefulSocketSeconds = 1;
/// and one that stood for less lengthens the pause before the next: a server in trouble is not hammered.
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
    // The order of the cases matters: `CantAuthToNakamaServer` is also fatal, so its quiet retry
    // has to be tried before `IsFatal`.
    if (error.Type == ClientErrorType::NakamaSocketError)
        OnSocketError();
    else if (error.Type == ClientErrorType::CantAuthToNakamaServer && IsLossRecent())
        ReconnectAfterPause().AddTo(_disposables);
    else if (error.Type == ClientErrorType::AccountBan)
        _window.Show(error, [this] { StartNewGame(); }).AddTo(_disposables);
    else if (error.Type == ClientErrorType::ExpiredContent)
        _window.Show(error, [this] { _restartRequested.Execute(); }).AddTo(_disposables);
    else if (IsFatal(error.Type))
    {
        // Ends the quiet period: a sign-in that fails after the button press is then shown again,
        // and the next lost socket starts a new count.
        _lostAt.reset();
        _window.Show(error, [this] { FastReconnect(); }).AddTo(_disposables);
    }
    else if (_showsEveryError)
        _window.Show(error).AddTo(_disposables);
}

void ClientErrorHandler::OnSocketError()
{
    const double now = Time::RealNow();
    // Taking the time out makes a repeated error for the same socket count as zero seconds. A
    // socket opened at 100 and lost at 130 stood for 30, which clears the failures and restarts
    // the loss at 130. One lost at 100.5 changes neither, so an earlier loss goes on ageing.
    const double stoodFor = now - std::exchange(_connectedAt, std::nullopt).value_or(now);
    if (stoodFor >= LastingSocketSeconds)
        _failureCount = 0;
    if (!_lostAt || stoodFor >= UsefulSocketSeconds)
        _lostAt = now;
    if (IsLossRecent())
        ReconnectAfterPause().AddTo(_disposables);
    else
        Handle(ClientError(ClientErrorType::NakamaReconnectionError));
}

bool ClientErrorHandler::IsLossRecent() const
{
    // A loss at 100 is recent until just before 108.
    return _lostAt && Time::RealNow() - *_lostAt < SecondsUntilTold;
}

void ClientErrorHandler::StartNewGame()
{
    // Comes before the signal, so that whoever restarts the game finds this already done.
    DeviceIdProvider::StartNewGame();
    _restartRequested.Execute();
}

void ClientErrorHandler::FastReconnect()
{
    // The flag keeps the button and the delayed retry from running two sign-ins at once.
    if (!std::exchange(_isReconnecting, true))
        Reconnect().AddTo(_disposables);
}

Task<> ClientErrorHandler::ReconnectAfterPause()
{
    // The first failure reads 0 and waits only a frame, which moves the sign-in out of the error's
    // own callback; the second reads 1 and adds a `RetryPause`.
    const int failureCount = _failureCount++;
    co_await NextFrame();
    if (failureCount > 0)
        co_await RetryPause(failureCount);
    // The player may have been quicker.
    if (!_connectedAt)
        FastReconnect();
}

Task<> ClientErrorHandler::Reconnect()
{
    _connectedAt.reset();
    _sessionRecovery.Execute(Recovery::Attempt);
    const std::optional<MetaSession> session = co_await _client.TryAuthenticateAndWaitUntilSocketIsReady();
    // Cleared before the result is looked at, or one failed attempt would block all later ones.
    _isReconnecting = false;
    if (!session)
        co_return;
    _connectedAt = Time::RealNow();
    _sessionRecovery.Execute(Recovery::Success);
}
}
