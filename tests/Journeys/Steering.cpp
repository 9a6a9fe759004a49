/*
 * Lets a steering rider take bikes round street corners, out of a walled pocket and past a point
 * at speed, in a scene written here as an asset. SetUp puts the bike at South, and the tests then
 * drive it with script lines through Play. CountResets starts a fresh count for the bike ridden at
 * that moment, so it has to come after a switch or a placing and before the ride that is judged by
 * it.
 */
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Engine/Physics/RigidBody.h"
#include "Journeys/Fixture/Journey.h"
#include "Workshop/Script/ObjectName.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using namespace testing;

namespace
{
/// Four blocks with streets of ten metres between them, far from the yard that brings the bike.
struct Steering : Testing::Journey
{
    void SetUp() override
    {
        // The blocks are 70 wide and centred 40 from the middle, so each runs from 5 to 75 and
        // leaves a street from -5 to 5. The ground reaches 85, which adds ten metres outside for
        // East and West. Four low walls shut Walled into a pocket of 7 by 3 metres.
        WriteAsset("scenes/Streets.json", R"({ "Objects": [{
            "Position": [2000, 0, 0], "Components": [{ "Type": "NavigationArea", "Settings": { "CellSize": 0.5 } }],
            "Children": [
                { "Template": "templates/yard/Block", "Position": [0, -1, 0], "Scale": [170, 2, 170] },
                { "Template": "templates/yard/Block", "Position": [-40, 3, -40], "Scale": [70, 6, 70] },
                { "Template": "templates/yard/Block", "Position": [40, 3, -40], "Scale": [70, 6, 70] },
                { "Template": "templates/yard/Block", "Position": [-40, 3, 40], "Scale": [70, 6, 70] },
                { "Template": "templates/yard/Block", "Position": [40, 3, 40], "Scale": [70, 6, 70] },
                { "Name": "South", "Position": [0, 0, -70], "Components": [{ "Type": "RespawnPoint" }] },
                { "Name": "East", "Position": [80, 0, 30] },
                { "Name": "West", "Position": [-40, 0, 80] },
                { "Name": "Walled", "Position": [-40, 0, 0] },
                { "Template": "templates/yard/Block", "Position": [-40, 1, 2], "Scale": [9, 2, 1] },
                { "Template": "templates/yard/Block", "Position": [-40, 1, -2], "Scale": [9, 2, 1] },
                { "Template": "templates/yard/Block", "Position": [-44, 1, 0], "Scale": [1, 2, 4] },
                { "Template": "templates/yard/Block", "Position": [-36, 1, 0], "Scale": [1, 2, 4] }
            ] }] })");
        for (const char* scene : {"Streets", "TestBike"})
            Scene::LoadNow(scene).Activate();
        Play("pass 0.1; put at South");
    }

    /// From now on, those of the present bike. A crash ends in one too.
    void CountResets()
    {
        Resets = 0;
        Watch = OwnBike().OnReset().Subscribe([this] { ++Resets; });
    }

    int Resets = 0;
    DisposableSlot Watch;
};

TEST_F(Steering, EveryBikeRoundsCornersWithoutACrashAndStopsAtEachPlace)
{
    for (const char* place : {"East", "West", "South", "West"})
    {
        // The count starts after the switch, as the subscription belongs to one bike. Each leg
        // sets out from where the last one ended.
        Play("tap NextBike; pass 0.5");
        CountResets();
        Play(Format("ride to {0} within 45; pass 1", place));
        const Vector3 goal = ObjectName(place).FindAll().at(0)->GetTransform().Position();
        EXPECT_LT(Distance(OwnBike().Rigidbody().Position(), goal), 2.5f) << place;
        EXPECT_LT(OwnBike().SpeedKilometersPerHour(), 2) << place;
        EXPECT_EQ(Resets, 0) << place;
    }
}

TEST_F(Steering, FreesItselfPassesAtSpeedAndGivesUpInTime)
{
    Play("put at Walled");
    CountResets();
    // The pocket has no way out, so one reset must free the bike. "Through" lets it arrive without
    // braking, unlike "to".
    Play("ride through 2000 0 40 within 30");
    EXPECT_EQ(Resets, 1);
    EXPECT_GT(OwnBike().SpeedKilometersPerHour(), 30);
    // South is 110 metres from there, out of reach in one second.
    EXPECT_THAT(FailureOf("ride to South within 1"), HasSubstr("m to go"));
}
}
