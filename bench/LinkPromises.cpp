/*
 * Measures what the client's layers add to a remote call, and how fast the client ends while
 * nothing answers it. A local server on its own thread replies to each call with a fixed text, and
 * its thread's time is subtracted from that of the process, which leaves the client's. The same
 * number of calls goes through the whole NakamaClient and then over a bare WebSocket, one at a
 * time, and the median ratio of several rounds is the promise. For the ending, requests are left
 * hanging on purpose and the shutdown is timed by the wall clock.
 */
#include "Engine/Base/Loop.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/HttpServer.h"
#include "Engine/Net/WebSocket.h"
#include "MetaNetwork/NakamaClient.h"
#include "MetaNetwork/NakamaServer.h"
#include "Promise.h"
#include "Shared/Link/CallEnvelope.h"
#include "Shared/User/Calls/Profile.h"

#include <atomic>

using namespace Engine;
using namespace Game;
using Bench::SecondsOn;

namespace
{
constexpr int CallCount = 1000;
// An odd number, so that index 7 of the sorted ratios is the true middle.
constexpr int Rounds = 15;
const UpdateSettingsRpcParameters Parameters{{{"language", "en-US"}}};

/// Answers every call alike and at once, so that waiting for a real server's work hides nothing of the client's.
struct InstantServer
{
    InstantServer()
    {
        // Every path below /v2 gets this token, whose middle part alone carries data.
        Http.Route("/v2/*", [](const HttpExchange& exchange) {
            const std::string token = "a." + Encoding::ToBase64Url(R"({"uid":"1","usn":"a"})") + ".a";
            exchange.Reply(200, Json::Object({{"token", token}}).ToText());
        });
        Http.Route("/ws", [](const HttpExchange& exchange) {
            const auto socket = WebSocket::Accept(exchange, WebSocketOptions::Server());
            // The handler captures the socket by value, because it replies long after the route's
            // function has returned.
            socket->SetHandlers({.OnMessage = [socket](const FrameReader::Message& call) {
                // Keeps the text before the first comma and appends a fixed rest. From
                // {"cid":"1","rpc":... it takes {"cid":"1", so the id must come first in the
                // envelope and contain no comma.
                const std::string cid(call.Payload.substr(0, call.Payload.find(',')));
                socket->Send(
                    Opcode::Text,
                    cid +
                        R"(,"rpc":{"id":"settings_update","payload":"{\"error\":\"\",\"diff\":)"
                        R"({\"settings\":[{\"key\":\"language\",\"value\":\"en-US\"}],\"context\":{\"rpcId\":1}}}"}})");
            }});
        });
    }

    /// The processor time that `work` costs all threads but the server's.
    double ClientSecondsOf(const std::function<void()>& work)
    {
        // A thread's processor clock can be read only from that thread, hence the Invoke. Its
        // small cost falls in both readings.
        const auto spent = [this] {
            double own = 0;
            Thread.Invoke([&] { own = SecondsOn(CLOCK_THREAD_CPUTIME_ID); });
            return SecondsOn(CLOCK_PROCESS_CPUTIME_ID) - own;
        };
        const double before = spent();
        work();
        return spent() - before;
    }

    // Declared before the server that uses it, so it is also destroyed after it.
    NetThread Thread;
    HttpServer Http{Thread};
};

// The loop has to be turned for the task to get on. Its frames take no game time and do not sleep,
// so this waiting counts as processor time, as does the polling of the bare socket.
void StepUntilDone(const TaskHandle& task)
{
    while (!task.IsDone())
        Loop::RunFrame(0);
}

double WholeClientSeconds(InstantServer& server)
{
    NakamaClient client({}, "a-device-for-measuring", std::make_unique<NakamaServer>(server.Http.Address(), "key"));
    // Signing in and opening the socket happen before the measured part.
    StepUntilDone(client.TryAuthenticateAndWaitUntilSocketIsReady());
    return server.ClientSecondsOf([&] {
        for (int call = 0; call < CallCount; ++call)
            StepUntilDone(client.Rpc(Calls::SettingsUpdate.Name, Parameters));
    });
}

/// Ready-made envelopes over the engine's socket. Like the loop, the caller polls for each reply.
double BareSocketSeconds(InstantServer& server)
{
    const std::string payload = Records::ToText(CallEnvelope{1, Records::ToText(Parameters)});
    const Json call = Json::Object({{"id", Calls::SettingsUpdate.Name}, {"payload", payload}});
    const std::string envelope = Json::Object({{"cid", "1"}, {"rpc", call}}).ToText();

    // Atomic, since the socket works on another thread than the one that polls.
    std::atomic<bool> hasHeard = false;
    const auto poll = [&] {
        while (!hasHeard)
            continue;
        // Cleared before the next call is sent, so that even an instant reply is not lost. This
        // holds because only one call is under way at a time.
        hasHeard = false;
    };
    NetThread thread;
    const auto socket =
        WebSocket::Connect(thread, Url::Parse(server.Http.Address() + "/ws").value(), WebSocketOptions::Client(),
                           {.OnOpen = [&] { hasHeard = true; }, .OnMessage = [&](const auto&) { hasHeard = true; }});
    // The first signal is from OnOpen. After it, each one stands for a reply.
    poll();
    return server.ClientSecondsOf([&] {
        for (int sent = 0; sent < CallCount; ++sent)
        {
            socket->Send(Opcode::Text, envelope);
            poll();
        }
    });
}

double CallCostRatio()
{
    InstantServer server;
    std::array<double, Rounds> ratios;
    // Both sides run in the same round, one right after the other, so a slow spell of the machine
    // tends to hit both.
    for (double& ratio : ratios)
        ratio = WholeClientSeconds(server) / BareSocketSeconds(server);
    std::ranges::sort(ratios);
    return ratios[Rounds / 2];
}

double MillisecondsToEndWhileRequestsHang()
{
    // Declared before the server, whose handlers count in it by reference.
    std::atomic<int> hanging = 0;
    InstantServer server;
    server.Http.Route("/hang", [&](const HttpExchange&) { ++hanging; });
    NakamaClient client({}, "a-device-for-measuring", std::make_unique<NakamaServer>(server.Http.Address(), "key"));
    // Counts and never accepts. The wait below reaches 3 only if this handler takes /ws in place
    // of the answering one.
    server.Http.Route("/ws", [&](const HttpExchange&) { ++hanging; });
    // Not waited for, since the socket it needs never becomes ready.
    client.TryAuthenticateAndWaitUntilSocketIsReady();
    for (int count = 0; count < 2; ++count)
        Http::Fetch({.Url = server.Http.Address() + "/hang"});
    // Two fetches and one socket. The time starts only when all three are known to hang at the
    // server.
    while (hanging < 3)
        Loop::RunFrame(0);

    // Wall time, because a shutdown that waits would cost hardly any processor time.
    const double start = SecondsOn(CLOCK_MONOTONIC);
    client.Dispose();
    // Belongs to the ending, so it is timed together with the client's disposal.
    Loop::Reset();
    return (SecondsOn(CLOCK_MONOTONIC) - start) * 1000;
}

const auto calls =
    Bench::Promise::Amount("Link: processor time of 1,000 remote calls / the bare socket", CallCostRatio, 2, "x");
const auto ending = Bench::Promise::Amount("Link: ending while requests and a socket hang",
                                           MillisecondsToEndWhileRequestsHang, 1000, "ms");
}
