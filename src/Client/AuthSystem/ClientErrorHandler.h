#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tasks/Task.h"
#include "Shared/Link/ClientError.h"

namespace Game
{
class AuthStatusWindow;
class NakamaClient;

/// Decides what follows an error of the meta link: a lost socket is answered by new sign-ins without a word, until it
/// has been lost for seconds on end; a fatal error by the status window with a new sign-in behind its button. The
/// client and the window must outlive it.
class ClientErrorHandler : public Engine::Object
{
public:
    enum class Recovery
    {
        Attempt,
        Success,
    };

    /// Handles the errors of `client` from now on. With `showsEveryError` the window also shows those that the
    /// game can go on after.
    ClientErrorHandler(NakamaClient& client, AuthStatusWindow& window, bool showsEveryError);

    /// Handles an error of another source, such as the player's state.
    void Handle(const ClientError& error);
    /// Does nothing while one is under way.
    void FastReconnect();

    /// The account that the game has loaded is no longer the device's, and the player has pressed the button.
    Engine::Observable<> RestartRequested() const { return _restartRequested; }

    /// For analytics: every error before it is handled, and the course of each reconnect.
    Engine::Observable<ClientError> ErrorReported() const { return _errorReported; }
    Engine::Observable<Recovery> SessionRecovery() const { return _sessionRecovery; }

private:
    void OnSocketError();
    bool IsLossRecent() const;
    void StartNewGame();
    Engine::Task<> ReconnectAfterPause();
    Engine::Task<> Reconnect();

    NakamaClient& _client;
    AuthStatusWindow& _window;
    bool _showsEveryError;
    bool _isReconnecting = false;
    /// Counts the sockets lost since one that lasted, and the sign-ins that have failed meanwhile.
    int _failureCount = 0;
    /// Real time since which no socket has been of use; none once the player has been told.
    std::optional<double> _lostAt;
    /// Real time at which a reconnect opened the present socket.
    std::optional<double> _connectedAt;
    Engine::ReactiveCommand<> _restartRequested;
    Engine::ReactiveCommand<ClientError> _errorReported;
    Engine::ReactiveCommand<Recovery> _sessionRecovery;
    Engine::DisposableGroup _disposables;
};
}
