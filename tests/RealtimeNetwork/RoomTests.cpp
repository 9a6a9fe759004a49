// Clients together, through the realm's room server.

#include "Engine/Base/Time.h"
#include "RealtimeNetwork/RoomTest.h"
#include "Support/Matchers.h"

using namespace Game;
using Realtime::CarObjectType;
using Testing::IsNear;

namespace
{
using Rooms = Testing::RoomTest;

TEST_F(Rooms, ANewcomerLearnsOfOneWhoStandsStill)
{
    RealtimeClient& a = Join();
    NetworkPlayer& own = Own(a);
    own.GetTransform().SetPosition({500, 0, 0});
    // The arguments run bike, rear, middle, front, flag, which is why the check below lists the
    // colours in that order.
    own.PlayerCustomization().CustomizationParams().UpdateParams(1, 2, 3, 4, 5, "<b>Ada");
    own.SyncActiveState().SetInCityState();
    own.SyncBykePhysicks().UpdateBikePhysics(true, false, 12, 0, 0, {0, 0, 9}, 0);
    own.SyncPlayerCargo().UpdatePlayerCargo(DeliveryMissionPackageTypes::Box);
    own.SyncEmoticon().ShowEmoticon("wave");
    // The wave has to be over before the other client joins: an emoticon is a moment, not a state,
    // and must not be repeated to a newcomer.
    RunSeconds(2);

    RealtimeClient& b = Join();
    NetworkPlayer& seen = Seen(b, a);
    std::vector<std::string> emoticons;
    std::ignore =
        seen.SyncEmoticon().OnShowEmoticon().Subscribe([&](const std::string& id) { emoticons.push_back(id); });
    Seen(a, b);
    // Gives the first client time to tell its state again now that it knows of the newcomer. The
    // list of emoticons ends with grin alone, so that state carries no old wave.
    RunSeconds(1.1f);
    own.SyncEmoticon().ShowEmoticon("grin");
    Settle(a, b);

    EXPECT_THAT(seen.GetTransform().Position(), IsNear(Vector3{500, 0, 0}));
    const NetworkPlayerCustomizationParams& look = seen.PlayerCustomization().CustomizationParams();
    EXPECT_THAT(
        (std::array{look.BikeId(), look.ColorRearId(), look.ColorMiddleId(), look.ColorFrontId(), look.FlagId()}),
        testing::ElementsAre(1, 2, 3, 4, 5));
    EXPECT_EQ(look.Username().Value(), "<b>Ada");
    EXPECT_EQ(seen.SyncActiveState().CurrentState().Value(), UserActiveState::InCity);
    EXPECT_EQ(seen.SyncBykePhysicks().LeanAngle(), 12);
    EXPECT_EQ(seen.SyncPlayerCargo().PackageType(), DeliveryMissionPackageTypes::Box);
    EXPECT_THAT(emoticons, testing::ElementsAre("grin"));

    // Destroying the client's object takes its player out of the room; the one that remains is the
    // viewer's own.
    a.GetSceneObject().Destroy();
    EXPECT_TRUE(RunUntil([&] { return b.NetworkPlayers().Count() == 1; }));
}

TEST_F(Rooms, TheLinkWorksWhileGameTimeStands)
{
    Time::SetScale(0);
    RealtimeClient& a = Join();
    RealtimeClient& b = Join();
    Own(a).GetTransform().SetPosition({1, 0, 0});
    // Game time does not move here, so the pose goes out only if sending is timed by another
    // clock.
    RunSeconds(0.4f);
    Settle(a, b);
    EXPECT_TRUE(Seen(b, a).SyncPosition().IsPlaced());
}

TEST_F(Rooms, CarsAreNeitherDoubledNorUnlimited)
{
    RealtimeClient& a = Join();
    RealtimeClient& b = Join();
    // 31 cars are asked for, from 101 to 131, and 30 is the limit. With 101 destroyed again 29
    // remain, and the repeat by ResendData must not make them twice.
    for (int id = 101; id <= 131; ++id)
        a.CreateObject({a.Id(), id, CarObjectType});
    a.DestroyObject({a.Id(), 101});
    a.ResendData();
    Settle(a, b);

    RealtimeClient& c = Join();
    Seen(a, c);
    RunSeconds(1.1f);
    for (const RealtimeClient* viewer : {&b, &c})
    {
        Settle(a, *viewer);
        EXPECT_EQ(Seen(*viewer, a).OwnedObjects().Count(), 29);
        // Removal takes a car out of the player's objects but leaves its scene object, so b, who
        // saw 101, still finds 30, while c, who came later, finds 29. Cars without a position are
        // inactive, hence the search includes those.
        EXPECT_EQ(viewer->GetSceneObject().FindAllBelow<NetworkCar>(Inactive::Include).size(),
                  viewer == &b ? 30u : 29u);
    }

    // A car that was made but cannot be reached by its ids would pass the counts above and fail
    // here.
    Own(a).OwnedObjects().At(102).As<NetworkCar>()->SyncCarWaypoints().SendCarWaypoints(5, 6, 7);
    Settle(a, c);
    EXPECT_EQ(Seen(c, a).OwnedObjects().At(102).As<NetworkCar>()->SyncCarWaypoints().NextWaypoint().Value(), 6);
}

TEST_F(Rooms, EveryChangeOfTheStuntButtonsArrives)
{
    RealtimeClient& a = Join();
    RealtimeClient& b = Join();
    int changeCount = 0;
    std::vector<int32_t> shown;
    SyncStunt& seen = Seen(b, a).SyncStunt();
    std::ignore = seen.OnEquippedStuntChanged().Subscribe([&] { ++changeCount; });
    std::ignore = seen.OnShowStunt().Subscribe([&](int32_t button) { shown.push_back(button); });

    SyncStunt& own = Own(a).SyncStunt();
    // The first set is change 1, the same set in another order is none, the exchanged names are
    // change 2 and the missing button is change 3. Each set travels with 0 as the button shown,
    // and only ShowStunt sends the 2, hence 0, 2, 0, 0, 0.
    own.ChangeEquippedStunt({{1, "flip"}, {2, "spin"}});
    own.ShowStunt(2);
    own.ChangeEquippedStunt({{2, "spin"}, {1, "flip"}});
    own.ChangeEquippedStunt({{1, "spin"}, {2, "flip"}});
    own.ChangeEquippedStunt({{1, "spin"}});
    Settle(a, b);
    EXPECT_EQ(changeCount, 3);
    EXPECT_THAT(shown, testing::ElementsAre(0, 2, 0, 0, 0));
}

TEST_F(Rooms, BeingReadyLastsForOneEvent)
{
    RealtimeClient& a = Join();
    RealtimeClient& b = Join();
    NetworkPlayerEventParams& own = Own(a).Events();
    NetworkPlayerEventParams& seen = Seen(b, a).Events();
    std::vector<std::string> added;
    // SkipCurrent leaves out the value held at the time of subscribing, so only later arrivals are
    // counted.
    std::ignore = seen.OnParticipantAdded().SkipCurrent().Subscribe(
        [&](const PlayerEventInfo& info) { added.push_back(info.UUID); });
    const auto expectBoth = [&](const char* eventId, bool isReady) {
        // The state is sent a second time before each check, so a repeat that added a participant
        // twice or revived an old registration would show.
        a.ResendData();
        Settle(a, b);
        EXPECT_EQ(seen.CurrentEventId(), eventId);
        EXPECT_EQ(own.IsReadyToStart(), isReady);
        EXPECT_EQ(seen.IsReadyToStart(), isReady);
    };

    own.RegisterToEvent("race", "ada");
    own.ReadyToStartEvent();
    expectBoth("race", true);
    own.UnregisterFromEvent("race");
    expectBoth("", false);
    own.RegisterToEvent("race", "ada");
    own.ReadyToStartEvent();
    own.SyncEventScores(70);
    expectBoth("race", true);
    EXPECT_EQ(seen.OnParticipantUpdated().Value().Scores, 70);
    own.OnEventCompleted();
    expectBoth("race", false);
    // This readiness belongs to race and must not pass over to mastery.
    own.ReadyToStartEvent();
    own.RegisterToEvent("mastery", "ada");
    expectBoth("mastery", false);
    // Two registrations for race and one for mastery; the repeats add none.
    EXPECT_THAT(added, testing::ElementsAre("ada", "ada", "ada"));

    Own(b).Events().RegisterToEvent("mastery", "bob");
    Settle(b, a);
    EXPECT_FALSE(Seen(a, b).Events().OnParticipantAdded().Value().IsSameParticipant(seen.OnParticipantAdded().Value()));
}

TEST_F(Rooms, ChatReachesEveryoneAndIsKeptForNewcomers)
{
    RealtimeClient& a = Join();
    SyncChat& chat = a.Room().Value()->SyncChat();
    std::vector<ChatMessage> heard;
    std::ignore = chat.NewMessageReceived().Subscribe([&](const ChatMessage& line) { heard.push_back(line); });
    chat.SendMessage("Ada", "hello");
    chat.SendMessage("Ada", "");
    // The empty line before this one is dropped, which leaves two to hear. This one holds a byte
    // that is not valid UTF-8 and control characters that grow sixfold as JSON escapes, and must
    // arrive all the same.
    chat.SendMessage(std::string(5000, '\1'), "\xFF" + std::string(5000, '\1'));
    ASSERT_TRUE(RunUntil([&] { return heard.size() == 2; }));
    EXPECT_EQ(heard[0].Message, "hello");
    EXPECT_EQ(heard[0].PlayerId, a.Id());

    RealtimeClient& b = Join();
    const SyncChat& later = b.Room().Value()->SyncChat();
    // The two kept lines come first and the greeting for this newcomer last; the first client's
    // greeting is not part of the history.
    ASSERT_TRUE(RunUntil([&] { return later.Messages().size() == 3; }));
    EXPECT_EQ(later.Messages()[0].Nickname, "Ada");
    EXPECT_TRUE(later.Messages()[2].IsFromServer());
}

TEST_F(Rooms, ARestartedServerBringsThePlayersBackTogether)
{
    RealtimeClient& a = Join("ada");
    RealtimeClient& b = Join("bob");
    a.StartDoReconnect();
    b.StartDoReconnect();
    int newRoomCount = 0;
    std::ignore = a.ConnectedToNewRoom().Subscribe([&] { ++newRoomCount; });
    const Ref<NetworkRoom> room = a.Room().Value();

    // Read before the server goes, so that the next one can be found at the same ports.
    const LocalRealm::RoomOptions samePorts{Server->RealtimePort(), Server->WWWPort()};
    Server.reset();
    // A player whose link is lost has the id 0 until it is back.
    ASSERT_TRUE(RunUntil([&] { return Own(a).Id() == 0 && Own(b).Id() == 0; }));
    RunSeconds(3);
    EXPECT_EQ(a.NetworkPlayers().Count(), 1);

    Server.emplace(samePorts);
    const auto isBack = [](const RealtimeClient& client) {
        return !client.IsReconnecting() && client.NetworkPlayers().Count() == 2;
    };
    // FrameSeconds moves the clock between the checks. Without it time would stand, and a pause
    // between two attempts would not end.
    ASSERT_TRUE(RunUntil([&] { return isBack(a) && isBack(b); }, FrameSeconds));
    EXPECT_EQ(Own(a).Id(), a.Id());
    EXPECT_EQ(Seen(a, b).PlayerInfo.NakamaId, "bob");
    // Coming back is not a change of room: no new room is announced, and the room object is the
    // one from before.
    EXPECT_EQ(newRoomCount, 0);
    EXPECT_EQ(a.Room().Value(), room);
}

TEST_F(Rooms, TheLatestChangeOfRoomWins)
{
    RealtimeClient& a = Join();
    a.StartDoReconnect();
    ASSERT_TRUE(Await(a.CreateRoom("Worlds/Yard", "DE1", "deDE")));
    const std::vector<RealtimeRoomInfoConfig> choice = Server->RoomChoice().RealmList;

    // Not awaited, so the next call starts while this one is under way. Its result must still be
    // delivered, as a failure, or the last Await would have nothing to wait for.
    const RealtimeClient::RoomResult overtaken = a.JoinRoom(choice.at(0), "ada");
    EXPECT_EQ(Await(a.JoinRoom(choice.back(), "ada")).value().RoomName, "DE1");
    EXPECT_FALSE(Await(overtaken));
    EXPECT_EQ(a.NetworkPlayers().Count(), 1);
}

TEST_F(Rooms, ScriptedRidersKeepCompanyAndAFullRoomIsFollowedByAnother)
{
    WriteAsset("worlds/Yard/Rounds.jsonc", "[[[0, 0, 0], [100, 0, 0], [100, 0, 100], [0, 0, 100]]]");
    Server.emplace(LocalRealm::RoomOptions{.World = "Yard", .Riders = 15, .SilenceSeconds = 0});
    const std::string first = RoomOnOffer();
    RealtimeClient& a = Join();
    EXPECT_EQ(a.NetworkPlayers().Count(), 16);
    NetworkPlayer& rider = *a.NetworkPlayers().At(1);
    ASSERT_TRUE(RunUntil([&] { return rider.SyncPosition().IsPlaced(); }));
    const Vector3 start = rider.GetTransform().Position();
    EXPECT_TRUE(RunUntil([&] { return Distance(rider.GetTransform().Position(), start) > 0.5f; }, FrameSeconds));
    EXPECT_FALSE(rider.PlayerCustomization().CustomizationParams().Username().Value().empty());

    // Four more make five clients beside the 15 riders. These twenty fill the room, so another is
    // put on offer and the full one refuses.
    for (int count = 0; count < 4; ++count)
        Join();
    EXPECT_NE(RoomOnOffer(), first);
    EXPECT_FALSE(Await(Connect().JoinRoom(first)));
}

TEST_F(Rooms, PlayersAreGreetedInTheirLanguageAlsoOnTheTrackThatTheyGoTo)
{
    // German has no greeting of its own here and gets the English one.
    for (const auto& [language, city, track] :
         {std::tuple{"en-US", "Welcome to Varnholt", "Welcome to Harbour Circuit"},
          {"ko-KR", "Varnholt에 오신 것을 환영합니다", "항구 서킷에 오신 것을 환영합니다"},
          {"de-DE", "Welcome to Varnholt", "Welcome to Harbour Circuit"}})
    {
        const std::string home = Server->Regions(language).Regions.At("local").OrleansServerRoomId;
        const std::string race = Server->OpenTrack(language, "HarbourCircuit", {}, home).RoomId;
        for (const auto& [room, greeting] : {std::pair{home, city}, {race, track}})
        {
            RealtimeClient& client = Connect();
            ASSERT_TRUE(Await(client.JoinRoom(room)));
            const auto& lines = client.Room().Value()->SyncChat().Messages();
            ASSERT_TRUE(RunUntil([&] { return !lines.empty(); }));
            EXPECT_EQ(lines.back().Message, greeting);
        }
    }
}
}
