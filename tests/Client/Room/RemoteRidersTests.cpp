#include "Client/Room/OwnRiderSender.h"
#include "Client/Room/RemoteRiderView.h"
#include "Client/Room/RemoteRiders.h"
#include "Engine/Canvas/Label.h"
#include "RealtimeNetwork/RoomTest.h"
#include "Support/Matchers.h"

using namespace Game;

namespace
{
using RiderViews = Testing::RoomTest;

TEST_F(RiderViews, FollowAPlayerFromItsFirstPoseToItsLeaving)
{
    RealtimeClient& a = Join();
    RealtimeClient& b = Join();
    Seen(b, a);
    RemoteRiders& riders = Instantiate(*Catalogue::Get<RemoteRiders>("templates/room/RemoteRiders"));
    riders.Init({.Client = &b});
    RunFrames();
    ASSERT_EQ(riders.Views().Count(), 1);
    const Ref<RemoteRiderView> view = riders.Views().At(a.Id());
    EXPECT_FALSE(view->IsShown());

    SceneObject& bike = SceneObject::Create("Bike");
    bike.GetTransform().SetPosition({3, 0, 4});
    bike.AddComponent<OwnRiderSender>().Init({.Client = &a, .Rider = &bike.GetTransform(), .Name = "<b>Ada"});
    ASSERT_TRUE(RunUntil([&] { return view->IsShown(); }, FrameSeconds));
    EXPECT_THAT(view->GetTransform().Position(), Testing::IsNear(Vector3{3, 0, 4}));
    EXPECT_EQ(view->GetSceneObject().FindBelow<Label>()->ShownText(), "<b>Ada");

    a.Dispose();
    EXPECT_TRUE(RunUntil([&] { return !view; }));
}
}
