/*
 * Tests what ray, sphere, box and overlap queries find, and how a character controller walks. Most
 * queries look straight down on objects whose heights are known, so the expected distances are
 * simple differences. Several tests query right after a change without running a frame, because
 * queries must see moved transforms and replaced meshes at once. The character tests walk the same
 * two seconds from different places and compare where the feet end up.
 */
#include "Engine/Physics/CharacterController.h"
#include "Engine/Physics/PhysicsTest.h"

namespace Testing
{
namespace
{
using QueryTest = PhysicsTest;

Ray DownFrom(Vector3 origin)
{
    return {origin, Vector3::Down};
}

TEST_F(QueryTest, EveryKindOfColliderIsHitOnItsScaledSurfaceAndNotFromInside)
{
    MeshBuilder cube;
    cube.AddBox(Vector3::One);
    const MeshData cubeData = cube.Take();
    MeshCollider& hull = AddMesh(cubeData);
    hull.SetConvex(true);
    // Every shape reaches 0.5 above its centre, so a scale of 4 in height puts each top at 2. The
    // sphere must therefore grow with its largest axis.
    const std::vector<Collider*> colliders = {&AddBlock({}), &Place("Sphere", {}).AddComponent<SphereCollider>(),
                                              &Place("Capsule", {}).AddComponent<CapsuleCollider>(0.2f, 1.0f),
                                              &AddMesh(cubeData), &hull};
    Vector3 place;
    for (Collider* collider : colliders)
    {
        // Moves this collider 10 further than the last, away from those still waiting at the
        // origin.
        place.X += 10;
        SCOPED_TRACE(place.X);
        collider->GetTransform().SetPose(place, Quaternion::FromEuler(0, 30, 0));
        // The negative X mirrors the shape, which must not turn its surface inside out.
        collider->GetTransform().SetLocalScale({-2, 4, 2});
        const float tolerance = collider == &hull ? 0.011f : 0.001f;
        const Ray ray = DownFrom(place.WithY(1000));

        // From 1000 down to the top at 2 is 998. A sphere of radius 0.5 touches 0.5 earlier and a
        // box with half height 1 touches 1 earlier.
        for (const auto& [hit, distance] :
             {std::pair(Physics::CastRay(ray), 998.0f), std::pair(Physics::CastSphere(ray, 0.5f), 997.5f),
              std::pair(Physics::CastBox(ray, {0.1f, 1, 0.1f}, {}), 997.0f)})
        {
            ASSERT_TRUE(hit);
            EXPECT_EQ(hit->Collider.Get(), collider);
            EXPECT_NEAR(hit->Distance, distance, tolerance);
            EXPECT_NEAR(hit->Point.Y, 2, tolerance);
            EXPECT_THAT(hit->Normal, IsNear(Vector3::Up, 0.01f));
        }
        EXPECT_NEAR(collider->WorldBounds().Max().Y, 2, 1e-4f);
        // The ray ends 0.1 above the surface. The next two start at the centre and have no
        // direction, and neither may hit.
        EXPECT_FALSE(Physics::CastRay(ray, 997.9f));
        EXPECT_FALSE(Physics::CastRay(DownFrom(place)));
        EXPECT_FALSE(Physics::CastRay({ray.Origin, Vector3::Zero}));
        // The sphere reaches down to 1.9 and overlaps the top at 2, while the box ends at 2.1 and
        // misses it.
        EXPECT_EQ(Physics::OverlapSphere(place.WithY(2.4f), 0.5f).size(), 1u);
        EXPECT_EQ(Physics::OverlapBox(place.WithY(2.6f), Vector3::One / 2, {}).size(), 0u);
    }
}

TEST_F(QueryTest, FiltersChooseAndAllHitsComeNearestFirst)
{
    Collider& low = AddBlock({0, 0, 0});
    Collider& trigger = AddBlock({0, 6, 0});
    RigidBody& body = AddCrate({0, 4, 0});
    Collider& road = AddBlock({0, 2, 0});
    trigger.SetTrigger(true);
    // From above the ray meets the trigger, the body, the road and the low block, in that order.
    // Triggers count only when asked for.
    const Ray ray = DownFrom({0, 10, 0});

    EXPECT_EQ(Physics::CastRay(ray)->Collider->Body(), &body);
    EXPECT_EQ(Physics::CastRay(ray, 100, {.HitsTriggers = true})->Collider.Get(), &trigger);
    EXPECT_EQ(Physics::CastRay(ray, 100, {.Ignored = &body})->Collider.Get(), &road);
    road.GetSceneObject().SetLayer(Layers::Named("Road"));
    // Leaving out the road and, by default, the trigger keeps the crate and the low block; the
    // farther one must come second.
    const std::vector<CastHit> hits = Physics::CastRayAll(ray, 100, {~LayerMask::Of(Layers::Named("Road"))});
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[1].Collider.Get(), &low);
}

TEST_F(QueryTest, AKinematicBodyIsFoundWhereItsTransformWasJustPut)
{
    SceneObject& lane = Place("Lane", {});
    RigidBody& car = AddCrate({});
    car.SetKinematic(true);
    car.GetSceneObject().SetParent(&lane);
    car.GetSceneObject().SetLayer(Layers::Named("Traffic"));
    RunFrames();
    // Moving the lane carries the car along as its child, so a change to a parent must reach the
    // body too.
    for (Transform* moved : {&car.GetTransform(), &lane.GetTransform(), &car.GetTransform()})
    {
        const Vector3 before = car.GetTransform().Position();
        moved->SetPosition(moved->Position() + Vector3{20, 0, 0});
        // This cast filters the car out by its layer. The two after it must still find the car at
        // its new place, with no frame run in between.
        EXPECT_FALSE(Physics::CastRay(DownFrom(before.WithY(5)), 100, {LayerMask::Of(Layers::Named("Road"))}));
        EXPECT_FALSE(Physics::CastRay(DownFrom(before.WithY(5))));
        EXPECT_TRUE(Physics::CastRay(DownFrom(before + Vector3{20, 5, 0})));
    }
}

TEST_F(QueryTest, AMeshColliderFollowsItsMeshAndNamesItsTriangles)
{
    MeshCollider& collider = AddFloor();
    const Ref<Mesh> mesh = collider.GetMesh();
    EXPECT_TRUE(Physics::CastRay(DownFrom({0, 1, 0})));
    // The collider must drop its old triangles by itself, as nothing tells it of the change.
    mesh->Clear();
    EXPECT_FALSE(Physics::CastRay(DownFrom({0, 1, 0})));

    // 7 by 9 squares give 126 triangles. A ray through the middle of each must name its place in
    // the mesh's own index list, whatever order the physics keeps inside.
    mesh->SetData(Tiles(7, 9, 3));
    for (int triangle = 0; triangle < mesh->TriangleCount(); ++triangle)
    {
        Vector3 middle;
        for (int corner = 0; corner < 3; ++corner)
            middle += mesh->Positions()[mesh->Indices()[triangle * 3 + corner]] / 3;
        ASSERT_EQ(Physics::CastRay(DownFrom(middle.WithY(1))).value().TriangleIndex, triangle);
    }
    EXPECT_FALSE(Physics::CastRay({{0, -1, 0}, Vector3::Up})) << "the back of a triangle";
}

class CharacterTest : public PhysicsTest
{
protected:
    /// Walks along x for two seconds and gives the place of the feet.
    static Vector3 WalkFrom(Vector3 start)
    {
        SceneObject& object = Place("Walker", start);
        // The centre lies at half the height of 1.8, so the object's position is that of the feet.
        auto& walker = object.AddComponent<CharacterController>(0.3f, 1.8f, Vector3{0, 0.9f, 0});
        for (int step = 0; step < 100; ++step)
        {
            RunFrames();
            // Move takes a distance, not a speed. The steady pull down keeps the walker on the
            // ground, and 100 steps at speed 3 make 6 along x.
            walker.Move(Vector3{3, -9.81f, 0} * Time::PhysicsStep);
        }
        EXPECT_TRUE(walker.IsGrounded());
        return object.GetTransform().Position();
    }
};

TEST_F(CharacterTest, ItClimbsStepsAndSlopesWithinItsLimitsAndSlidesAlongWalls)
{
    // Each obstacle has its own lane along z. The blocks at z -10 and -5 are centred at height 0,
    // so they stand out by 0.25 and 0.5, and both begin at x = 2. The ramps tilt by 20 and 60
    // degrees, and the wall is turned so that it leads towards larger z.
    AddFloor();
    AddBlock({6, 0, -10}, {8, 0.5f, 2});
    AddBlock({6, 0, -5}, {8, 1, 2});
    AddBlock({2, -0.1f, 5}, {20, 0.2f, 2}, Quaternion::FromEuler(0, 0, 20));
    AddBlock({2, 0, 10}, {20, 0.2f, 2}, Quaternion::FromEuler(0, 0, 60));
    AddBlock({3, 1, 15}, {10, 2, 0.2f}, Quaternion::FromEuler(0, -30, 0));

    EXPECT_THAT(WalkFrom({0, -0.05f, 0}), IsNear(Vector3{6, 0, 0}, 0.03f)) << "from inside the floor";
    EXPECT_THAT(WalkFrom({0, 0.5f, -10}), IsNear(Vector3{6, 0.25f, -10}, 0.15f)) << "a step";
    // The block's face at 2 less the radius of 0.3 stops the walker at 1.7.
    EXPECT_THAT(WalkFrom({0, 0, -5}), IsNear(Vector3{1.7f, 0, -5}, 0.03f)) << "too high";
    EXPECT_GT(WalkFrom({0, 0, 5}).Y, 1.2f) << "a slope";
    EXPECT_LT(WalkFrom({0, 0, 10}).Y, 0.1f) << "too steep";
    EXPECT_GT(WalkFrom({0, 0, 15}).Z, 16) << "a slanted wall";
}
}
}
