/*
 * Steps the engine-pitch helpers by hand and compares each output with worked numbers, then rides
 * a simulated bike and asks which clips are playing. The first two tests need no scene. The others
 * share a fixture that adds the sound system before the test body runs, so sounds started later
 * can be found below its scene object.
 */
#include "Client/Audio/SoundTest.h"
#include "Client/Bike/BikeTest.h"
#include "Client/Player/Bike/Sounds/BikeCollisionSound.h"
#include "Client/Player/Bike/Sounds/BikeEngineSound.h"
#include "Engine/Audio/AudioSource.h"

using namespace Game;

namespace
{
struct BikeSounds : Testing::BikeTest
{
    bool IsHeard(const std::string& address) const
    {
        return std::ranges::any_of(System.GetSceneObject().FindAllBelow<AudioSource>(), [&](Ref<AudioSource> source) {
            return source->IsPlaying() && source->Clip() == Catalogue::Get<AudioClip>(address);
        });
    }

    AudioSystem& System = Testing::AddAudioSystem();
};

TEST(RpmRatio, RisesNoFasterThanItMayAndEasesInWhereItTurns)
{
    const Curve half = Curve::Constant(0, 1, 0.5f);
    // One filter takes the pairs in order, so each result builds on the last. A rise is capped at
    // 0.25 a step, so 1 gives 0.25 from rest and NAN gives 0.5 + 0.25. A fall is followed at once,
    // but the turn back up is halved: 0.4 + 0.05 * 0.5 = 0.425.
    const std::pair<float, float> givenAndHeard[] = {{1, 0.25f},   {0.5f, 0.5f}, {0.4f, 0.4f}, {0.45f, 0.425f},
                                                     {0.5f, 0.5f}, {NAN, 0.75f}, {-1, 0}};
    RpmRatioFilter filter;
    for (const auto& [given, heard] : givenAndHeard)
        EXPECT_FLOAT_EQ(filter.Step(given, 0.25f, 0.02f, half), heard) << given;
}

TEST(GearPitch, GoesThroughItsStagesAndSustainsUntilItIsReleased)
{
    const auto level = [](float pitch) { return Curve::Constant(0, 1, pitch); };
    // Each stage has its own digit, so the string traces the stages. At 0.11 s a tick, 0.2 s of
    // attack fills two ticks, 0.3 s of decay three and 0.1 s of release one.
    const ADSRSettings settings{level(1), 0.2f, level(2), 0.3f, 3, level(4), 0.1f};
    PitchEnvelope envelope;
    std::string heard;
    for (int tick = 0; tick < 10; ++tick)
    {
        // Attack is repeated while the gear is held and must not restart the envelope.
        tick < 8 ? envelope.Attack() : tick == 8 ? envelope.Release() : void();
        envelope.Advance(settings, 0.11f);
        heard += std::to_string(static_cast<int>(envelope.Pitch(settings).value_or(0)));
    }
    EXPECT_EQ(heard, "1122233340");
}

TEST_F(BikeSounds, TheTyresAreHeardAgainAfterAJumpAndNotAfterTheBikeIsPutAway)
{
    BikePhysics& bike = AddBike();
    auto& sound = Instantiate(*Catalogue::Get<BikeCollisionSound>("templates/bikes/effects/Sounds"),
                              {.Parent = &bike.Rigidbody().GetSceneObject()});
    sound.Init({&bike});
    Ride(bike, Throttle, 1);
    EXPECT_TRUE(IsHeard("sounds/bike/RollRoad"));
    bike.Rigidbody().SetPose(bike.Rigidbody().Position() + Vector3::Up * 2, {});
    RunSeconds(0.2f);
    EXPECT_FALSE(IsHeard("sounds/bike/RollRoad"));
    ASSERT_TRUE(RunUntil([&] { return bike.IsAnyWheelGrounded().Value(); }, FrameSeconds));
    EXPECT_TRUE(IsHeard("sounds/bike/Landing1") || IsHeard("sounds/bike/Landing2"));
    EXPECT_TRUE(IsHeard("sounds/bike/RollRoad"));
    sound.Dispose();
    EXPECT_FALSE(IsHeard("sounds/bike/RollRoad"));
}

TEST_F(BikeSounds, ATriggersSoundPlaysWhileTheBikeIsInside)
{
    // The sphere reaches from z = 15 to 25, so of the three positions below only 20 is inside.
    WriteAsset("Cafe.json", R"({"Position": [0, 0, 20], "Components": [
        {"Type": "SphereCollider", "Radius": 5, "IsTrigger": true}, {"Type": "BikeColliderDetector"},
        {"Type": "TriggerAudioEmitter", "BikeColliderDetector": ".", "Clips": ["sounds/city/Hum"]}]})");
    Instantiate(*Catalogue::Get<SceneObject>("Cafe"));
    BikePhysics& bike = AddBike();
    for (const float z : {0, 20, 40})
    {
        bike.ResetState({0, 0, z}, {});
        RunFrames(3);
        EXPECT_EQ(IsHeard("sounds/city/Hum"), z == 20) << z;
    }
}
}
