#include "Client/Missions/Event/Race/CheckpointRoute.h"
#include "Client/Missions/Event/Race/IRaceTravel.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/World/Services/MissionServices.h"
#include "Journeys/RaceJourney.h"
#include "LocalRealm/Rooms/RoomServer.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Shared/Events/EventReplies.h"
#include "Shared/User/User.h"

#include <regex>

using namespace Game;

namespace
{
constexpr int TrackRow = 6;

/// The race leads from the Village to the Village, in another room, for one lap.
class Circuit : public Testing::RaceJourney
{
protected:
    Circuit() : RaceJourney(TrackRow, "Races/TrackRace") {}

    void ShortenTheRace()
    {
        EditEvents([](std::string& text) {
            text = std::regex_replace(text, std::regex(R"--("HarbourCircuit", ([^}]*)"Laps": 3)--"),
                                      R"--("Village", $1"Laps": 1)--");
        });
    }

    std::string Room()
    {
        WaitUntil("the player is in a room", [] { return Client().RealtimeClient->IsInRoom(); });
        return Client().RealtimeClient->GetConnectInfo().LastJoinedRoomId;
    }

    void WaitUntilHome()
    {
        WaitUntil("the player is back", [] {
            return Client().RaceTravel->RaceId().empty() && !The<LoadingScreen>().GetSceneObject().IsActive();
        });
    }
};

TEST_F(Circuit, ItsNoticeOpensTheMapThereAndItsMarkIsPickedLikeAnyOther)
{
    World = "Varnholt";
    StartBefore(140);
    const auto& tracked = Services().Missions.Tracker.TrackedPointCode();
    Play("wait EventComing/'Coming up: Track race*'; pass 1; shot notice.png; click EventComing; wait MapWindow;"
         "pass 1; shot map.png");
    ASSERT_TRUE(tracked.Value());
    const std::string race = *tracked.Value();
    Play("click MapWindow/MapEventPointMark; pass 0.5; shot dropped.png");
    EXPECT_FALSE(tracked.Value());
    Play("click MapWindow/MapEventPointMark; pass 0.5; shot picked.png");
    EXPECT_EQ(tracked.Value(), race);
    Play("tap Escape; wait no MapWindow; pass 1; expect Gps/Arrow; expect EventComing/'Coming up: Track race*';"
         "shot way.png");
}

TEST_F(Circuit, TheCityGoesTheCircuitComesAndThePlayerReturnsToTheOldRoom)
{
    ShortenTheRace();
    WaitAtTheStart();
    const std::string home = Room();
    const int money = StoredMoney("soft");
    const Ref<WorldEntryPoint> city = &The<WorldEntryPoint>();
    Play("wait LoadingScreen; wait no LoadingScreen; wait Race/Waiting; pass 0.5; shot waiting.png");
    EXPECT_FALSE(city);
    EXPECT_NE(Room(), home);

    Play("expect no GarageMainWindow; wait Race/Ride; expect Laps/'0/1'");
    RideALap();
    Play("wait EventRaceResultPopup; pass 1; shot result.png");
    EXPECT_GT(StoredMoney("soft"), money);
    Play("click EventRaceResultPopup/Ok; wait LoadingScreen");
    WaitUntilHome();
    EXPECT_EQ(Room(), home);
}

TEST_F(Circuit, ItGoesOnInTheSameRoomAfterARestartOfTheRealm)
{
    ShortenTheRace();
    LetTheRealmRestart();
    WaitAtTheStart();
    Play("wait LoadingScreen; wait no LoadingScreen; wait Race/Ride; ride through Gates/Gate1");
    const std::string track = Room();
    RestartTheRealm();
    EXPECT_EQ(Room(), track);
    Play("ride through Gates/Gate2; ride through Gates/Gate3; ride through Gates/Line");
    const int place = Race()->GetPlaceInRace();
    Play("wait EventRaceResultPopup; pass 1; shot result.png");
    for (const char* rider : {"Mara", "Jonas", "Ines", "Teo"})
        Play(Format("expect EventRaceResultPopup/'{0}'", rider));
    Play(Format("expect EventRaceResultPopup/'{0}'; click EventRaceResultPopup/Ok", place));
    WaitUntilHome();
}

TEST_F(Circuit, APlayerWhoCannotGetThereComesHome)
{
    Start();
    const std::string home = Room();
    const LocalRealm::TrackRoom track = Realm().Rooms().OpenTrack("track", "Village", {});
    const std::string port = std::to_string(track.RealtimePort);
    const std::string webPort = std::to_string(track.WWWPort);
    for (const auto& [fault, world, start] :
         {std::tuple{"a dead room server", "Village",
                     EventStartInfoData{.RoomId = "room", .OrleansServerInfoData = {track.Address, "1", "1"}}},
          {"an unknown circuit", "Nowhere",
           EventStartInfoData{.RoomId = track.RoomId, .OrleansServerInfoData = {track.Address, webPort, port}}}})
    {
        SCOPED_TRACE(fault);
        const Ref<WorldEntryPoint> city = &The<WorldEntryPoint>();
        Client().RaceTravel->GoToTrack("race", world, start);
        Play("wait LoadingScreen");
        WaitUntilHome();
        EXPECT_FALSE(city);
        EXPECT_EQ(Room(), home);
        TakeErrors();
    }
}

TEST_F(Circuit, APlayerWhoseOldRoomServerIsGoneRidesAloneAtHome)
{
    Start();
    std::optional<LocalRealm::RoomServer> old(std::in_place);
    const auto moved = Client().RealtimeClient->Reconnect(std::string(Engine::Endpoint::Loopback), old->RealtimePort(),
                                                          old->WWWPort(), Client().User->UserId(), "", "en-US", false);
    WaitUntil("the player has moved", [] { return Client().RealtimeClient->IsInRoom(); });

    const LocalRealm::TrackRoom track = Realm().Rooms().OpenTrack("track", "Village", {});
    Client().RaceTravel->GoToTrack(
        "race", "Village",
        {.RoomId = track.RoomId,
         .OrleansServerInfoData = {track.Address, std::to_string(track.WWWPort), std::to_string(track.RealtimePort)}});
    old.reset();
    Play("wait LoadingScreen");
    WaitUntilHome();
    Play("ride out; hold Up 2; pass 5; shot alone.png");
    TakeErrors();
}

TEST_F(Circuit, WhenARaceIsCalledOffThePlayerIsToldAndGoesHome)
{
    ShortenTheRace();
    WaitAtTheStart();
    Play("wait LoadingScreen; wait no LoadingScreen; wait Race/Ride");
    Race()->Event()->CancelEvent();
    Play("wait EventCancelledPopup; pass 2; click EventCancelledPopup/Ok; wait LoadingScreen");
    WaitUntilHome();
}

TEST_F(Circuit, WhoIsRefusedAtTheStartIsToldAndFree)
{
    WaitAtTheStart();
    Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = "race_track_event_start"});
    Play("wait 'This event could not start.'; pass 0.5; shot refused.png; expect no LoadingScreen");
    EXPECT_FALSE(Race());
}

TEST_F(Circuit, ThreeLapsOfTheHarbourEndAtTheFourthPassOfTheLine)
{
    World = "HarbourCircuit";
    Start({.Bikes = {3}});
    auto& route = The<CheckpointRoute>();
    int laps = 0;
    DisposableGroup racing;
    route.LapCompleted().Subscribe([&] { ++laps; }).AddTo(racing);
    route.Begin().AddTo(racing);
    for (const auto& [branch, other] :
         {std::pair{"Gate3Chicane", "Gate3Jump"}, {"Gate3Jump", "Gate3Chicane"}, {"Gate3Jump", "Gate3Chicane"}})
    {
        const int before = laps;
        Play("ride through Gates/Gate1; ride through Gates/Gate2");
        EXPECT_EQ(laps, before) << "leaving the grid is no lap";
        Play(Format("wait {0}/Look; expect {1}/Look; ride through {0}; wait Gate4/Look; expect no {1}/Look", branch,
                    other));
        Play("ride through Gates/Gate4; ride through Gates/Gate5; ride through Gates/Line");
        WaitUntil("the lap is done", [&] { return laps == before + 1; });
    }
    racing.Clear();
    EXPECT_EQ(route.GetRangeToNearestActivePoint({}), std::numeric_limits<float>::infinity());
}
}
