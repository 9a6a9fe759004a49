/*
 * Here one client sends a player's state to a room and a remote player on another client shows it.
 * Each test changes the sender's synced parts, calls Hear or SendLook to let the messages arrive
 * and time pass, and inspects the bike, skins or cargo of the remote player. The fixture's
 * constructor returns once that player is ready, so the tests begin with a visible bike on a road.
 */
#include "Client/City/CitySpacialMap.h"
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Bike/Skin/AnimatorParameters.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/Bike/Skin/BikeFlagView.h"
#include "Client/Player/Bike/Skin/EmoticonMesh.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Client/Player/PlayerFactories.h"
#include "Client/Player/PlayerStandIns.h"
#include "Client/Player/RemotePlayer.h"
#include "Engine/Physics/Collider.h"
#include "RealtimeNetwork/RoomTest.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserEmoticons.h"
#include "Support/Matchers.h"
#include "WebContent/TestContent.h"

namespace Testing
{
namespace
{
using namespace Game;
using enum DeliveryMissionPackageTypes;

/// `Other` shows what `Sender` tells the room. At first it stands on a road, on the first bike.
class RemotePlayerTest : public RoomTest
{
public:
    RemotePlayerTest()
    {
        SceneObject& road = SceneObject::Create("Road");
        road.SetLayer(Layers::Named("Road"));
        road.AddComponent<BoxCollider>(Vector3{20, 1, 20}, Vector3{0, -0.5f, 0});
        Other.SetNetworkData(Seen(Viewer, Sender));
        // Below the road's surface at height 0, so that a test can tell whether the shown player
        // is lifted onto it.
        Own(Sender).GetTransform().SetPosition({3, -0.4f, 4});
        Own(Sender).SyncActiveState().SetInCityState();
        SendLook(1);
        EXPECT_TRUE(RunUntil([&] { return Other.CheckIsReady(); }, FrameSeconds));
    }
    ~RemotePlayerTest() override { Other.Dispose(); }

    // Settling comes first, so the seconds that follow are spent on showing state that has already
    // arrived.
    void Hear(float seconds = FrameSeconds)
    {
        Settle(Sender, Viewer);
        RunSeconds(seconds);
    }

    // The look also carries along whatever else was set on the sender before it, since it ends
    // with Hear.
    void SendLook(int bikeId, int flagId = 0)
    {
        Own(Sender).PlayerCustomization().CustomizationParams().UpdateParams(bikeId, 0, 0, 0, flagId, "Ada");
        Hear(0.1f);
    }

    // Looked up at each call because a new look can replace the bike. There must be a bike: after
    // an unknown id there is none.
    PlayerBike& Bike() const { return *Other.Bike().Value(); }
    PlayerBikeSkin& Skin() const { return *Bike().BikeSkin().Value(); }

    RealtimeClient& Viewer = Join();
    RealtimeClient& Sender = Join();
    std::shared_ptr<const Content> GameData = ContentWith("{}");
    Transform& Eye = SceneObject::Create("Eye").GetTransform();
    CitySpacialMap Map;
    CargoOnShow Cargo;
    PlayerFactories Factories{{.Content = GameData.get(), .SpacialMap = &Map, .Camera = &Eye, .CargoSystem = &Cargo},
                              &SceneObject::Create("Pool").AddComponent<TemplatePool>()};
    RemotePlayer Other{&Factories};
};

TEST_F(RemotePlayerTest, ItStandsOnTheRoadAndIsHiddenHalfASecondAfterItHasGoneIntoAGarage)
{
    EXPECT_THAT(Other.WorldPosition(), IsNear(Vector3{3, 0, 4}, 0.01f));
    Own(Sender).SyncActiveState().SetInGarageState();
    EXPECT_TRUE(RunUntil([&] { return Other.UserActiveState().Value() == UserActiveState::InGarage; }));
    // The bike must vanish after the 20th and by the 32nd frame from hearing of the garage, so
    // neither at once nor much later.
    RunFrames(20);
    EXPECT_TRUE(Bike().GetSceneObject().IsActive());
    RunFrames(12);
    EXPECT_FALSE(Bike().GetSceneObject().IsActive());

    SendLook(2);
    EXPECT_FALSE(Bike().GetSceneObject().IsActive()) << "nor is a bike shown that was chosen there";
}

TEST_F(RemotePlayerTest, ItRollsItsWheelsAndComesDownFromAWheelieIntoAStoppie)
{
    // Six seconds let the lean settle. The forward vector has length 1, so the arcsine of its
    // height is the pitch: 0.5 gives 30 degrees. A negative lift angle raises the nose.
    const auto pitchAfter = [&](float liftAngle) {
        Own(Sender).SyncBykePhysicks().UpdateBikePhysics(true, true, 0, 0, liftAngle, {0, 0, 2.775f}, 0);
        Own(Sender).SyncBykePhysicks().Send();
        Hear(6);
        return Math::Degrees(std::asin(Skin().GetTransform().Forward().Y));
    };
    EXPECT_NEAR(pitchAfter(-30), 30, 0.5f);
    EXPECT_NEAR(pitchAfter(20), -20, 0.5f);
    // 2.775 m/s is 9.99 km/h, so the figure shown is cut down to 9 and not rounded to 10.
    EXPECT_EQ(Bike().Physics().RoundedSpeedKilometersPerHour(), 9);
    EXPECT_NEAR(Bike().Physics().FrontWheel().LinearSpeedMetersPerSecond(), 2.775f, 0.01f);
}

TEST_F(RemotePlayerTest, FarFromTheCameraItIsNotAnimatedAndFartherItHasNoSkins)
{
    Own(Sender).SyncPlayerCargo().UpdatePlayerCargo(Box);
    // Distance is set in cells of the map, so the test holds for any cell size. The wait gives the
    // player time to notice that the camera has moved.
    const auto lookFrom = [&](int cells) {
        Eye.SetPosition(Vector3::Right * (Map.Settings().CellSize * cells));
        Hear(3.1f);
    };
    lookFrom(2);
    EXPECT_FALSE(Other.Character().Value()->View().GetBikeAnimationController()->IsActive());
    lookFrom(4);
    EXPECT_FALSE(Bike().View().IsShowing() || Other.Character().Value()->View().IsShowing());
    // The cargo goes with the skins. It must return from the state last heard, as the sender stays
    // silent while the camera moves.
    EXPECT_THAT(Cargo.Shown, testing::IsEmpty());
    lookFrom(1);
    EXPECT_TRUE(Other.Character().Value()->View().GetBikeAnimationController()->IsActive());
    EXPECT_THAT(Cargo.Shown, testing::ElementsAre(Box)) << "though no message has come since";
}

TEST_F(RemotePlayerTest, ItsStuntsAreWiredForEachBikeAndShown)
{
    StuntsAskedFor stunts;
    Factories.StuntClipSource = &stunts;
    Own(Sender).SyncStunt().ChangeEquippedStunt({{1, "swallow"}});
    Hear(0.1f);
    SendLook(2);
    // Once for the bike ridden when the stunts arrived, and once for the new bike, though the
    // stunts were not sent again.
    EXPECT_THAT(stunts.BikeIds, testing::ElementsAre(1, 2));

    Own(Sender).SyncStunt().ShowStunt(2);
    Hear();
    Animator& rider = *Other.Character().Value()->View().GetBikeAnimationController()->GetAnimator();
    EXPECT_EQ(rider.GetInt(AnimatorParameters::StuntID), 2);
}

TEST_F(RemotePlayerTest, WhatTheGameDoesNotKnowCountsAsNone)
{
    // Cargo and flag are first shown with known values, so the checks below prove that they are
    // removed and not merely absent from the start.
    Own(Sender).SyncPlayerCargo().UpdatePlayerCargo(Food);
    SendLook(1, 2);
    EXPECT_TRUE(Skin().Flag()->IsFlown());

    // A value cast to the enum, an icon path in place of an emoticon code and a flag id of 999
    // arrive together. Each must count as none without stopping the others.
    Own(Sender).SyncPlayerCargo().UpdatePlayerCargo(static_cast<DeliveryMissionPackageTypes>(3));
    Own(Sender).SyncEmoticon().ShowEmoticon("icons/Coin");
    SendLook(1, 999);
    EXPECT_THAT(Cargo.Shown, testing::IsEmpty());
    EXPECT_FALSE(Skin().GetEmoticonMesh()->IsShowing());
    EXPECT_FALSE(Skin().Flag()->IsFlown());

    SendLook(999);
    EXPECT_FALSE(Other.Bike().Value());
    // An unknown bike leaves the player without one, but the next known look must bring it back
    // with a working emoticon.
    SendLook(2);
    Own(Sender).SyncEmoticon().ShowEmoticon(std::string(UserEmoticons::Codes[0]));
    Hear(0.1f);
    EXPECT_TRUE(Skin().GetEmoticonMesh()->IsShowing());
}
}
}
