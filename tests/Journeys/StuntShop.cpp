/*
 * Visits the stunt shop from the road, from the garage and as a lone reward window, and judges the
 * stunts by the pose of the rider's bones. The handstand serves as the sample, since IsUpsideDown
 * can recognise it both on the demo figure and on the player's own character. Money and reported
 * events show which purchases have counted, and the main camera shows that the shop gives the view
 * back when it closes.
 */
#include "Analytics/AnalyticsTest.h"
#include "Client/CameraSystem/WorldCamera.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/UI/Garage/Stunts/GarageStuntDemoWindow.h"
#include "Client/UI/Garage/Stunts/StuntDemoAnimation.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Rendering/Camera.h"
#include "Journeys/Fixture/Journey.h"
#include "Shared/User/Diff.h"

using namespace Game;
using testing::IsEmpty;

namespace
{
class StuntsShop : public Testing::Journey
{
protected:
    static const WorldServices& Systems() { return Services(); }

    /// Whether the feet are above the shoulders, of the rider below that object.
    static bool IsUpsideDown(const Component& root)
    {
        // Finds a joint by its exact name. A missing one throws, because a plain false would let
        // the tests for an upright rider pass with no rider there.
        const auto heightOf = [&](std::string_view joint) {
            for (const Ref<Transform>& bone : root.GetSceneObject().FindAllBelow<Transform>())
                if (bone->GetSceneObject().Name() == joint)
                    return bone->Position().Y;
            throw std::runtime_error("no rider is there");
        };
        return heightOf("RightShin") > heightOf("Head");
    }
};

TEST_F(StuntsShop, AStuntIsWatchedBoughtPutOnAButtonAndPerformedForNitro)
{
    Start({.Hard = 110, .Bikes = {1, 2}});
    Play("put at StuntJump/Approach; click StuntCheckSequenceWindow/Change; wait GarageStuntWindow");
    Play("expect no Speedometer; expect StuntTile/Hint; shot shop.png");
    Play("click 'Handstand'; click Watch; pass 0.7; shot watch.png");
    EXPECT_TRUE(IsUpsideDown(The<StuntDemoAnimation>()));
    // While the demo plays, the button offers Stop, so the return of Watch means that the stunt
    // has ended.
    Play("wait Watch; pass 0.2");
    EXPECT_FALSE(IsUpsideDown(The<StuntDemoAnimation>()));

    Play("click Actions/Buy; click Slot2; click Actions/Equip; wait Actions/Equipped; shot equipped.png");
    Play("click Slot1; wait 'Already on button 2'");
    // The handstand costs 100 of the 110. Buying and equipping report one event each, hence two.
    EXPECT_EQ(StoredMoney("hard"), 10);
    EXPECT_EQ(Testing::ReportedEvents("garage").size(), 2);

    Play("tap Escape; wait no GarageStuntWindow; click StuntCheckSequenceWindow/CloseButton; wait Speedometer");
    EXPECT_EQ(Camera::Main(), The<WorldCamera>().GetCamera().Get());
    // With an empty tank, the fuel found after the landing has been earned by the stunt.
    Systems().Riding.Nitro.SetFuelAmount(0);
    const auto isInJump = [] { return Systems().Stunts.System->StuntsAvailable().Value(); };
    Play("press Up");
    WaitUntil("the jump has begun", isInJump);
    Play("release Up; press StuntTwo; pass 1; shot performed.png; release StuntTwo");
    EXPECT_TRUE(IsUpsideDown(*Systems().Riding.LocalPlayer->Character().Value()));
    WaitUntil("the jump has ended", [&] { return !isInJump(); });
    EXPECT_GT(Systems().Riding.Nitro.CurrentFuel().Value(), 50);

    // Another bike comes with another rider.
    Play("tap G; click Return; click 'Bikes'; click 'Courier'; click Choose; wait Panel/InUse; tap Escape; ride out; "
         "put at StuntJump/Approach; click StuntCheckSequenceWindow/CloseButton; wait Speedometer; press Up");
    WaitUntil("the next jump has begun", isInJump);
    Play("release Up; press StuntTwo; pass 1; release StuntTwo");
    EXPECT_TRUE(IsUpsideDown(*Systems().Riding.LocalPlayer->Character().Value()));
}

TEST_F(StuntsShop, ShortMoneyLeadsToTheBankAndARefusalCountsAsNothing)
{
    StartInGarage({.Soft = 0, .Likes = 0});
    // The camera itself is remembered, as closing the shop must bring back this very one and not
    // just a similar view.
    const Camera* const inTheRoom = Camera::Main();
    Play("click Stunts/Button; wait GarageStuntWindow; expect no StuntTile/Hint; shot garage.png");
    Play("click 'Swallow'; click Actions/Refill; wait BankMiningWindow; tap Escape; wait no BankMiningWindow");
    // Each fault refuses one call. The first purchase fails and reports nothing, the second
    // succeeds, and then the equipping fails, so a single event is left.
    for (const char* call : {"buyStunt", "equipStunt"})
        Realm().Meta().AddFault({.What = LocalRealm::Fault::Kind::Refuse, .CallName = call, .Text = "ERR_NOT_FOUND"});

    Play("click 'No-footer'; click Actions/Buy; wait NotificationWindow");
    EXPECT_THAT(Testing::ReportedEvents("garage"), IsEmpty());
    Play("wait no NotificationWindow; click Actions/Buy; click Actions/Equip; wait NotificationWindow/'*could not be "
         "put*'");
    EXPECT_EQ(Testing::ReportedEvents("garage").size(), 1);
    Play("click GarageStuntWindow/CloseButton; wait GarageMainWindow; pass 0.5; shot "
         "back.png");
    EXPECT_EQ(Camera::Main(), inTheRoom);
}

TEST_F(StuntsShop, ARewardIsShownOnItsOwnAndCanBeStopped)
{
    Start();
    // The window is opened without the shop around it and is handed the demo figure that it has to
    // move.
    Client().WindowManager->Show<GarageStuntDemoWindow>({3, "handstand", &The<StuntDemoAnimation>()});
    Play("click Watch; pass 0.5; shot reward.png");
    EXPECT_TRUE(IsUpsideDown(The<StuntDemoAnimation>()));
    Play("click Stop; pass 0.35");
    EXPECT_FALSE(IsUpsideDown(The<StuntDemoAnimation>()));
    Play("click Watch; pass 0.5"); // and the world ends in the middle of it
}
}
