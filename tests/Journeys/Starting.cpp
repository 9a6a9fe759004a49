/*
 * Checks how a game starts, ends and starts again: many times in a row, over a slow link, with
 * calls left unanswered, after a kill and beside a second game. The tests steer the fixture's
 * simulated clock, its options and its realm, which outlives a single game, and then compare what
 * the client and the realm hold. Delays, seeds and faults must be set before the Start that they
 * are meant to affect.
 */
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/ServerTime/ServerTimeSystem.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Time.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/Journey.h"
#include "MetaNetwork/KeptCalls.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using namespace testing;

namespace
{
using Starting = Testing::Journey;

/// Of all in the room, as this game sees them.
std::vector<Vector3> PlacesOfPlayers()
{
    std::vector<Vector3> places;
    // This game's own player is among them, so a lone rider gives one place and two games in a
    // room give two.
    for (const auto& [id, player] : Starting::Client().RealtimeClient->NetworkPlayers())
        places.push_back(player->GetTransform().Position());
    return places;
}

TEST_F(Starting, SoakManyStartsInARowLogNoError)
{
    for (int start = 0; start < SoakOr(30, 5); ++start)
        Start();
}

TEST_F(Starting, SoakAllClocksFollowTheFrames)
{
    Start();
    // The riding clock read below depends on the room, so the first reading has to wait for it.
    WaitUntil("the room has told its time", [] { return Client().RealtimeClient->IsInRoom(); });
    // Reads all clocks at one moment and in a fixed order, since the two readings are later
    // compared entry by entry.
    const auto readClocks = [&] {
        int64_t realmTime = 0;
        Realm().Visit(Client().User->UserId(), [&](LocalRealm::PlayerState& player) { realmTime = player.Now(); });
        EXPECT_NEAR(The<ServerTimeSystem>().GetTimeSec(), realmTime, 1);
        return std::vector<double>{Time::Now(), Time::RealNow(), static_cast<double>(realmTime),
                                   static_cast<double>(ToTimestamp(UtcNow())),
                                   Services().Riding.TimeProvider.GetCurrentTime()};
    };
    const int seconds = SoakOr(3600, 60);
    std::vector<double> expected = readClocks();
    // The clocks count from different origins, so each is held against its own first reading: one
    // at 12 must read 72 after 60 seconds, give or take 1.
    for (double& time : expected)
        time += seconds;

    Play(Format("pass {0}", seconds));
    EXPECT_THAT(readClocks(), Pointwise(DoubleNear(1), expected));
    EXPECT_TRUE(Client().RealtimeClient->IsInRoom());
}

TEST_F(Starting, ALinkWithARoundTripOfThreeSecondsStillLeadsIntoARoom)
{
    // The delay applies to each direction, so 1.5 makes the round trip of three seconds.
    TheClock.SetLinkDelay(1.5);
    Start();
    WaitUntil("the room is joined", [] { return Client().RealtimeClient->IsInRoom(); }, 60);
}

TEST_F(Starting, ClaimsOfAnEarlierGameThatGetNoAnswerHardlyDelayIt)
{
    // Measured on the simulated clock, so the speed of the machine does not matter.
    const auto secondsToStart = [&] {
        const double before = TheClock.Date();
        StartInGarage();
        return TheClock.Date() - before;
    };
    // This first start is not measured. It provides the user for whom the claims are kept.
    secondsToStart();
    for (const char* claim : {"mission_complete", "speed_check_take", "daily_take_reward"})
    {
        KeptCalls::Add(Client().User->UserId(), claim, "{}");
        // The realm drops each of these calls, so the next start meets three claims without an
        // answer. Waiting for them in turn would break the limit of 5 seconds.
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Drop, .CallName = claim});
    }
    Play("pass 0.1");
    Kill();
    EXPECT_LT(secondsToStart(), 5);
}

TEST_F(Starting, TheSameSeedEndsAtTheSamePlaceWithTheSameBalance)
{
    const auto playAnew = [&](uint64_t seed) {
        Options.Seed = seed;
        Options.Rooms.Riders = 3;
        TheClock.SetDate(SimulatedClock::UsualDate);
        Start();
        // The draw sets the length of the ride, so a seed that is not followed shows in the final
        // place as well as in the number.
        const float gameDraw = Random::Shared().Range(1.0f, 2.0f);
        Play(Format("press Up; pass {0}; hold Left 0.3; pass 1", gameDraw));
        uint64_t realmDraw = 0;
        Realm().Visit(Client().User->UserId(),
                      [&](LocalRealm::PlayerState& player) { realmDraw = player.Context.Random.NextBits(); });
        const std::tuple end(gameDraw, realmDraw, OwnBike().Rigidbody().Position(), StoredMoney("soft"),
                             PlacesOfPlayers());
        // Game, realm and files all go, in this order, so that the next run inherits nothing and
        // only the seed can make a difference.
        Quit();
        TheRealm.reset();
        Files::Remove(Paths::UserData());
        return end;
    };
    const auto first = playAnew(7);
    // Compared exactly, places included, without a tolerance.
    EXPECT_EQ(playAnew(7), first);
    const auto other = playAnew(8);
    // Only the draws must differ for another seed, as places or balances might agree by chance.
    EXPECT_NE(std::get<0>(other), std::get<0>(first));
    EXPECT_NE(std::get<1>(other), std::get<1>(first));
}

TEST_F(Starting, APreparedPlayerOutlivesAKillButAnUnsavedSettingOnlyAQuit)
{
    Start({.Soft = 50000, .Bikes = {1, 2}});
    EXPECT_EQ(Client().User->Bikes().EquippedBikeId().Value(), 2);
    Preferences::SetInt("Tried", 1);
    Kill();
    Play("pass 30");

    Start();
    // The killed game never stored its 1, so the default of 0 is read.
    EXPECT_EQ(Preferences::GetInt("Tried"), 0);
    EXPECT_EQ(StoredMoney("soft"), 50000);
    EXPECT_EQ(Stored(&Diff::bikes).equippedBikeId, 2);
    Preferences::SetInt("Tried", 2);

    // Starting while a game runs ends that one in an orderly way, so here the setting is kept,
    // unlike after the kill.
    Start();
    EXPECT_EQ(Preferences::GetInt("Tried"), 2);
}

TEST_F(Starting, ASecondGameRidesInTheSameRoomUntilItIsKilled)
{
    Start();
    Testing::SecondGame& other = Join({.Bikes = {2}});
    // Ask runs the function inside the other game, where Client and OwnBike mean that game's own.
    EXPECT_EQ(other.Ask([] { return Client().User->Bikes().EquippedBikeId().Value(); }), 2);

    other.Play("hold Up 2; hold Down 0.5; pass 5");
    const Vector3 there = other.Ask([] { return OwnBike().Rigidbody().Position(); });
    // More than 5 apart, this game's bike cannot be the one found within 3 of the other's place
    // below.
    EXPECT_GT(Distance(there, OwnBike().Rigidbody().Position()), 5);
    EXPECT_THAT(PlacesOfPlayers(), Contains(Truly([&](Vector3 place) { return Distance(place, there) < 3; })));
    EXPECT_EQ(other.Ask([] { return PlacesOfPlayers(); }).size(), 2);

    other.Kill();
    WaitUntil("the other has left", [] { return PlacesOfPlayers().size() == 1; });
}
}
