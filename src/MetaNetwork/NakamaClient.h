#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "MetaNetwork/CallQueue.h"
#include "Shared/Link/IMetaLink.h"

namespace Game
{
/// The game's one link to the meta server: signs the device in, keeps a socket, and sends the calls of its `CallQueue`.
/// No operation throws; failures are raised on `ErrorOccured`. All signals fire on the main loop.
class NakamaClient final : public IMetaLink, public Engine::Object
{
public:
    using ResumedCall = CallQueue::ResumedCall;

    NakamaClient(const MetaLinkSettings& settings, std::string deviceId, std::unique_ptr<IMetaServer> server);
    ~NakamaClient() override;

    /// Closes the socket without an error and fails the calls that wait, and all later ones.
    void Dispose();

    /// Signs in and opens a new socket: at the start, and after each loss. None on failure. While one attempt runs, a
    /// second call joins it. It never changes to another account, whose state is not the one that the game has loaded.
    Engine::Task<std::optional<MetaSession>> TryAuthenticateAndWaitUntilSocketIsReady();
    bool IsReady() const;
    /// Whether the server has yet to answer something, other than calls that are kept for later.
    bool HasCallsUnderWay() const { return _calls.HasCallsUnderWay(); }
    /// None until an attempt has succeeded.
    const std::optional<MetaSession>& Session() const { return _session; }

    /// Takes requests beside the link's own, such as about another account.
    IMetaServer& Server() const { return *_server; }

    /// A call carries this function's value plus one. From then on replies change the player's state, so what an
    /// earlier game has left unanswered is sent first.
    void InjectRpcIdProvider(std::function<int32_t()> currentRpcId);
    /// The calls that pay, of those that an earlier game has left unanswered.
    const std::vector<ResumedCall>& ResumedPay() const { return _calls.ResumedPay(); }

    Engine::Task<std::optional<std::string>> RpcText(std::string api, std::string parametersJson) override;
    Engine::Task<std::optional<std::vector<StoredObject>>> GetCollectionData(std::string collection,
                                                                             std::vector<std::string> keys) override;

    /// Fires for every failure.
    Engine::Observable<ClientError> ErrorOccured() const { return _errorOccured; }
    Engine::Observable<std::string> NotificationReceived() const override { return _notificationReceived; }
    Engine::Observable<std::string> LateReplyReceived() const override { return _calls.LateReplyReceived(); }
    /// Fires after each sign-in that succeeded: whether the socket came up too.
    Engine::Observable<bool> ConnectedAndReady() const { return _connectedAndReady; }
    const Engine::ReadOnlyProperty<bool>& IsSocketConnected() const { return _isSocketConnected; }

private:
    using SessionSource = Engine::CompletionSource<std::optional<MetaSession>>;

    Engine::Task<> Connect(SessionSource done);
    Engine::Task<std::optional<MetaSession>> Authenticate();
    Engine::Task<bool> OpenSocket(MetaSession session);
    void CloseSocket();
    void OnSocketClosed(const std::string& reason);
    Engine::Task<std::vector<StoredObject>> ReadStorage(std::string collection, std::vector<std::string> keys);

    void Raise(ClientErrorType type, std::string detail = {});

    MetaLinkSettings _settings;
    std::string _deviceId;
    std::unique_ptr<IMetaServer> _server;
    std::unique_ptr<IMetaSocket> _socket;
    std::optional<MetaSession> _session;
    /// The user's id at the first sign-in.
    std::string _userId;
    std::optional<SessionSource> _connecting;
    CallQueue _calls;

    Engine::ReactiveProperty<bool> _isSocketConnected;
    Engine::ReactiveCommand<ClientError> _errorOccured;
    Engine::ReactiveCommand<std::string> _notificationReceived;
    Engine::ReactiveCommand<bool> _connectedAndReady;
    Engine::DisposableGroup _tasks;
};
}
