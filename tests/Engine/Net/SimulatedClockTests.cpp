/*
 * Pins down the exact frame in which an HTTP request ends when time is simulated. Client and
 * server still talk through real sockets, but delays and time-outs count simulated seconds, one to
 * a frame here. Each case therefore takes the same number of frames however fast the machine is.
 */
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Base/Time.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/HttpServer.h"
#include "Support/EngineTest.h"

using namespace Engine;

using SimulatedClocks = Testing::EngineTest;

TEST_F(SimulatedClocks, AnswersDelaysAndTimeOutsTakeExactlyTheirFrames)
{
    const SimulatedClock clock(SimulatedClock::UsualDate);
    NetThread thread;
    HttpServer server(thread);
    const std::string longText(3 << 20, 'x'); // more than a socket holds
    server.Route("/now", [&](const HttpExchange& exchange) { exchange.Reply(200, longText); });
    server.Route("/later", [&](const HttpExchange& exchange) { thread.After(100, [=] { exchange.Reply(200, ""); }); });
    server.Route("/never", [](const HttpExchange&) {});

    // A request leaves at the end of the first frame, and what comes back is heard in the frame after.
    const std::tuple<std::string, HttpFailure, int> cases[] = {{server.Address() + "/now", HttpFailure::None, 2},
                                                               {server.Address() + "/later", HttpFailure::None, 102},
                                                               {server.Address() + "/never", HttpFailure::Timeout, 202},
                                                               {"http://example.org/", HttpFailure::CannotConnect, 2}};
    for (const auto& [url, failure, frames] : cases)
    {
        // Sent at second 1, the request times out at 201.5, which frame 202 is the first to see.
        // The half keeps the limit off a frame's edge.
        const Task<HttpResponse> response = Http::Fetch({.Url = url, .TimeoutSeconds = 200.5f});
        // Stops one frame short, so that an answer that comes too early fails as well as a late
        // one.
        RunFrames(frames - 1, 1);
        EXPECT_FALSE(response.IsDone()) << url;
        RunFrames(1, 1);
        ASSERT_TRUE(response.IsDone()) << url;
        EXPECT_EQ(response.Result().Failure, failure) << url;
    }
    EXPECT_EQ(SimulatedClock::CurrentDate(), SimulatedClock::UsualDate + Time::RealNow());
}
