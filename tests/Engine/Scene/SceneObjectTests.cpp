/*
 * Drives a small hierarchy through activation, frames, reparenting and destruction, and reads the
 * order of events from the record its probes share. The fixture starts with the parent inactive,
 * so a test decides when the first callbacks come. Many tests act from inside a callback, where
 * the hierarchy changes while the engine is still walking it. The last one compares world
 * positions with a plain sum over the parents.
 */
#include "Engine/Base/Random.h"
#include "Engine/Scene/Probe.h"

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;

namespace
{
/// An inactive parent "a" with a child "b".
struct SceneObjectTest : EngineTest
{
    SceneObjectTest()
    {
        A.SetActive(false);
        ProbeA = &A.AddComponent<Probe>();
        ProbeB = &B.AddComponent<Probe>();
        Probe::TakeHeard();
    }

    // Gets created, enabled and started out of the way, so the record afterwards holds only what
    // the test causes.
    void ActivateQuietly()
    {
        A.SetActive(true);
        RunFrames();
        Probe::TakeHeard();
    }

    SceneObject& A = SceneObject::Create("a");
    // Has to be declared after A, because its initializer passes A as the parent.
    SceneObject& B = SceneObject::Create("b", &A);
    Ref<Probe> ProbeA;
    Ref<Probe> ProbeB;
};

TEST_F(SceneObjectTest, CallbacksComeInOrderAndStopWhileInactive)
{
    A.SetActive(true);
    EXPECT_EQ(Probe::TakeHeard(), "a.created a.enabled b.created b.enabled");
    RunFrames();
    EXPECT_EQ(Probe::TakeHeard(), "a.started b.started a.step b.step a.frame b.frame a.late b.late");
    ProbeB->SetEnabled(false);
    A.SetActive(false);
    RunFrames();
    Scene::AnnouncePaused();
    EXPECT_EQ(Probe::TakeHeard(), "b.disabled a.disabled");
    A.SetActive(true);
    RunFrames();
    Scene::AnnouncePaused();
    // Created and started do not come a second time. ProbeB is still disabled and misses the frame
    // calls, but its object is active again, and that is enough to hear the pause.
    EXPECT_EQ(Probe::TakeHeard(), "a.enabled a.step a.frame a.late a.paused b.paused");
}

TEST_F(SceneObjectTest, SwitchingOffWhileBeingCreatedGivesNeitherEnabledNorDisabled)
{
    // Switches the parent off between its created and its enabled, which also keeps b from being
    // created until the next activation.
    ProbeA->Inside["created"] = [&] { A.SetActive(false); };
    A.SetActive(true);
    EXPECT_EQ(Probe::TakeHeard(), "a.created");
    A.SetActive(true);
    EXPECT_EQ(Probe::TakeHeard(), "a.enabled b.created b.enabled");
}

TEST_F(SceneObjectTest, AThrowingCallbackIsLoggedAndTheOthersRun)
{
    // Following an empty Ref throws, which serves as the failing callback.
    ProbeA->Inside["created"] = [] { Ref<Probe>()->Number = 1; };
    A.SetActive(true);
    EXPECT_TRUE(ProbeB->IsRunning());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(SceneObjectTest, DestroyWaitsForTheEndOfTheFrameAndReachesWhatWasNeverActive)
{
    const Ref<IProbe> asInterface = ProbeB;
    // By now a has heard its own destroyed, yet references to it must hold until the whole tree
    // has been told.
    ProbeB->Inside["destroyed"] = [&] { EXPECT_TRUE(ProbeA); };
    A.Destroy();
    A.Destroy();
    EXPECT_TRUE(asInterface);
    RunFrames();
    EXPECT_EQ(Probe::TakeHeard(), "a.destroyed b.destroyed");
    EXPECT_FALSE(asInterface);
}

TEST_F(SceneObjectTest, AComponentMayDestroyItselfAndThenItsParentFromItsCallbacks)
{
    const int before = Object::LiveCount();
    ActivateQuietly();
    ProbeB->Inside["step"] = [&] { B.DestroyImmediate(); };
    ProbeB->Inside["destroyed"] = [&] { A.DestroyImmediate(); };
    RunFrames();
    EXPECT_EQ(Probe::TakeHeard(), "a.step b.step b.disabled b.destroyed a.disabled a.destroyed");
    // Three go for each of a and b, so nothing of either is left although b was destroyed from its
    // own step and a from within that.
    EXPECT_EQ(Object::LiveCount(), before - 6);
}

TEST_F(SceneObjectTest, NothingLeavesADyingTreeAndWhatJoinsItDiesToo)
{
    SceneObject& outsider = SceneObject::Create("c");
    const Ref<Probe> joiner = &outsider.AddComponent<Probe>();
    // Runs while the tree is dying: b tries to leave and c joins. Neither is refused, but both end
    // with the tree.
    ProbeA->Inside["destroyed"] = [&] {
        B.SetParent(nullptr);
        outsider.SetParent(&A);
    };
    A.DestroyImmediate();
    EXPECT_FALSE(ProbeB);
    EXPECT_FALSE(joiner);
    EXPECT_THAT(Probe::TakeHeard(), testing::EndsWith("c.destroyed"));
}

TEST_F(SceneObjectTest, NothingJoinsWhatHasBeenDestroyed)
{
    A.DestroyImmediate();
    EXPECT_THROW(SceneObject::Create("c", &A), std::logic_error);
    // B went down together with its parent, so it refuses a child and a component too.
    EXPECT_THROW(SceneObject::Create("c").SetParent(&B), std::logic_error);
    EXPECT_THROW(B.AddComponent<Probe>(), std::logic_error);
}

TEST_F(SceneObjectTest, SearchesFollowTheHierarchy)
{
    SceneObject& c = SceneObject::Create("c", &B);
    B.SetActive(false);
    EXPECT_EQ(A.FindChild("b/c"), &c);
    EXPECT_EQ(A.FindChild("c"), nullptr);
    EXPECT_EQ(c.FindAbove<IProbe>(), ProbeB.Get());
    // The search starts at A and counts its probe although A is inactive, but leaves out B, which
    // is switched off itself.
    EXPECT_THAT(A.FindAllBelow<Probe>(), ElementsAre(ProbeA));
    EXPECT_THAT(A.FindAllBelow<Probe>(Inactive::Include), ElementsAre(ProbeA, ProbeB));
    EXPECT_EQ(Scene::FindAnywhere<Probe>(), nullptr);
    EXPECT_EQ(Scene::Default().FindOnRoots<Probe>(), ProbeA.Get());

    c.SetParent(&A);
    c.SetSiblingIndex(0);
    EXPECT_EQ(B.SiblingIndex(), 1);
    // A is above c, so this would close a loop.
    EXPECT_THROW(A.SetParent(&c), std::logic_error);
}

TEST_F(SceneObjectTest, ChildrenKeepTheirOrderWhereverOthersLeaveAndJoin)
{
    const auto order = [&] {
        std::string names;
        for (const SceneObject* child : A.Children())
            names += child->Name();
        return names;
    };
    for (const char* name : {"c", "d", "e", "f"})
        SceneObject::Create(name, &A);
    B.SetParent(nullptr);
    // Without b the order is "cdef". An index below zero means the first place and one past the
    // end, as with 9 below, the last.
    A.FindChild("e")->SetSiblingIndex(-1);
    EXPECT_EQ(order(), "ecdf");
    B.SetParent(&A);
    A.FindChild("e")->SetSiblingIndex(9);
    EXPECT_EQ(order(), "cdfbe");
    for (const char* name : {"c", "b", "d"})
        A.FindChild(name)->DestroyImmediate();
    EXPECT_EQ(order(), "fe");
}

TEST_F(SceneObjectTest, ReparentingKeepsTheWorldOrTheLocalPlacement)
{
    A.GetTransform().SetLocalPose({10, 0, 0}, Quaternion::FromEuler({0, 90, 0}));
    A.GetTransform().SetLocalScale({2, 2, 2});
    Transform& child = B.GetTransform();
    child.SetLocalPosition({0, 0, 1});
    // The parent doubles (0, 0, 1) to (0, 0, 2), turns it onto the X axis as (2, 0, 0) and adds
    // its own 10.
    EXPECT_TRUE(Approximately(child.Position(), Vector3(12, 0, 0)));

    B.SetParent(nullptr);
    EXPECT_TRUE(Approximately(child.LocalPosition(), Vector3(12, 0, 0)));
    EXPECT_TRUE(Approximately(child.LocalScale(), Vector3(2, 2, 2)));
    EXPECT_TRUE(Approximately(child.Forward(), Vector3::Right));
    // Away from its inactive parent b becomes active, which sets its probe running.
    EXPECT_TRUE(ProbeB->IsRunning());

    // The local (12, 0, 0) now stays as it is: doubled to 24, turned onto negative Z and moved by
    // 10, it gives (10, 0, -24).
    B.SetParent(&A, Keep::LocalPlacement);
    EXPECT_LT((child.Position() - Vector3(10, 0, -24)).Length(), 1e-4f);
    // An axis scaled to zero cannot be undone. The offset (5, 4, 0) turns into (0, 4, 5) locally,
    // and the 5 must become 0 rather than infinite.
    A.GetTransform().SetLocalScale({2, 2, 0});
    EXPECT_TRUE(Approximately(A.GetTransform().PointToLocal({15, 4, 0}), Vector3(0, 2, 0)));
}

TEST_F(SceneObjectTest, AWorldPoseHoldsWhateverHasMovedAndBeenReadBefore)
{
    Random random;
    std::vector<SceneObject*> objects{&A, &B};
    while (objects.size() < 8)
        objects.push_back(&SceneObject::Create("", random.Pick(objects)));
    // Nothing here is rotated or scaled, so adding up local positions gives the world position.
    // Whole numbers keep the sums exact, which allows == below.
    const auto position = [](const SceneObject* object) {
        Vector3 sum;
        for (; object; object = object->Parent())
            sum += object->GetTransform().LocalPosition();
        return sum;
    };
    for (int i = 0; i < 2000; ++i)
    {
        SceneObject& mover = *random.Pick(objects);
        mover.GetTransform().SetLocalPosition(Vector3::One * static_cast<float>(i % 7));
        if (SceneObject* parent = random.Pick(objects); !parent->IsBelow(mover))
            mover.SetParent(parent, random.Chance(0.5f) ? Keep::WorldPlacement : Keep::LocalPlacement);
        // Only one object is checked each round, so others go unread through several moves and a
        // pose kept too long would show up later.
        const SceneObject* read = random.Pick(objects);
        ASSERT_EQ(read->GetTransform().Position(), position(read)) << i;
    }
}
}
