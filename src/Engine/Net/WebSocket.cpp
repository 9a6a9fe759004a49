/*
 * Runs either end of a WebSocket on top of a TCP connection. The connecting side sends an HTTP
 * request and waits for an answer with the expected accept value; the accepting side answers a
 * request that was already read and is open at once. From then on received bytes go through the
 * frame reader, pings and closes are answered here, and other data goes to the owner's handler.
 * The stage gates both directions: frames are sent and read only while it is open. Failures close
 * the connection, whose closing then brings the owner's last call.
 */
#include "Engine/Net/WebSocket.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Text.h"
#include "Engine/Net/Digest.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/HttpServer.h"
#include "Engine/Net/SecureRandom.h"
#include "Engine/Net/Url.h"

#include <atomic>

namespace Engine
{
namespace
{
constexpr size_t KeySize = 16;
constexpr size_t MaxAnswerSize = 8192;
/// Close code 1000, "normal closure".
constexpr std::string_view NormalClosure = "\x03\xE8";

// The accepting side sends this value and the connecting side compares it, which shows that the
// peer has read the key as a WebSocket request.
std::string AcceptValue(std::string_view key)
{
    return Encoding::ToBase64(Digest::Sha1(std::string(key) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11"));
}

/// Held by its connection's handlers, so it lives for as long as the connection is open.
class FramedSocket final : public WebSocket, public std::enable_shared_from_this<FramedSocket>
{
public:
    explicit FramedSocket(const WebSocketOptions& options) : _options(options), _reader(options.Received) {}

    // It needs a shared pointer to the socket to exist already, which is why the constructor does
    // not do this work.
    void Connect(NetThread& thread, const Url& url)
    {
        const std::string key = Encoding::ToBase64(SecureRandom::Bytes(KeySize));
        // Set before the connection exists, since its handlers compare with it on another thread.
        _expectedAccept = AcceptValue(key);

        TcpOptions tcp = _options.Tcp;
        tcp.UseTls = url.IsSecure();
        // Until the socket opens, a silent server is given up after the connect time-out; `Open`
        // then sets the real receive time-out.
        tcp.ReceiveTimeoutSeconds = tcp.ConnectTimeoutSeconds;
        _connection = TcpConnection::Connect(thread, url.Host, url.PortOrDefault(), tcp, ConnectionHandlers());
        // The thread is already at work, and must handle no answer before `_connection` is set.
        _hasAsked = true;
        _connection->Send("GET " + url.PathAndQuery() + " HTTP/1.1\r\nHost: " + url.Host + ":" +
                          std::to_string(url.PortOrDefault()) +
                          "\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Key: " + key +
                          "\r\nSec-WebSocket-Version: 13\r\n\r\n");
        // The weak pointer keeps the timer from holding the socket alive. The result stays true
        // during the handshake, when `Send` still refuses, and is false once the socket is closed
        // or gone.
        if (_options.PingSeconds > 0)
            thread.Every(_options.PingSeconds, [weak = weak_from_this()] {
                const auto self = weak.lock();
                return self && (self->Send(Opcode::Ping, {}, 0) || self->_stage == Stage::Handshake);
            });
    }

    void Accept(std::shared_ptr<TcpConnection> connection, std::string_view key)
    {
        _connection = std::move(connection);
        _connection->SetHandlers(ConnectionHandlers());
        _connection->Send("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                          "Sec-WebSocket-Accept: " +
                          AcceptValue(key) + "\r\n\r\n");
        // Only after the answer is sent, so that no frame can go out ahead of it.
        Open();
    }

    void SetHandlers(Handlers handlers) override { _handlers = std::move(handlers); }

    bool Send(Opcode kind, std::string_view payload, int32_t connectionId) override
    {
        if (_stage != Stage::Open)
            return false;
        // One buffer for each thread, so that senders on different threads do not share it and its
        // memory is used again.
        thread_local std::string frame;
        frame.clear();
        AppendFrame(frame, _options.Sent, kind, payload, connectionId);
        _connection->Send(frame);
        return true;
    }

    // The frame must go before the stage changes, since `Send` refuses on a closed socket. For the
    // same reason a second call, or one during the handshake, sends no close frame.
    void Close() override
    {
        Send(Opcode::Close, NormalClosure, 0);
        _stage = Stage::Closed;
        _connection->CloseAfterSending();
    }

    TcpConnection& Connection() override { return *_connection; }

private:
    enum class Stage
    {
        Handshake,
        Open,
        Closed,
    };

    /// Drops the owner's callbacks together with the connection's, also when the thread stops without a call.
    struct Tie
    {
        // Runs when the connection has let go of both its handlers. Callbacks of the owner that
        // hold the socket would otherwise keep it alive for good.
        ~Tie()
        {
            Socket->_stage = Stage::Closed;
            Socket->_handlers = {};
        }

        std::shared_ptr<FramedSocket> Socket;
    };

    TcpConnection::Handlers ConnectionHandlers()
    {
        const auto tie = std::make_shared<Tie>();
        // The socket holds the connection and the connection's handlers hold the socket; this
        // circle lasts until the connection drops them.
        tie->Socket = shared_from_this();
        return {
            .OnData = [tie](std::string_view bytes) { tie->Socket->Receive(bytes); },
            .OnClosed = [tie](const std::string& error) { tie->Socket->ReportClosed(error); },
        };
    }

    void Open()
    {
        _connection->SetReceiveTimeout(_options.Tcp.ReceiveTimeoutSeconds);
        _stage = Stage::Open;
    }

    void Receive(std::string_view bytes)
    {
        if (_stage == Stage::Handshake)
            ReadAnswer(bytes);
        else if (_stage == Stage::Open)
            ReadFrames(bytes);
    }

    void ReadAnswer(std::string_view bytes)
    {
        _answer += bytes;
        // Bytes that come too early stay in `_answer` and are looked at together with the next
        // ones.
        if (!_hasAsked)
            return;
        const size_t end = _answer.find(HttpHead::End);
        // Without an end the whole size counts, so 8193 bytes of unfinished head fail. With an end
        // only the head counts, however many frames follow it.
        if (std::min(end, _answer.size()) > MaxAnswerSize)
            return Fail("The answer to the handshake is too long");
        if (end == std::string::npos)
            return;

        const std::string answer = std::move(_answer);
        const HttpHead head = HttpHead::Parse(std::string_view(answer).substr(0, end));
        if (head.Field("sec-websocket-accept") != _expectedAccept)
            return Fail("The handshake was refused: " + head.FirstLine);
        Open();
        if (_handlers.OnOpen)
            _handlers.OnOpen();
        // The first frames may come in the same bytes as the answer. They are read after `OnOpen`,
        // so the owner hears of the opening first.
        ReadFrames(std::string_view(answer).substr(end + HttpHead::End.size()));
    }

    void ReadFrames(std::string_view bytes)
    {
        _reader.Append(bytes);
        try
        {
            // Asked anew for each message, because handling one may close the socket; what follows
            // it is then left unread.
            while (_stage == Stage::Open)
            {
                const std::optional<FrameReader::Message> message = _reader.Next();
                if (!message)
                    return;
                Handle(*message);
            }
        }
        catch (const FrameError& error)
        {
            Fail(error.what());
        }
    }

    void Handle(const FrameReader::Message& message)
    {
        if (message.Kind == Opcode::Ping)
            Send(Opcode::Pong, message.Payload, 0);
        else if (message.Kind == Opcode::Close)
            Close();
        else if (message.Kind != Opcode::Pong && _handlers.OnMessage)
            LogSink::Guard([&] { _handlers.OnMessage(message); });
    }

    // Ends without a close frame. The owner learns of it through `ReportClosed`, where the text
    // kept here goes before the connection's own.
    void Fail(std::string error)
    {
        _error = std::move(error);
        _stage = Stage::Closed;
        _connection->Close();
    }

    void ReportClosed(const std::string& error)
    {
        // The exchange yields the stage before the closing. An orderly end is an error only if the
        // handshake was still pending; after `Fail` or `Close` the stage is no longer that.
        if (_stage.exchange(Stage::Closed) == Stage::Handshake && error.empty())
            _error = "The peer closed the connection during the handshake";
        if (_handlers.OnClosed)
            _handlers.OnClosed(_error.empty() ? error : _error);
    }

    const WebSocketOptions _options;
    Handlers _handlers;
    FrameReader _reader;
    std::shared_ptr<TcpConnection> _connection;
    std::atomic<Stage> _stage = Stage::Handshake;
    // Setting it also makes the earlier write of `_connection` visible to the thread that reads
    // it.
    std::atomic<bool> _hasAsked = false;
    std::string _expectedAccept;
    std::string _answer;
    std::string _error;
};
}

std::shared_ptr<WebSocket> WebSocket::Connect(NetThread& thread, const Url& url, const WebSocketOptions& options,
                                              Handlers handlers)
{
    const auto socket = std::make_shared<FramedSocket>(options);
    // Before connecting, since the thread may call the handlers as soon as the connection is
    // begun.
    socket->SetHandlers(std::move(handlers));
    socket->Connect(thread, url);
    return socket;
}

std::shared_ptr<WebSocket> WebSocket::Accept(const HttpExchange& exchange, const WebSocketOptions& options)
{
    const std::string_view key = exchange.Head.Field("sec-websocket-key");
    if (exchange.Method != "GET" || key.empty() || Text::ToLower(exchange.Head.Field("upgrade")) != "websocket")
    {
        exchange.Reply(400, "Expected a WebSocket handshake", "text/plain");
        return nullptr;
    }
    const auto socket = std::make_shared<FramedSocket>(options);
    socket->Accept(exchange.Connection, key);
    return socket;
}
}
