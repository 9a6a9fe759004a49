#include "Client/Bike/BikeTest.h"
#include "Client/Player/Bike/Settings/BikeCompositeSettings.h"

namespace Testing
{
namespace
{
using BikeUpgradeTest = BikeTest;

TEST_F(BikeUpgradeTest, SkillsAreAddedAndNoneLeaveTheBikeAsItIs)
{
    const BikeSettings base = BikeTest::Template("Courier").BaseSettings();
    EXPECT_EQ(BikeSkillSums{.MaxSpeed = 10}.AddedTo(base).MaxEngineRpm, 4942);

    const BikeCompositeSettings alone(nullptr, nullptr, base, 1);
    EXPECT_EQ(alone.Values().MaxEngineRpm, 4500);
    EXPECT_EQ(alone.Values().RpmIncreasePerSecond, 450);
}

TEST_F(BikeUpgradeTest, TheGarageTellsTheSpeedsThatEachBikeReaches)
{
    for (const char* name : {"Courier", "Wasp", "Thunderhead", "Ironside", "Dunlin", "Nightjar"})
    {
        BikePhysics& bike = BikeTest::AddBike(name);
        const BikeSpecs specs = BikeTest::Template(name).SpecsWith({});
        BikeTest::Ride(bike, BikeTest::Throttle, BikeSpecs::SecondsOfAcceleration);
        EXPECT_NEAR(bike.TransmissionSpeedKilometersPerHour() * DisplayedSpeedFactor, specs.Acceleration, 3) << name;
        BikeTest::Ride(bike, BikeTest::Throttle, 10);
        EXPECT_NEAR(bike.TransmissionSpeedKilometersPerHour() * DisplayedSpeedFactor, specs.MaxSpeed, 3) << name;
    }
}
}
}
