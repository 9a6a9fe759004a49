// The client against a server that says whatever the test wants.

#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Net/WebSocket.h"
#include "RealtimeNetwork/RoomTest.h"
#include "RealtimeNetwork/Transport/TidewireClient.h"
#include "Support/Matchers.h"

using namespace Game;
using namespace Game::Realtime;
using Testing::ComponentMessage;
using Testing::IsNear;

namespace
{
constexpr int64_t Me = 42;
constexpr int64_t Other = 7;

// A server whose words are chosen by the test, with the real client against it. Its routes and
// stream handlers run on Thread, so what they share with a test goes through Thread.Invoke or an
// atomic. A fresh link replaces the socket and the stream, but the received bytes of all links go
// on in one string.
class ScriptedServer : public Testing::EngineTest
{
public:
    ScriptedServer()
    {
        Http.Route("/", [this](const HttpExchange& exchange) {
            _socket = WebSocket::Accept(exchange, {.Sent = StreamFrames});
            _socket->Connection().SetReceiveTimeout(0);
            _socket->Send(Opcode::Binary, ControlMessage(MessageType::Id, Id{NextId}));
            _stream = exchange.Connection;
            // Takes over the stream's data after the handshake, so that the client's frames are
            // kept as raw bytes, mask included.
            _stream->SetHandlers({.OnData = [this](std::string_view bytes) { _received += bytes; }});
        });
        Answer("SetPlayerInfo", "{}");
        // The room's id has a space and an ampersand, which a request must escape for the id to
        // come back whole.
        Answer("RoomList", R"({"GameRooms":[{"RoomId":"a room & more","RoomStatus":1}]})");
        Answer("RoomPlayerList", R"({"players":[null,{"RealtimeId":42},{"RealtimeId":7}]})");
        Http.Route("/grains/ConnectToRoom", [this](const HttpExchange& exchange) {
            const RoomInfo room{.RoomId = FromJson<ConnectToRoom>(exchange.Parameter("data")).RoomId, .UdpPort = 9};
            // Counts down on every request, also below zero: with 3, three requests are refused
            // and the fourth leaves -1. A refusal is an answer without a room.
            exchange.Reply(200, RefusalsLeft-- > 0 ? "{}" : ToJson(ConnectToRoomResponse{room}));
        });
        // 0 turns the limit off, as this server may say nothing for as long as a test lasts.
        Client.Settings().ReceiveTimeoutSeconds = 0;
    }

    // The handlers use members that are destroyed before the thread, such as _received, so the
    // thread has to stop first.
    ~ScriptedServer() override { Thread.Stop(); }

    void Answer(const std::string& request, std::string text)
    {
        // The text is captured by value, since the route outlives this call. A later answer to the
        // same request takes the place of the earlier one.
        Http.Route("/grains/" + request, [text](const HttpExchange& exchange) { exchange.Reply(200, text); });
    }

    void Connect(bool blocksOthers = false)
    {
        Await(Client.Connect("127.0.0.1", Http.Port(), Http.Port(), "my user", blocksOthers));
    }

    void Join(bool blocksOthers = false)
    {
        Connect(blocksOthers);
        EXPECT_EQ(Await(Client.JoinRoom("a room & more")).value().RoomId, "a room & more");
    }

    void SendBytes(std::string_view bytes)
    {
        // Goes around the framing, so that a test can send broken frames. A link must have been
        // opened before, as that is what sets _stream.
        Thread.Invoke([&] { _stream->Send(bytes); });
    }

    /// Returns once the client has handled them, with the clocks standing.
    void Say(const std::vector<std::string>& messages)
    {
        // An id that the tests give to no object. The mark goes last in the same bytes and
        // messages are handled in order, so its removal tells that those before it are done.
        constexpr int64_t Mark = -77;
        bool isHandled = false;
        DisposableSlot listening;
        listening = Client.OnObjectDestroyed().Subscribe(
            [&](const DestroyObject& record) { isHandled |= record.ObjectId == Mark; });
        std::string frames;
        for (const std::string& message : messages)
            AppendFrame(frames, StreamFrames, Opcode::Binary, message);
        AppendFrame(frames, StreamFrames, Opcode::Binary,
                    ControlMessage(MessageType::DestroyObject, DestroyObject{Me, Mark}));
        SendBytes(frames);
        // The link may end on one of the messages, and then the mark would not arrive.
        EXPECT_TRUE(RunUntil([&] { return isHandled || !Client.Ready().Value(); }));
    }

    std::string Received()
    {
        std::string bytes;
        Thread.Invoke([&] { bytes = _received; });
        return bytes;
    }

    /// The first `count` messages of the client, each with the rest of its buffer.
    std::vector<std::string> ReceivedMessages(size_t count)
    {
        std::vector<std::string> messages;
        EXPECT_TRUE(RunUntil([&] {
            // Each check parses everything received from the first byte again, so the list has to
            // be emptied; a frame that is still incomplete is found at a later check.
            messages.clear();
            FrameReader frames(StreamFrames);
            frames.Append(Received());
            while (const std::optional<FrameReader::Message> frame = frames.Next())
                messages.emplace_back(frame->Payload);
            return messages.size() >= count;
        }));
        messages.resize(count);
        return messages;
    }

    static std::string Pose(Vector3 position) { return ComponentMessage(PositionPayload{position}, 1, Other); }
    static std::string Arrival(PlayerInfo info)
    {
        return ControlMessage(MessageType::PlayerConnected, PlayerConnected{info});
    }
    NetworkPlayer& Remote() { return *Client.NetworkPlayers().At(Other); }

    NetThread Thread;
    HttpServer Http{Thread};
    // Atomic, like the counter below, as tests write them while the routes use them on the thread.
    std::atomic<int64_t> NextId = Me;
    std::atomic<int> RefusalsLeft = 0;
    RealtimeClient& Client = Testing::MakeRealtimeClient();

private:
    std::shared_ptr<WebSocket> _socket;
    std::shared_ptr<TcpConnection> _stream;
    std::string _received;
};

TEST_F(ScriptedServer, APositionLeavesAsItsWholeBufferInOneMaskedFrame)
{
    Join();
    NetworkPlayer& me = *Client.MyNetworkPlayer().Value();
    me.GetTransform().SetPosition({1, 2, 3});
    me.SyncPosition().Send();
    ASSERT_TRUE(RunUntil([&] { return Received().size() >= 104; }));

    const std::string frame = Received();
    ASSERT_EQ(frame.size(), 104u);
    // Me, 42, stands first in four bytes, the highest first. 0x82 is a final binary frame, and
    // 0xDE is the mask bit with the length, 0x80 + 94. The mask follows in bytes 6 to 9, so the
    // frame has 4 + 2 + 4 + 94 = 104 bytes.
    EXPECT_EQ(frame.substr(0, 6), std::string("\0\0\0\x2A\x82\xDE", 6));
    std::string payload = frame.substr(10);
    for (size_t index = 0; index < payload.size(); ++index)
        payload[index] ^= frame[6 + index % 4];

    std::string expected(94, 0);
    const float pose[] = {1, 2, 3, 0, 0, 0, 1};
    std::memcpy(&expected[9], pose, sizeof pose);
    // Nine header bytes, seven floats and two ids of eight bytes make 53, the length stated, while
    // the buffer of 94 travels whole with zeros behind. The ids start at 9 + 28 = 37 and at 45.
    expected[0] = 53;
    expected[37] = 1;
    expected[45] = 42;
    EXPECT_EQ(payload, expected);
}

TEST_F(ScriptedServer, EachComponentHasItsIdAndTheSizeOfItsBuffer)
{
    Join();
    const NetworkPlayer& me = *Client.MyNetworkPlayer().Value();
    // The place in this list, counted from 1, is the component's id on the wire. Both ends must
    // number alike, so a component put in the middle would shift those after it.
    const NetworkContainerComponent* const inOrder[] = {&me.SyncPosition(),
                                                        &me.SyncBykePhysicks(),
                                                        &me.SyncStunt(),
                                                        &me.PlayerCustomization(),
                                                        &me.SyncEmoticon(),
                                                        &me.SyncActiveState(),
                                                        &me.NitroActivity(),
                                                        &me.NitroCustomization(),
                                                        &me.SyncPlayerCargo(),
                                                        &me.SyncPlayerGender(),
                                                        &me.Events(),
                                                        &me.RegisterCommand(),
                                                        &me.UnregisterCommand(),
                                                        &me.SyncEventScoresCommand(),
                                                        me.GetSceneObject().Find<EventReadyToStartCommand>()};
    for (int id = 1; id <= 15; ++id)
    {
        ASSERT_EQ(me.GetNetworkReceiver(id), inOrder[id - 1]) << id;
        me.GetNetworkReceiver(id)->Send();
    }
    Client.Room().Value()->SyncChat().SendMessage("Ada", "hello");

    std::vector<size_t> sizes;
    std::ranges::transform(ReceivedMessages(16), std::back_inserter(sizes), &std::string::size);
    // The sixteenth is the chat line. The sizes do not depend on the content, since whole buffers
    // are sent.
    EXPECT_THAT(sizes,
                testing::ElementsAre(94, 94, 262, 733, 94, 34, 1225, 1225, 1225, 1225, 1225, 157, 94, 34, 94, 2048));
}

TEST_F(ScriptedServer, APlayerFromTheListIsToldTheStateToo)
{
    Join(); // its list names the other, whose arrival would then make nobody
    RunFrames(1, 1.1f);
    EXPECT_THAT(ReceivedMessages(2), testing::Contains(TextMessage(MessageType::ObjectList, "[]")));
}

TEST_F(ScriptedServer, AnUnregistrationEndsOnlyTheEventItNames)
{
    Join();
    const auto unregistration = [](const char* id) { return ComponentMessage(EventUnregisterPayload{id}, 13, Other); };
    // 12 and 13 are the register and unregister commands of the other player. Neither an empty id
    // nor that of another event may end race.
    Say({ComponentMessage(EventRegisterPayload{"ada", "race"}, 12, Other), unregistration(""), unregistration("old")});
    EXPECT_EQ(Remote().Events().CurrentEventId(), "race");
    Say({unregistration("race")});
    EXPECT_FALSE(Remote().Events().IsCurrentEventActive());
}

TEST_F(ScriptedServer, AnUnmaskedFrameIsAnErrorAndThenTheEnd)
{
    using enum Tidewire::EventType;
    Tidewire::TidewireClient transport(*Url::Parse(Http.Address()), {});
    std::vector<Tidewire::EventType> events;
    std::string error;
    ASSERT_TRUE(RunUntil([&] {
        const std::optional<Tidewire::Message> event = transport.NextEvent();
        if (!event)
            return false;
        events.push_back(event->Type);
        // The first data is the id, so by now there is a stream to send on. The frame sent here
        // lacks the mask bit in its second byte, 0x01; the view needs its length because of the
        // zeros in it.
        if (event->Type == Data)
            SendBytes(std::string_view("\0\0\0\0\x82\x01x", 7));
        if (event->Type == Error)
            error = event->Data;
        return event->Type == Disconnected;
    }));
    EXPECT_THAT(events, testing::ElementsAre(Connected, Data, Error, Disconnected));
    EXPECT_EQ(error, "Message expected mask to be True but was False");
}

TEST_F(ScriptedServer, OnlyUnmaskedDatagramsArrive)
{
    std::shared_ptr<UdpSocket> room;
    Thread.Invoke([&] {
        // The handler refers to a variable that is set only when Bind returns. It runs on the same
        // thread as this call, so it cannot run before that.
        room = UdpSocket::Bind(Thread, {}, [&room](std::string_view masked, const Endpoint& sender) {
            // The client's datagram goes back masked, the next is too short for a header, and only
            // the unmasked third may arrive. On the stream it is the other way round, and a
            // missing mask is the error.
            room->SendTo(sender, masked);
            room->SendTo(sender, "cut");
            room->SendTo(sender, std::string_view("\0\0\0\0\x82\x02ok", 8));
        });
    });
    Tidewire::TidewireClient transport(*Url::Parse(Http.Address()), {});
    std::optional<Tidewire::Message> event;
    const auto nextData = [&] { return (event = transport.NextEvent()) && event->Type == Tidewire::EventType::Data; };
    ASSERT_TRUE(RunUntil(nextData)); // the id

    transport.ConnectToUdp(room->Port());
    transport.AddUdpEndpoint(Format("127.0.0.1:{0}", room->Port()));
    transport.Send("hello", Protocol::Udp);
    ASSERT_TRUE(RunUntil(nextData));
    EXPECT_EQ(event->Data, "ok");
    // The handler uses the local socket, so the thread must stop before this function ends; the
    // fixture's destructor would stop it too late.
    Thread.Stop();
}

TEST_F(ScriptedServer, ARemotePlayerRidesThroughItsPosesAndEndsAtTheLast)
{
    Join();
    const Transform& seen = Remote().GetTransform();
    Say({Pose({5, 0, 0})});
    EXPECT_THAT(seen.Position(), IsNear(Vector3{5, 0, 0})) << "the first pose places it";

    // A long stand must not count as the time between two poses, or the ride after it would be
    // drawn out over a minute.
    RunSeconds(60);
    for (int step = 1; step <= 6; ++step)
    {
        // 3.2 in 16 frames is 0.2 a frame. Catching up may make a step longer, but it stays below
        // 0.7 and never goes back.
        Say({Pose({5, 0, 3.2f * step})});
        for (int frame = 0; frame < 16; ++frame)
        {
            const float before = seen.Position().Z;
            RunFrames();
            EXPECT_THAT(seen.Position().Z - before, testing::AllOf(testing::Ge(0), testing::Lt(0.7f)));
        }
    }
    EXPECT_GT(seen.Position().Z, 10) << "the minute of standing does not slow it";

    // The pose that is not a number is dropped, so the ride ends at 22.
    Say({Pose({5, 0, 21}), Pose({5, 0, 22}), Pose({NAN, 0, 0})});
    RunSeconds(3);
    EXPECT_THAT(seen.Position(), IsNear(Vector3{5, 0, 22}));

    // Too far away to be ridden to: the player is put there within two frames.
    Say({Pose({900, 0, 0})});
    RunFrames(2);
    EXPECT_THAT(seen.Position(), IsNear(Vector3{900, 0, 0}));
}

TEST_F(ScriptedServer, ASteadyRiderIsNotSeenToLurch)
{
    constexpr float Speed = 17;
    constexpr float Period = 0.33f;
    Join();
    const Transform& seen = Remote().GetTransform();
    for (int pose = 0; pose < 100; ++pose)
    {
        const float before = seen.Position().Z;
        // At speed 17 the poses lie 17 * 0.33 = 5.61 apart. Over each period the speed seen may be
        // off by a fifth, so from 13.6 to 20.4. The first two periods are left out, while the
        // player is placed and gets moving.
        Say({Pose({5, 0, Speed * Period * pose})});
        RunFrames(11, Period / 11);
        ASSERT_TRUE(pose < 2 || std::abs((seen.Position().Z - before) / Period - Speed) < Speed / 5) << pose;
    }
}

TEST_F(ScriptedServer, ObjectsAreMadeOnceAndOnlyWhereThereIsRoom)
{
    Join();
    int createdCount = 0;
    std::ignore = Client.OnObjectCreated().Subscribe([&] { ++createdCount; });
    // None of these four may be made: a car under a component's number, a room's root, a type that
    // is not known, and a car whose owner is not in the room.
    std::vector<CreateObject> records = {
        {Other, 15, CarObjectType}, {Other, 99, RoomRootObjectType}, {Other, 99, 55}, {5, 99, CarObjectType}};
    for (int id = 101; id <= 131; ++id)
        records.insert(records.end(), 2, {Other, id, CarObjectType});
    Say({ControlMessage(MessageType::ObjectList, records), ComponentMessage(CarParamsPayload{4}, 1, 101, Other)});

    EXPECT_EQ(createdCount, 30);
    EXPECT_FALSE(Remote().OwnedObjects().Contains(131));
    const Ref<NetworkCar> car = Remote().OwnedObjects().At(101).As<NetworkCar>();
    EXPECT_EQ(car->SyncCarParams().CarSkinTemplateId().Value(), 4) << "its repeat has not unregistered it";
    RunFrames();
    // A car stays inactive until it has a position, which is its component 2 and is sent below.
    EXPECT_FALSE(car->GetSceneObject().IsActive());
    Say({ComponentMessage(PositionPayload{{1, 0, 0}}, 2, 101, Other)});
    RunFrames();
    EXPECT_TRUE(car->GetSceneObject().IsActive());

    Say({ControlMessage(MessageType::PlayerDisconnected, PlayerDisconnected{PlayerInfo{Other}})});
    EXPECT_FALSE(car->IsInitialized().Value());
    EXPECT_EQ(car->SyncCarParams().CarSkinTemplateId().Value(), 0);
}

TEST_F(ScriptedServer, SomePlayersAreNotMade)
{
    Join(true);
    Say({Arrival({8})});
    // Player 7 from the server's list is not made either, so only the client's own player counts.
    EXPECT_EQ(Client.NetworkPlayers().Count(), 1) << "while others are blocked";

    Client.DropConnectionLock();
    Say({Arrival({9}), Arrival({9}), Arrival({Me}), Arrival({0})});
    EXPECT_EQ(Client.NetworkPlayers().Count(), 2);
    EXPECT_TRUE(Client.NetworkPlayers().Contains(9));
}

TEST_F(ScriptedServer, WhoLeavesWhileTheListIsOnItsWayIsNotMade)
{
    Join();
    std::atomic<bool> isAsked = false;
    HttpExchange question;
    Http.Route("/grains/RoomPlayerList", [&](const HttpExchange& exchange) {
        // Kept unanswered, so that the list is still on its way when the other player leaves. The
        // flag is set after the exchange is stored, because the test goes on as soon as it sees
        // the flag.
        question = exchange;
        isAsked = true;
    });
    const auto joining = Client.JoinRoom("another room");
    ASSERT_TRUE(RunUntil([&] { return isAsked.load(); }));
    Say({ControlMessage(MessageType::PlayerDisconnected, PlayerDisconnected{PlayerInfo{Other}})});
    Thread.Invoke([&] { question.Reply(200, R"({"players":[{"RealtimeId":7},{"RealtimeId":8}]})"); });
    Await(joining);
    EXPECT_FALSE(Client.NetworkPlayers().Contains(Other));
    EXPECT_TRUE(Client.NetworkPlayers().Contains(8));
}

TEST_F(ScriptedServer, OnlyAnEarlierLinkOfThisVeryClientIsAGhost)
{
    Join();
    // Both entries carry this client's user name, but only 42 is an id that it had itself; the
    // next link gets 43.
    Answer("RoomPlayerList", R"({"players":[{"RealtimeId":42,"NakamaId":"my user"},
                                            {"RealtimeId":7,"NakamaId":"my user"}]})");
    NextId = 43;
    Join();
    EXPECT_FALSE(Client.NetworkPlayers().Contains(Me));
    EXPECT_TRUE(Client.NetworkPlayers().Contains(Other)) << "a second game of the same user";
}

TEST_F(ScriptedServer, WhatWasSaidOnADyingLinkIsSaidAgainUnlessTheRoomHasHeardIt)
{
    const auto chat = [](const std::vector<ChatMessage>& lines) {
        return TextMessage(MessageType::RoomMessage, ToJson(lines), {1, 0});
    };
    // Each is dated by another clock.
    const ChatMessage before{.Nickname = "Ada", .Message = "lost", .Date = {3000}};
    const ChatMessage answered{.Nickname = "Ada", .Message = "answered", .Date = {4000}};
    const ChatMessage other{.Nickname = "Bob", .Message = "hello", .Date = {9000}};
    const ChatMessage gotThrough{.Nickname = "Ada", .Message = "heard", .Date = {5000}};
    const ChatMessage notice{.Message = "kept by nobody", .Date = {7000}, .MessageType = ChatMessageType::Server};
    Join();
    const SyncChat& heard = Client.Room().Value()->SyncChat();
    Say({chat({before})});
    // "answered" comes back on this link and "heard" only in the next link's history. "lost" is in
    // that history too, but as the line that was there before it was said here. So it alone is
    // still owed, and is the fourth message.
    for (const char* text : {"answered", "heard", "lost"})
        Client.Room().Value()->SyncChat().SendMessage("Ada", text);
    ReceivedMessages(3);
    // Chat lines are sent as whole buffers, so the total tells how many went out, whatever their
    // text.
    const size_t sizeOfOne = Received().size() / 3;
    Say({chat({answered, other, notice})});

    NextId = 43;
    Connect();
    std::string history;
    AppendFrame(history, StreamFrames, Opcode::Binary, chat({before, answered, other, gotThrough}));
    SendBytes(history);
    ASSERT_TRUE(RunUntil([&] { return !heard.Messages().empty(); }));
    Await(Client.JoinRoom("a room & more"));
    EXPECT_THAT(ReceivedMessages(4).back(), testing::HasSubstr("lost"));
    RunFrames(5);
    EXPECT_EQ(Received().size(), 4 * sizeOfOne);
}

TEST_F(ScriptedServer, AFailedJoinIsAFailureAndIsTriedAgain)
{
    Connect();
    Client.StartDoReconnect();
    RunSeconds(1);
    EXPECT_TRUE(Client.IsReconnecting()) << "a fresh link is left to its caller";

    // The caller's attempt takes the first refusal. Reconnecting takes the other two and then gets
    // in, which brings the count below zero.
    RefusalsLeft = 3;
    EXPECT_FALSE(Await(Client.JoinRoom("a room & more")));
    EXPECT_TRUE(RunUntil([&] { return Client.PlayerConnectedToRoom().Value(); }, FrameSeconds));
    EXPECT_LT(RefusalsLeft, 0);
}

TEST_F(ScriptedServer, AServerWithoutRoomsIsAskedAgain)
{
    Answer("RoomList", R"({"GameRooms":[]})");
    Connect();
    // Makes the caller's join fail; otherwise the route, which echoes the id it is given, would
    // accept this room as well.
    RefusalsLeft = 1;
    Await(Client.JoinRoom("gone"));
    Client.StartDoReconnect();
    std::vector<std::string> errors;
    ASSERT_TRUE(RunUntil([&] { return !(errors = TakeErrors()).empty(); }));
    EXPECT_THAT(errors[0], testing::HasSubstr("Can't reconnect No available room"));

    // The first room states no status and so is not open, the second is in another language; the
    // last is the one to be chosen, though it is not the first open one.
    Answer("RoomList", R"({"GameRooms":[{"RoomId":"shut"},{"RoomId":"far","RoomStatus":1,"LanguageCode":"xx"},
                                        {"RoomId":"near","RoomStatus":1}]})");
    ASSERT_TRUE(RunUntil([&] { return Client.PlayerConnectedToRoom().Value(); }, FrameSeconds));
    EXPECT_EQ(Client.GetConnectInfo().LastJoinedRoomId, "near");
}

TEST_F(ScriptedServer, SilenceEndsTheLinkAndARequestTimesOut)
{
    Http.Route("/grains/RoomList", [](const HttpExchange&) {});
    Client.Settings() = {.ReceiveTimeoutSeconds = 0.2f, .RequestTimeoutSeconds = 0.2f};
    Connect();
    EXPECT_TRUE(RunUntil([&] { return !Client.Ready().Value(); }));
    EXPECT_FALSE(Await(Client.GetRoomList()));
    EXPECT_FALSE(Client.IsReconnecting());
}

/// FUZZ_ROUNDS=N makes it as long as wanted, for a run under the address sanitizer.
TEST_F(ScriptedServer, RubbishIsDroppedAndCounted)
{
    // The arrival is among these because a disconnection may get through unspoiled, and the other
    // player then has to come back for the rest to reach anybody.
    const std::vector<std::string> sound = {
        Pose({1, 2, 3}),
        ComponentMessage(BikePhysicsPayload(), 2, Other),
        ComponentMessage(StuntPayload{1, {{1, "one"}, {2, "two"}}}, 3, Other),
        ComponentMessage(CustomizationPayload{.Username = "name"}, 4, Other),
        ComponentMessage(EventRegisterPayload{"uuid", "event"}, 12, Other),
        ComponentMessage(CarWaypointsPayload(), 3, 101, Other),
        TextMessage(MessageType::RoomMessage, ToJson(std::vector{ChatMessage{.Message = "hello"}}), {1, 0}),
        ControlMessage(MessageType::ObjectList, std::vector{CreateObject{Other, 101, CarObjectType}}),
        ControlMessage(MessageType::DestroyObject, DestroyObject{Other, 101}),
        ControlMessage(MessageType::PlayerDisconnected, PlayerDisconnected{PlayerInfo{Other}}),
        ControlMessage(MessageType::Id, Id{5}),
        Arrival({Other, "user", "127.0.0.1:9"}),
    };
    Random random(1);
    const auto spoil = [&](std::string message) {
        for (int count = random.Range(0, 3); count > 0; --count)
            random.Pick(message) = static_cast<char>(random.NextBits());
        if (random.Chance(0.1f))
            std::ranges::generate(message, [&] { return static_cast<char>(random.NextBits()); });
        if (random.Chance(0.3f))
        {
            // Cuts a piece out behind the header and corrects the lowest byte of the length.
            // Otherwise the header alone would get the message refused, and the damage to the
            // fields would not be tried.
            message.erase(HeaderSize, random.Range(0, static_cast<int>(message.size())));
            message[0] = static_cast<char>(message.size());
        }
        // Here the length is left as it was, to spoil the header check as well; at least one byte
        // remains.
        if (random.Chance(0.1f))
            message.resize(random.Range(1, static_cast<int>(message.size())));
        return message;
    };

    Join();
    const char* const wanted = std::getenv("FUZZ_ROUNDS");
    const int rounds = Text::ParseInt(wanted ? wanted : "").value_or(10);
    for (int round = 0; round < rounds; ++round)
    {
        std::vector<std::string> messages(300);
        std::ranges::generate(messages, [&] { return spoil(random.Pick(sound)); });
        Say(messages);
        RunFrames();
        // Say also returns when the link has ended, so this check is what proves that rubbish does
        // not end it.
        ASSERT_TRUE(Client.Ready().Value());
    }
    // Of the 300 messages in a round more than 50 are dropped on average, yet there are fewer
    // errors in the log than rounds: dropping is counted each time but not logged each time.
    EXPECT_GT(Client.DroppedMessageCount(), 50 * rounds);
    const std::vector<std::string> errors = TakeErrors();
    EXPECT_THAT(errors, testing::Each(testing::HasSubstr("Can't deserialize object")));
    EXPECT_LT(std::ssize(errors), rounds) << "nobody can fill the log";
}
}
