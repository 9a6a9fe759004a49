#include "Client/ServerTime/ServerTimeSystem.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Journeys/Fixture/Journey.h"
#include "MetaNetwork/NakamaClient.h"
#include "Shared/User/User.h"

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
