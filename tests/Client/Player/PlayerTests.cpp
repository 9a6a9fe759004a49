/*
 * These tests follow the local player's bike and character from preset to disposal: loading,
 * failure, replacement, pooling, upgrades, the lobby display and crashes. Most activate the player
 * or a factory, let frames pass while the creation finishes, and then look at what exists. Skins
 * and bikes go back to a pool, so several tests compare addresses to see whether an object is
 * reused or shared.
 */
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/BikePreset.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Client/Player/LobbyBikeSpawner.h"
#include "Client/Player/PlayerTest.h"
#include "Client/Player/PresetProvider.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Scene.h"
#include "RealtimeNetwork/RoomTest.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Support/Matchers.h"

#include <set>

namespace Testing
{
namespace
{
using namespace Game;

TEST_F(PlayerTest, APresetIsLoadedOnceForAllAndNamesTheTemplatesOfTheCatalogue)
{
    EXPECT_FALSE(PresetProvider::GetBikePreset(*GameData, 999).Result());

    // Both requests are made before either finishes. Cancelling one must leave the load running
    // for the other.
    const auto cancelled = PresetProvider::GetBikePreset(*GameData, 1);
    const auto awaited = PresetProvider::GetBikePreset(*GameData, 1);
    cancelled.Cancel();
    const Ref<BikePreset> preset = Await(awaited);
    Catalogue::ReleaseUnused();
    // Result is read without waiting: the preset is still held here, so releasing the unused ones
    // must not drop it or cause a second load.
    EXPECT_EQ(PresetProvider::GetBikePreset(*GameData, 1).Result(), preset);
    EXPECT_EQ(preset->BikeTemplate(), Catalogue::Get<PlayerBike>("templates/bikes/Courier"));
}

TEST_F(PlayerTest, AFailedCreationBlocksNoLaterOneAndACancelledOneMakesNothing)
{
    // Switching off in the same frame cancels the creation under way, and the three frames would
    // let a bike appear if it went on.
    Own.SetActive(true);
    Own.SetActive(false);
    RunFrames(3);
    EXPECT_FALSE(Own.Bike().Value());

    // The file is valid JSON but names another type, so the creation of bike 2 fails while
    // loading. It must be reported once and leave the player able to ride bike 1.
    WriteAsset("bikes/Wasp.json", R"({"Type": "IconPreset"})");
    ASSERT_TRUE(Await(Me().Bikes().EquipBike(2)).Succeeded());
    Own.SetActive(true);
    RunFrames(3);
    EXPECT_FALSE(Own.Bike().Value());
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("bikes/Wasp")));

    ASSERT_TRUE(Await(Me().Bikes().EquipBike(1)).Succeeded());
    EXPECT_EQ(Ride().Id(), 1);
}

TEST_F(PlayerTest, SubscribersStayWhileTheBikeIsReplacedAndAResetWaitsForOne)
{
    std::vector<std::string> heard;
    std::ignore = Own.Respawned().Subscribe([&](const std::string& reason) { heard.push_back(reason); });
    // SkipCurrent leaves out the value held at subscription, so the list holds changes alone.
    std::ignore = Own.IsCrashed().SkipCurrent().Subscribe([&](bool is) { heard.push_back(is ? "down" : "up"); });
    // No bike exists yet. The reset is kept until one is ready, which is why "early" is heard
    // first and the bike appears at this place.
    Own.Reset({5, 0, 7}, {}, "early");
    PlayerBike& first = Ride();
    EXPECT_THAT(Own.WorldPosition(), IsNear(Vector3{5, 0, 7}, 0.1f));

    first.Physics().CrushBike();
    const Ref<PlayerCharacterSkin> fallen = Own.Character().Value()->View().Skin().Value();
    EXPECT_TRUE(fallen->IsRagdoll());
    Own.SetActive(false);
    // A second switch-off must change nothing: the position stays and no further event is heard.
    Own.SetActive(false);
    EXPECT_THAT(Own.WorldPosition(), IsNear(Vector3{5, 0, 7}, 0.1f));

    ASSERT_TRUE(Await(Me().Bikes().EquipBike(2)).Succeeded());
    Ride().Physics().CrushBike();
    Own.Reset({}, {}, "late");
    // The subscriptions were made before the first bike and still hear the second. The last reset
    // lifts the crash before it announces itself, so "up" precedes "late".
    EXPECT_THAT(heard, testing::ElementsAre("early", "down", "up", "down", "up", "late"));
    EXPECT_EQ(Own.Character().Value()->View().Skin().Value(), fallen) << "from the pool";
    // A pooled skin comes back as it was left unless it is restored, so the ragdoll must be off
    // again.
    EXPECT_FALSE(fallen->IsRagdoll());

    ASSERT_TRUE(Await(Me().Bikes().EquipBike(1)).Succeeded());
    EXPECT_EQ(&Ride(), &first) << "from the pool";
    EXPECT_FALSE(Own.IsCrashed().Value());
}

TEST_F(PlayerTest, EachNewNetworkPlayerIsToldTheCargoAndTheStunts)
{
    using enum DeliveryMissionPackageTypes;
    StuntsAskedFor stunts;
    Factories.StuntClipSource = &stunts;
    Ride();
    // The stunts are wired before any room exists, so the room can learn of them only when
    // SetNetworkData is called.
    Await(FirstValue(Own.WireStunts({{1, "swallow"}})));
    Cargo.Own.SetValue(Food);

    // Each round makes a new client. In the second, Box was set before the room was given, so it
    // must be passed on at once and not just at the next change.
    for (const auto& [carried, next] : {std::pair(Food, Box), {Box, Unknown}})
    {
        NetworkPlayer& room = RoomTest::Own(MakeRealtimeClient());
        Own.SetNetworkData(room);
        EXPECT_EQ(room.SyncStunt().EquippedStunt().At(1), "swallow");
        EXPECT_EQ(room.SyncPlayerCargo().PackageType(), carried);
        Cargo.Own.SetValue(next);
        EXPECT_EQ(room.SyncPlayerCargo().PackageType(), next);
    }
}

TEST_F(PlayerTest, AnUpgradeReachesTheBikeThatIsRidden)
{
    BikePhysics& bike = Ride().Physics();
    // Bike 1 has its engine at level 2. Both sums expected in this test fit 30 for each level: 450
    // + 2 * 30 here and 450 + 5 * 30 below.
    EXPECT_EQ(bike.Settings().RpmIncreasePerSecond, 450 + 60);
    EXPECT_EQ(bike.Settings().WheelRpmBrakeDecreasePerSecond, 400);
    // The reset gives both measurements the same start, so the angles differ by the upgrade alone.
    const auto fullSteering = [&] {
        Own.Reset({}, {}, "");
        bike.SetInput({.DriveAxes = {1, 0}});
        RunSeconds(1.5f);
        return bike.SteerAngle();
    };
    const float before = fullSteering();

    SetSection("bikes", R"({"equippedBikeId": 1, "availableBikes": [{"id": 1}], "slots": [
        {"bikeId": 1, "slotCode": "suspension", "level": 5}]})");
    EXPECT_GT(fullSteering(), before + 0.1f);

    // Read after the section was replaced, so it is the value without the engine slot. Clearing
    // the emulated slots must return to it, not to the 510 of the start.
    const int bought = bike.Settings().RpmIncreasePerSecond;
    Me().Bikes().EmulatedSlots().SetValue({{std::make_shared<UserBikes::BikeSlot>(1, "engine", 5)}});
    EXPECT_EQ(bike.Settings().RpmIncreasePerSecond, 450 + 150);
    Me().Bikes().EmulatedSlots().SetValue(std::nullopt);
    EXPECT_EQ(bike.Settings().RpmIncreasePerSecond, bought);
}

TEST_F(PlayerTest, OnlyTheLatestBikeIsPutOnShowAndNoneIsLeftBehind)
{
    Transform& stage = SceneObject::Create("Stage").GetTransform();
    // Far above the ground, a bike left to the physics would fall away from the stage and fail the
    // distance check below.
    stage.SetPosition({3, 600, 0});
    LobbyBikeSpawner spawner;
    spawner.Init({.Factories = &Factories, .Player = &Own, .Anchor = &stage, .HasRider = true});
    // The second request comes before the first can finish, so the first must yield no bike.
    spawner.Spawn(1);
    spawner.Spawn(2);
    Await(PresetProvider::GetBikePreset(*GameData, 1));
    Await(PresetProvider::GetBikePreset(*GameData, 2));
    // Turned after the requests were made: the skin must face the way the stage faces now, and a
    // quarter turn about Y takes forward to right.
    stage.SetRotation(Quaternion::FromEuler(0, 90, 0));
    RunFrames(10);
    ASSERT_THAT(Scene::FindAllAnywhere<PlayerBike>(), testing::SizeIs(1));
    EXPECT_EQ(spawner.Bike().Value()->Id(), 2);
    EXPECT_TRUE(spawner.Rider()->View().IsShowing());
    EXPECT_LT(Distance(spawner.Skin()->GetTransform().Position(), stage.Position()), 0.001f);
    EXPECT_LT(Distance(spawner.Skin()->GetTransform().Forward(), Vector3::Right), 0.001f);

    // Disposed with a creation still pending, which must not deliver a bike afterwards.
    spawner.Spawn(1);
    spawner.Dispose();
    RunFrames(3);
    EXPECT_THAT(Scene::FindAllAnywhere<PlayerBike>(), testing::IsEmpty());
}

TEST_F(PlayerTest, NoSkinServesTwoViewsHoweverTheyAreHiddenShownAndDisposed)
{
    const auto onShow = [&] {
        return Await(Factories.BikeFactory().Create(
            {{.BikeID = 1, .NetworkType = NetworkType::Garage}, Factories.BikeViewSkinFactory()}));
    };
    // The hidden view runs through all four bikes while the replaced one runs through the first
    // three, as round * 7 % 3 equals round % 3. The pairs therefore keep shifting: round 4 hides
    // bike 0 and replaces bike 1.
    std::vector<Ref<PlayerBike>> bikes{onShow(), onShow(), onShow(), onShow()};
    std::set<PlayerBikeSkin*> everUsed;
    for (int round = 0; round < 100; ++round)
    {
        PlayerBikeView& hidden = bikes[round % 4]->View();
        hidden.HideVisual();
        bikes[(round + 1) % 4]->View().ShowVisual();
        hidden.ShowVisual();
        bikes[round * 7 % 3]->Dispose();
        bikes[round * 7 % 3] = onShow();

        std::set<PlayerBikeSkin*> shown;
        for (const Ref<PlayerBike>& bike : bikes)
        {
            PlayerBikeSkin& skin = *bike->BikeSkin().Value();
            // The insertion fails if an earlier bike in this round already had the skin.
            ASSERT_TRUE(shown.insert(&skin).second) << round;
            ASSERT_TRUE(skin.IsShowing() && skin.GetSceneObject().IsBelow(bike->GetSceneObject())) << round;
        }
        everUsed.merge(shown);
    }
    // Four skins are on show at a time, so the limit leaves one spare over 100 rounds. More would
    // mean that skins are made anew instead of reused.
    EXPECT_LE(everUsed.size(), 5);
    for (const Ref<PlayerBike>& bike : bikes)
        bike->Dispose();
}

TEST_F(PlayerTest, AViewAsksForOneSkinAtATimeAndTakesNoneThatComesTooLate)
{
    struct SlowFactory final : Object, IPlayerViewSkinFactory<BikeKind>
    {
        // The parameters are taken by value, so the coroutine still has them after the delay.
        Task<Ref<PlayerBikeSkin>> CreatePlayerViewSkin(PlayerObjectParams owner, PlayerBikeSkinParams params) override
        {
            ++Asked;
            // A request cancelled during this second is counted in Asked but not in Made.
            co_await Delay(1);
            ++Made;
            const auto creation = Real->CreatePlayerViewSkin(owner, params);
            const Ref<PlayerBikeSkin> skin = co_await creation;
            co_return skin;
        }
        void DisposeView(PlayerBikeSkin& skin) override { Real->DisposeView(skin); }

        Ref<IPlayerViewSkinFactory<BikeKind>> Real;
        int Asked = 0;
        int Made = 0;
    } slow;
    slow.Real = Factories.BikeViewSkinFactory();
    const auto create = [&] { return Await(Factories.BikeFactory().Create({{.BikeID = 1, .Player = &Own}, &slow})); };

    const Ref<PlayerBike> early = create();
    RunSeconds(0.5f);
    // Half a second in, the first skin is still to come. Disposing now ends that request, so of
    // the two asked for only the second is made.
    early->Dispose();
    const Ref<PlayerBike> patient = create();
    RunSeconds(2);
    EXPECT_TRUE(patient->View().IsShowing());
    EXPECT_EQ(slow.Asked, 2);
    EXPECT_EQ(slow.Made, 1);
    // The view may still hand its skin back through slow, so the bike goes before slow leaves the
    // scope.
    patient->Dispose();
}

TEST(CrashImpulse, ThrowsOverAnObstacleAndAlongARoof)
{
    const auto hit = [](Vector3 normal, Vector3 relativeVelocity) {
        Contact contact{.RelativeVelocity = relativeVelocity, .PointCount = 1};
        contact.PointStorage[0].Normal = normal;
        return PlayerCharacter::CrashImpulse(contact, {}, Vector3::Up);
    };
    // The relative velocity points against the travel, so -10 along Z throws the rider 10
    // forwards, with 5 upwards to clear the obstacle.
    EXPECT_THAT(hit({0, 0, -1}, {0, 0, -10}), IsNear(Vector3{0, 5, 10}));
    // The speed is again 10, from 6 and 8, but the normal points down: the 8 along the roof is
    // kept and the rider is not thrown up into it.
    EXPECT_THAT(hit({0, -1, 0}, {0, -6, -8}), IsNear(Vector3{0, -1, 8}));
    // A contact without points still gives a plain upward push.
    EXPECT_THAT(PlayerCharacter::CrashImpulse({}, {}, Vector3::Up), IsNear(Vector3{0, 4, 0}));
}
}
}
