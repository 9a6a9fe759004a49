/*
 * The tests cover what a room shows besides bikes: a view for each other player, the names above
 * them and the chat. Clients join a simulated room, change their own state, and the views of
 * another client are watched until they follow. Views come from a pool, so one that has served a
 * player who left is checked for traces of that player.
 */
#include "Client/Room/RemoteRiderView.h"
#include "Client/Room/RemoteRiders.h"
#include "Client/Room/RoomChat.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Input/Input.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Camera.h"
#include "RealtimeNetwork/RoomTest.h"
#include "Runtime/TemplatePool.h"
#include "Support/Matchers.h"

using namespace Game;

namespace
{
using RoomViews = Testing::RoomTest;

TEST_F(RoomViews, ARiderFollowsAPlayerFromItsFirstPoseToItsLeaving)
{
    RealtimeClient& a = Join();
    RealtimeClient& b = Join();
    Seen(b, a);
    RemoteRiders& riders = Instantiate(*Catalogue::Get<RemoteRiders>("templates/room/RemoteRiders"));
    TemplatePool& pool = SceneObject::Create("Pool").AddComponent<TemplatePool>();
    riders.Init({.Client = &b, .Pool = &pool});
    RunFrames();
    ASSERT_EQ(riders.Views().Count(), 1);
    const Ref<RemoteRiderView> view = riders.Views().At(a.Id());
    // The view exists as soon as the player does, but stays hidden until there is something to
    // show.
    EXPECT_FALSE(view->IsShown());

    SceneObject& road = SceneObject::Create("Road");
    road.SetLayer(Layers::Named("Road"));
    road.AddComponent<BoxCollider>(Vector3{20, 1, 20}, Vector3{0, -0.5f, 0});
    Own(a).GetTransform().SetPosition({3, -0.1f, 4});
    Own(a).PlayerCustomization().CustomizationParams().UpdateParams(1, 0, 0, 0, 0, "<b>Ada");
    Own(a).SyncActiveState().SetInCityState();
    ASSERT_TRUE(RunUntil([&] { return view->IsShown(); }, FrameSeconds));
    EXPECT_THAT(view->GetTransform().Position(), Testing::IsNear(Vector3{3, 0, 4})) << "on the road";
    // The name is shown letter for letter, so a tag typed into it does not become formatting.
    EXPECT_EQ(view->GetSceneObject().FindBelow<Label>()->ShownText(), "<b>Ada");

    a.Dispose();
    ASSERT_TRUE(RunUntil([&] { return riders.Views().IsEmpty(); }));
    EXPECT_FALSE(view->GetSceneObject().IsActive());

    // The next player gets that view, and does not appear where the last one was.
    bool wasShownAtOnce = true;
    // Looks at the moment of creation, before the new player has sent a pose. A view still shown
    // then would stand where the last player left.
    std::ignore = b.OnPlayerCreated().First().Subscribe([&] { wasShownAtOnce = view->IsShown(); });
    RealtimeClient& c = Join();
    Seen(b, c);
    EXPECT_EQ(riders.Views().At(c.Id()), view);
    EXPECT_FALSE(wasShownAtOnce);
}

TEST_F(RoomViews, ANameGivesWayToANearerOneInFrontOfIt)
{
    RealtimeClient& viewer = Join();
    SceneObject::Create("Camera").AddComponent<Camera>().GetTransform().SetPosition({0, 2, 0});
    RemoteRiders& riders = Instantiate(*Catalogue::Get<RemoteRiders>("templates/room/RemoteRiders"));
    riders.Init({.Client = &viewer, .Pool = &SceneObject::Create("Pool").AddComponent<TemplatePool>()});
    // Waits until the name is fully opaque before returning, so a later alpha of 0 comes from the
    // rider added afterwards.
    const auto nameOfARiderAt = [&](Vector3 position) {
        RealtimeClient& rider = Join();
        Own(rider).GetTransform().SetPosition(position);
        Own(rider).PlayerCustomization().CustomizationParams().UpdateUsername("Ada");
        Own(rider).SyncActiveState().SetInCityState();
        Seen(viewer, rider);
        const Ref<RemoteRiderView> view = riders.Views().At(rider.Id());
        // The view may still be hidden at this point, and a search limited to active objects could
        // miss its group.
        const Ref<CanvasGroup> name = view->GetSceneObject().FindBelow<CanvasGroup>(Inactive::Include);
        EXPECT_TRUE(RunUntil([&] { return view->IsShown() && name->Alpha() == 1; }, FrameSeconds));
        return name;
    };

    const Ref<CanvasGroup> far = nameOfARiderAt({0, 0, 40});
    const Ref<CanvasGroup> aside = nameOfARiderAt({15, 0, 40});
    // From the camera, this rider stands in line with the one at 40, while the other is 15 to the
    // side and must keep its name. The wait inside also shows that the nearer name itself stays
    // visible.
    nameOfARiderAt({0, 0, 20});
    EXPECT_TRUE(RunUntil([&] { return far->Alpha() == 0; }, FrameSeconds));
    EXPECT_EQ(aside->Alpha(), 1);
}

TEST_F(RoomViews, ALineIsTypedBetweenTwoEntersAndShownPlain)
{
    RealtimeClient& a = Join();
    Own(a).PlayerCustomization().CustomizationParams().UpdateUsername("Ada");
    RoomChat& chat = Instantiate(*Catalogue::Get<RoomChat>("templates/room/Chat"));
    chat.Init({.Client = &a});

    // The first Enter opens the line and the second sends it and gives the keys back. The frames
    // between let the chat act on each tap.
    Input::Send::Tap(Key::Enter);
    RunFrames(2);
    EXPECT_TRUE(Input::IsEnteringText());
    Input::Send::Text("<b>hi");
    Input::Send::Tap(Key::Enter);
    RunFrames(2);
    EXPECT_FALSE(Input::IsEnteringText()) << "the keys ride again";

    const Label& lines = *chat.GetSceneObject().FindAllBelow<Label>().at(1);
    // Only the end is compared, so text may stand before the name. The tag must appear as typed.
    EXPECT_TRUE(RunUntil([&] { return lines.ShownText().ends_with("Ada: <b>hi"); }));
}
}
