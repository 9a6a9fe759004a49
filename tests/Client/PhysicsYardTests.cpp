/*
 * The test runs a physics scene for 500 frames and checks the path of a wheeled body at each of
 * them, along with the height of every rigid body.
 */
#include "Engine/Physics/RigidBody.h"
#include "Engine/Physics/WheelCollider.h"
#include "Engine/Rendering/Visuals/Ribbons.h"
#include "Engine/Scene/Scene.h"
#include "Support/EngineTest.h"

namespace Testing
{
namespace
{
using namespace Engine;
using PhysicsYardTest = EngineTest;

TEST_F(PhysicsYardTest, TheFrameJumpsAndComesRoundAndNothingFallsThroughTheGround)
{
    Scene::LoadNow("PhysicsYard").Activate();
    EXPECT_GT(Scene::FindAnywhere<LineVisual>()->Points.size(), 2u);
    const RigidBody& frame = *Scene::FindAnywhere<WheelCollider>()->Body();

    float highest = 0;
    for (int step = 0; step < 500; ++step)
    {
        RunFrames();
        highest = std::max(highest, frame.Position().Y);
        // The distance is taken in the ground plane from the world's origin, so the frame must
        // keep between 11.5 and 16.5. Asserting inside the loop stops at the first step that
        // strays.
        ASSERT_NEAR(frame.Position().XZ().Length(), 14, 2.5f) << "step " << step;
        for (const Ref<RigidBody>& body : Scene::FindAllAnywhere<RigidBody>())
            ASSERT_GT(body->Position().Y, -0.2f) << body->GetSceneObject().Path();
    }
    // These need the whole run: the jump is known by the highest point, the speed by the last
    // frame.
    EXPECT_GT(highest, 1);
    EXPECT_NEAR(frame.Velocity().Length(), 10, 1);
}
}
}
