#pragma once

#include "LocalRealm/Meta/CallTable.h"
#include "LocalRealm/Meta/Fault.h"
#include "LocalRealm/Meta/SessionTokens.h"

#include <memory>

namespace Engine
{
class HttpServer;
class NetThread;
class WebSocket;
struct HttpExchange;
}

namespace LocalRealm
{
struct CallOutcome;
struct RealmOptions;

/// The owner of the players' state. It speaks the public protocol of a Nakama server, as far as the game uses it:
/// sign-in by device or social link, account and storage reads, and a socket for remote calls and notifications.
/// Any thread may call its operations; they run on the realm's thread and return when done.
class MetaServer
{
public:
    MetaServer(Engine::NetThread& thread, Engine::HttpServer& http, const RealmOptions& options);

    const std::string& ServerKey() const { return _store.ServerKey(); }
    /// Only for the realm's thread.
    PlayerStore& Store() { return _store; }

    /// Adds or replaces rules.
    void EditRules(const std::function<void(CallTable&)>& edit);
    /// Runs `change` on a player outside any call, and sends its diff, if it has one, as a notification. What it throws
    /// reaches the caller, and then nothing is kept.
    void Update(const std::string& userId, const CallTable::Change& change);
    /// Sends `content` as it stands to each of the player's sockets.
    void Notify(const std::string& userId, const std::string& content);
    /// Refuses the player's sign-ins and tokens from now on, and cuts their sockets.
    void Ban(const std::string& userId);

    // Tests call these.

    /// Each fault strikes once.
    void AddFault(Fault fault);
    void ReleaseHeldReplies();
    /// Cuts the sockets of one player, or of all.
    void CutSockets(const std::string& userId = {});
    /// Sends `text` to every socket as a whole envelope.
    void SendRaw(const std::string& text);
    /// `listener` hears each call as it arrives, on the realm's thread.
    void WatchCalls(std::function<void(const std::string& name, const std::string& payload)> listener);

private:
    struct Session : Caller
    {
        std::shared_ptr<Engine::WebSocket> Socket;
    };

    void AuthenticateDevice(const Engine::HttpExchange& exchange);
    void AuthenticateSocial(const Engine::HttpExchange& exchange);
    void ReadAccount(const Engine::HttpExchange& exchange);
    void ReadStorage(const Engine::HttpExchange& exchange);
    void OpenSocket(const Engine::HttpExchange& exchange);
    void MeetFault(const Engine::HttpExchange& exchange);
    void CheckServerKey(const Engine::HttpExchange& exchange) const;
    /// Refuses the request unless the session token holds.
    Caller CallerOf(std::string_view token);
    void AnswerWithSession(const Engine::HttpExchange& exchange, const std::optional<Account>& account,
                           std::string_view deviceDigest, bool isNew);

    void NoteTold(const std::string& userId, const Engine::Json& diff);
    void TellNews(const std::string& userId);
    void TellNewsOfOthers();
    void Receive(const Session& session, std::string_view text);
    void Call(const Session& session, const Engine::Json& cid, const std::string& name, const std::string& payload);
    CallOutcome Run(const Session& session, const std::string& name, const std::string& payload);
    std::optional<Fault> TakeFault(const Session& session, const std::string& name, const std::string& payload);
    Account AccountOf(const std::string& userId);

    Engine::NetThread& _thread;
    std::function<int64_t()> _clock;
    bool _isVerbose;
    PlayerStore _store;
    SessionTokens _tokens;
    CallTable _calls = BasicRules();
    std::vector<Session> _sessions;
    /// For each player, hashes of the stored sections as the client was last told them.
    std::map<std::string, std::map<std::string, size_t>> _told;
    std::vector<Fault> _faults;
    std::vector<std::function<void()>> _heldReplies;
    std::function<void(const std::string&, const std::string&)> _callListener;
};
}
