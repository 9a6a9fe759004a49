#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/Task.h"
#include "Shared/Link/StoredObject.h"

// The meta server's protocol as the client needs it. Everything here is used and reported on the main loop.
namespace Game
{
struct MetaSession
{
    /// Whoever has it is the player: never log it.
    std::string Token;
    std::string UserId;
    std::string Username;
};

/// What the tasks of this file fail with.
class MetaError : public std::runtime_error
{
public:
    enum class Kind
    {
        Other,
        TokenRefused,   ///< the session has expired, or the server no longer knows it
        NotConnected,   ///< socket error 10057: the call has not left
        ConnectionLost, ///< the call has left, and the server may or may not have acted on it
    };

    explicit MetaError(const std::string& message, Kind kind = Kind::Other) : runtime_error(message), Cause(kind) {}

    Kind Cause;
};

/// Good for one connection. Destroying it closes it without a signal.
class IMetaSocket
{
public:
    virtual ~IMetaSocket() = default;

    virtual Engine::Task<> Connect(const MetaSession& session) = 0;
    virtual bool IsConnected() const = 0;
    /// Yields the reply's payload, however long that takes.
    virtual Engine::Task<std::string> Rpc(const std::string& name, const std::string& payload) = 0;

    /// Once, when a connection that stood has ended; with the reason, or empty if the server closed it in good order.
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
    virtual std::unique_ptr<IMetaSocket> CreateSocket(int keepAliveSeconds) = 0;
    /// Those of the session's own documents that exist.
    virtual Engine::Task<std::vector<StoredObject>> ReadStorage(MetaSession session, std::string collection,
                                                                std::vector<std::string> keys) = 0;
};
}
