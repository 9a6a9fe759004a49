/*
 * Runs parts of the city display one at a time and compares what their labels and rectangles show.
 * Each part is found by its path in the template and fed from outside: with stored settings, a
 * keyboard layout, a frame length or a made-up run. Where a part observes its source, the source
 * is changed afterwards to see that it follows without a second Init.
 */
#include "Client/FastTrackMissions/FastTrackMissionMonitorView.h"
#include "Client/InterfaceTest.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/UI/BikeControls/BikeResetCounter.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Client/UI/BikeControls/SettingsControlView.h"
#include "Client/UI/Hud/FPSMeter.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Windows/ButtonKey.h"
#include "Support/FrenchKeyboard.h"

using namespace Game;

namespace
{
/// The parts of the display that need no player, each initialised by itself.
class DisplayParts : public Testing::InterfaceTest
{
protected:
    std::string TextAt(std::string_view path) const { return At<Label>(Display, path).ShownText(); }

    WorldUiProvider& Display = Make<WorldUiProvider>("templates/hud/City");
};

TEST_F(DisplayParts, AControlTakesItsStoredLayoutAndFollowsChanges)
{
    LocalDataStorage storage;
    auto& throttle = At<SettingsControlView>(Display, "Safe/Bike/Controls/Throttle");
    const Rect usual = UiRect::Of(throttle).WorldRect();
    storage.Settings.SaveControlSetting(ControlUIElementType::MoveForward, -300, 0, 1.5f);
    throttle.Init(&storage).AddTo(Owner);
    EXPECT_NEAR(UiRect::Of(throttle).WorldRect().Width, usual.Width * 1.5f, 0.1f);
    // The shift is stated in widths, since the stored -300 need not be in the units of WorldRect.
    EXPECT_NEAR(UiRect::Of(throttle).WorldRect().Center().X, usual.Center().X - usual.Width * 1.5f, 0.1f);

    storage.Settings.LoadControlDefaultSettings();
    EXPECT_EQ(UiRect::Of(throttle).WorldRect().Min(), usual.Min());
}

TEST_F(DisplayParts, AButtonShowsWhatThePlayersKeyboardCallsItsKey)
{
    const auto cap = [this] {
        // The key caption is read after a frame, so a change of layout has had time to reach it.
        RunFrames();
        return TextAt("Safe/Bike/Controls/Throttle/Key/Text");
    };
    EXPECT_EQ(cap(), "W");
    std::vector<std::string> lessons;
    const auto learn = [&](const PhraseValues& keys) { lessons.push_back(keys.Fill("{0}, {1}")); };
    ButtonKey::CapsOf({"Left", "StuntOne"}).Subscribe(learn).AddTo(Owner);
    {
        // The layout lasts for this block only. Leaving it brings the old one back, which gives
        // the third lesson.
        const Testing::FrenchKeyboard keyboard;
        EXPECT_EQ(cap(), "Z");
    }
    EXPECT_EQ(cap(), "W");
    EXPECT_THAT(lessons, testing::ElementsAre("A, 1", "Q, 1", "A, 1"));
}

TEST_F(DisplayParts, TheResetCounterShowsWholeSecondsAndEndsBlank)
{
    BikeResetCounter& counter = Display.BikeUiProvider().ResetCounter();
    // The start is cut to whole seconds and then counted down: 2.5 shows 2, then 1 after 1.1
    // seconds, and nothing from 2.2 on.
    for (const auto& [from, expected] : {std::pair(3.0f, "3,2,1,,"), std::pair(2.5f, "2,1,,,")})
    {
        counter.StartCounter(from);
        std::string shown;
        for (int second = 0; second < 4; ++second, RunSeconds(1.1f))
            shown += TextAt("Safe/Bike/ResetCounter") + ",";
        EXPECT_EQ(shown, expected);
    }
}

TEST_F(DisplayParts, TheFrameRateSurvivesFramesThatTakeNoTime)
{
    auto& meter = At<FPSMeter>(Display, "Safe/Fps");
    // A frame of no length has no rate and leaves the label blank; a tiny one would give 10^12 and
    // is capped; 0.04 gives 1 / 0.04 = 25.
    for (const auto& [seconds, expected] :
         {std::pair(0.0f, ""), std::pair(1e-12f, "32767 fps"), std::pair(0.04f, "25 fps")})
    {
        RunFrames(1, seconds);
        meter.Init({});
        EXPECT_EQ(TextAt("Safe/Fps"), expected);
        meter.Dispose();
    }
}

TEST_F(DisplayParts, TheFastTrackMonitorPaysOnlyForMoreThanTheBest)
{
    struct Run final : Object, IFastTrackRun
    {
        const std::string& Code() const override { return Name; }
        const ReadOnlyProperty<int>& PointsReachedCount() const override { return Reached; }
        int PointsCount() const override { return 8; }
        float SecondsLeft() const override { return 75.9f; }
        float NormalizedTimeLeft() const override { return 0.5f; }
        int Reward() const override { return 240; }

        std::string Name = "alleys";
        ReactiveProperty<int> Reached{2};
    } run;
    ReactiveProperty<Ref<IFastTrackRun>> running(&run);
    Apply(R"("fastTrackMissions":{"missions":[{"code":"alleys","pointsReachedCount":3}]})");
    At<FastTrackMissionMonitorView>(Display, "Safe/Activity/FastTrack").Init({running}).AddTo(Owner);
    const auto shown = [this] {
        const std::string row = "Safe/Activity/FastTrack/Card/Row/";
        return TextAt(row + "Time") + " " + TextAt(row + "Progress/Text") + " " + TextAt(row + "Reward/Text");
    };

    // The run stands at 2, below the stored best of 3, so the best is shown and nothing is paid.
    // Time is cut to whole seconds: 75.9 is 1min 15s.
    EXPECT_EQ(shown(), "1min 15s 3/8 0");
    run.Reached.SetValue(4);
    EXPECT_EQ(shown(), "1min 15s 4/8 240");
    running.SetValue(nullptr);
    EXPECT_FALSE(At<UiRect>(Display, "Safe/Activity/FastTrack/Card").GetSceneObject().IsActive());
}
}
