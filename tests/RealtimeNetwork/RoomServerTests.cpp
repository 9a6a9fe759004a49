// What the room server does with peers that break the rules.

#include "RealtimeNetwork/RoomTest.h"

using namespace Game;
using namespace Game::Realtime;
using Testing::ComponentMessage;

namespace
{
// Takes the place of a client without needing a socket. Each delivery is copied, since the view
// does not own its bytes.
struct Listener final : LocalRealm::RoomMember
{
    explicit Listener(int64_t id) { Info.RealtimeId = id; }
    void Deliver(std::string_view frames) override { Frames.emplace_back(frames); }

    std::vector<std::string> Frames;
};

class RoomRules : public testing::Test
{
public:
    RoomRules()
    {
        Room.Join(Cheat);
        Room.Join(Victim);
        Room.Receive(Victim, ControlMessage(MessageType::CreateObject, CreateObject{2, 101, CarObjectType}));
        // What the joins and the car brought is dropped, so that Frames.at(0) is the first
        // delivery a test causes.
        Victim.Frames.clear();
    }

    static std::string Chat(const std::vector<ChatMessage>& lines)
    {
        return TextMessage(MessageType::RoomMessage, ToJson(lines), {1, 0});
    }

    static std::vector<ChatMessage> LinesIn(const std::string& frame)
    {
        FrameReader frames(StreamFrames);
        frames.Append(frame);
        // The ids were written after the text and the reader starts at the end, so both must be
        // read before it. Only the first message in the bytes is looked at.
        NetworkBinaryReader reader(frames.Next().value().Payload);
        reader.Read<int64_t>();
        reader.Read<int64_t>();
        return FromJson<std::vector<ChatMessage>>(reader.ReadString());
    }

    LocalRealm::Room Room{RoomInfo::Default()};
    Listener Cheat{1};
    Listener Victim{2};
};

TEST_F(RoomRules, NobodyHearsWhatIsNotTheSendersToSay)
{
    // The sender is Cheat, player 1. Ids run from the component up to the root, so 2, 101, 1
    // claims the car 101 of player 2 as its own, and 15 is a number that a player's components
    // use. The 3000 bytes go to Cheat's own component 4, which leaves their size as the reason to
    // refuse them.
    const std::pair<const char*, std::string> refused[] = {
        {"another's pose", ComponentMessage(PositionPayload(), 1, 2)},
        {"another's car", ComponentMessage(PositionPayload(), 2, 101, 1)},
        {"a car for another", ControlMessage(MessageType::CreateObject, CreateObject{2, 102, CarObjectType})},
        {"a car in a component's place", ControlMessage(MessageType::CreateObject, CreateObject{1, 15, CarObjectType})},
        {"a player as an object",
         ControlMessage(MessageType::CreateObject, CreateObject{1, 102, PlayerRootObjectType})},
        {"another's list", ControlMessage(MessageType::ObjectList, std::vector{CreateObject{2, 102, CarObjectType}})},
        {"another's removal", ControlMessage(MessageType::DestroyObject, DestroyObject{2, 101})},
        {"a farewell", ControlMessage(MessageType::PlayerDisconnected, PlayerDisconnected{PlayerInfo{2}})},
        {"an id", ControlMessage(MessageType::Id, Id{9})},
        {"a flood of lines", Chat({{.Message = "a"}, {.Message = "b"}})},
        {"too much", TextMessage(MessageType::Message, std::string(3000, 'x'), {4, 1})},
        {"no JSON", TextMessage(MessageType::CreateObject, "{")},
        {"no message", "x"},
    };
    for (const auto& [name, message] : refused)
        EXPECT_ANY_THROW(Room.Receive(Cheat, message)) << name;
    EXPECT_THAT(Victim.Frames, testing::IsEmpty());
    // The car that the fixture made is still the only object, so the refused removal and the
    // refused cars changed nothing.
    EXPECT_EQ(Victim.Objects.size(), 1u);
}

TEST_F(RoomRules, ChatIsSignedThrottledAndItsHistoryFitsOneMessage)
{
    // The line claims to come from player 2 and from the server; both claims must be gone when
    // Victim hears it.
    const std::string line =
        Chat({{.PlayerId = 2, .Message = std::string(900, 'x'), .MessageType = ChatMessageType::Server}});
    for (int count = 0; count < 10; ++count)
        Room.Receive(Cheat, line);
    // Ten lines have used up the allowance, so the eleventh is refused.
    EXPECT_THROW(Room.Receive(Cheat, line), MessageError);
    const ChatMessage heard = LinesIn(Victim.Frames.at(0)).at(0);
    EXPECT_EQ(heard.PlayerId, 1);
    EXPECT_FALSE(heard.IsFromServer());
    EXPECT_EQ(heard.Message.size(), size_t{ChatMessage::MaxMessageLength});

    for (int count = 0; count < 150; ++count)
    {
        // Without this the sender, whose allowance is spent, would be refused at once.
        Cheat.ChatLines.Refill(1);
        Room.Receive(Cheat, line);
    }
    Listener newcomer(3);
    Room.Join(newcomer);
    // LinesIn reads a single message, so more than 40 lines must have fitted into it.
    EXPECT_GT(LinesIn(newcomer.Frames.at(1)).size(), 40u);
}

class RoomServer : public Testing::RoomTest
{
public:
    /// A link that has joined no room.
    Connection& Stranger()
    {
        _stranger.Init("http://127.0.0.1:" + std::to_string(Server->RealtimePort()),
                       "http://127.0.0.1:" + std::to_string(Server->WWWPort()));
        return _stranger;
    }

private:
    Connection _stranger;
};

TEST_F(RoomServer, ARequestCannotMoveOrRenameAPlayerWhoIsInARoom)
{
    RealtimeClient& victim = Join("ada");
    const std::string elsewhere = Await(victim.CreateRoom("Worlds/Yard")).value().RoomId;
    Connection& stranger = Stranger();

    // An answer does come each time, but without a room in it, also for the id after the victim's.
    for (const int64_t id : {victim.Id(), victim.Id() + 1})
        EXPECT_FALSE(Await(stranger.Ask(ConnectToRoom{id, elsewhere})).value().RoomInfo);
    EXPECT_FALSE(Await(stranger.SendWWWRequest(SetPlayerInfo{{victim.Id(), "eve"}})));
    EXPECT_FALSE(Await(stranger.SendWWWRequest("ConnectToRoom", "[rubbish")));
    // What the refused requests tried to change is read back: the name in the first room, and the
    // number of players in the second.
    EXPECT_EQ(Await(stranger.Ask(RoomPlayerList{RoomOnOffer()})).value().Players.at(0)->NakamaId, "ada");
    EXPECT_EQ(Await(stranger.Ask(PlayerInRoomsCount())).value().PlayerInRoomCount.At(elsewhere), 0);
}

TEST_F(RoomServer, ALineByRequestIsHeardButCannotSpeakForTheServer)
{
    const SyncChat& chat = Join().Room().Value()->SyncChat();
    Connection& stranger = Stranger();

    EXPECT_FALSE(Await(stranger.SendWWWRequest(SendChatMessage{"no room", "Eve", "lost"})));
    EXPECT_FALSE(Await(stranger.SendWWWRequest(SendChatMessage{RoomOnOffer(), "", "obey", ChatMessageType::Server})));
    EXPECT_TRUE(Await(stranger.SendWWWRequest(SendChatMessage{RoomOnOffer(), "Eve", "a&b #1"})));
    // The first message is the server's greeting. Had a refused line been heard, it would stand in
    // the place of the second.
    ASSERT_TRUE(RunUntil([&] { return chat.Messages().size() == 2; }));
    EXPECT_EQ(chat.Messages()[1].Message, "a&b #1");
}

TEST_F(RoomServer, AFloodIsCutOff)
{
    RealtimeClient& flooder = Join();
    EXPECT_TRUE(RunUntil([&] {
        // Another thousand poses go out at every check, until the server ends the link.
        for (int count = 0; count < 1000; ++count)
            Own(flooder).SyncPosition().Send();
        return !flooder.Ready().Value();
    }));
}

TEST_F(RoomServer, ASilentPeerIsGivenUp)
{
    // The fixture's server has this limit turned off with 0. It is replaced before Connect, which
    // reads the ports of the current server.
    Server.emplace(LocalRealm::RoomOptions{.SilenceSeconds = 0.2});
    RealtimeClient& silent = Connect();
    EXPECT_TRUE(RunUntil([&] { return !silent.Ready().Value(); }));
}
}
