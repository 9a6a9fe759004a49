/*
 * Signs this device in to a realm and keeps a `User` that mirrors the player, for a program
 * without the game's frame loop. The constructor does everything in order: fetch the realm's
 * address, authenticate, load the user, connect the parts that need each other, and ask for the
 * time. Waiting goes through `RunUntilDone`, which drives the loop by hand until a task is done. A
 * step that fails throws, so a constructed session is ready for calls.
 */
#include "Session.h"

#include "Engine/Base/Loop.h"
#include "Engine/Net/Http.h"
#include "MetaNetwork/AuthResponses.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "MetaNetwork/NakamaServer.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "WebContent/Content.h"

#include <chrono>
#include <thread>

namespace Game
{
namespace
{
/// The game gives up on a reply sooner, but it is still there when a late one comes.
constexpr int ReplyTimeoutMs = 30'000;

std::unique_ptr<NakamaClient> MakeClient(const std::string& authUrl)
{
    const HttpResponse response = Session::Await(Http::Fetch({.Url = authUrl}));
    if (!response.IsSuccess())
        throw std::runtime_error("No realm answers at " + authUrl + ". " + response.Error);
    const auto answer = Records::FromText<AuthResponse>(response.Body);
    auto server = std::make_unique<NakamaServer>(answer.MetaServerIP, answer.ServerKey);
    return std::make_unique<NakamaClient>(MetaLinkSettings{.SocketRetriesCooldownMs = ReplyTimeoutMs},
                                          DeviceIdProvider().DeviceId, std::move(server));
}
}

Session::Session(const std::string& authUrl)
    : _content(Content::LoadShipped()), _client(MakeClient(authUrl)), _front(*_client, _rpcIds)
{
    const std::optional<MetaSession> session = Await(_client->TryAuthenticateAndWaitUntilSocketIsReady());
    if (!session)
        throw std::runtime_error("The realm did not let this device sign in.");
    // The client would wait for someone to reconnect it.
    std::ignore =
        _client->IsSocketConnected().When(false).First().DelayFrames(1).Subscribe([client = Ref(_client.get())] {
            // The action runs a frame late, when the client may be gone already; the reference
            // then tests as false.
            if (client)
                client->Dispose();
        });

    const IServerTimeSystem& serverTime = *this;
    _user = std::make_unique<User>(session->UserId, _front, *_content, nullptr, serverTime);
    Await(_user->Initialize());
    _user->Validate([](bool isValid, const std::optional<std::string>& error) {
        if (!isValid)
            throw std::runtime_error(*error);
    });
    _user->ProfileSettings().InitAfterServerLogic(session->Username);
    // `_front` and `_rpcIds` exist before the user, whose constructor takes `_front`, so they can
    // be given the user only now.
    _front.InjectUser(*_user);
    _rpcIds.InjectUser([this] { return _user->ConfirmedRpcId(); });
    _client->InjectRpcIdProvider([this] { return _rpcIds.GetCurrentRpcId(); });

    // Asked through `_front`, and therefore only after the user and the call numbers have been
    // connected.
    const std::optional<int64_t> now = Await(_front.RpcForValue<int64_t>(Calls::GetTime));
    if (!now)
        throw std::runtime_error("The realm did not tell its time.");
    _serverTime = *now;
}

Session::~Session() = default;

void Session::RunUntilDone(const TaskHandle& task)
{
    constexpr std::chrono::duration<float> Frame(0.002f);
    // A task that is done already returns without running a frame. There is no time limit here, so
    // the task itself has to end.
    while (!task.IsDone())
    {
        std::this_thread::sleep_for(Frame);
        // Sleeping alone would finish nothing, since the loop's work happens in this call. Each
        // turn counts as 2 ms for the loop, however long the sleep really took.
        Loop::RunFrame(Frame.count());
    }
}
}
