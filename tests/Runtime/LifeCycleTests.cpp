/*
 * Checks the life of components that are initialised with parameters, disposed and used again,
 * along with the template pool that lends out copies of them. Init sets the parameters and
 * switches the component on; Dispose ends its subscriptions, switches it off and, for a pooled
 * copy, returns it to the pool. The tests stress the order of these steps and awkward moments,
 * such as a callback that starts the component again or an owner destroyed while its copies are
 * out. A lock that counts its holders is tested last.
 */
#include "Engine/Base/Format.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/CounterLock.h"
#include "Runtime/Initializable.h"
#include "Runtime/TemplatePool.h"
#include "Support/EngineTest.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
struct MarkParams
{
    int Id = 0;
};

// Notes each hook with the id and the initialised state at that moment, so a test can read the
// order of steps from Trace. Ticks grows while the subscription made in Init lives.
class Mark : public InitializableComponent<MarkParams>
{
    GAME_COMPONENT(Mark, MarkParams)

    int Id() const { return InputParams().Id; }

    std::vector<std::string> Trace;
    int Ticks = 0;
    int Creations = 0;

protected:
    void Init() override
    {
        Note("init");
        Disposables().Add(Disposable::FromAction([this] { Note("first"); }));
        Disposables().Add(Disposable::FromAction([this] { Note("second"); }));
        Streams::EveryFrame().Subscribe([this] { ++Ticks; }).AddTo(Disposables());
    }
    void OnCreated() override
    {
        ++Creations;
        // The override must pass the call on, or the base class would miss its own creation step.
        InitializableComponentBase::OnCreated();
    }
    void OnEnabled() override { Note("enabled"); }
    void OnDisabled() override { Note("disabled"); }

private:
    void Note(std::string_view what) { Trace.push_back(Format("{0} {1} {2}", what, Id(), IsInitialized().Value())); }
};
DESCRIBE_TYPE(Mark, Component);

struct LifeCycleTest : Testing::EngineTest
{
    Mark& Original = SceneObject::Create("Mark").AddComponent<Mark>();
    TemplatePool& Pool = SceneObject::Create("Pool").AddComponent<TemplatePool>();
};
}

TEST_F(LifeCycleTest, InitAndDisposeTakeTheirStepsInOrder)
{
    std::vector<bool> heard;
    std::ignore = Original.IsInitialized().Subscribe([&](bool value) { heard.push_back(value); });
    Original.SetOnDispose([&] { Original.Trace.push_back("callback"); });

    // The parameters are in place before the component is enabled, but it counts as initialised
    // only after its Init hook. On disposal the disposables run in the order they were added and
    // still see id 7; the parameters are reset before the disabled hook, which sees 0. The second
    // Dispose adds nothing.
    Original.Init({.Id = 7}).Dispose();
    Original.Dispose();

    EXPECT_THAT(Original.Trace, ElementsAre("enabled 7 False", "init 7 False", "first 7 True", "second 7 True",
                                            "disabled 0 True", "callback"));
    EXPECT_THAT(heard, ElementsAre(false, true, false));
}

TEST_F(LifeCycleTest, AComponentInitialisedBeforeItsObjectWasActiveStaysOn)
{
    SceneObject& object = SceneObject::Create("Hidden");
    object.SetActive(false);
    Mark& initialised = object.AddComponent<Mark>();
    Mark& untouched = object.AddComponent<Mark>();
    // The object is inactive, so the creation hook has to wait until SetActive. When it runs, it
    // must leave this component on, while the untouched one ends up disabled.
    initialised.Init({});
    EXPECT_EQ(initialised.Creations, 0);
    object.SetActive(true);
    EXPECT_EQ(initialised.Creations, 1);
    EXPECT_TRUE(initialised.IsRunning());
    EXPECT_FALSE(untouched.IsEnabled());
}

TEST_F(LifeCycleTest, AComponentThatActivatesItsObjectInItsHookStaysOn)
{
    struct Popup : InitializableComponent<>
    {
        INITIALIZABLE(Popup, Unit)
        void Init() override { GetSceneObject().SetActive(true); }
    };
    SceneObject& object = SceneObject::Create("Hidden");
    object.SetActive(false);
    Popup& popup = object.AddComponent<Popup>();
    popup.Init({});
    EXPECT_TRUE(popup.IsRunning());
}

TEST_F(LifeCycleTest, ACallbackMayInitialiseTheComponentAgain)
{
    int returns = 0;
    Original.SetOnDispose([&] {
        // The callback replaces itself while it runs. Dispose must not wipe the new callback or
        // the new parameters afterwards, so id 2 survives and the second Dispose calls the
        // replacement once.
        Original.SetOnDispose([&] { ++returns; });
        Original.Init({.Id = 2});
    });
    Original.Init({.Id = 1}).Dispose();
    EXPECT_EQ(Original.Id(), 2);
    Original.Dispose();
    EXPECT_EQ(returns, 1);
}

TEST_F(LifeCycleTest, DestructionWithoutDisposeIsReportedAndEndsTheSubscriptions)
{
    Mark& copy = Pool.Get(Original);
    // Destruction skips Dispose: the subscriptions still end and an error names the type, but the
    // copy does not count as idle.
    copy.GetSceneObject().DestroyImmediate();
    EXPECT_EQ(copy.Disposables().Count(), 0);
    EXPECT_EQ(Pool.IdleCount(Original), 0);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("<b>Mark</b> was not disposed before destruction.")));
}

TEST_F(LifeCycleTest, APlainObjectIsInitialisedWhileItsHookRuns)
{
    struct Provider : Initializable<MarkParams>
    {
        INITIALIZABLE(Provider, MarkParams)
        void Init() override { Seen = IsInitialized() ? InputParams().Id : -1; }
        int Seen = 0;
    } provider;

    DisposableGroup owner;
    provider.Init({.Id = 7}).AddTo(owner);
    EXPECT_EQ(provider.Seen, 7);
    owner.Clear();
    EXPECT_FALSE(provider.IsInitialized());
}

TEST_F(LifeCycleTest, PrewarmingFillsUpToTheCount)
{
    // The count is a target and not an addition: asking for 3 leaves the 5 in place, and asking
    // for 7 adds 2.
    for (const auto& [count, idle] : {std::pair{5, 5}, {3, 5}, {7, 7}})
    {
        Pool.Prewarm(Original, count);
        EXPECT_EQ(Pool.IdleCount(Original), idle);
    }
    EXPECT_FALSE(Pool.GetSceneObject().Children()[0]->IsActive());
}

TEST_F(LifeCycleTest, CopiesComeBackOnceAndOutAgainLastFirst)
{
    SceneObject& parent = SceneObject::Create("Map");
    Mark& a = Pool.Get(Original, {.Id = 1}, &parent);
    auto& b = Pool.Get(Ref<InitializableComponent<MarkParams>>(&Original), {.Id = 2});
    EXPECT_TRUE(a.IsRunning());
    EXPECT_EQ(a.GetSceneObject().Parent(), &parent);
    EXPECT_EQ(b.GetSceneObject().Parent(), nullptr);

    a.Dispose();
    b.Dispose();
    // If a second Dispose returned the copy again, the idle count would be 3 and two callers could
    // receive the same copy.
    b.Dispose();
    EXPECT_EQ(Pool.IdleCount(Original), 2);
    EXPECT_EQ(a.GetSceneObject().Parent(), &Pool.GetSceneObject());

    // Taking both copies out again must create no objects, so the live count stays the same. The
    // copy returned last, b, comes out first.
    const int objects = Object::LiveCount();
    EXPECT_EQ(&Pool.Get(Original), &b);
    EXPECT_EQ(&Pool.Get(Original), &a);
    a.Dispose();
    b.Dispose();
    EXPECT_EQ(Object::LiveCount(), objects);
}

TEST_F(LifeCycleTest, AnEarlierOwnerCannotDisposeACopyThatWasHandedOutAgain)
{
    DisposableGroup earlierOwner;
    // The copy goes back to the pool while the earlier owner is still around, and the next Get
    // hands it out again. Clearing that owner must not end this second use.
    Pool.Get(Original).AddTo(earlierOwner).Dispose();
    Mark& again = Pool.Get(Original, {.Id = 2});
    earlierOwner.Clear();
    EXPECT_EQ(again.Id(), 2);
}

TEST_F(LifeCycleTest, ThePoolSurvivesDestroyedCopiesAndCopiesSurviveThePool)
{
    Pool.Prewarm(Original, 1);
    // An idle copy is destroyed behind the pool's back, so Get has to pass over it and supply a
    // living one.
    Pool.GetSceneObject().Children()[0]->Destroy();
    RunFrames();
    Mark& copy = Pool.Get(Original);
    Pool.GetSceneObject().Destroy();
    RunFrames();
    // The copy outlives its pool and keeps receiving frames. Disposing it later has no pool to
    // return to, but must still deactivate its object.
    EXPECT_EQ(copy.Ticks, 1);

    copy.Dispose();
    EXPECT_FALSE(copy.GetSceneObject().IsActive());
}

TEST_F(LifeCycleTest, CopiesOfAReleasedTemplateDoNotPileUp)
{
    WriteAsset("Mark.json", R"({"Components": [{"Type": "Mark"}]})");
    for (int visit = 0; visit < 3; ++visit)
    {
        // Each visit lets go of the old template and loads it anew. If copies of old templates
        // stayed, three visits would leave 6 children instead of 2.
        Catalogue::ReleaseUnused();
        const auto load = Catalogue::Load("Mark");
        load->Wait();
        Pool.Prewarm(*load->Get<Mark>(), 2);
        RunFrames();
    }
    EXPECT_EQ(Pool.GetSceneObject().Children().size(), 2u);
}

TEST_F(LifeCycleTest, ACopyThatIsDestroyedWithItsOwnerIsNotHandedOutAgain)
{
    // The copy is both a child of the original and one of its disposables. Destroying the original
    // returns the copy first, then the next disposable asks for another; handing out the returned
    // copy would leave successor empty, as it dies with its parent.
    Pool.Get(Original, {}, &Original.GetSceneObject()).AddTo(Original.Disposables());
    Ref<Mark> successor;
    Original.Disposables().Add(Disposable::FromAction([&] { successor = &Pool.Get(Original); }));
    Original.GetSceneObject().DestroyImmediate();
    EXPECT_TRUE(successor);
}

TEST(CounterLock, IsLockedUntilItsLastHoldEnds)
{
    CounterLock lock;
    CounterLock::Handle first = lock.Lock();
    {
        CounterLock::Handle second = lock.Lock();
        first.Dispose();
        // Disposing a handle twice must release one hold, or the hold of second would be lost as
        // well.
        first.Dispose();
        EXPECT_TRUE(lock.IsLocked());
        // The move passes the hold on to first, so the end of this scope, which destroys second,
        // must not release it.
        first = std::move(second);
    }
    EXPECT_TRUE(lock.IsLocked());
    first = {};
    EXPECT_FALSE(lock.IsLocked());
}
