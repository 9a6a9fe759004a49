/*
 * Covers things that appear on their own and leave again: notices, popups that report to
 * analytics, and effects over the world. Tests hold notices by a WindowLease, which turns false
 * once its window has closed, and let time pass with RunSeconds to see which remain. Popups are
 * judged by the events that analytics reports, effects by the children left on their layer.
 */
#include "Analytics/AnalyticsTest.h"
#include "Analytics/AppMetricaAnalytics.h"
#include "Client/InterfaceTest.h"
#include "Client/UI/Effects/EffectViews.h"
#include "Client/UI/Notices/NotificationView.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Windows/AnalyticsWindow.h"
#include "Engine/Rendering/Camera.h"

using namespace Game;

namespace
{
using Notices = Testing::InterfaceTest;

TEST_F(Notices, StandBelowEachOtherAndGoThreeSecondsAfterTheirOwnCall)
{
    const WindowLease<> first = GetNotificationWindow()->ErrorNotifier("common_cancel");
    RunSeconds(1);
    const WindowLease<> second = GetNotificationWindow()->InfoNotifierWithTime("Wait", 90);
    const auto placeOf = [](const WindowLease<>& notice) {
        return At<UiRect>(*notice.Get(), "Safe/Place/Row").WorldRect();
    };
    // Y grows downwards, so the later notice stands lower.
    EXPECT_LT(placeOf(first).Max().Y, placeOf(second).Min().Y);

    RunSeconds(2.4f);
    EXPECT_FALSE(first);
    ASSERT_TRUE(second);
    // 90 seconds less 2.4 leave 87.6, which is rounded up to 88. The first notice is 3.4 seconds
    // old by now and gone.
    EXPECT_EQ(At<Label>(*second.Get(), "Safe/Place/Row/InfoWithTime/Time").ShownText(), "1min 28s");
    RunSeconds(1);
    // The countdown would run on for over a minute, but the notice still closes three seconds
    // after its call.
    EXPECT_FALSE(second);

    // The object is used again, and shows nothing of the kind before.
    const WindowLease<> third = GetNotificationWindow()->RedesignSmallNotifier("Saved {0}", {"<b>"});
    EXPECT_EQ(third->GetSceneObject().FindBelow<Label>()->ShownText(), "Saved <b>");
}

TEST_F(Notices, OneThatSaysTheSameTakesThePlaceOfTheOther)
{
    const WindowLease<> first = GetNotificationWindow()->InfoNotifier("common_cancel");
    const WindowLease<> other = GetNotificationWindow()->InfoNotifier("{0} m", {1});
    const WindowLease<> third = GetNotificationWindow()->InfoNotifier("{0} m", {2});
    const WindowLease<> again = GetNotificationWindow()->InfoNotifier("common_cancel");
    // A timed notice does not replace an untimed one, nor one with a quite different time: 20 and
    // 90 stand side by side.
    const WindowLease<> soon = GetNotificationWindow()->InfoNotifierWithTime("common_cancel", 20);
    const WindowLease<> later = GetNotificationWindow()->InfoNotifierWithTime("common_cancel", 90);
    const WindowLease<> laterAgain = GetNotificationWindow()->InfoNotifierWithTime("common_cancel", 90);
    const WindowLease<> race = GetNotificationWindow()->InfoNotifierWithTime("{0} starts", 30, {"Race"});
    const WindowLease<> show = GetNotificationWindow()->InfoNotifierWithTime("{0} starts", 30, {"Show"});
    // Its caller counts whole seconds.
    const WindowLease<> raceAgain = GetNotificationWindow()->InfoNotifierWithTime("{0} starts", 29, {"Race"});
    // Half a second is too short for a notice to expire, so whatever is gone was replaced.
    RunSeconds(0.5f);
    EXPECT_FALSE(first || later || race);
    EXPECT_TRUE(other && third && again && soon && laterAgain && show && raceAgain);
}

// A popup whose answers come from outside. Answer is shared by all showings, so a closed one that
// still listened would report too.
class ProbePopup final : public AnalyticsWindow<ProbePopup>
{
    OBJECT_TYPE(ProbePopup)

    static inline ReactiveCommand<bool> Answer;

private:
    std::string AnalyticsParameterPopUpID() const override { return "probe"; }
    std::string AnalyticsParameterShowReason() const override { return "stage"; }
    Observable<> Accepted() const override { return Answer.When(true).AsUnit(); }
    Observable<> Rejected() const override { return Answer.When(false).AsUnit(); }
};
DESCRIBE_TYPE(ProbePopup, Window);

TEST_F(Notices, APopupReportsEachShowingAndOnlyItsOwnAnswers)
{
    auto& analytics = SceneObject::Create("Analytics").AddComponent<AppMetricaAnalytics>();
    analytics.Init({}).AddTo(Owner);
    Client.Analytics = &analytics;
    WriteAsset("templates/windows/ProbePopup.json",
               R"({"Template": "templates/ui/Dialog", "Components": [{"Type": "ProbePopup"}]})");

    Windows.Show<ProbePopup>()->Dispose();
    // The popup is closed, so this answer must leave no event.
    ProbePopup::Answer.Execute(true);
    Windows.Show<ProbePopup>();
    ProbePopup::Answer.Execute(false);
    // The same showing reports a second answer after the first.
    ProbePopup::Answer.Execute(true);

    std::vector<std::string> results;
    for (const Json& event : Testing::ReportedEvents("pop_up"))
        if (event["pop_up_id"] == "probe")
            results.push_back(event["result"].AsText());
    EXPECT_THAT(results, testing::ElementsAre("show", "show", "reject", "accept"));
}

class ScreenEffects : public Testing::InterfaceTest
{
protected:
    ScreenEffects() { Layer.Init({&SceneObject::Create("Camera").AddComponent<Camera>()}).AddTo(Owner); }

    UIEffectView& Layer = Make<UIEffectView>("templates/hud/Effects");
};

TEST_F(ScreenEffects, EndByThemselves)
{
    ReactiveCommand<> respawned;
    Layer.GetEffects<EffectFlyingTextView>(Vector3::Forward).at(0)->Show(15);
    EXPECT_EQ(Layer.GetSceneObject().FindBelow<Label>()->ShownText(), "-15%");
    for (int crash = 0; crash < 2; ++crash)
        Layer.GetEffects<EffectBikeCrashView>({}).at(0)->Show(respawned);

    RunSeconds(3);
    // The flying text has ended; both crash views wait for the respawn, which one command signals
    // to the two.
    EXPECT_EQ(Layer.GetSceneObject().Children().size(), 2u);
    respawned.Execute();
    RunSeconds(1);
    EXPECT_EQ(Layer.GetSceneObject().Children().size(), 0u);
}

TEST_F(ScreenEffects, ShowANameLetterForLetterAndSmallerFromAfar)
{
    const Ref<EffectNickNameView> tag = Layer.GetEffects<EffectNickNameView>(Vector3::Forward).at(0);
    tag->Show("<size=900>Joe");
    EXPECT_EQ(At<Label>(*tag, "Name").ShownText(), "<size=900>Joe");

    tag->RefreshPositionAndScalePanel({}, 0);
    const float nearWidth = tag->ScreenRect()->Width;
    // A name takes half the width at 80 that it has at 0, and at 110 it has no place on the
    // screen.
    tag->RefreshPositionAndScalePanel({}, 80);
    EXPECT_NEAR(tag->ScreenRect()->Width, nearWidth / 2, 0.1f);
    tag->RefreshPositionAndScalePanel({}, 110);
    EXPECT_FALSE(tag->ScreenRect());
}
}
