#include "Client/Bike/BikeTest.h"
#include "Client/Player/Bike/Settings/BikeCompositeSettings.h"
#include "Client/Player/FreeRide.h"
#include "Shared/UserTest.h"

namespace Testing
{
namespace
{
using BikeUpgradeTest = UserTest;

TEST_F(BikeUpgradeTest, SkillsAreAddedAndNoneLeaveTheBikeAsItIs)
{
    const BikeSettings base = BikeTest::Template("Courier").BaseSettings();
    EXPECT_EQ(BikeSkillSums{.MaxSpeed = 10}.AddedTo(base).MaxEngineRpm, 4942);

    const BikeCompositeSettings alone(nullptr, nullptr, base, 1);
    EXPECT_EQ(alone.Values().MaxEngineRpm, 4500);
    EXPECT_EQ(alone.Values().RpmIncreasePerSecond, 450);
    EXPECT_NEAR(BikeSpecs(alone.Values()).MaxSpeed, 132.3f, 0.1f);
}

TEST_F(BikeUpgradeTest, TheRideFollowsTheEquippedBikeAndItsSlots)
{
    FreeRide& ride = Instantiate(*Catalogue::Get<FreeRide>("templates/FreeRide"));
    SetSection("bikes", R"({"equippedBikeId": 1, "availableBikes": [{"id": 1}, {"id": 2}], "slots": [
        {"bikeId": 1, "slotCode": "engine", "level": 2}, {"bikeId": 2, "slotCode": "brakes", "level": 5},
        {"bikeId": 1, "slotCode": "brakes", "level": 99}]})");
    ride.Init({.User = &Me(), .Content = GameData.get()});
    const BikeSettings& settings = ride.Bike().Value()->Physics().Settings();
    EXPECT_EQ(settings.RpmIncreasePerSecond, 450 + 60);
    EXPECT_EQ(settings.WheelRpmBrakeDecreasePerSecond, 400);

    Me().Bikes().EmulatedSlots().SetValue({{std::make_shared<UserBikes::BikeSlot>(1, "engine", 5)}});
    EXPECT_EQ(settings.RpmIncreasePerSecond, 450 + 150);
    Me().Bikes().EmulatedSlots().SetValue(std::nullopt);
    EXPECT_EQ(settings.RpmIncreasePerSecond, 450 + 60);

    ASSERT_TRUE(Await(Me().Bikes().EquipBike(2)).Succeeded());
    EXPECT_EQ(ride.Bike().Value()->GetSceneObject().Name(), "Wasp");
    ride.Dispose();
}
}
}
