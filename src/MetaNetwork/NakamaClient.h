#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Tasks/CompletionSource.h"
#include "MetaNetwork/IMetaServer.h"
#include "MetaNetwork/MetaLinkSettings.h"
#include "Shared/Link/ClientError.h"
#include "Shared/Link/IMetaLink.h"

#include <deque>

namespace Game
{
/// The game's one link to the meta server: signs the device in, keeps a socket, and sends the calls one at a time.
/// No operation throws; failures are raised on `ErrorOccured`. All signals fire on the main loop.
///
/// A call that times out, or is lost too often, fails for its caller but is not given up: its reply is passed on
/// whenever it comes, and if the socket dies first, the call leaves again on the next one.
///
/// The calls of `KeptCalls` never fail that way: one that is not answered leaves again before any later call, and after
/// a restart of the game as well. When that has not helped for a while, it is sent again from time to time, and lets
/// all calls pass but those that `MustFollow` it.
class NakamaClient final : public IMetaLink, public Engine::Object
{
public:
    NakamaClient(const MetaLinkSettings& settings, std::string deviceId, std::unique_ptr<IMetaServer> server);
    ~NakamaClient() override;

    /// Closes the socket without an error and fails the calls that wait, and all later ones.
    void Dispose();

    /// Signs in and opens a new socket: at the start, and after each loss. None on failure. While one attempt runs, a
    /// second call joins it. It never changes to another account, whose state is not the one that the game has loaded.
    Engine::Task<std::optional<MetaSession>> TryAuthenticateAndWaitUntilSocketIsReady();
    bool IsReady() const;
    /// Whether the server has yet to answer something, other than calls that are kept for later.
    bool HasCallsUnderWay() const { return NextRequest() || !_overdue.empty(); }
    /// None until an attempt has succeeded.
    const std::optional<MetaSession>& Session() const { return _session; }

    /// Takes requests beside the link's own, such as about another account.
    IMetaServer& Server() const { return *_server; }

    /// A call carries this function's value plus one. From then on replies change the player's state, so what an
    /// earlier game has left unanswered is sent first.
    void InjectRpcIdProvider(std::function<int32_t()> currentRpcId);
    struct ResumedCall
    {
        std::string Api;
        /// What it pays for, as `KeptCalls::ThingOf` names it.
        std::string Thing;
        Engine::Task<std::optional<std::string>> Reply;
    };
    /// The calls that pay, of those that an earlier game has left unanswered.
    const std::vector<ResumedCall>& ResumedPay() const { return _resumedPay; }

    Engine::Task<std::optional<std::string>> RpcText(std::string api, std::string parametersJson) override;
    Engine::Task<std::optional<std::vector<StoredObject>>> GetCollectionData(std::string collection,
                                                                             std::vector<std::string> keys) override;

    /// Fires for every failure.
    Engine::Observable<ClientError> ErrorOccured() const { return _errorOccured; }
    Engine::Observable<std::string> NotificationReceived() const override { return _notificationReceived; }
    Engine::Observable<std::string> LateReplyReceived() const override { return _lateReplyReceived; }
    /// Fires after each sign-in that succeeded: whether the socket came up too.
    Engine::Observable<bool> ConnectedAndReady() const { return _connectedAndReady; }
    const Engine::ReadOnlyProperty<bool>& IsSocketConnected() const { return _isSocketConnected; }

private:
    struct Request
    {
        std::string Api;
        std::string Data;
        Engine::CompletionSource<std::optional<std::string>> Done;
        /// Set once the server may have seen the call, which it then knows again by this id.
        std::optional<int32_t> SentRpcId;
        int LostCount = 0;
        bool IsKept = false;
        /// Of a kept call: see `KeptCalls::Addition`.
        Engine::TaskHandle Storing;
        /// Of a kept call: see `KeptCall`.
        int FailureCount = 0;
        /// A kept call lets others pass until then, in real time.
        double RestsUntil = 0;
        /// Sent by an earlier game, so that nobody applies its reply.
        bool IsResumed = false;

        bool LetsOthersPass() const;
    };

    /// How one sending of a call ended.
    struct Attempt
    {
        std::optional<std::string> Reply;
        std::optional<ClientError> Error;
        bool MustResend = false;
        bool MustReconnect = false;
    };

    using SessionSource = Engine::CompletionSource<std::optional<MetaSession>>;

    Engine::Task<> Connect(SessionSource done);
    Engine::Task<std::optional<MetaSession>> Authenticate();
    Engine::Task<bool> OpenSocket(MetaSession session);
    void OnSocketClosed(const std::string& reason);
    Engine::Task<std::vector<StoredObject>> ReadStorage(std::string collection, std::vector<std::string> keys);

    void ResumeKeptCalls();
    void StartQueue();
    Engine::Task<> RunQueue();
    std::shared_ptr<Request> NextRequest() const;
    bool IsHeldUp(const std::shared_ptr<Request>& request) const;
    Engine::Task<Attempt> Send(std::shared_ptr<Request> request);
    Attempt JudgeFailure(const std::shared_ptr<Request>& request, int32_t rpcId, const MetaError& error);
    Attempt TryKeptAgain(const std::shared_ptr<Request>& request, const ClientError& error);
    void KeepForNextSocket(const std::shared_ptr<Request>& request);
    void PauseUntilReconnected(const ClientError& error);
    void FailForCaller(const std::shared_ptr<Request>& request, const ClientError& error);
    void Finish(const std::shared_ptr<Request>& request, Attempt attempt);
    Engine::Task<> PassOnLateReply(std::shared_ptr<Request> request, Engine::Task<std::string> reply);

    void Raise(ClientErrorType type, std::string detail = {});

    MetaLinkSettings _settings;
    std::string _deviceId;
    std::unique_ptr<IMetaServer> _server;
    std::unique_ptr<IMetaSocket> _socket;
    std::optional<MetaSession> _session;
    /// The user's id at the first sign-in.
    std::string _userId;
    std::optional<SessionSource> _connecting;
    std::function<int32_t()> _rpcIdProvider;
    /// A call stays here while it is in flight.
    std::deque<std::shared_ptr<Request>> _requestsQueue;
    /// Have failed without a reply, and no later call has been answered either. Oldest first.
    std::deque<std::shared_ptr<Request>> _overdue;
    bool _isQueueRunning = false;
    std::vector<ResumedCall> _resumedPay;

    Engine::ReactiveProperty<bool> _isSocketConnected;
    Engine::ReactiveCommand<ClientError> _errorOccured;
    Engine::ReactiveCommand<std::string> _notificationReceived;
    Engine::ReactiveCommand<std::string> _lateReplyReceived;
    Engine::ReactiveCommand<bool> _connectedAndReady;
    Engine::DisposableGroup _tasks;
};
}
