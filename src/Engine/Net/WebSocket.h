#pragma once

#include "Engine/Net/Sockets.h"
#include "Engine/Net/WebSocketCodec.h"

namespace Engine
{
struct HttpExchange;
struct Url;

struct WebSocketOptions
{
    FrameFormat Sent;
    FrameFormat Received;
    /// The connecting side pings that often, so that `Tcp.ReceiveTimeoutSeconds` can tell a dead peer. 0 is never.
    double PingSeconds = 0;
    /// The connect time-out covers the handshake too. An accepted socket takes only the receive time-out from here.
    TcpOptions Tcp;

    /// The two ends as the standard has them.
    static WebSocketOptions Client() { return {.Sent = {.IsMasked = true}}; }
    static WebSocketOptions Server() { return {.Received = {.IsMasked = true}}; }
};

/// Either end of a WebSocket; it answers pings itself. Threads and lifetime are those of a `TcpConnection`.
class WebSocket
{
public:
    struct Handlers
    {
        /// The handshake is done; on the connecting side only.
        std::function<void()> OnOpen;
        /// A text or binary message, valid during the call.
        std::function<void(const FrameReader::Message&)> OnMessage;
        /// The last call, also after a failed connect. `error` is empty when either side closed in good order.
        std::function<void(const std::string& error)> OnClosed;
    };

    /// Encrypted if the address is secure.
    static std::shared_ptr<WebSocket> Connect(NetThread& thread, const Url& url, const WebSocketOptions& options,
                                              Handlers handlers);
    /// Answers the handshake, inside the handler of an `HttpServer`; then call `SetHandlers`. If the request is no
    /// handshake it is answered with status 400 and the result is null.
    static std::shared_ptr<WebSocket> Accept(const HttpExchange& exchange, const WebSocketOptions& options);
    virtual ~WebSocket() = default;

    /// Call it on the socket's thread only, and not from inside one of its handlers.
    virtual void SetHandlers(Handlers handlers) = 0;

    /// False, and nothing is sent, unless the socket is open.
    virtual bool Send(Opcode kind, std::string_view payload, int32_t connectionId = 0) = 0;
    /// Sends what is queued and a close frame, then ends.
    virtual void Close() = 0;
    /// The stream below: for its peer, for cutting it, and for frames encoded once for many receivers.
    virtual TcpConnection& Connection() = 0;
};
}
