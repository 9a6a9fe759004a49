#pragma once

#include "Engine/Net/Endpoint.h"
#include "Engine/Net/NetThread.h"

#include <string_view>

// Sockets may be used from any thread; their callbacks run on their `NetThread`. A socket lives until it is closed or
// its thread stops, whether or not somebody holds it, and then lets go of its callbacks.
namespace Engine
{
struct TcpOptions
{
    bool NoDelay = true;
    /// Encrypts, and checks the peer's certificate against the system's authorities and the host name.
    bool UseTls = false;
    double ConnectTimeoutSeconds = 10;
    /// The connection fails when the peer takes no bytes for that long. 0 is no limit.
    double SendTimeoutSeconds = 10;
    /// The connection fails when nothing arrives for that long. 0 is no limit.
    double ReceiveTimeoutSeconds = 0;
    /// The connection fails when more than this waits for a peer that does not read.
    size_t MaxQueuedBytes = 64 << 20;
};

class TcpConnection
{
public:
    struct Handlers
    {
        std::function<void()> OnConnected;
        /// The view is valid during the call.
        std::function<void(std::string_view bytes)> OnData;
        /// The last call, also after a failed connect. `error` is empty when either side closed in good order.
        std::function<void(const std::string& error)> OnClosed;
    };

    /// Looks the host up and connects, without blocking.
    static std::shared_ptr<TcpConnection> Connect(NetThread& thread, const std::string& host, int port,
                                                  const TcpOptions& options, Handlers handlers);
    virtual ~TcpConnection() = default;

    /// Call it on the connection's thread only; also from inside a handler.
    virtual void SetHandlers(Handlers handlers) = 0;
    /// Call it on the connection's thread only.
    virtual void SetReceiveTimeout(double seconds) = 0;

    /// Queues a copy. What gathers while the socket is busy leaves in one write. Dropped once closed.
    virtual void Send(std::string_view bytes) = 0;
    virtual void Close() = 0;
    virtual void CloseAfterSending() = 0;
    /// Known once connected.
    virtual Endpoint Peer() const = 0;
};

class TcpListener
{
public:
    /// `onAccepted` gives the connection its handlers. Throws `std::system_error` if the port cannot be had.
    static std::shared_ptr<TcpListener> Listen(NetThread& thread, const Endpoint& at,
                                               std::function<void(std::shared_ptr<TcpConnection>)> onAccepted,
                                               const TcpOptions& options = {});
    virtual ~TcpListener() = default;

    virtual int Port() const = 0;
    virtual void Close() = 0;
};

class UdpSocket
{
public:
    using Receiver = std::function<void(std::string_view datagram, const Endpoint& sender)>;

    /// Throws `std::system_error` if the port cannot be had.
    static std::shared_ptr<UdpSocket> Bind(NetThread& thread, const Endpoint& at, Receiver onDatagram);
    /// A socket that hears only `peer`.
    static std::shared_ptr<UdpSocket> Connect(NetThread& thread, const Endpoint& peer, Receiver onDatagram);
    virtual ~UdpSocket() = default;

    virtual int Port() const = 0;
    /// A datagram that cannot leave is lost, like any other.
    virtual void SendTo(const Endpoint& receiver, std::string_view datagram) = 0;
    virtual void Close() = 0;
};
}
