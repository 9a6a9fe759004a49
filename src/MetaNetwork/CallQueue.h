#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tasks/CompletionSource.h"
#include "MetaNetwork/IMetaServer.h"
#include "MetaNetwork/MetaLinkSettings.h"
#include "Shared/Link/ClientError.h"

#include <deque>

namespace Game
{
/// The remote calls that the server has yet to answer. They leave in their order, each when the one before has been
/// answered, or has been silent for a moment: no call waits for another's silence.
///
/// The calls of `KeptCalls` are sent until they are answered, and by the next game if this one ends before. What would
/// spoil their pay (`KeptCalls::MustFollow`) waits for them all the same.
class CallQueue final : public Engine::Object
{
public:
    explicit CallQueue(const MetaLinkSettings& settings) : _settings(settings) {}
    ~CallQueue() override { Dispose(); }

    /// Fails all calls.
    void Dispose();

    /// Sends them over this socket from now on, and first those again that the last one has left unanswered.
    void Open(IMetaSocket& socket);
    /// Before the socket goes. The calls wait for the next.
    void Close() { _socket = nullptr; }

    /// See `IMetaLink::RpcText`.
    Engine::Task<std::optional<std::string>> Add(const std::string& userId, std::string api, std::string data);
    bool HasCallsUnderWay() const;

    /// See `NakamaClient`.
    void InjectRpcIdProvider(const std::string& userId, std::function<int32_t()> currentRpcId);
    struct ResumedCall
    {
        std::string Api;
        /// What it pays for, as `KeptCalls::ThingOf` names it.
        std::string Thing;
        Engine::Task<std::optional<std::string>> Reply;
    };
    const std::vector<ResumedCall>& ResumedPay() const { return _resumedPay; }

    /// Fires for every failure. After a `NakamaStorageError` the calls wait for a new socket.
    Engine::Observable<ClientError> ErrorOccured() const { return _errorOccured; }
    /// See `IMetaLink::LateReplyReceived`.
    Engine::Observable<std::string> LateReplyReceived() const { return _lateReplyReceived; }

private:
    enum class State
    {
        Waiting, ///< to leave, for the first time or again, when those before it have
        Sent,    ///< a moment ago; the others wait for the answer
        Silent,  ///< unanswered for longer than that; the others pass
        Resting, ///< of a kept call: nobody answers it, so it leaves again later; the others pass
        Overdue, ///< has failed for its caller; a late answer counts, and a lost socket makes it leave again
        Over,    ///< answered or given up, and no longer in the queue
    };

    struct Request
    {
        bool IsKept() const;
        /// Whether it is time to send it, if no other stands in its way.
        bool IsDue() const;

        std::string Api;
        std::string Data;
        Engine::CompletionSource<std::optional<std::string>> Done;
        State Is = State::Waiting;
        /// From its first sending on. The server knows it again by this id.
        std::optional<int32_t> RpcId;
        /// Counts the calls of this game as they first leave; negative for one of an earlier game.
        int64_t Number = 0;
        /// How often it has been sent in vain.
        int FailureCount = 0;
        /// In real time.
        double RestsUntil = 0;
        /// See `KeptCalls::Addition`.
        Engine::TaskHandle Storing;
    };
    using RequestPtr = std::shared_ptr<Request>;

    void Resume(const std::string& userId);
    void Start();
    Engine::Task<> Run();
    bool IsConnected() const { return _socket && _socket->IsConnected(); }
    void FailStuck();
    RequestPtr Next() const;
    const Request* BlockerOf(const Request& request) const;
    Engine::Task<std::string> Send(Request& request);
    int32_t NextRpcId();
    Engine::Task<> AwaitSilent(RequestPtr request, Engine::Task<std::string> reply);
    void TakeReply(const RequestPtr& request, const Engine::Task<std::string>& reply);
    void OnAnswer(const RequestPtr& request, std::string reply);
    void OnError(const RequestPtr& request, const MetaError& error);
    void OnKeptError(const RequestPtr& request, const std::string& message);
    void OnTimeOut(const RequestPtr& request);
    /// Tells the caller. The call may go on, as the server may have acted on it.
    void Fail(const RequestPtr& request, const ClientError& error);
    void End(const RequestPtr& request);
    static ClientError ReportFailedCall(const Request& request, const std::string& message);
    /// Whether a reply to a later call has come, which is newer than its own.
    bool IsOvertaken(const Request& request) const { return request.Number < _newestAnswered; }

    const MetaLinkSettings _settings;
    IMetaSocket* _socket = nullptr;
    std::function<int32_t()> _rpcIdProvider;
    /// The oldest first.
    std::deque<RequestPtr> _requests;
    int64_t _sentCount = 0;
    /// The highest `Number` that has been answered.
    int64_t _newestAnswered = 0;
    std::deque<int32_t> _recentRpcIds;
    std::vector<ResumedCall> _resumedPay;
    bool _isRunning = false;

    Engine::ReactiveCommand<ClientError> _errorOccured;
    Engine::ReactiveCommand<std::string> _lateReplyReceived;
    Engine::DisposableGroup _tasks;
};
}
