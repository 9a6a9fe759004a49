#pragma once

#include "Engine/Net/Url.h"
#include "Engine/Net/WebSocket.h"
#include "RealtimeNetwork/Protocol/Wire.h"
#include "RealtimeNetwork/Transport/MessageQueue.h"

namespace Game::Tidewire
{
/// One connection to a room server, from construction to its end: the framed stream and the room's datagrams. A thread
/// of its own sends and receives; everything here is for the main loop.
class TidewireClient
{
public:
    TidewireClient(const Url& address, const TcpOptions& options);
    /// Shuts the sockets down and joins the thread.
    ~TidewireClient();

    /// `Connected`, any `Data`, perhaps `Error`, and `Disconnected` last. A connect that fails gives only the last, or
    /// the last two. The data is valid until the next call.
    std::optional<Message> NextEvent() { return _receiveQueue.TryDequeue(); }

    /// What leads the frames sent from now on.
    void SetId(int32_t connectionId) { _connectionId = connectionId; }
    /// A datagram goes to every peer. Throws `std::length_error` above `Realtime::MaxMessageSize`.
    void Send(std::string_view message, Realtime::Protocol protocol);

    /// Hears that port of the connected server, instead of the one before.
    void ConnectToUdp(int port);
    /// A text that is no numeric address with a port is passed over.
    void AddUdpEndpoint(std::string_view text);
    void RemoveUdpEndpoint(std::string_view text);

private:
    // These run on the thread.
    void ReceiveMessage(std::string_view payload);
    void ReceiveDatagram(std::string_view datagram);
    void ReceiveEnd(const std::string& error);

    NetThread _thread;
    MessageQueue _receiveQueue;
    FrameReader _datagramReader{Realtime::ReceivedDatagrams};
    bool _hasEnded = false;

    std::shared_ptr<WebSocket> _socket;
    std::shared_ptr<UdpSocket> _udp;
    std::vector<Endpoint> _udpPeers;
    int32_t _connectionId = -1;
};
}
