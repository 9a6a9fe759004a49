#pragma once

#include "Engine/Base/Json.h"
#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/Task.h"
#include "Shared/Link/StoredObject.h"

// The meta server's protocol as the client needs it. Everything here is used and reported on the main loop.
namespace Game
{
struct AuthToken;

struct MetaSession
{
    /// Whoever has it is the player: never log it.
    std::string Token;
    std::string UserId;
    std::string Username;
};

/// What opens an account. Whoever has it is the player: never log it.
struct MetaLogin
{
    static MetaLogin Device(const std::string& deviceId);
    static MetaLogin Google(const std::string& idToken);
    /// The server also takes over the list of friends.
    static MetaLogin Facebook(const std::string& accessToken);
    static MetaLogin GameCenter(const AuthToken& identity);

    /// The end of the request's address.
    std::string Route;
    Engine::Json Proof;
};

/// Who the player is with each network; empty where the account has no link.
struct MetaAccount
{
    std::string GoogleId;
    std::string GameCenterId;
    std::string FacebookId;
};

/// What the tasks of this file fail with.
class MetaError : public std::runtime_error
{
public:
    enum class Kind
    {
        Other,
        TokenRefused,   ///< the session has expired, or the server no longer knows it
        NotFound,       ///< there is no such account
        NotConnected,   ///< socket error 10057: the call has not left
        ConnectionLost, ///< the call has left, and the server may or may not have acted on it
    };

    explicit MetaError(const std::string& message, Kind kind = Kind::Other) : runtime_error(message), Cause(kind) {}

    Kind Cause;
};

/// Whether the error says that, in the server's own words.
bool Mentions(const std::exception& error, std::string_view words);

/// Good for one connection. Destroying it closes it without a signal.
class IMetaSocket
{
public:
    /// Why a socket is closed on a server that allows an account only one.
    static constexpr const char* EvictedReason = "The account has opened another socket";

    virtual ~IMetaSocket() = default;

    virtual Engine::Task<> Connect(const MetaSession& session) = 0;
    virtual bool IsConnected() const = 0;
    /// Yields the reply's payload, however long that takes. A call above `MaxSocketMessageSize` fails unsent.
    virtual Engine::Task<std::string> Rpc(const std::string& name, const std::string& payload) = 0;

    /// Fires once, when a connection that stood has ended; with the reason, or empty if the server closed it in good
    /// order.
    virtual Engine::Observable<std::string> Closed() const = 0;
    /// The content of each notification.
    virtual Engine::Observable<std::string> NotificationReceived() const = 0;
};

class IMetaServer
{
public:
    virtual ~IMetaServer() = default;

    /// Makes an account for a device that has none.
    virtual Engine::Task<MetaSession> AuthenticateDevice(std::string deviceId) = 0;
    /// Makes none: fails with `NotFound` if no account has that login.
    virtual Engine::Task<MetaSession> Authenticate(MetaLogin login) = 0;
    virtual Engine::Task<MetaAccount> ReadAccount(MetaSession session) = 0;
    virtual std::unique_ptr<IMetaSocket> CreateSocket(int keepAliveSeconds) = 0;
    /// Reads those of the session's own documents that exist.
    virtual Engine::Task<std::vector<StoredObject>> ReadStorage(MetaSession session, std::string collection,
                                                                std::vector<std::string> keys) = 0;
};
}
