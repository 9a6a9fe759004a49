/*
 * Rides over coins and badges in the city and compares the stored soft money before and after. A
 * unique one has to stay gone through a kill and a new start, while a repeatable one comes back
 * when its cooldown is over. The last test checks the placement data itself, then rides two rows
 * of it.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/City/ZeltGraph.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Journeys/Fixture/Journey.h"
#include "Shared/User/IServerTimeSystem.h"

using namespace Game;
using namespace testing;

namespace
{
using Collectables = Testing::Journey;

TEST_F(Collectables, AUniqueOneIsTakenOnce)
{
    Start();
    const int before = StoredMoney("soft");
    Play("expect no oldtown_badge_1; put at BeforeCollectables; pass 1; shot row.png");
    Services().Missions.Collectables.RestartSystem();
    Play("expect oldtown_badge_1/Badge; press Up; wait Collected/'+75'; release Up; expect no oldtown_badge_1");
    Play("pass 0.3; shot taken.png");
    EXPECT_EQ(StoredMoney("soft"), before + 75);
    EXPECT_THAT(Testing::ReportedEvents("collect_item"), SizeIs(1));

    Kill();
    Start();
    Play("put at BadgeSpot; pass 1; expect no oldtown_badge_1; expect oldtown_helmet_1/Helmet");
    EXPECT_EQ(StoredMoney("soft"), before + 75);
}

TEST_F(Collectables, ARepeatableOneReturnsASecondAfterItsCooldown)
{
    Start();
    const int before = StoredMoney("soft");
    Play("put at CoinSpot; wait no coin; pass 0.5; shot gone.png; put at BeforeCollectables");
    EXPECT_EQ(StoredMoney("soft"), before + 5);

    const int64_t taken = Stored(&Diff::collectables).repeatableCollectables->at(0).collectedTimestamp;
    const WorldServices& world = Services();
    Play("pass 115");
    // The coin may come back no earlier than 121 seconds after it was taken: at exactly 120 the
    // cooldown still reads 1. Passing 115 seconds first leaves a few in which to catch that very
    // second.
    WaitUntil("its two minutes are over", [&] { return world.Params.ServerTimeSystem->GetTimeSec() == taken + 120; });
    EXPECT_EQ(world.Missions.Repeatables->GetCoolDownSec(1), 1);
    Play("expect no coin; wait coin within 2.1; put at CoinSpot; wait no coin; pass 0.5");
    EXPECT_EQ(StoredMoney("soft"), before + 10);
}

TEST_F(Collectables, InVarnholtNoTwoShareAnIdAndAJumpTakesTheRowOfItsRamp)
{
    World = "Varnholt";
    Start();
    std::map<int, Vector3> places;
    for (const CollectableData& one : The<ZeltGraph>().CommonCollectables())
        if (one.BonusType == CollectableBonusType::Repeatable)
        {
            // `emplace` refuses an id that is already there, so a shared id fails here and is
            // named.
            EXPECT_TRUE(places.emplace(one.BonusId, one.Position).second) << one.BonusId;
        }

    // A launch ramp on a square, and a kicker on a shoulder.
    for (const int row : {1010, 1020})
    {
        const int before = StoredMoney("soft");
        // For row 1010 the way leads from 1011 to 1013, and the bike starts 30 m before 1011.
        const Vector3 way = (places.at(row + 3) - places.at(row + 1)).Normalized();
        Services().Riding.LocalPlayer->Reset(places.at(row + 1) - way * 30, Quaternion::LookRotation(way), "");
        Play(Format("pass 0.5; press Up; pass 3; shot ramp{0}.png", row));
        WaitUntil("three coins and a purse are paid", [&] { return StoredMoney("soft") == before + 55; });
        Play("release Up; pass 3");
    }
}
}
