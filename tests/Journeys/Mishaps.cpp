#include "Client/ServerTime/ServerTimeSystem.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Time.h"
#include "Journeys/Fixture/Journey.h"
#include "MetaNetwork/NakamaClient.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"

#include <set>

using namespace Game;
using namespace testing;

namespace
{
using Mishaps = Testing::Journey;

TEST_F(Mishaps, ABannedAccountIsGivenUpByItsButtonAndByNoKey)
{
    Start();
    const std::string banned = Client().User->UserId();
    Realm().Meta().Ban(banned);
    Play("wait AuthStatusWindow; pass 1; shot ban.png; tap Escape; tap Enter; tap PadEast; pass 2");
    Play("expect AuthStatusWindow; expect no LoadingScreen");

    Play("click 'New game'; wait LoadingScreen; wait no LoadingScreen");
    EXPECT_NE(Client().User->UserId(), banned);
    EXPECT_THAT(TakeErrors(), Each(HasSubstr("banned")));
}

TEST_F(Mishaps, AnEvictedGameWaitsForThePlayerHoweverLong)
{
    Start();
    Realm().Meta().SendRaw(R"({"notifications":{"notifications":[{"content":"{}","code":-7}]}})");
    Play("wait AuthStatusWindow; pass 90; shot evicted.png");
    EXPECT_FALSE(Client().NakamaClient->IsReady());

    Play("tap Enter; wait no AuthStatusWindow; pass 1");
    EXPECT_TRUE(Client().NakamaClient->IsReady());
}

TEST_F(Mishaps, TheServersClockIsReadRightOverASlowLink)
{
    TheClock.SetLinkDelay(1.5);
    StartInGarage();
    const auto told = static_cast<double>(The<ServerTimeSystem>().GetTimeSec());
    EXPECT_NEAR(told, TheClock.Date(), 1.1) << "it counts whole seconds";
}

TEST_F(Mishaps, TheGameStartsThoughEveryAnswerIsLate)
{
    for (int call = 0; call < 50; ++call)
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Delay, .Seconds = 2.5});
    Start();
    Play("expect Speedometer");
}

/// Each call that the game makes by itself, in turn, is never answered. The brief run takes two that new work needs.
TEST_F(Mishaps, SoakNoPurchaseWaitsForTheAnswerToAnythingElse)
{
    Options.HasEvents = true;
    AlsoPrepare = [](LocalRealm::PlayerState& player) {
        player.Edit(&Diff::fastTrackMissions) = {};
        player.Edit(&Diff::videoAds) = {};
    };
    std::set<std::string> asked;
    Realm().Meta().WatchCalls([&](const std::string& name, const std::string&) { asked.insert(name); });
    StartInGarage();
    Play("pass 5");
    // No game can start without the server's time.
    asked.erase("get_time");
    std::vector<std::string> questions(asked.begin(), asked.end());
    ASSERT_THAT(questions, IsSupersetOf({"fast_track_mission_refresh", "tournament_event_get_generated_data"}));
    if (!SoakOr(true, false))
        questions = {"fast_track_mission_refresh", "tournament_event_get_generated_data"};

    for (const std::string& question : questions)
    {
        Quit();
        // A new player, for whom all is due again.
        TheRealm.reset();
        for (int sending = 0; sending < 20; ++sending)
            Realm().Meta().AddFault({.CallName = question});
        StartInGarage({.Soft = 20000});
        // The calls of the start leave one by one, which takes seconds on a slow link.
        Play("pass 3; click 'Bikes'; click Slots/'Engine'; wait Sale/Upgrade");
        for (int level = 2; level <= 5; ++level)
        {
            Play("pass 3");
            const double pressed = Time::RealNow();
            Play("tap Enter");
            WaitUntil("the level is bought", [level] {
                const UserBikes& bikes = Client().User->Bikes();
                return bikes.GetBikeSlotLevelNumber(bikes.EquippedBikeId().Value(), "engine") == level;
            });
            EXPECT_LT(Time::RealNow() - pressed, 0.5) << question << ", level " << level;
        }
    }
}

TEST_F(Mishaps, AWorldWithoutItsCityGoesOnStepByStepAndEndsInTheReason)
{
    WriteAsset("scenes/Worlds/Village.json", R"({"Objects": [
        {"Template": "templates/world/Systems", "Components": [{"Type": "WorldEntryPoint", "Scene": {"Start": "#Start"}}]},
        {"Name": "Start"}]})");
    Launch();
    Play("wait AuthStatusWindow within 60; pass 0.5; shot no-city.png; expect '*find ZeltGraph in scene'");
    EXPECT_THAT(TakeErrors(),
                AllOf(Contains(HasSubstr("3.3. Finding Environment on Scene. failed: Can't find ZeltGraph")),
                      Contains(HasSubstr("Expected a Game::ZeltGraph")),
                      Not(Contains(HasSubstr("failed: A reference was used")))));
    EXPECT_TRUE(Services().Missions.Observer) << "this step needs no city";
    Quit();
    TakeErrors();
}

/// Read by a step of the world, by one that the riding display needs, and only with the bike.
class DamagedAsset : public Mishaps, public WithParamInterface<const char*>
{
};

TEST_P(DamagedAsset, IsNamedUntilThePlayerTriesAgainWhereTheGameCannotStartWithoutIt)
{
    const std::string name = GetParam();
    WriteAsset(name + ".json", "{");
    Launch();
    Play("wait AuthStatusWindow within 60; pass 30; shot told.png; expect '*" + name + "*'");
    Play("click Retry; wait no AuthStatusWindow; wait AuthStatusWindow within 60; expect '*" + name + "*'");
    Quit();
    TakeErrors();
}
INSTANTIATE_TEST_SUITE_P(Files, DamagedAsset,
                         Values("settings/NitroRuntimeSettings", "templates/missions/PointBadge", "materials/Sand"));
}
