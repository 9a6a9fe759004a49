#include "Client/Bike/BikeTest.h"
#include "Client/Player/Bike/Settings/BikeCompositeSettings.h"

namespace Testing
{
namespace
{
using BikeUpgradeTest = EngineTest;

TEST_F(BikeUpgradeTest, SkillsAreAddedAndNoneLeaveTheBikeAsItIs)
{
    const BikeSettings base = BikeTest::Template("Courier").BaseSettings();
    EXPECT_EQ(BikeSkillSums{.MaxSpeed = 10}.AddedTo(base).MaxEngineRpm, 4942);

    const BikeCompositeSettings alone(nullptr, nullptr, base, 1);
    EXPECT_EQ(alone.Values().MaxEngineRpm, 4500);
    EXPECT_EQ(alone.Values().RpmIncreasePerSecond, 450);
    EXPECT_NEAR(BikeSpecs(alone.Values()).MaxSpeed, 132.3f, 0.1f);
}
}
}
