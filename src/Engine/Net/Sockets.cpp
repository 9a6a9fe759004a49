/*
 * Carries TCP, TLS and UDP traffic over Asio, with each socket kept by its network thread. Sending
 * and closing are posted to that thread, where the completion handlers run too; only the bytes
 * waiting to be sent and the peer's address are shared under a mutex. A connection goes through
 * look-up, connect and perhaps a TLS handshake to Open, then reads and writes side by side until
 * Finish reports the end and releases it. Listeners and UDP sockets are opened on the caller's
 * thread, so that failures are thrown there. In a simulation TCP runs over local sockets.
 */
#include "Engine/Net/Sockets.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Net/NetThreadState.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/generic/stream_protocol.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ip/udp.hpp>
#include <boost/asio/local/stream_protocol.hpp>
#include <boost/asio/ssl.hpp>
#include <queue>

namespace Engine
{
namespace
{
using asio::ip::tcp;
using asio::ip::udp;
/// TCP, or the local socket that stands for it in a simulation.
using Stream = asio::generic::stream_protocol;

constexpr size_t ReadBlockSize = 16384;
// The length field of UDP has 16 bits, so a datagram fits whole and is not cut off.
constexpr size_t LargestDatagram = 65536;
/// How often time-outs are looked at; cheaper than setting a timer for every read and write.
constexpr double WatchSeconds = 0.1;
/// After a failed accept, which usually means that the process is out of descriptors.
constexpr double AcceptPauseSeconds = 0.1;

// Takes literal addresses only: a host name sets the error instead of being looked up.
template <class Protocol>
typename Protocol::endpoint ToAsio(const Endpoint& endpoint, AsioError& error)
{
    return {asio::ip::make_address(endpoint.Address, error), static_cast<uint16_t>(endpoint.Port)};
}

Endpoint FromAsio(const auto& endpoint)
{
    return {endpoint.address().to_string(), endpoint.port()};
}

// Only the IP families can be copied into a TCP endpoint. A local socket, or the empty endpoint of
// a failed query, comes out as loopback with port 0.
Endpoint FromAsio(const Stream::endpoint& endpoint)
{
    tcp::endpoint address(asio::ip::address_v4::loopback(), 0);
    if (const int family = endpoint.protocol().family(); family == AF_INET || family == AF_INET6)
        std::memcpy(address.data(), endpoint.data(), endpoint.size());
    return FromAsio(address);
}

// Connect and Listen both name their socket through here, which is how a simulated client finds
// the listener of the same port.
Stream::endpoint SimulatedPort(const SimulatedClock& simulation, int port)
{
    // The leading zero keeps the name out of the file system.
    return asio::local::stream_protocol::endpoint('\0' + simulation.SocketName(port));
}

void ThrowIfFailed(const AsioError& error, const Endpoint& at)
{
    if (error)
        throw std::system_error(error.value(), std::generic_category(), "Cannot open " + at.ToString());
}

asio::ssl::context MakeTlsContext()
{
    asio::ssl::context context(asio::ssl::context::tls_client);
    SSL_CTX_set_min_proto_version(context.native_handle(), TLS1_2_VERSION);
    context.set_default_verify_paths();
    // Without this a client's handshake would succeed even when the certificate check fails.
    context.set_verify_mode(asio::ssl::verify_peer);
    return context;
}

// After Begin, the members above the mutex belong to the network thread. The exception is
// MaxQueuedBytes, which Send reads from any thread and which keeps its first value.
class AsioConnection final : public TcpConnection, public NetResource
{
public:
    AsioConnection(const std::shared_ptr<NetThread::State>& state, Stream::socket socket, const TcpOptions& options)
        : NetResource(state), _socket(std::move(socket)), _options(options)
    {
    }

    void Connect(const std::string& host, int port)
    {
        const bool hasBegun = Begin([this, host, port] {
            Watch();
            // The host is not looked up in a simulation: the port alone picks the local socket.
            if (_state->Simulated)
                return TryEndpoints({SimulatedPort(*_state->Simulated, port)}, host);
            if (const std::string address = Dns::ParseAddress(host); !address.empty())
                return TryAddresses({address}, address, port);
            // A look-up cannot be interrupted, so it gets a thread that nobody waits for.
            std::thread([this, self = shared_from_this(), host, port] {
                // Resolve runs here on the detached thread, while the closure is built; only its
                // result goes to the network thread. Holding self keeps the connection alive
                // meanwhile, and Post passes the result over if the connection has ended.
                Post([this, addresses = Dns::Resolve(host), host, port] { TryAddresses(addresses, host, port); });
            }).detach();
        });
        // The thread has stopped and will run nothing, so the socket and the handlers are let go
        // here, without a call to OnClosed.
        if (!hasBegun)
            Release();
    }

    // The socket is connected already, so this goes straight to Open, without TLS. If it returns
    // false, the listener does not hand the connection out.
    bool StartAccepted()
    {
        return Begin([this] {
            Watch();
            Open();
        });
    }

    void SetHandlers(Handlers handlers) override { _handlers = std::make_shared<Handlers>(std::move(handlers)); }
    void SetReceiveTimeout(double seconds) override { _options.ReceiveTimeoutSeconds = seconds; }

    void Send(std::string_view bytes) override
    {
        const std::lock_guard lock(_mutex);
        if (!_takesBytes || bytes.empty())
            return;
        // Counts only what waits behind the write under way, not the bytes in _writing.
        if (_queued.size() + bytes.size() > _options.MaxQueuedBytes)
        {
            // Refuses further bytes at once, so that later calls return above and do not post the
            // same failure again.
            _takesBytes = false;
            return Post([this] { Finish("The peer does not read"); });
        }
        // Only the first bytes in an empty queue need a Flush; later ones leave with them. Posting
        // before the append is fine, because asio::post does not run the work inside the call and
        // Flush must wait for the mutex held here.
        if (_queued.empty())
            Post([this] { Flush(); });
        _queued += bytes;
    }

    void Close() override
    {
        // Bytes that have not left by then are dropped. A second Close finds the connection ended
        // and does nothing.
        Post([this] { Finish({}); });
    }

    void CloseAfterSending() override
    {
        const std::lock_guard lock(_mutex);
        _takesBytes = false;
        Post([this] {
            _closesWhenSent = true;
            // If a write is under way, this Flush returns at once, and the one that follows the
            // last write closes. A connection that is not open yet closes immediately.
            _isOpen ? Flush() : Finish({});
        });
    }

    Endpoint Peer() const override
    {
        const std::lock_guard lock(_mutex);
        return _peer;
    }

    // Stores the address while the socket is connected, because a closed socket can no longer be
    // asked and Peer may be called from other threads.
    void NotePeer()
    {
        AsioError ignored;
        const std::lock_guard lock(_mutex);
        _peer = FromAsio(_socket.remote_endpoint(ignored));
    }

private:
    void TryAddresses(const std::vector<std::string>& addresses, const std::string& host, int port)
    {
        if (addresses.empty())
            return Finish("Host not found: " + host);
        std::vector<Stream::endpoint> endpoints;
        AsioError ignored;
        for (const std::string& address : addresses)
            endpoints.push_back(ToAsio<tcp>({address, port}, ignored));
        // All addresses go in together; async_connect tries them in order until one accepts. The
        // host name goes along for the certificate check.
        TryEndpoints(endpoints, host);
    }

    void TryEndpoints(const std::vector<Stream::endpoint>& endpoints, const std::string& host)
    {
        asio::async_connect(_socket, endpoints, WhileOpen([this, host](AsioError error, const Stream::endpoint&) {
                                if (error)
                                    return Finish(error.message());
                                // Before Open, so that Peer already answers inside OnConnected.
                                NotePeer();
                                _options.UseTls ? Encrypt(host) : Open();
                            }));
    }

    // Runs before _isOpen is set, so ConnectTimeoutSeconds covers the handshake too, and bytes
    // sent meanwhile stay queued.
    void Encrypt(const std::string& host)
    {
        _tlsContext = MakeTlsContext();
        _tls.emplace(_socket, *_tlsContext);
        _tls->set_verify_callback(asio::ssl::host_name_verification(host));
        // Tells the server which host is meant, so that one with several names can choose the
        // matching certificate.
        SSL_set_tlsext_host_name(_tls->native_handle(), host.c_str());
        _tls->async_handshake(asio::ssl::stream_base::client,
                              WhileOpen([this](AsioError error) { error ? Finish(error.message()) : Open(); }));
    }

    void Open()
    {
        AsioError ignored;
        // A local socket has no such option, so a failure here is no reason to close.
        _socket.set_option(tcp::no_delay(_options.NoDelay), ignored);
        _isOpen = true;
        // Starts the receive time-out here; the default value would make the peer look silent for
        // ages.
        _lastReceived = _state->Now();
        // Before the first Read, so that OnData cannot come ahead of OnConnected.
        Call(&Handlers::OnConnected);
        Read();
        // Bytes sent before the connection was open found Flush unwilling, and as the queue is not
        // empty, later sends post no other. This call gets them moving.
        Flush();
    }

    void Read()
    {
        auto onRead = WhileOpen([this](AsioError error, size_t count) {
            const std::string_view bytes(_block.data(), count);
            const double delay = _state->Simulated ? _state->Simulated->LinkDelay() : 0;
            // While earlier bytes still wait, even bytes without delay must queue behind them.
            delay > 0 || !_late.empty() ? TakeLater(delay, error, bytes) : Take(error, bytes);
            // Only now, because the next read overwrites the block that the bytes point into.
            if (!error)
                Read();
        });
        if (_tls)
            _tls->async_read_some(asio::buffer(_block), std::move(onRead));
        else
            _socket.async_read_some(asio::buffer(_block), std::move(onRead));
    }

    /// What came earlier is still taken first when the link gets faster.
    void TakeLater(double delay, AsioError error, std::string_view bytes)
    {
        const double now = _state->Simulated->Seconds();
        // Arrival times do not go backwards: after bytes due at 1.5, others read at 1.1 with a
        // delay of 0.1 are also due at 1.5, not at 1.2.
        _lastArrival = std::max(_lastArrival, now + delay);
        // Copies the bytes, since the block is reused by the next read.
        _late.emplace(error, bytes);
        After(_lastArrival - now, [this] {
            const auto [failure, text] = std::move(_late.front());
            _late.pop();
            Take(failure, text);
        });
    }

    void Take(AsioError error, std::string_view bytes)
    {
        // The end of the stream is an orderly close and gives an empty error. Over TLS that takes
        // the peer's closing message; a stream that just breaks off is reported as an error.
        if (error)
            return Finish(error == asio::error::eof ? "" : error.message());
        _lastReceived = _state->Now();
        Call(&Handlers::OnData, bytes);
    }

    // Starts the next write if none is under way. It is called when bytes are queued, when the
    // connection opens and after each finished write, so it must tolerate having nothing to do.
    void Flush()
    {
        if (!_isOpen || !_writing.empty())
            return;
        {
            const std::lock_guard lock(_mutex);
            // The queue gets the emptied buffer in return, so the two strings take turns and keep
            // their capacity.
            _writing.swap(_queued);
        }
        if (!_writing.empty())
            Write(0);
        else if (_closesWhenSent)
            Finish({});
    }

    // A write may take only part of the bytes: if 4 of 10 leave, Write(4) sends the rest. Each
    // part renews _lastSent, so the time-out measures standstill and not the length of the whole
    // message.
    void Write(size_t from)
    {
        _lastSent = _state->Now();
        auto onWritten = WhileOpen([this, from](AsioError error, size_t count) {
            if (error)
                return Finish(error.message());
            if (from + count < _writing.size())
                return Write(from + count);
            // An empty _writing means that no write is under way; without the clear, Flush would
            // return at once and sending would stop.
            _writing.clear();
            Flush();
        });
        if (_tls)
            _tls->async_write_some(asio::buffer(_writing) + from, std::move(onWritten));
        else
            _socket.async_write_some(asio::buffer(_writing) + from, std::move(onWritten));
    }

    // Looks at the time-outs once and sets itself up again, until one of them finishes the
    // connection. A limit may thus be noticed about WatchSeconds late.
    void Watch()
    {
        After(WatchSeconds, [this] {
            const auto isLate = [this](NetClock::time_point since, double limit) {
                return limit > 0 && _state->Now() - since > ToDuration(limit);
            };
            // Counts from construction, so look-up, connecting and handshake share this one limit.
            if (!_isOpen && isLate(_created, _options.ConnectTimeoutSeconds))
                Finish("Connecting has timed out");
            else if (_isOpen && isLate(_lastReceived, _options.ReceiveTimeoutSeconds))
                Finish("The peer has fallen silent");
            else if (!_writing.empty() && isLate(_lastSent, _options.SendTimeoutSeconds))
                Finish("Sending has timed out");
            else
                Watch();
        });
    }

    void Call(auto Handlers::* handler, const auto&... arguments)
    {
        // A handler may call SetHandlers, which replaces the set; the pinned pointer keeps the
        // running function alive until it returns.
        const std::shared_ptr<Handlers> pinned = _handlers;
        if (pinned && (*pinned).*handler)
            LogSink::Guard([&] { ((*pinned).*handler)(arguments...); });
    }

    // The order matters: bytes sent from inside OnClosed are already refused, and OnClosed must be
    // called before End, whose Release drops the handlers.
    void Finish(const std::string& error)
    {
        StopTakingBytes();
        Call(&Handlers::OnClosed, error);
        End();
    }

    void StopTakingBytes()
    {
        const std::lock_guard lock(_mutex);
        _takesBytes = false;
    }

    void Release() override
    {
        StopTakingBytes();
        AsioError ignored;
        // Pending operations complete as aborted. Their handlers still hold the connection, and
        // with it the buffers, but are passed over.
        _socket.close(ignored);
        // Callbacks often hold the connection itself; dropping them breaks that cycle.
        _handlers = nullptr;
    }

    Stream::socket _socket;
    std::optional<asio::ssl::context> _tlsContext;
    // Refers to _socket and uses _tlsContext, so it is declared after both and destroyed before
    // them.
    std::optional<asio::ssl::stream<Stream::socket&>> _tls;
    TcpOptions _options;
    std::shared_ptr<Handlers> _handlers;
    std::array<char, ReadBlockSize> _block;
    /// On its way, in a simulation with a slow link.
    std::queue<std::pair<AsioError, std::string>> _late;
    double _lastArrival = 0;
    // Asio reads from this during a write, so it must not change until the write is finished.
    std::string _writing;
    NetClock::time_point _created = _state->Now();
    NetClock::time_point _lastReceived;
    NetClock::time_point _lastSent;
    bool _isOpen = false;
    bool _closesWhenSent = false;

    // Send and CloseAfterSending lock the thread's StopMutex while holding this one, so never take
    // the two in the opposite order.
    mutable std::mutex _mutex; ///< guards what follows
    std::string _queued;
    Endpoint _peer;
    bool _takesBytes = true;
};

class AsioListener final : public TcpListener, public NetResource
{
public:
    using OnAccepted = std::function<void(std::shared_ptr<TcpConnection>)>;

    AsioListener(const std::shared_ptr<NetThread::State>& state, OnAccepted onAccepted, const TcpOptions& options)
        : NetResource(state), _acceptor(state->Context), _onAccepted(std::move(onAccepted)), _options(options)
    {
    }

    // Each step runs only if those before it went well, so the first error is the one thrown,
    // before the thread knows the listener.
    void Listen(const Endpoint& at)
    {
        AsioError error;
        Stream::endpoint endpoint = ToAsio<tcp>(at, error);
        if (SimulatedClock* simulation = _state->Simulated)
        {
            // Port 0 asks for a free port, here from the simulation and otherwise from the system,
            // whose choice is read back below.
            _port = at.Port != 0 ? at.Port : simulation->NewPort();
            endpoint = SimulatedPort(*simulation, _port);
        }
        if (!error)
            _acceptor.open(endpoint.protocol(), error);
        // Lets a restarted program bind while old connections of the port are still in their
        // closing wait.
        if (!error)
            _acceptor.set_option(tcp::acceptor::reuse_address(true), error);
        if (!error)
            _acceptor.bind(endpoint, error);
        if (!error)
            _acceptor.listen(tcp::acceptor::max_listen_connections, error);
        ThrowIfFailed(error, at);
        if (_port == 0)
            _port = FromAsio(_acceptor.local_endpoint()).Port;
        Begin([this] { Accept(); });
    }

    int Port() const override { return _port; }

    void Close() override
    {
        // Posted, so that closing from inside _onAccepted does not destroy that function while it
        // runs.
        Post([this] { End(); });
    }

private:
    void Accept()
    {
        _acceptor.async_accept(WhileOpen([this](AsioError error, Stream::socket socket) {
            // When descriptors have run out, accepting again at once would fail again and keep the
            // thread spinning.
            if (error)
                return After(AcceptPauseSeconds, [this] { Accept(); });
            // Set up before the callback, so that nothing the callback does can prevent the next
            // accept.
            Accept();
            const auto connection = std::make_shared<AsioConnection>(_state, std::move(socket), _options);
            // Before the connection is handed out, so that _onAccepted can already ask for its
            // Peer.
            connection->NotePeer();
            if (connection->StartAccepted())
                _onAccepted(connection);
        }));
    }

    // Connections accepted earlier are resources of their own and stay open.
    void Release() override
    {
        AsioError ignored;
        _acceptor.close(ignored);
        _onAccepted = nullptr;
    }

    asio::basic_socket_acceptor<Stream> _acceptor;
    OnAccepted _onAccepted;
    TcpOptions _options;
    int _port = 0;
};

class AsioUdpSocket final : public UdpSocket, public NetResource
{
public:
    enum class Use
    {
        Bind,
        Connect,
    };

    // Opens the socket on the calling thread and starts receiving only once everything has worked.
    // It is a real UDP socket in a simulation too.
    static std::shared_ptr<UdpSocket> Open(NetThread& thread, Use use, const Endpoint& at, Receiver onDatagram)
    {
        const auto self = std::make_shared<AsioUdpSocket>(thread.GetState(), std::move(onDatagram));
        udp::socket& socket = self->_socket;
        AsioError error;
        const udp::endpoint endpoint = ToAsio<udp>(at, error);
        if (!error)
            socket.open(endpoint.protocol(), error);
        // SendTo sends synchronously on the network thread; with a full buffer it must lose the
        // datagram rather than block all other sockets.
        if (!error)
            socket.non_blocking(true, error);
        if (!error)
            use == Use::Bind ? socket.bind(endpoint, error) : socket.connect(endpoint, error);
        ThrowIfFailed(error, at);
        // Asked from the system, because the requested port may be 0 and Connect binds to none
        // itself.
        self->_port = socket.local_endpoint().port();
        self->Begin([self] { self->Receive(); });
        return self;
    }

    AsioUdpSocket(const std::shared_ptr<NetThread::State>& state, Receiver onDatagram)
        : NetResource(state), _socket(state->Context), _onDatagram(std::move(onDatagram))
    {
    }

    int Port() const override { return _port; }

    void SendTo(const Endpoint& receiver, std::string_view datagram) override
    {
        // The caller's view may be gone when the work runs, so the datagram is copied.
        Post([this, receiver, bytes = std::string(datagram)] {
            AsioError error;
            const udp::endpoint endpoint = ToAsio<udp>(receiver, error);
            if (!error)
                _socket.send_to(asio::buffer(bytes), endpoint, 0, error);
        });
    }

    void Close() override
    {
        Post([this] { End(); });
    }

private:
    void Receive()
    {
        // An error here only says that an earlier datagram found no receiver.
        auto onReceived = WhileOpen([this](AsioError error, size_t count) {
            // The view points into _block and is valid only until the next Receive. A socket that
            // only sends may have no receiver function.
            if (!error && _onDatagram)
                LogSink::Guard([&] { _onDatagram({_block.data(), count}, FromAsio(_sender)); });
            Receive();
        });
        _socket.async_receive_from(asio::buffer(_block), _sender, std::move(onReceived));
    }

    void Release() override
    {
        AsioError ignored;
        _socket.close(ignored);
        _onDatagram = nullptr;
    }

    udp::socket _socket;
    udp::endpoint _sender;
    Receiver _onDatagram;
    std::array<char, LargestDatagram> _block;
    int _port = 0;
};
}

std::shared_ptr<TcpConnection> TcpConnection::Connect(NetThread& thread, const std::string& host, int port,
                                                      const TcpOptions& options, Handlers handlers)
{
    const auto& state = thread.GetState();
    const auto connection = std::make_shared<AsioConnection>(state, Stream::socket(state->Context), options);
    // Must precede Connect, after which the network thread may already be calling the handlers.
    connection->SetHandlers(std::move(handlers));
    connection->Connect(host, port);
    return connection;
}

std::shared_ptr<TcpListener> TcpListener::Listen(NetThread& thread, const Endpoint& at,
                                                 std::function<void(std::shared_ptr<TcpConnection>)> onAccepted,
                                                 const TcpOptions& options)
{
    const auto listener = std::make_shared<AsioListener>(thread.GetState(), std::move(onAccepted), options);
    listener->Listen(at);
    return listener;
}

std::shared_ptr<UdpSocket> UdpSocket::Bind(NetThread& thread, const Endpoint& at, Receiver onDatagram)
{
    return AsioUdpSocket::Open(thread, AsioUdpSocket::Use::Bind, at, std::move(onDatagram));
}

std::shared_ptr<UdpSocket> UdpSocket::Connect(NetThread& thread, const Endpoint& peer, Receiver onDatagram)
{
    return AsioUdpSocket::Open(thread, AsioUdpSocket::Use::Connect, peer, std::move(onDatagram));
}
}
