/*
 * Ties a framed stream and optional datagrams to one queue of events. Handlers on the network
 * thread turn payloads, errors and the close into events, and the main loop takes them out, so the
 * queue is where received data changes threads. `_hasEnded` belongs to the network thread: once it
 * is set, no more payloads are queued and the end is not reported again. Sending goes straight
 * from the caller to the sockets.
 */
#include "RealtimeNetwork/Transport/TidewireClient.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "RealtimeNetwork/Transport/EndpointUtils.h"

#include <system_error>
#include <utility>

namespace Game::Tidewire
{
namespace
{
/// Minutes of a full room. A main loop that lets more pile up is better off with a fresh start.
constexpr size_t MaxWaitingBytes = 32 << 20;
}

TidewireClient::TidewireClient(const Url& address, const TcpOptions& options)
{
    const WebSocketOptions framing{.Sent = Realtime::StreamFrames, .Received = Realtime::StreamFrames, .Tcp = options};
    WebSocket::Handlers handlers{
        .OnOpen = [this] { _receiveQueue.Enqueue(EventType::Connected); },
        .OnMessage = [this](const FrameReader::Message& frame) { ReceiveMessage(frame.Payload); },
        .OnClosed = [this](const std::string& error) { ReceiveEnd(error); },
    };
    _socket = WebSocket::Connect(_thread, address, framing, std::move(handlers));
}

TidewireClient::~TidewireClient()
{
    // The handlers hold a bare `this`, and `_thread`, being declared first, would be destroyed
    // last, after the queue they write to. Stopping it here ends the handlers while all members
    // still exist.
    _thread.Stop();
}

void TidewireClient::Send(std::string_view message, Realtime::Protocol protocol)
{
    if (message.size() > Realtime::MaxMessageSize)
        throw std::length_error(
            Format("Size ({0}) is greatest that largest ({1})", message.size(), Realtime::MaxMessageSize));

    // A UDP message is dropped while there is no datagram socket or no peer; it does not fall back
    // to the stream.
    if (protocol == Realtime::Protocol::Tcp)
    {
        _socket->Send(Opcode::Binary, message, _connectionId);
    }
    else if (_udp)
    {
        std::string datagram;
        AppendFrame(datagram, Realtime::StreamFrames, Opcode::Binary, message, _connectionId);
        for (const Endpoint& peer : _udpPeers)
            _udp->SendTo(peer, datagram);
    }
}

void TidewireClient::ConnectToUdp(int port)
{
    // The earlier socket is let go first, so a connect that fails below leaves `_udp` null.
    if (const auto earlier = std::exchange(_udp, nullptr))
        earlier->Close();
    try
    {
        _udp = UdpSocket::Connect(_thread, {_socket->Connection().Peer().Address, port},
                                  [this](std::string_view datagram, const Endpoint&) { ReceiveDatagram(datagram); });
    }
    catch (const std::system_error& error)
    {
        LogSink::Warning(error.what()); // the stream alone carries the game
    }
}

void TidewireClient::AddUdpEndpoint(std::string_view text)
{
    if (const std::optional<Endpoint> peer = EndpointUtils::TryParseNumeric(text))
        _udpPeers.push_back(*peer);
}

void TidewireClient::RemoveUdpEndpoint(std::string_view text)
{
    if (const std::optional<Endpoint> peer = EndpointUtils::TryParseNumeric(text))
        std::erase(_udpPeers, *peer);
}

void TidewireClient::ReceiveMessage(std::string_view payload)
{
    // Enqueue returns the waiting total with this payload included, so the payload that takes it
    // past 33,554,432 bytes is still queued, followed by the error and the end. Stream and
    // datagram payloads count towards the same limit.
    if (!_hasEnded && _receiveQueue.Enqueue(EventType::Data, payload) > MaxWaitingBytes)
        ReceiveEnd("Messages arrive faster than they are read");
}

void TidewireClient::ReceiveDatagram(std::string_view datagram)
{
    // Each datagram is read as a frame of its own, so the remains of a truncated one must not run
    // into the next.
    _datagramReader.Reset();
    _datagramReader.Append(datagram);
    try
    {
        const std::optional<FrameReader::Message> frame = _datagramReader.Next();
        if (frame && frame->Kind == Opcode::Binary)
            ReceiveMessage(frame->Payload);
    }
    catch (const FrameError&)
    {
        // Lost, as any datagram may be; the next one stands alone.
    }
}

void TidewireClient::ReceiveEnd(const std::string& error)
{
    if (std::exchange(_hasEnded, true))
        return;
    if (!error.empty())
        _receiveQueue.Enqueue(EventType::Error, error);
    _receiveQueue.Enqueue(EventType::Disconnected);
}
}
