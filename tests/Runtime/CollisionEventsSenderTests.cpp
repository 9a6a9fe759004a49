/*
 * Drops a crate made of two boxes onto the ground in a real physics scene and checks which of its
 * parts hear about the contact. The sender sits on the crate with the rigid body and passes events
 * to listeners on the child objects. Enter and stay events go to the listener whose own collider
 * is touched, while the exit event reaches both parts.
 */
#include "Engine/Physics/Collider.h"
#include "Engine/Scene/Scene.h"
#include "Runtime/Contacts/CollisionEventsSender.h"
#include "Support/EngineTest.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
// Returns the collider on its own object, which lets the sender tell Foot from Top. It records
// what it hears for the tests to read.
class Bumper : public Component,
               public ICollisionEnterListener,
               public ICollisionStayListener,
               public ICollisionExitListener
{
    OBJECT_TYPE(Bumper)

    Ref<Engine::Collider> Collider() const override { return GetSceneObject().Find<Engine::Collider>(); }
    void OnContactEnterEvent(const Contact&, std::span<const ContactPoint>) override { Heard += "enter "; }
    void OnContactStayEvent(const Contact&, std::span<const ContactPoint>) override { ++Stays; }
    void OnContactExitEvent() override { Heard += "exit "; }

    std::string Heard;
    int Stays = 0;
};
DESCRIBE_TYPE(Bumper, Component);

struct CollisionEventsSenderTest : Testing::EngineTest
{
    /// Drops a crate of two boxes, one above the other, on the ground.
    void Drop(const std::string& stayListeners)
    {
        // The stay listeners are pasted in as raw JSON, so the caller must pass a complete array.
        WriteAsset("scenes/Drop.json", R"({"Objects": [
            {"Name": "Ground", "Position": [0, -1.1, 0], "Components": [{"Type": "BoxCollider"}]},
            {"Name": "Crate",
             "Components": [{"Type": "RigidBody"},
                            {"Type": "CollisionEventsSender", "CollisionEnterListeners": ["./Top", "./Foot"],
                             "CollisionExitListeners": ["./Top", "./Foot"], "CollisionStayListeners": )" +
                                           stayListeners + R"(}],
             "Children": [{"Name": "Foot", "Components": [{"Type": "BoxCollider"}, {"Type": "Bumper"}]},
                          {"Name": "Top", "Position": [0, 1, 0], "Components": [{"Type": "BoxCollider"}, {"Type": "Bumper"}]}]}]})");
        Scene& scene = Scene::LoadNow("Drop");
        scene.Activate();
        // Roots follow the order of the objects in the JSON: Ground is 0 and Crate is 1.
        Crate = scene.Roots()[1];
        RunSeconds(0.4f);
    }

    const Bumper& Part(std::string_view name) const { return *Crate->FindChild(name)->Find<Bumper>(); }

    Ref<SceneObject> Crate;
};
}

TEST_F(CollisionEventsSenderTest, EachListenerHearsItsOwnColliderAndAllHearTheEnd)
{
    Drop(R"(["./Top", "./Foot"])");
    // Lifting the crate by 10 ends the contact, and the frames after it give the exit event time
    // to arrive. The event carries no contact, so Top hears it without ever having heard an enter.
    Crate->GetTransform().SetPosition({0, 10, 0});
    RunFrames(2);

    EXPECT_EQ(Part("Foot").Heard, "enter exit ");
    EXPECT_GT(Part("Foot").Stays, 0);
    EXPECT_EQ(Part("Top").Heard, "exit ");
    EXPECT_EQ(Part("Top").Stays, 0);
}

TEST_F(CollisionEventsSenderTest, AFaultyEntryIsReportedOnceAndThoseBeforeItStillHear)
{
    // Entry 1 repeats the listener of entry 0. Contact goes on for many steps, yet one error is
    // expected, and entry 0 must keep receiving stay events.
    Drop(R"(["./Foot", "./Foot"])");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("entry 1 of Crate")));
    EXPECT_GT(Part("Foot").Stays, 0);
}
