/*
 * Measures what a rider's position costs on three levels: the bytes of one message against plain
 * memory copies, the allocations on its way between two clients, and the server's processor time
 * under a crowd. The last two run a RoomServer inside this process and reach it through real
 * sockets. Crowd has bare sockets on one network thread, while the allocation count uses whole
 * clients that move on only as Loop::RunFrame is called. Both give infinity when the number of
 * poses heard is not the expected one, so that lost messages cannot look like a low cost.
 */
#include "Allocations.h"
#include "Engine/Base/Loop.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/Url.h"
#include "Engine/Net/WebSocket.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "LocalRealm/Rooms/RoomServer.h"
#include "Promise.h"
#include "RealtimeNetwork/Protocol/NetworkBinaryReader.h"
#include "RealtimeNetwork/Protocol/NetworkBinaryWriter.h"
#include "RealtimeNetwork/Protocol/Payloads.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

#include <future>
#include <thread>

using namespace Game;
using namespace Game::Realtime;

namespace
{
using PositionBuffer = std::array<char, 94>;

// Fields go in back to front: EncodeAndDecode reads two 64-bit numbers and then the pose, the
// reverse of the order here. The view is used after the writer is gone, so the buffer has to
// outlive it.
std::string_view WritePosition(PositionBuffer& buffer, const PositionPayload& pose, int64_t playerId)
{
    NetworkBinaryWriter writer(buffer);
    writer.Write(pose);
    writer.Write(PlayerComponentId::Position);
    writer.Write(playerId);
    return writer.Finish(MessageType::Message);
}

void EncodeAndDecode(benchmark::State& state)
{
    PositionBuffer buffer;
    PositionPayload pose;
    for (auto _ : state)
    {
        // Giving away the address makes the compiler assume that the pose may have changed, so it
        // cannot do the writing once for all turns.
        benchmark::DoNotOptimize(&pose);
        const std::string_view message = WritePosition(buffer, pose, 42);
        benchmark::DoNotOptimize(message.data());
        NetworkBinaryReader reader(message);
        benchmark::DoNotOptimize(reader.Read<int64_t>());
        benchmark::DoNotOptimize(reader.Read<int64_t>());
        const PositionPayload read = reader.Read<PositionPayload>();
        benchmark::DoNotOptimize(&read);
    }
}

// The least that any codec must do: position and rotation go into the buffer and out again,
// without ids, a message type or checks.
void CopyThereAndBack(benchmark::State& state)
{
    PositionBuffer buffer;
    PositionPayload pose;
    PositionPayload read;
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(&pose);
        std::memcpy(buffer.data(), &pose.Position, sizeof(Vector3));
        std::memcpy(buffer.data() + sizeof(Vector3), &pose.Rotation, sizeof(Quaternion));
        benchmark::DoNotOptimize(buffer.data());
        std::memcpy(&read.Position, buffer.data(), sizeof(Vector3));
        std::memcpy(&read.Rotation, buffer.data() + sizeof(Vector3), sizeof(Quaternion));
        benchmark::DoNotOptimize(&read);
    }
}

/// Riders with a socket each and no game behind it, all on one thread.
class Crowd
{
public:
    explicit Crowd(int count)
    {
        for (int index = 0; index < count; ++index)
            Join();
    }

    // The handlers on the network thread count in `_posesHeard`, which is the last member and so
    // the first to be destroyed. The thread therefore has to stop before the members go.
    ~Crowd() { _thread.Stop(); }

    /// The share of a core that the server takes while each rider sends three poses a second, none in step with
    /// another.
    double ServerLoad()
    {
        constexpr int PosesPerRider = 12;
        // Each pose is expected at everyone in the room but its sender. With 200 riders in rooms
        // of 20 that is 200 * 12 * 19 = 45,600. The product holds only if all rooms are full.
        const int64_t expected = _riders.size() * PosesPerRider * (StandardMaxPlayers - 1);
        // Three poses a second from each of 200 riders make 600 a second, so one is due every 1.67
        // ms and the 2,400 of them take 4 s.
        const auto pause = std::chrono::nanoseconds(std::chrono::seconds(1)) / (3 * _riders.size());
        const auto start = std::chrono::steady_clock::now();
        const double spentBefore = ServerSeconds();

        auto due = start;
        PositionBuffer buffer;
        for (int pose = 0; pose < PosesPerRider; ++pose)
            for (const Rider& rider : _riders)
            {
                // The due time advances by a fixed step whatever the time is now, so one late
                // waking does not push back all later poses.
                std::this_thread::sleep_until(due += pause);
                rider.Socket->Send(Opcode::Binary, WritePosition(buffer, {}, rider.Id));
            }
        // Poses may still be on their way after the last is sent. The wait ends ten seconds after
        // the last due time, so a lost one cannot hang the run.
        while (_posesHeard < expected && std::chrono::steady_clock::now() < due + std::chrono::seconds(10))
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        if (_posesHeard != expected)
            return Math::Infinity;
        // Work done during the wait above counts too, but is divided by the sending time alone. 1
        // s of processor time over 4 s of sending gives 0.25 cores.
        return (ServerSeconds() - spentBefore) / std::chrono::duration<double>(due - start).count();
    }

private:
    struct Rider
    {
        std::shared_ptr<WebSocket> Socket;
        int64_t Id;
    };

    // Returns only once the server has given the rider an id and answered the request for a room,
    // so riders join one after another.
    void Join()
    {
        // Shared, because the handler is copied into the socket's callbacks and may outlive this
        // call. It can be fulfilled once only, so one Id message per connection is assumed.
        const auto given = std::make_shared<std::promise<int64_t>>();
        const auto hear = [this, given](const FrameReader::Message& frame) {
            NetworkBinaryReader reader(frame.Payload);
            if (reader.GetMessageType() == MessageType::Message)
                ++_posesHeard;
            else if (reader.GetMessageType() == MessageType::Id)
                given->set_value(FromJson<Id>(reader.ReadString()).PlayerId);
        };
        const auto socket =
            WebSocket::Connect(_thread, *Url::Parse("http://127.0.0.1:" + std::to_string(_server.RealtimePort())),
                               {.Sent = StreamFrames, .Received = StreamFrames}, {.OnMessage = hear});
        // Blocks this thread until the id arrives, which works because the handler runs on
        // `_thread`. The request below needs that id.
        _riders.push_back({socket, given->get_future().get()});

        const ConnectToRoom request{_riders.back().Id, _server.Regions().Regions.At("local").OrleansServerRoomId};
        const Task<HttpResponse> answer =
            Http::Fetch({.Url = "http://127.0.0.1:" + std::to_string(_server.WWWPort()) + "/grains/ConnectToRoom?" +
                                MakeQuery({{RequestParameter, ToJson(request)}})});
        while (!answer.IsDone())
            Loop::RunFrame(0);
    }

    // The clock tells the time of whichever thread reads it, so the reading has to happen on the
    // server's thread. The result is written through a reference to a local, which relies on
    // Invoke returning after the call is done.
    double ServerSeconds()
    {
        double seconds = 0;
        _server.Thread().Invoke([&] { seconds = Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID); });
        return seconds;
    }

    LocalRealm::RoomServer _server{{.SilenceSeconds = 0}};
    NetThread _thread;
    std::vector<Rider> _riders;
    // Raised on the network thread and read on the measuring one, hence atomic.
    std::atomic<int64_t> _posesHeard = 0;
};

/// From one client's component through both sockets and the server to the other's, on all their threads.
double AllocationsPerPosition()
{
    const auto finish = [](const auto& task) {
        while (!task.IsDone())
            Loop::RunFrame(0);
    };
    LocalRealm::RoomServer server({.SilenceSeconds = 0});
    const auto join = [&]() -> RealtimeClient& {
        RealtimeClient& client = Instantiate(*Catalogue::Get<RealtimeClient>("templates/network/RealtimeClient"));
        finish(client.JoinRoom(server.RoomChoice().RealmList.front(), {}));
        return client;
    };
    RealtimeClient& sender = join();
    const RealtimeClient& receiver = join();
    NetworkPlayer& own = *sender.MyNetworkPlayer().Value();
    int heardCount = 0;
    std::ignore = receiver.NetworkPlayers().At(sender.Id())->SyncPosition().Changed().Subscribe([&] { ++heardCount; });

    constexpr int Count = 2000;
    const auto sendOneByOne = [&] {
        // The goal is fixed at the start, 2,000 beyond what has been heard so far. If the sender
        // drops out of the room, both loops end and the final count falls short.
        for (const int last = heardCount + Count; heardCount < last && sender.IsInRoom();)
        {
            own.SyncPosition().Send();
            // The next position waits until this one is heard, so there is never more than one
            // under way and none can be merged with another.
            for (const int before = heardCount; heardCount == before && sender.IsInRoom();)
                Loop::RunFrame(0);
        }
    };
    own.GetTransform().SetPosition(Vector3::One);
    sendOneByOne(); // buffers and pools grow
    const double allocations = Bench::CountAllocations(sendOneByOne);
    // The warm-up and the counted run hear 2,000 each, so anything but 4,000 means that a position
    // was lost or came twice. 20 allocations in the counted run would give 0.01.
    return heardCount == 2 * Count ? allocations / Count : Math::Infinity;
}

const auto allocations =
    Bench::Promise::Amount("Rooms: a position from client to client", AllocationsPerPosition, 0.01, "allocations");
const auto codec = Bench::Promise::Ratio("Rooms: a position message written and read / its fields copied twice",
                                         EncodeAndDecode, CopyThereAndBack, 10);
const auto load = Bench::Promise::Amount(
    "Rooms: the server under 200 riders in rooms of 20", [] { return Crowd(200).ServerLoad(); }, 0.5, "cores");
}
