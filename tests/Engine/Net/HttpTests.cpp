/*
 * Runs the HTTP client and the HTTP server against each other over the loopback, both on one
 * NetThread owned by the fixture. Tests add routes to the server, fetch them through Get or
 * Http::Send, and wait by running the engine until the answer or a condition has come. Some routes
 * misbehave on purpose: they never reply, drip bytes without end or redirect to another scheme.
 * Two tests go below HTTP and speak to the server through a bare TcpConnection.
 */
#include "Engine/Base/Loop.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/HttpServer.h"
#include "Support/EngineTest.h"

#include <atomic>

using namespace Engine;
using namespace testing;

namespace
{
struct HttpTest : Testing::EngineTest
{
    // The echo answers with method, path, q, the x-mark field and the body, parted by single
    // spaces, so an absent value shows as two spaces in a row.
    HttpTest()
    {
        Server.Route("/echo*", [](const HttpExchange& exchange) {
            exchange.Reply(201, exchange.Method + " " + exchange.Path + " " + exchange.Parameter("q") + " " +
                                    std::string(exchange.Head.Field("x-mark")) + " " + exchange.Body);
        });
        // Never replies, which keeps the request open; the count tells a test that it has arrived.
        Server.Route("/hang", [this](const HttpExchange&) { ++Hanging; });
    }

    // Stops the thread while Server and Hanging still exist, since the handlers use members that
    // are destroyed after this body.
    ~HttpTest() override { Thread.Stop(); }

    /// Answers `path` with `head` and then with `piece` again and again.
    void Drip(const std::string& path, const std::string& head, const std::string& piece)
    {
        // Both lambdas hold copies, because the timer goes on using the exchange and the piece
        // long after the handler and Drip have returned.
        Server.Route(path, [=, this](const HttpExchange& exchange) {
            exchange.Connection->Send("HTTP/1.1 200 OK\r\n" + head + "\r\n\r\n");
            Thread.Every(0.02, [=] {
                exchange.Connection->Send(piece);
                return true;
            });
        });
    }

    HttpResponse Get(const std::string& path, HttpRequest request = {})
    {
        // Overwrites whatever address the request had, so callers set only the other fields.
        request.Url = Server.Address() + path;
        return Await(Http::Fetch(request));
    }

    std::atomic<int> Hanging = 0;
    NetThread Thread;
    // Must stay below Thread, which it is built with and has to be destroyed before.
    HttpServer Server{Thread};
};
}

TEST_F(HttpTest, GetsAndPostsPastAnyProxyOfTheEnvironment)
{
    // Names a proxy at a port where nothing listens, so a client that heeded it would fail. The
    // exemptions are removed because they could hide that.
    setenv("http_proxy", "http://127.0.0.1:1", true);
    unsetenv("no_proxy");
    unsetenv("NO_PROXY");
    EXPECT_EQ(Get("/echo/a%20b?q=1%262").Body, "GET /echo/a b 1&2  ");

    // No method is given: the body alone makes it a POST. The explicit lengths, 3 here and 17
    // below, carry the text past its zero byte.
    const HttpResponse posted = Get("/echo", {.Body = std::string("a\0b", 3), .Headers = {"X-Mark: 7"}});
    EXPECT_TRUE(posted.IsSuccess());
    EXPECT_EQ(posted.Body, std::string("POST /echo  7 a\0b", 17));

    // An unknown path is still an answer, only not a successful one.
    const HttpResponse missing = Get("/nothing");
    EXPECT_TRUE(missing.IsAnswered());
    EXPECT_FALSE(missing.IsSuccess());
}

TEST_F(HttpTest, ReachesNothingButHttp)
{
    EXPECT_EQ(Await(Http::Fetch({.Url = "http://127.0.0.1:1/"})).Failure, HttpFailure::CannotConnect);
    for (const char* url : {"file://localhost/etc/passwd", "", "no address"})
        EXPECT_EQ(Await(Http::Fetch({.Url = url})).Failure, HttpFailure::Other) << url;
    Server.Route("/moved", [](const HttpExchange& exchange) {
        // The first address is plain HTTP, so the scheme has to be checked again for the place a
        // redirect leads to.
        exchange.Connection->Send("HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\nContent-Length: 0\r\n\r\n");
    });
    EXPECT_EQ(Get("/moved").Failure, HttpFailure::Other);
}

TEST_F(HttpTest, ATricklingAnswerIsCutOffAtTheTotalTimeOut)
{
    // A byte every 0.02 seconds never leaves the line idle for long, so only a limit on the whole
    // transfer can end it after 0.3 seconds.
    Drip("/slow", "Content-Length: 1000000", "x");
    EXPECT_EQ(Get("/slow", {.TimeoutSeconds = 0.3f}).Failure, HttpFailure::Timeout);
}

TEST_F(HttpTest, TooLargeAnAnswerIsRefusedWhetherAnnouncedOrNot)
{
    // 4294967296 is 2 to the 32nd, which would become 0 if it were cut to 32 bits. The endless
    // answer states no length, so its bytes must be counted: the third piece of 400 passes 1000.
    Drip("/announced", "Content-Length: 4294967296", "");
    EXPECT_EQ(Get("/announced").Failure, HttpFailure::TooLarge);
    Drip("/endless", "Connection: close", std::string(400, 'x'));
    EXPECT_EQ(Get("/endless", {.MaxBytes = 1000}).Failure, HttpFailure::TooLarge);
}

TEST_F(HttpTest, ReportsProgressUntilItIsDisposed)
{
    Drip("/slow", "Content-Length: 1000000", "x");
    std::vector<std::pair<size_t, size_t>> progress;
    Disposable transfer =
        Http::Send({.Url = Server.Address() + "/slow",
                    .OnProgress = [&](size_t got, size_t total) { progress.emplace_back(got, total); }},
                   [](const HttpResponse&) { ADD_FAILURE(); });
    ASSERT_TRUE(RunUntil([&] { return !progress.empty() && progress.back().first > 1; }));
    EXPECT_EQ(progress.back().second, 1000000u);

    // After this neither callback may run again. The fetch that follows keeps the engine going, so
    // that a late report would have time to show up.
    transfer.Dispose();
    progress.clear();
    Get("/echo");
    EXPECT_THAT(progress, IsEmpty());
}

TEST_F(HttpTest, HangingRequestsHoldUpNeitherOthersNorTheEndOfTheGame)
{
    // Far beyond the test's own time limit.
    const HttpRequest request{.Url = Server.Address() + "/hang", .TimeoutSeconds = 100'000};
    // The returned handles are dropped at once, yet both requests must still reach the server.
    for (int count = 0; count < 2; ++count)
        static_cast<void>(Http::Send(request, [](const HttpResponse&) { ADD_FAILURE(); }));
    ASSERT_TRUE(RunUntil([&] { return Hanging == 2; }));
    EXPECT_TRUE(Get("/echo").IsSuccess());
    // Must come back although two requests are open, and without calling their handlers.
    Loop::Reset();
}

TEST_F(HttpTest, AHostsDefaultPortCanBeMapped)
{
    const Disposable mapping = Http::MapDefaultPort("127.0.0.1", Server.Port());
    EXPECT_EQ(Await(Http::Fetch({.Url = "http://127.0.0.1/echo"})).Status, 201);
    // An address that names its port is not mapped, so this one still goes to port 1.
    EXPECT_FALSE(Await(Http::Fetch({.Url = "http://127.0.0.1:1/echo"})).IsAnswered());
}

TEST_F(HttpTest, ARequestThatTricklesInIsGivenUp)
{
    const HttpServer hasty(Thread, {}, /*requestSeconds*/ 0.1);
    std::atomic<bool> isClosed = false;
    const auto connection = TcpConnection::Connect(Thread, "localhost", hasty.Port(), {},
                                                   {.OnClosed = [&](const std::string&) { isClosed = true; }});
    // Each byte arrives well within the 0.1 seconds, so the server must time the request as a
    // whole and not the gaps between bytes.
    Thread.Every(0.02, [connection] {
        connection->Send("x");
        return true;
    });
    EXPECT_TRUE(RunUntil([&] { return isClosed.load(); }));
}

TEST_F(HttpTest, TheServerRefusesWhatIsMalformedOrTooLarge)
{
    const std::pair<std::string, std::string> cases[] = {
        {"rubbish\r\n\r\n", "HTTP/1.1 400"},
        {"POST /echo HTTP/1.1\r\nContent-Length: 4294967296\r\n\r\n", "HTTP/1.1 413"},
        {"POST /echo HTTP/1.1\r\nContent-Length: -1\r\n\r\n", "HTTP/1.1 413"},
        {std::string(33'000, 'x'), "HTTP/1.1 431"},
    };
    for (const auto& [request, expected] : cases)
    {
        std::string answer;
        std::atomic<bool> isClosed = false;
        TcpConnection::Connect(Thread, "localhost", Server.Port(), {},
                               {.OnData = [&](std::string_view bytes) { answer += bytes; },
                                .OnClosed = [&](const std::string&) { isClosed = true; }})
            ->Send(request);
        // The answer is a plain string filled by a callback, so it is read only once the atomic
        // flag says that the connection has ended.
        ASSERT_TRUE(RunUntil([&] { return isClosed.load(); }));
        EXPECT_THAT(answer, StartsWith(expected));
    }
}
