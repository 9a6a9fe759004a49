#pragma once

#include "Engine/Net/HttpHead.h"
#include "Engine/Net/Sockets.h"

namespace Engine
{
/// One request and the way to answer it, now or later. Copies share the connection.
struct HttpExchange
{
    std::string Method;
    std::string Path; ///< decoded
    std::string Query;
    HttpHead Head;
    std::string Body;
    std::shared_ptr<TcpConnection> Connection;

    /// The decoded value of a query parameter, or empty.
    std::string Parameter(std::string_view name) const;
    /// Answers and ends the connection.
    void Reply(int status, std::string_view body, std::string_view contentType = "application/json") const;
};

/// A small server for local services and tests: one request to a connection, bounded in size and time. Handlers run
/// on `thread`; one that throws is answered with status 500. `WebSocket::Accept` takes an exchange over.
class HttpServer
{
public:
    using Handler = std::function<void(const HttpExchange&)>;

    /// Throws `std::system_error` if the port cannot be had. A request must be whole within `requestSeconds`.
    HttpServer(NetThread& thread, const Endpoint& at = {}, double requestSeconds = 10);
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;
    ~HttpServer();

    /// Serves `path`, or with a "*" at its end every path that starts so; the longest match wins. A second handler
    /// for the same path replaces the first. Callable from any thread.
    void Route(std::string path, Handler handler);

    int Port() const { return _listener->Port(); }
    /// "http://127.0.0.1:PORT", without a slash at the end.
    std::string Address() const;

private:
    class Routes;
    class Reader;

    std::string _host;
    std::shared_ptr<Routes> _routes;
    std::shared_ptr<TcpListener> _listener;
};
}
