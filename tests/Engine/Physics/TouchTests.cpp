/*
 * Places colliders in a scene, steps the simulation and compares what listeners heard with what
 * the geometry implies. Trigger events become sentences such as "A entered B" in one shared list
 * that is emptied after a step, so an expectation covers just the events since the previous one.
 * Contact tests collect whole contacts or words in local variables instead. Listeners have to
 * subscribe before the step whose events they are to hear.
 */
#include "Engine/Physics/PhysicsTest.h"

namespace Testing
{
namespace
{
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class TouchTest : public PhysicsTest
{
protected:
    // A sphere of radius 1 on a kinematic body, so gravity does not move it out of the overlap a
    // test has set up.
    static Collider& AddTrigger(std::string name, Vector3 position)
    {
        SceneObject& object = Place(std::move(name), position);
        object.AddComponent<RigidBody>().SetKinematic(true);
        Collider& trigger = object.AddComponent<SphereCollider>(1.0f);
        trigger.SetTrigger(true);
        return trigger;
    }

    void ListenToTriggers(PhysicsComponent& listener)
    {
        // The listener's name is copied on subscribing, while the other side's name is read when
        // the event arrives.
        const auto note = [this, name = listener.GetSceneObject().Name()](const char* what) {
            return [=, this](Ref<Collider> other) { _heard.push_back(name + what + other->GetSceneObject().Name()); };
        };
        listener.OnTriggerEntered().Subscribe(note(" entered ")).AddTo(_subscriptions);
        listener.OnTriggerStaying().Subscribe(note(" in ")).AddTo(_subscriptions);
        listener.OnTriggerLeft().Subscribe(note(" left ")).AddTo(_subscriptions);
    }

    std::vector<std::string> HeardInNextStep()
    {
        RunFrames();
        return std::exchange(_heard, {});
    }

private:
    std::vector<std::string> _heard;
};

TEST_F(TouchTest, TwoTriggersReportToBothSides)
{
    Collider& a = AddTrigger("A", {});
    // Two radii of 1 reach 2, so centres 1.9 apart overlap by 0.1.
    Collider& b = AddTrigger("B", {1.9f, 0, 0});
    ListenToTriggers(a);
    // One side listens on the collider and the other on its body; both must hear the pair.
    ListenToTriggers(*b.Body());
    EXPECT_THAT(HeardInNextStep(), ElementsAre("A entered B", "B entered A"));
    EXPECT_THAT(HeardInNextStep(), ElementsAre("A in B", "B in A"));

    // Switching a collider off ends the overlap silently, and switching it on again counts as a
    // new entry.
    b.SetEnabled(false);
    EXPECT_THAT(HeardInNextStep(), IsEmpty());
    b.SetEnabled(true);
    EXPECT_THAT(HeardInNextStep(), ElementsAre("A entered B", "B entered A"));

    b.Body()->SetDetectsCollisions(false);
    EXPECT_THAT(HeardInNextStep(), IsEmpty());
    b.Body()->SetDetectsCollisions(true);
    EXPECT_THAT(HeardInNextStep(), ElementsAre("A entered B", "B entered A"));

    // The centres are now about 2.12 apart, more than the two radii, and moving apart does report
    // a leave.
    b.GetTransform().SetPosition({1.5f, 1.5f, 0});
    EXPECT_THAT(HeardInNextStep(), ElementsAre("A left B", "B left A"));
}

TEST_F(TouchTest, ATriggerSeesWhatTheMatrixAllowsAndNeedsABodyOnOneSide)
{
    AddFloor().GetSceneObject().SetName("Floor");
    Collider& zone = AddBlock({});
    zone.GetSceneObject().SetName("Zone");
    zone.SetTrigger(true);
    ListenToTriggers(zone);
    EXPECT_THAT(HeardInNextStep(), IsEmpty());

    // The probe brings the body that zone and floor lack. Nobody listens to the floor, so three
    // sentences are expected, not four.
    Collider& probe = AddTrigger("Probe", {});
    ListenToTriggers(probe);
    EXPECT_THAT(HeardInNextStep(),
                UnorderedElementsAre("Probe entered Floor", "Probe entered Zone", "Zone entered Probe"));
    // A layer change that forbids the pair is reported as leaving, unlike the silent switches in
    // the test above.
    probe.GetSceneObject().SetLayer(Layers::Named("Effects"));
    EXPECT_THAT(HeardInNextStep(), UnorderedElementsAre("Probe left Floor", "Probe left Zone", "Zone left Probe"));
}

TEST_F(TouchTest, AListenerMayDestroyWhatItIsToldOf)
{
    Collider& collector = AddTrigger("Collector", {});
    for (int i = 0; i < 3; ++i)
        AddTrigger("Coin", {0, i * 0.1f, 0});
    int collected = 0;
    collector.OnTriggerEntered()
        .Subscribe([&](Ref<Collider> coin) {
            // Destroying the coin and querying the scene both happen while events are still being
            // delivered. The second coin also takes the collector with it, so the third overlap
            // must go untold.
            coin->GetSceneObject().DestroyImmediate();
            Physics::OverlapSphere({}, 5);
            if (++collected == 2)
                collector.GetSceneObject().DestroyImmediate();
        })
        .AddTo(_subscriptions);
    // The second frame would reveal an event left over for the destroyed collector.
    RunFrames(2);
    EXPECT_EQ(collected, 2);
}

TEST_F(TouchTest, ASleepingBodyKeepsItsContactsThroughAChangeAndMeetsWhatAppearsInIt)
{
    AddFloor();
    RigidBody& crate = AddCrate({0, 0.5f, 0});
    RunSeconds(3);
    ASSERT_TRUE(crate.IsSleeping());
    std::string heard;
    // Subscribing after the crate has fallen asleep keeps its landing on the floor out of the
    // record.
    crate.OnContactBegun().Subscribe([&] { heard += "begun "; }).AddTo(_subscriptions);
    crate.OnContactEnded().Subscribe([&] { heard += "ended "; }).AddTo(_subscriptions);

    // A new mass must not make the resting contact end and begin again.
    crate.SetMass(20);
    RunSeconds(3);
    EXPECT_EQ(heard, "");
    ASSERT_TRUE(crate.IsSleeping());
    AddBlock({0.99f, 0.5f, 0});
    RunFrames();
    EXPECT_EQ(heard, "begun ");
}

TEST_F(TouchTest, ContactsAreReportedForEachPairOfColliders)
{
    MeshCollider& floor = AddFloor();
    SceneObject& object = Place("Dumbbell", {0.3f, 1, 0.4f});
    RigidBody& body = object.AddComponent<RigidBody>(10.0f);
    Collider& left = Place("Left", {-1, 0, 0}, {}, &object).AddComponent<SphereCollider>();
    Collider& right = Place("Right", {1, 0, 0}, {}, &object).AddComponent<SphereCollider>();
    // The ghost hangs lowest and would reach the floor first if its layer let it collide.
    Collider& ghost = Place("Ghost", {0, -0.4f, 0}, {}, &object).AddComponent<SphereCollider>();
    ghost.GetSceneObject().SetLayer(Layers::Named("Effects"));

    std::vector<Contact> begun, continuing, ended, floorBegun;
    const auto keepIn = [](std::vector<Contact>& list) {
        return [&list](const Contact& contact) { list.push_back(contact); };
    };
    body.OnContactBegun().Subscribe(keepIn(begun)).AddTo(_subscriptions);
    right.OnContactContinuing().Subscribe(keepIn(continuing)).AddTo(_subscriptions);
    body.OnContactEnded().Subscribe(keepIn(ended)).AddTo(_subscriptions);
    floor.OnContactBegun().Subscribe(keepIn(floorBegun)).AddTo(_subscriptions);
    RunSeconds(1.5f);

    // The asserted size protects the indexing below.
    ASSERT_EQ(begun.size(), 2u);
    EXPECT_EQ(begun[0].OwnCollider, Ref(&left));
    EXPECT_EQ(begun[1].OwnCollider, Ref(&right));
    EXPECT_EQ(begun[0].OtherCollider.Get(), &floor);
    EXPECT_FALSE(begun[0].OtherBody);
    EXPECT_THAT(begun[0].Points()[0].Point, IsNear(Vector3{-0.7f, 0, 0.4f}, 0.01f));
    EXPECT_THAT(begun[0].Points()[0].Normal, IsNear(Vector3::Up));
    // The spheres fall 0.5 before touching: the root of 2 * 9.81 * 0.5 is 3.13. It points up
    // because the floor approaches as seen from the body.
    EXPECT_THAT(begun[0].RelativeVelocity, IsNear(Vector3{0, 3.13f, 0}, 0.2f));
    ASSERT_EQ(floorBegun.size(), 2u);
    EXPECT_EQ(floorBegun[0].OtherBody, Ref(&body));
    EXPECT_THAT(floorBegun[0].Points()[0].Normal, IsNear(Vector3::Down));
    // Two spheres share the 10 kg, so one carries the weight of 5 kg for a step.
    EXPECT_THAT(continuing.back().Impulse, IsNear(Vector3{0, 5 * 9.81f * Time::PhysicsStep, 0}, 0.02f));
    EXPECT_THAT(ended, IsEmpty());

    // Lifting one sphere ends its own pair although the body still rests on the other.
    right.GetTransform().SetLocalPosition({1, 1, 0});
    RunFrames(2);
    ASSERT_EQ(ended.size(), 1u);
    EXPECT_EQ(ended[0].OwnCollider, Ref(&right));
}
}
}
