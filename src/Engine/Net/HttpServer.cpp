/*
 * Answers one HTTP request for each connection. An accepted connection gets a `Reader`, which
 * gathers bytes until head and body are whole and passes the exchange to the shared `Routes`; the
 * handler found there answers through `Reply`, at once or later. A request that breaks a limit is
 * refused before it reaches a route, and one that stays unfinished is closed by a timer.
 */
#include "Engine/Net/HttpServer.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Text.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/Url.h"

#include <map>
#include <mutex>

namespace Engine
{
namespace
{
constexpr size_t MaxHeadSize = 32 << 10;
constexpr int64_t MaxBodySize = 1 << 20;
}

std::string HttpExchange::Parameter(std::string_view name) const
{
    return FindInQuery(Query, name).value_or("");
}

void HttpExchange::Reply(int status, std::string_view body, std::string_view contentType) const
{
    std::string answer = "HTTP/1.1 " + std::to_string(status) + (status < 300 ? " OK" : " Error");
    answer.append("\r\nContent-Type: ").append(contentType);
    answer.append("\r\nContent-Length: ").append(std::to_string(body.size()));
    answer.append("\r\nConnection: close").append(HttpHead::End).append(body);
    Connection->Send(answer);
    Connection->CloseAfterSending();
}

class HttpServer::Routes
{
public:
    void Add(std::string path, Handler handler)
    {
        const std::lock_guard lock(_mutex);
        _handlers[std::move(path)] = std::make_shared<Handler>(std::move(handler));
    }

    void Serve(const HttpExchange& exchange) const
    {
        // `Find` returns a share of the handler and lets go of the lock, so a handler may call
        // `Route` itself, and one replaced meanwhile lives until its call ends.
        const std::shared_ptr<Handler> handler = Find(exchange.Path);
        if (!handler)
            return exchange.Reply(404, "Not found", "text/plain");
        try
        {
            (*handler)(exchange);
        }
        catch (...)
        {
            LogSink::CurrentException();
            exchange.Reply(500, "Internal error", "text/plain");
        }
    }

private:
    std::shared_ptr<Handler> Find(const std::string& path) const
    {
        const std::lock_guard lock(_mutex);
        if (const auto exact = _handlers.find(path); exact != _handlers.end())
            return exact->second;

        std::shared_ptr<Handler> best;
        size_t bestLength = 0;
        for (const auto& [pattern, handler] : _handlers)
        {
            const std::string_view start(pattern.data(), pattern.size() - 1);
            if (pattern.ends_with('*') && pattern.size() > bestLength && path.starts_with(start))
            {
                best = handler;
                bestLength = pattern.size();
            }
        }
        return best;
    }

    mutable std::mutex _mutex;
    std::map<std::string, std::shared_ptr<Handler>> _handlers;
};

/// Gathers the one request of a connection.
class HttpServer::Reader
{
public:
    Reader(std::shared_ptr<Routes> routes, std::shared_ptr<TcpConnection> connection)
        : _routes(std::move(routes)), _exchange{.Connection = connection},
          _unfinished(std::make_shared<std::shared_ptr<TcpConnection>>(connection))
    {
    }

    /// Limits the whole request: a limit on silence would let a byte now and then hold a connection for ever.
    void GiveUpAfter(NetThread& thread, double seconds) const
    {
        // The timer holds the slot weakly. Once the request is whole the slot is empty, so a
        // handler that answers late is not cut off.
        thread.After(seconds, [unfinished = std::weak_ptr(_unfinished)] {
            if (const auto connection = unfinished.lock(); connection && *connection)
                (*connection)->Close();
        });
    }

    // Runs for each piece that arrives. Until the head is read `_bodySize` is empty; after that
    // `_bytes` holds only the body.
    void operator()(std::string_view bytes)
    {
        _bytes += bytes;
        if (!_bodySize)
            ReadHead();
        if (!_bodySize || _bytes.size() < *_bodySize)
            return;
        _exchange.Body = _bytes.substr(0, *_bodySize);
        StopReading();
        _routes->Serve(_exchange);
    }

private:
    void ReadHead()
    {
        const size_t end = _bytes.find(HttpHead::End);
        // `end` is npos while the blank line is missing, so the smaller value is the size of the
        // head so far. Body bytes that came along do not count.
        if (std::min(end, _bytes.size()) > MaxHeadSize)
            return Refuse(431);
        if (end == std::string::npos)
            return;
        _exchange.Head = HttpHead::Parse(std::string_view(_bytes).substr(0, end));
        _bytes.erase(0, end + HttpHead::End.size());

        std::string_view line = _exchange.Head.FirstLine;
        _exchange.Method = Text::TakeUntil(line, " ");
        std::string_view target = Text::TakeUntil(line, " ");
        if (!line.starts_with("HTTP/1.") || !target.starts_with('/'))
            return Refuse(400);
        // Split before decoding, so a "%3F" stays part of the path. "/a?x=1" gives "/a" and the
        // query "x=1", which stays encoded until `Parameter` reads it.
        _exchange.Path = Encoding::PercentDecode(Text::TakeUntil(target, "?"));
        _exchange.Query = target;

        // Only a body of announced length can be gathered here.
        if (!_exchange.Head.Field("transfer-encoding").empty())
            return Refuse(411);
        const std::string_view length = _exchange.Head.Field("content-length");
        // No length means no body. The range is checked while the number is signed, before it
        // becomes a `size_t`; 1048576 still passes.
        const std::optional<int64_t> size = length.empty() ? 0 : Text::ParseLong(length);
        if (!size || *size < 0 || *size > MaxBodySize)
            return Refuse(413);
        _bodySize = *size;
    }

    void StopReading() const
    {
        // Copies of the reader share this slot, so emptying it also disarms the timer. Clearing
        // the handlers then undoes the ring of connection and reader holding each other.
        _unfinished->reset();
        _exchange.Connection->SetHandlers({});
    }

    void Refuse(int status) const
    {
        StopReading();
        _exchange.Reply(status, "Bad request", "text/plain");
    }

    std::shared_ptr<Routes> _routes;
    HttpExchange _exchange;
    /// Holds the connection until the request is whole.
    std::shared_ptr<std::shared_ptr<TcpConnection>> _unfinished;
    std::string _bytes;
    std::optional<size_t> _bodySize;
};

HttpServer::HttpServer(NetThread& thread, const Endpoint& at, double requestSeconds)
    : _host(at.Address), _routes(std::make_shared<Routes>())
{
    // Takes a share of the routes and not the server, so it does not depend on the server's life;
    // `thread` is only referred to and has to last.
    const auto onAccepted = [routes = _routes, &thread, requestSeconds](std::shared_ptr<TcpConnection> connection) {
        const Reader reader(routes, connection);
        reader.GiveUpAfter(thread, requestSeconds);
        connection->SetHandlers({.OnData = reader});
    };
    _listener = TcpListener::Listen(thread, at, onAccepted);
}

HttpServer::~HttpServer()
{
    _listener->Close();
}

void HttpServer::Route(std::string path, Handler handler)
{
    _routes->Add(std::move(path), std::move(handler));
}

std::string HttpServer::Address() const
{
    return "http://" + Endpoint{_host, Port()}.ToString();
}
}
