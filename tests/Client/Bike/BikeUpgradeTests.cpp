/*
 * Checks upgrades in three steps: skills added to the settings, the speeds told for a bike against
 * those a ridden one reaches, and the shipped engine and gearbox levels, which must each bring a
 * gain. The last test compares specs alone and rides nothing.
 */
#include "Client/Bike/BikeTest.h"
#include "Client/Player/Bike/Settings/BikeCompositeSettings.h"
#include "Engine/Base/Format.h"
#include "WebContent/TestContent.h"

namespace Testing
{
namespace
{
using BikeUpgradeTest = BikeTest;

TEST_F(BikeUpgradeTest, SkillsAreAddedAndNoneLeaveTheBikeAsItIs)
{
    const BikeSettings base = BikeTest::Template("Courier").BaseSettings();
    // A gain of 10 in top speed is turned into engine speed, from 4500 to 4942 rpm.
    EXPECT_EQ(BikeSkillSums{.MaxSpeed = 10}.AddedTo(base).MaxEngineRpm, 4942);

    const BikeCompositeSettings alone(nullptr, nullptr, base, 1);
    EXPECT_EQ(alone.Values().MaxEngineRpm, 4500);
    EXPECT_EQ(alone.Values().RpmIncreasePerSecond, 450);
}

TEST_F(BikeUpgradeTest, TheGarageTellsTheSpeedsThatEachBikeReaches)
{
    for (const char* name : {"Courier", "Wasp", "Thunderhead", "Ironside", "Dunlin", "Nightjar"})
        for (const BikeSkillSums& upgrades : {BikeSkillSums(), BikeSkillSums{.Acceleration = 200, .MaxSpeed = 20}})
        {
            SCOPED_TRACE(Format("{0} +{1} km/h", name, upgrades.MaxSpeed));
            const BikeSettings base = BikeTest::Template(name).BaseSettings();
            // The edit replaces the whole settings before the bike is set up, so the ridden bike
            // and the specs start from the same base and the same upgrades.
            BikePhysics& bike =
                BikeTest::AddBike(name, [&](BikeSettings& settings) { settings = upgrades.AddedTo(base); });
            const BikeSpecs specs = BikeTest::Template(name).SpecsWith(upgrades);
            BikeTest::Ride(bike, BikeTest::Throttle, BikeSpecs::SecondsOfAcceleration);
            // The specs are in displayed km/h, so the transmission's speed is scaled before it is
            // compared.
            EXPECT_NEAR(bike.TransmissionSpeedKilometersPerHour() * DisplayedSpeedFactor, specs.Acceleration, 3);
            BikeTest::Ride(bike, BikeTest::Throttle, 10);
            EXPECT_NEAR(bike.TransmissionSpeedKilometersPerHour() * DisplayedSpeedFactor, specs.MaxSpeed, 3);
        }
}

TEST_F(BikeUpgradeTest, EveryLevelOfEngineAndGearboxIsAGainAndNoLoss)
{
    const Content& content = ShippedContent();
    for (const WebContent::Bikes& bike : content.Bikes)
        for (const char* slot : {"engine", "gearbox"})
        {
            const PlayerBike& built = BikeTest::Template(bike.Title);
            BikeSpecs before = built.SpecsWith({});
            // Starts at 2, as the bike without upgrades stands for level 1, and ends at the first
            // level that the content doesn't have.
            for (int level = 2; BikeSkillsExtractor::GetLevelBySlot(bike.Id, slot, level, content); ++level)
            {
                SCOPED_TRACE(Format("{0} {1} {2}", bike.Title, slot, level));
                const UserBikes::SlotList slots{std::make_shared<UserBikes::BikeSlot>(bike.Id, slot, level)};
                const BikeSpecs specs = built.SpecsWith(BikeSkillSums::Of(bike.Id, slots, content));
                EXPECT_GE(specs.Acceleration, before.Acceleration);
                EXPECT_GE(specs.MaxSpeed, before.MaxSpeed);
                // Either figure may stay as it was, but together they must grow by more than 0.5:
                // 0 and 0.6 pass, 0.2 and 0.2 don't.
                EXPECT_GT(specs.Acceleration + specs.MaxSpeed, before.Acceleration + before.MaxSpeed + 0.5f);
                before = specs;
            }
        }
}
}
}
