/*
 * Drives a WindowManager and its WindowPool through small probe windows, whose templates the
 * fixture writes as assets, and checks states, order, visibility, leases and reuse. A test opens a
 * window with Show(), lets time pass with Settle(), then reads the lease, the window behind it or
 * the manager. Closed windows go back to the pool and come out again for a later showing, so many
 * checks are about one showing leaving nothing to the next. The last two tests put the city
 * loading window and the status window through similar steps.
 */
#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/UI/Windows/CityLoadingWindow.h"
#include "Client/UI/Windows/WindowManager.h"
#include "Engine/Base/Random.h"
#include "Engine/Canvas/CanvasTest.h"
#include "Engine/Canvas/Slider.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
using enum WindowState;
using enum WindowTypes;

struct ProbeParams
{
    // Runs inside Show(), before the lease is returned, so it can watch a showing from its first
    // state, close the window at once or throw. It may be left empty, as Init() checks it before
    // the call.
    std::function<void(Window&)> OnInit;
};

template <class Concrete, WindowTypes Type, bool Modal, bool FullScreen, WindowLayer InLayer = WindowLayer::Default>
class Probe : public TypedWindow<Concrete, ProbeParams>
{
public:
    WindowTypes WindowType() const override { return Type; }
    WindowLayer Layer() const override { return InLayer; }
    bool IsModal() const override { return Modal; }
    bool IsFullScreen() const override { return FullScreen; }

    // Goes through ForThisShowing() because Answer lives in an object that the pool hands out
    // again: a subscriber from one showing must not hear an answer given in a later one.
    Observable<> Answered() const { return this->ForThisShowing(Answer); }
    ReactiveCommand<> Answer;

private:
    void Init() override
    {
        if (const auto onInit = this->InputParams().OnInit)
            onInit(*this);
    }
};

// The variadic part carries the template arguments with their commas, and Name itself goes in as
// Concrete. The name has to match the "Type" and the file name in the templates that the fixture
// writes.
#define PROBE(Name, ...)                                                                                               \
    class Name final : public Probe<Name, __VA_ARGS__>                                                                 \
    {                                                                                                                  \
        OBJECT_TYPE(Name)                                                                                              \
    };                                                                                                                 \
    DESCRIBE_TYPE(Name, Window)

PROBE(ProbeScreen, CommonWindow, true, true);
PROBE(ProbeDialog, CommonWindow, true, false);
PROBE(ProbeOverlay, CommonWindow, false, false, WindowLayer::GameplayOverlay);
PROBE(ProbeGarage, GarageWindow, true, true);
PROBE(ProbeCity, CityWindow, true, false);
PROBE(ProbeBare, CommonWindow, false, false);
PROBE(ProbeUnknown, CommonWindow, false, false);

/// All but `ProbeBare` have the shipped animations, and all but that and the overlay a close button.
class Windows : public Testing::CanvasTest
{
protected:
    // The members below are built before this body runs, so the manager exists before the
    // templates do; they have to be there by a test's first Show(). ProbeUnknown gets none, which
    // ThatCannotBeShownLeaveNothingBehind relies on.
    Windows()
    {
        for (const char* name : {"ProbeScreen", "ProbeDialog", "ProbeGarage", "ProbeCity"})
            WriteTemplate(name, "Dialog");
        WriteTemplate("ProbeOverlay", "Window");
        WriteAsset("templates/windows/ProbeBare.json",
                   R"({"Components": [{"Type": "Canvas"}, {"Type": "CanvasGroup"}, {"Type": "ProbeBare"}]})");
    }

    void WriteTemplate(const std::string& name, const std::string& base)
    {
        WriteAsset("templates/windows/" + name + ".json",
                   R"({"Template": "templates/ui/)" + base + R"(", "Components": [{"Type": ")" + name + R"("}]})");
    }

    // Has to outlast the show and hide animations of the templates, as the tests expect Shown or
    // Closed right after it.
    static void Settle() { RunSeconds(0.4f); }
    // Needs a window with a close button, since the rectangle is dereferenced. It also hides the
    // inherited Click, so a click on a point is written CanvasTest::Click.
    static void Click(const Window& window) { CanvasTest::Click(window.CloseButtonScreenRect()->Center()); }

    // Hides the enumerator of the same name inside the fixture, which is why the tests spell out
    // WindowState::Shown while Showing, Closing and Closed stand alone.
    template <class T>
    WindowLease<T> Shown()
    {
        const WindowLease<T> window = Manager.Show<T>();
        Settle();
        return window;
    }

    // The order matters: Manager needs Pool when it is built, and on the way out PlaceSubscription
    // is destroyed first, while Place and Manager still exist.
    WindowPool& Pool = Instantiate(*Catalogue::Get<WindowPool>("templates/ui/WindowPool"));
    WindowManager Manager{Pool};
    ReactiveProperty<UserActiveState> Place{UserActiveState::InCity};
    Disposable PlaceSubscription = Manager.SubscribeToUserActiveState(Place);
};

TEST_F(Windows, GoThroughTheirStatesAndBackToThePool)
{
    std::vector<WindowState> states;
    DisposableSlot watching;
    // The callback holds a copy, so the count is back at 1 only if the parameters given to Show()
    // are destroyed once the window has closed.
    const auto held = std::make_shared<int>();
    const auto window = Manager.Show<ProbeDialog>({[&, held](Window& shown) {
        watching = shown.State().Subscribe([&](WindowState state) { states.push_back(state); });
    }});
    const Ref<Window> object = window.Get();
    EXPECT_FALSE(window->IsInteractable());
    Settle();
    EXPECT_TRUE(Manager.IsWindowOpened<ProbeDialog>());

    const Task<> closed = window.Close();
    // The second call finds the window already closing and gets a finished task, while the first
    // task waits for the animation. IsWindowOpened() turns false when closing starts, not when it
    // ends.
    EXPECT_TRUE(window.Close().IsDone());
    EXPECT_FALSE(closed.IsDone());
    EXPECT_FALSE(Manager.IsWindowOpened<ProbeDialog>());
    Settle();
    EXPECT_TRUE(closed.IsSucceeded());
    EXPECT_THAT(states, ElementsAre(Showing, WindowState::Shown, Closing, Closed));
    EXPECT_FALSE(window);
    EXPECT_FALSE(object->GetSceneObject().IsActive());
    EXPECT_EQ(held.use_count(), 1) << "the record is let go";

    // The pool hands out the same object again, and its alpha must be back at 1 after the fade
    // that ended the last showing.
    EXPECT_EQ(Ref<Window>(Shown<ProbeDialog>().Get()), object);
    EXPECT_EQ(object->GetSceneObject().Find<CanvasGroup>()->Alpha(), 1);
}

TEST_F(Windows, WithoutAnimationsChangeInsideTheCall)
{
    WindowState atInit = Closed;
    // With no animation to wait for, the window is already Shown when Init() runs and is back in
    // the pool when Close() returns.
    const auto window = Manager.Show<ProbeBare>({[&](Window& shown) { atInit = shown.State().Value(); }});
    EXPECT_EQ(atInit, WindowState::Shown);
    EXPECT_TRUE(window.Close().IsSucceeded());
    EXPECT_EQ(Pool.IdleCount(), 1);

    int closings = 0;
    // The window closes itself within Init(), before the caller can subscribe, yet OnClosed() must
    // still tell this late subscriber, and just once.
    std::ignore =
        Manager.Show<ProbeBare>({[](Window& shown) { shown.Close(); }}).OnClosed().Subscribe([&] { ++closings; });
    EXPECT_EQ(closings, 1);
}

TEST_F(Windows, WithInstantAnimationsDoNotWaitForThem)
{
    const std::string instant = R"("Components": [{"Type": "TweenCanvasAlpha", "Instant": true}])";
    WriteAsset("templates/windows/ProbeOverlay.json",
               R"({"Template": "templates/ui/Window", "Components": [{"Type": "ProbeOverlay"}],
                   "Children": [{"Name": "Show", )" +
                   instant + R"(}, {"Name": "Hide", )" + instant + "}]}");
    const auto window = Manager.Show<ProbeOverlay>();
    EXPECT_EQ(window->State().Value(), WindowState::Shown);
    EXPECT_TRUE(window.Close().IsSucceeded());
}

TEST_F(Windows, ClosedWhileShowingAreNeverShown)
{
    const auto window = Manager.Show<ProbeDialog>();
    std::vector<WindowState> states;
    // Subscribing delivers the current value first, hence the Showing in the list. After two
    // frames the fade is still under way, and Close() must then skip Shown.
    std::ignore = window->State().Subscribe([&](WindowState state) { states.push_back(state); });
    RunFrames(2);
    window.Close();
    Settle();
    EXPECT_THAT(states, ElementsAre(Showing, Closing, Closed));
}

TEST_F(Windows, AreNotReachedByTheirLastShowing)
{
    DisposableGroup firstOwner;
    const auto first = Shown<ProbeDialog>().AddTo(firstOwner);
    const Task<> closed = first.Close();
    RunFrames(2);
    // Dispose() cuts the fade short, and the task from Close() still has to finish, or whoever
    // awaits it would hang.
    first->Dispose();
    EXPECT_TRUE(closed.IsSucceeded());

    const auto second = Manager.Show<ProbeDialog>();
    // No idle window means that the second showing took the object of the first. The old lease and
    // the group owning it belong to a showing that is over, so closing through either must leave
    // the new one alone.
    EXPECT_EQ(Pool.IdleCount(), 0);
    first.Close();
    firstOwner.Clear();
    Settle();
    ASSERT_TRUE(second);
    EXPECT_EQ(second->State().Value(), WindowState::Shown);
    EXPECT_EQ(second->GetSceneObject().Find<CanvasGroup>()->Alpha(), 1);
}

TEST_F(Windows, TellTheirOpenerOfTheirOwnShowingOnly)
{
    int answers = 0;
    const auto first = Shown<ProbeDialog>();
    std::ignore = first->Answered().Subscribe([&] { ++answers; });
    // Answers while the window's own disposables are run, and the opener still hears it. This is
    // the one answer counted at the end, as the Execute() of the second showing must not reach the
    // old subscriber.
    Disposable::FromAction([window = first.Get()] { window->Answer.Execute(); }).AddTo(first->Disposables());
    bool couldReadAtClosing = false;
    std::ignore = first.OnClosed().Subscribe([&] { couldReadAtClosing = static_cast<bool>(first); });
    first.Close();
    Settle();
    EXPECT_TRUE(couldReadAtClosing);

    bool seemedOpen = false;
    DisposableSlot watching;
    watching = Manager.TopWindow().SkipCurrent().Subscribe([&] { seemedOpen = Manager.IsWindowOpened<ProbeDialog>(); });
    Manager.Show<ProbeDialog>()->Answer.Execute();
    EXPECT_TRUE(seemedOpen) << "to who hears of a window that is used again";
    EXPECT_EQ(answers, 1);
}

TEST_F(Windows, MayBeShownAgainByWhoHearsThemClose)
{
    WindowLease<> second;
    const auto first = Shown<ProbeDialog>();
    // Calls back into the manager from inside a closing. The idle count of 0 at the end shows that
    // the new showing reused the closing window's object instead of leaving it in the pool beside
    // a second one.
    std::ignore = first.OnClosed().Subscribe([&] {
        Manager.CloseAllWindowsImmediately();
        second = Manager.Show<ProbeDialog>();
    });
    first.Close();
    Settle();
    ASSERT_TRUE(second);
    EXPECT_EQ(second->State().Value(), WindowState::Shown);
    EXPECT_EQ(Pool.IdleCount(), 0);
}

TEST_F(Windows, ThatCannotBeShownLeaveNothingBehind)
{
    // A missing template throws to the caller, while an exception from Init() is logged and gives
    // an empty lease.
    EXPECT_THAT([&] { Manager.Show<ProbeUnknown>(); },
                testing::ThrowsMessage<AssetError>("Can't find prefab for window 'ProbeUnknown'"));
    EXPECT_FALSE(Manager.Show<ProbeDialog>({[](Window&) { throw std::runtime_error("no such bike"); }}));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no such bike")));
    EXPECT_FALSE(Manager.IsAnyWindowOpened().Value());
}

TEST_F(Windows, AreOrderedByLayerAndThenByAge)
{
    const auto first = Manager.Show<ProbeScreen>();
    const auto overlay = Manager.Show<ProbeOverlay>();
    const auto second = Manager.Show<ProbeDialog>();
    EXPECT_THAT((std::array{first->SortingLayer(), second->SortingLayer(), overlay->SortingLayer()}),
                ElementsAre(1000, 1001, 4000));
    EXPECT_EQ(Manager.TopWindow().Value()->WindowName(), "ProbeOverlay");
    EXPECT_EQ(Manager.TopModalWindow().Value()->WindowName(), "ProbeDialog");
    EXPECT_EQ(Manager.TopFullScreenWindow().Value()->WindowName(), "ProbeScreen");

    first->Dispose();
    // The place of the disposed screen is not filled: 1001 is still taken, so the next window gets
    // 1002. Counting starts again at 1000 once all are closed.
    EXPECT_EQ(Manager.Show<ProbeBare>()->SortingLayer(), 1002);
    Manager.CloseAllWindowsImmediately();
    EXPECT_FALSE(Manager.IsAnyWindowOpened().Value());
    EXPECT_EQ(Manager.Show<ProbeScreen>()->SortingLayer(), 1000);
}

TEST_F(Windows, BelowAFullScreenOneAreHiddenOnlyWhileItIsShownAndDeadUntilItIsGone)
{
    const auto below = Shown<ProbeBare>();
    // The pair is visible, then interactable. Opening a full-screen window takes input away at
    // once but visibility only after its animation; closing gives visibility back at once and
    // input at the end. What lies below thus stays in sight during both fades.
    const auto seenAndLive = [&] { return std::pair(below->IsVisible().Value(), below->IsInteractable()); };
    const auto screen = Manager.Show<ProbeScreen>();
    EXPECT_EQ(seenAndLive(), std::pair(true, false));
    Settle();
    EXPECT_EQ(seenAndLive(), std::pair(false, false));
    EXPECT_TRUE(Shown<ProbeOverlay>()->IsInteractable());
    screen.Close();
    EXPECT_EQ(seenAndLive(), std::pair(true, false));
    Settle();
    EXPECT_EQ(seenAndLive(), std::pair(true, true));

    Shown<ProbeScreen>()->Dispose();
    EXPECT_EQ(seenAndLive(), std::pair(true, true));
}

TEST_F(Windows, OfAnotherPlaceWaitForThePlayer)
{
    const auto disposed = Manager.Show<ProbeGarage>();
    const auto first = Manager.Show<ProbeGarage>();
    const auto second = Shown<ProbeGarage>();
    disposed->Dispose();
    // Garage windows opened in the city just wait: they have leases but do not run, and closing
    // all windows passes them over. The disposed one drops out, and the other two later get 1000
    // and 1001 in the order they were asked for.
    Manager.CloseAllWindowsImmediately();
    EXPECT_FALSE(Manager.IsWindowOpened<ProbeGarage>());
    EXPECT_FALSE(first->IsRunning());

    Place.SetValue(UserActiveState::InGarage);
    EXPECT_EQ(std::pair(first->SortingLayer(), second->SortingLayer()), std::pair(1000, 1001));
    Settle();
    Click(*second.Get());
    Settle();
    EXPECT_TRUE(first && !second);

    EXPECT_FALSE(Manager.Show<ProbeCity>()->IsRunning());
    EXPECT_THAT(LoggedLines(), testing::Contains(HasSubstr("'ProbeCity' was opened in the garage")));
}

TEST_F(Windows, TakeTheBackKeyForTheirCloseButton)
{
    const auto screen = Shown<ProbeScreen>();
    const auto dialog = Shown<ProbeDialog>();
    const auto overlay = Shown<ProbeOverlay>();
    // The overlay on top has no close button, so the key goes past it to the dialog. The second
    // press must not go on to close the screen beneath.
    for (int press = 0; press < 2; ++press) // the second comes while the dialog fades
    {
        Input::Send::Press(Key::Escape);
        Input::Send::Release(Key::Escape);
        RunFrames(2);
    }
    Settle();
    EXPECT_TRUE(screen && !dialog && overlay);

    Disposable typing = Input::BeginTextEntry();
    Input::Send::Tap(Key::Escape);
    RunFrames();
    typing.Dispose();
    Settle();
    EXPECT_TRUE(screen) << "the key that ends typing is not for the window";

    Input::Send::Tap(Key::Escape);
    RunFrames();
    EXPECT_FALSE(Input::WasPressed("Cancel")) << "if the window goes within the frame, the display would open its menu";
}

TEST_F(Windows, SurviveAThousandRandomSteps)
{
    const std::function<WindowLease<>()> openers[] = {
        [&] { return Manager.Show<ProbeScreen>(); }, [&] { return Manager.Show<ProbeDialog>(); },
        [&] { return Manager.Show<ProbeOverlay>(); }, [&] { return Manager.Show<ProbeGarage>(); },
        [&] { return Manager.Show<ProbeBare>(); }};
    Shown<ProbeDialog>()->Dispose(); // the engine's systems join the loop at their first use
    const int listenersAtStart = Loop::ListenerCount();
    Random random(11);
    // Starts with one empty lease so that recent() has something to pick; calls on an empty lease
    // have to work too.
    std::vector<WindowLease<>> leases(1);
    std::vector<Task<>> closings;
    // Picks among the last five. With one lease and a draw of 3, the unsigned 1 - 3 wraps, becomes
    // -2 as an int and is raised to 0. The lease is returned as a copy, because closing it may run
    // open(), whose push_back can move the vector's elements.
    const auto recent = [&] { return leases[std::max<int>(0, leases.size() - random.Range(1, 6))]; };
    const auto open = [&] { leases.push_back(openers[random.Range(0, std::ssize(openers))]()); };

    for (int step = 0; step < 1000; ++step)
    {
        // Draws 0 to 11, so 10 and 11 do nothing but let frames pass.
        switch (random.Range(0, 12))
        {
        case 0 ... 2: open(); break;
        case 3 ... 4: closings.push_back(recent().Close()); break;
        case 5: std::ignore = recent().OnClosed().Subscribe(open); break;
        case 6: Input::Send::Tap(Key::Escape); break;
        case 7: Place.SetValue(static_cast<UserActiveState>(random.Range(0, 2))); break;
        case 8: Manager.CloseAllWindowsImmediately(); break;
        // Has to stay the last label, as C++ forbids jumping past the group's initialization. The
        // group goes out of scope with the switch, so it owns the lease just for this step.
        case 9: DisposableGroup owner; recent().AddTo(owner);
        }
        RunFrames(random.Range(0, 3), 0.05f);
    }

    Place.SetValue(UserActiveState::InGarage);
    Settle();
    for (size_t i = 0; i < leases.size(); ++i) // closing one may open another
    {
        // A copy for the same reason as in recent(): Close() may grow the vector.
        const WindowLease<> lease = leases[i];
        if (!lease)
            continue;
        lease.Close();
        Settle();
        ASSERT_FALSE(lease) << "stuck";
    }
    EXPECT_TRUE(std::ranges::all_of(closings, &TaskHandle::IsSucceeded));
    EXPECT_FALSE(Manager.IsAnyWindowOpened().Value());
    EXPECT_EQ(Loop::ListenerCount(), listenersAtStart);
    const auto made = Pool.GetSceneObject().FindAllBelow<Window>(Inactive::Include);
    // Equal counts mean that no window is still out of the pool, and the sums of 0 that none keeps
    // a subscriber or disposable from a past showing.
    EXPECT_EQ(Pool.IdleCount(), std::ssize(made));
    for (const Ref<Window>& window : made)
        EXPECT_EQ(window->State().SubscriberCount() + window->Disposables().Count(), 0);
}

struct LoadingCity : Object, ISectorLoading, IEnvironmentLoading
{
    void SortSectors(Vector3 target) override { Calls.push_back(Format("sort {0}", target.X)); }
    void SetLoadingPriority(int count, float ratio) override { Calls.push_back(Format("{0} {1}", count, ratio)); }
    // Differs from the other Loaded() in being non-const; that alone decides which of the two
    // commands a caller gets.
    Observable<Unit> Loaded() override { return SectorsLoaded; }
    const ReadOnlyProperty<float>& LoadProgress() const override { return Progress; }
    bool IsLoaded() const override { return false; }
    Observable<Unit> Loaded() const override { return EnvironmentLoaded; }

    std::vector<std::string> Calls;
    ReactiveCommand<> SectorsLoaded;
    ReactiveCommand<> EnvironmentLoaded;
    ReactiveProperty<float> Progress;
};

TEST_F(Windows, CityLoadingIsPrewarmedAndFollowsTheSectors)
{
    Manager.PrewarmWindows();
    LoadingCity city;
    Transform& player = SceneObject::Create("Player").GetTransform();
    player.SetPosition({7, 0, 0});
    const int prepared = Pool.IdleCount();
    const auto window = Manager.Show<CityLoadingWindow>({&city, &player, &city});
    EXPECT_EQ(Pool.IdleCount(), prepared - 1);
    EXPECT_THAT(city.Calls, ElementsAre("sort 7"));

    city.EnvironmentLoaded.Execute();
    city.Progress.SetValue(0.6f);
    // Progress that falls back must not move the slider, which stays at 0.6. The Escape that
    // follows must not close the window either, as that is left to SectorsLoaded.
    city.Progress.SetValue(0.2f);
    Settle();
    Input::Send::Tap(Key::Escape);
    RunFrames(2);
    EXPECT_EQ(window->GetSceneObject().FindBelow<Slider>()->Value(), 0.6f);
    EXPECT_EQ(window->State().Value(), WindowState::Shown);

    city.SectorsLoaded.Execute();
    EXPECT_THAT(city.Calls, ElementsAre("sort 7", "100 0.4", "50 1"));
    EXPECT_EQ(window->State().Value(), Closing);
    Settle();
    for (const auto& animation : Pool.GetSceneObject().FindAllBelow<TweenAnimation>(Inactive::Include))
        EXPECT_FALSE(animation->IsPlaying()) << "it runs on in the pool";
}

TEST_F(Windows, TheStatusWindowShowsAServersWordsPlainOverAllOthers)
{
    const auto dialog = Shown<ProbeDialog>();
    AuthStatusWindow& status = Instantiate(*Catalogue::Get<AuthStatusWindow>("templates/ui/AuthStatusWindow"));
    const auto part = [&](const char* path) { return status.GetSceneObject().FindChild(path); };
    ClientError error(ClientErrorCategory::Error, ClientErrorType::TechWork);
    // Text with markup in it: ShownText() must still contain the tag, so the label may not
    // interpret it.
    error.DetailedMessage = "<size=900>back soon";

    for (const char* button : {"Panel/Buttons/Retry", "Panel/Header/CloseButton"})
    {
        const Task<> answered = status.Show(error);
        Settle();
        EXPECT_THAT(part("Panel/Body/Message")->Find<Label>()->ShownText(), HasSubstr(error.DetailedMessage));
        CanvasTest::Click(UiRect::Of(*part(button)).WorldRect().Center());
        Settle();
        EXPECT_TRUE(answered.IsSucceeded()) << button;
    }

    // The status window does not come from the manager, yet it must take the key before the
    // dialog, which stays Shown.
    const Task<> escaped = status.Show(error);
    Input::Send::Tap(Key::Escape);
    Settle();
    EXPECT_TRUE(escaped.IsSucceeded());
    ASSERT_TRUE(dialog);
    EXPECT_EQ(dialog->State().Value(), WindowState::Shown);
}
}
