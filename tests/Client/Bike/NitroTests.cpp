#include "Client/Bike/OfflineRideTest.h"
#include "Client/CameraSystem/CameraSettings.h"
#include "Client/Nitro/NitroControllers.h"
#include "Client/Nitro/NitroRefillController.h"
#include "Client/Nitro/NitroRuntimeModel.h"
#include "Client/Presets/NitroRuntimeSettings.h"
#include "Shared/User/Parts/NitroModel.h"
#include "WebContent/Content.h"
#include "WebContent/TestContent.h"

namespace Testing
{
namespace
{
/// A start needs 10 units.
constexpr const char* GameData = R"({
    "bikes": [{"Id": 1, "NitroMaxAmountBase": 100, "NitroMaxSpeedBasePercent": 25, "NitroMaxAccelerationBasePercent": 150}],
    "nitroSettings": {"Id": 1, "NitroConsumptionPeriodMs": 250, "NitroConsumptionAmount": 5, "NitroMinActivationMs": 500,
                      "NitroRespectConversionRate": 0.5},
    "stunts": [{"Code": "a", "NitroAdditionalRatio": 0.125}],
    "bikeDeliveryMissionSettings": [{"Id": 1, "MissionFinishNitroLevel": 30}]})";

struct NitroTest : OfflineRideTest
{
    void Fill(int fuel) { Nitro.Load(std::make_shared<NitroModel>(*Data, 1, 1, fuel)); }
    int Fuel() const { return Nitro.CurrentFuel().Value(); }

    const std::unique_ptr<Content> Data = ContentWith(GameData);
    NitroRuntimeModel Nitro;
    NitroRuntimeController Burner{&TheRide.Player(), Nitro, *Data->NitroSettings};
};

TEST_F(NitroTest, BurnsByThePeriodUntilItIsEmptyOrTheBikeCrashes)
{
    const struct
    {
        int Before, After;
        bool StillBurns;
    } cases[] = {{50, 30, true}, {13, 0, false}, {10, 0, false}, {9, 9, false}};
    for (const auto& [before, after, stillBurns] : cases)
    {
        Fill(before);
        Burner.Start();
        RunSeconds(0.6f);
        Burner.Start();
        RunSeconds(0.5f);
        EXPECT_EQ(Fuel(), after) << before;
        EXPECT_EQ(Nitro.IsActive().Value(), stillBurns) << before;
        Burner.Stop();
    }

    Nitro.Load(nullptr);
    Nitro.IncrementFuelAmount(50);
    EXPECT_EQ(Fuel(), 0);
    EXPECT_FALSE(Burner.CanStartNitro());

    Fill(50);
    Burner.Start();
    Bike().CrushBike();
    EXPECT_FALSE(Nitro.IsActive().Value());
}

TEST_F(NitroTest, ItsPowerRampsUpAndDownAndNeedsNoRampToWork)
{
    Fill(100);
    NitroAccelerationController engine(Nitro, &TheRide.Player(),
                                       Catalogue::Get<NitroRuntimeSettings>("settings/NitroRuntimeSettings"));
    Burner.Start();
    RunSeconds(1);
    EXPECT_FLOAT_EQ(Bike().Transmission().MaxEngineRpmMultiplier, 1.25f);
    EXPECT_FLOAT_EQ(Bike().Transmission().RpmIncreaseMultiplier, 2.5f);
    Burner.Stop();
    RunSeconds(0.3f);
    EXPECT_NEAR(Nitro.PowerMultiplier().Value(), 0.75f, 0.1f);
    engine.Dispose();

    WriteAsset("settings/Sudden.json", R"({ "Type": "NitroRuntimeSettings",
        "NitroAccelerationBySpeedCurve": [[0, 1]], "NitroPowerByTimeCurve": [[0, 0], [1, 1]] })");
    const NitroAccelerationController sudden(Nitro, &TheRide.Player(),
                                             Catalogue::Get<NitroRuntimeSettings>("settings/Sudden"));
    Burner.Start();
    RunFrames();
    EXPECT_EQ(Nitro.PowerMultiplier().Value(), 1.5f);
    EXPECT_EQ(CameraFOVSettings().NitroFieldOfViewAfter(0), 60);
}

TEST_F(NitroTest, PushesABikeInSlowMotionToo)
{
    const NitroAirController air(Nitro, &TheRide.Player(), 0.2f);
    Bike().ResetState({0, 200, 0}, {});
    RunFrames(3);
    Bike().Rigidbody().SetVelocity({0, 0, 20});
    RunSeconds(1);
    Nitro.SetPowerMultiplier(1);
    RunSeconds(1);
    EXPECT_NEAR(Bike().Velocity().Z, 11, 0.1f);
}

TEST_F(NitroTest, RefillsRoundToEvenAndStopAtTheBrim)
{
    const NitroRefillController refill(Nitro, *Data);
    Fill(0);
    refill.OnStuntResult(37, std::vector<std::string>{"a", "a"});
    EXPECT_EQ(Fuel(), 22);
    refill.OnDangerousDriving(900);
    EXPECT_EQ(Fuel(), 100);
    refill.OnBikeDeliveryFinished();
    EXPECT_EQ(Fuel(), 30);
}
}
}
