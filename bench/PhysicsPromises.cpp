/*
 * Measures what the engine adds to Bullet. OurStreet and BareStreet build the same street, one
 * through scene objects and one straight on a Bullet world, and both offer Step and Hits, so the
 * templates Steps and Rays can time either. They share the ground mesh and the functions that
 * place cars, crates and rays, which keeps the work on the two sides equal. A separate benchmark
 * times frames with a fast body on two wheels against a fixed limit.
 */
#include "Engine/Base/Time.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Physics/Simulation/Bullet.h"
#include "Engine/Physics/WheelCollider.h"
#include "Engine/Scene/SceneObject.h"
#include "Promise.h"

#include <deque>

namespace
{
using namespace Engine;
using Simulation::ToBullet;

constexpr int CarCount = 30;
constexpr int CrateCount = 20;
constexpr int RayCount = 1000;
constexpr Vector3 CarSize{1.8f, 1.4f, 4.2f};
/// Reaches the car ahead.
constexpr Vector3 LookAheadSize{2, 1.4f, 6};
// Along Z the box covers 5.5 ± 3, from 2.5 to 8.5 m before the car's centre. Thirty cars on a
// circle of radius 40 are about 8.4 m apart, so the tail of the next one, at about 6.3 m, lies
// inside it.
constexpr Vector3 LookAheadCenter{0, 0, 5.5f};

/// 5,000 triangles over 100 by 100 metres.
MeshData Ground()
{
    MeshBuilder builder;
    for (float x = -50; x < 50; x += 2)
        for (float z = -50; z < 50; z += 2)
            builder.At(Vector3{x, 0, z}).AddQuad({0, 0, 0}, {0, 0, 2}, {2, 0, 2}, {2, 0, 0});
    return builder.Take();
}

/// The cars follow each other round a circle.
std::pair<Vector3, Quaternion> CarPose(int car, int step)
{
    // Neighbours are 12 degrees apart and a step turns each car by 0.3, so car 3 at step 10 stands
    // at 39 degrees. 1,200 steps make a full turn, so the wrap causes no jump.
    const Quaternion heading = Quaternion::FromEuler(0, 360.0f * car / CarCount + 0.3f * (step % 1200), 0);
    return {heading * Vector3{-40, 0.8f, 0}, heading};
}

Vector3 CratePlace(int crate)
{
    // The division is one of integers and gives the row: crate 7 is in column 2 of row 1, at X
    // -0.4 and Z -1.7.
    return {crate % 5 * 3.3f - 7, 0.5f, crate / 5 * 3.3f - 5};
}

Ray RayAt(int index)
{
    // The rays start 5 m up on a grid from -45 to 44.9. By the time they reach the ground they
    // have drifted 1.5 m in X and 1 m in Z, at most to 46.4, so they still meet the ground within
    // its 50 m.
    return {{index % 32 * 2.9f - 45, 5, index / 32 * 2.9f - 45}, {0.3f, -1, 0.2f}};
}
constexpr float RayLength = 20;

class OurStreet
{
public:
    OurStreet()
    {
        SceneObject& road = SceneObject::Create("Road");
        road.SetLayer(Layers::Named("Road"));
        road.AddComponent<MeshCollider>(&_ground);
        for (int i = 0; i < CarCount; ++i)
            AddCar();
        for (int i = 0; i < CrateCount; ++i)
        {
            SceneObject& crate = SceneObject::Create("Crate");
            crate.GetTransform().SetPosition(CratePlace(i));
            crate.AddComponent<BoxCollider>();
            _crates.push_back(&crate.AddComponent<RigidBody>(10.0f));
        }
        // AddCar gives the cars no pose. This first step puts them on the circle before anything
        // is timed, which Rays needs because it never steps.
        Step();
    }
    // This runs before the members are destroyed, so the reset comes while the mesh given to the
    // road's collider still exists.
    ~OurStreet() { Loop::Reset(); }

    void Step()
    {
        ++_step;
        for (int i = 0; i < CarCount; ++i)
        {
            const auto [position, rotation] = CarPose(i, _step);
            _cars[i]->SetPose(position, rotation);
        }
        // Crates at rest would fall asleep and cost less. BareStreet gets the same effect by
        // turning deactivation off.
        for (RigidBody* crate : _crates)
            crate->Wake();
        Loop::RunFrame(Time::PhysicsStep);
    }

    static bool Hits(const Ray& ray) { return Physics::CastRay(ray, RayLength).has_value(); }

private:
    void AddCar()
    {
        SceneObject& car = SceneObject::Create("Car");
        car.AddComponent<BoxCollider>(CarSize);
        RigidBody& body = car.AddComponent<RigidBody>();
        body.SetKinematic(true);
        body.OnTriggerEntered().Subscribe([] {}).AddTo(_subscriptions);
        SceneObject& lookAhead = SceneObject::Create("LookAhead", &car);
        lookAhead.SetLayer(Layers::Named("Detector"));
        lookAhead.AddComponent<BoxCollider>(LookAheadSize, LookAheadCenter).SetTrigger(true);
        _cars.push_back(&car.GetTransform());
    }

    Mesh _ground{Ground()};
    std::vector<Transform*> _cars;
    std::vector<RigidBody*> _crates;
    DisposableGroup _subscriptions;
    int _step = 0;
};

/// The same street in the library alone; it reports nothing and writes no transforms.
class BareStreet
{
public:
    BareStreet()
    {
        using Group = btBroadphaseProxy;
        const int moving = Group::AllFilter & ~Group::StaticFilter;
        // Bullet now refreshes the bounds of active bodies only, which spares the ground. The cars
        // still get theirs, because Add keeps them from being deactivated.
        _world.setForceUpdateAllAabbs(false);
        Add(0, _groundShape, {}, btCollisionObject::CF_STATIC_OBJECT, Group::StaticFilter, moving);
        for (int i = 0; i < CarCount; ++i)
        {
            const int kinematic = btCollisionObject::CF_KINEMATIC_OBJECT;
            const Vector3 place = CarPose(i, 0).first;
            // Bullet pairs two bodies only if each one's group is in the other's mask. Cars
            // therefore skip each other and the ground, but meet crates and look-ahead boxes.
            _cars.push_back(
                Add(0, _carShape, place, kinematic, Group::KinematicFilter, moving & ~Group::KinematicFilter));
            _lookAheads.push_back(Add(0, _lookAheadShape, place, kinematic | btCollisionObject::CF_NO_CONTACT_RESPONSE,
                                      Group::SensorTrigger, moving));
        }
        for (int i = 0; i < CrateCount; ++i)
            Add(10, _crateShape, CratePlace(i), 0, Group::DefaultFilter, Group::AllFilter);
        Step();
    }

    void Step()
    {
        ++_step;
        for (int i = 0; i < CarCount; ++i)
        {
            const auto [position, rotation] = CarPose(i, _step);
            _cars[i]->setWorldTransform(btTransform(ToBullet(rotation), ToBullet(position)));
            // The box is a body of its own here, not a child of the car, so its offset has to be
            // turned with the car by hand: at a heading of 90 degrees the 5.5 m point along X.
            _lookAheads[i]->setWorldTransform(
                btTransform(ToBullet(rotation), ToBullet(position + rotation * LookAheadCenter)));
        }
        // With 0 as the maximum of substeps Bullet makes one step of just this length and doesn't
        // split or save up time.
        _world.stepSimulation(Time::PhysicsStep, 0);
    }

    bool Hits(const Ray& ray) const
    {
        btCollisionWorld::ClosestRayResultCallback hit(ToBullet(ray.Origin), ToBullet(ray.PointAt(RayLength)));
        // Having no contact response doesn't hide a body from rays. Without this mask they would
        // stop at the look-ahead boxes.
        hit.m_collisionFilterMask &= ~btBroadphaseProxy::SensorTrigger;
        _world.rayTest(hit.m_rayFromWorld, hit.m_rayToWorld, hit);
        return hit.hasHit();
    }

private:
    btRigidBody* Add(float mass, btCollisionShape& shape, Vector3 place, int flags, int group, int mask)
    {
        btVector3 inertia(0, 0, 0);
        if (mass > 0)
            shape.calculateLocalInertia(mass, inertia);
        btRigidBody& body = _bodies.emplace_back(mass, nullptr, &shape, inertia);
        body.getWorldTransform().setOrigin(ToBullet(place));
        // The constructor marks a body without mass as static. This replaces the mark, so cars
        // become kinematic and pass the check below. Place and flags must be set before
        // addRigidBody, which reads both.
        body.setCollisionFlags(flags);
        if (!body.isStaticObject())
            body.setActivationState(DISABLE_DEACTIVATION);
        _world.addRigidBody(&body, group, mask);
        return &body;
    }

    // The order of the members matters: the triangle array points into this mesh, the shape into
    // the array, the bodies to the shapes and the world to the bodies. Each is destroyed before
    // what it points to.
    MeshData _ground = Ground();
    btTriangleIndexVertexArray _triangles{static_cast<int>(_ground.Indices.size() / 3),
                                          reinterpret_cast<int*>(_ground.Indices.data()),
                                          3 * sizeof(int),
                                          static_cast<int>(_ground.Positions.size()),
                                          &_ground.Positions[0].X,
                                          sizeof(Vector3)};
    btBvhTriangleMeshShape _groundShape{&_triangles, true};
    btBoxShape _carShape{ToBullet(CarSize / 2)};
    btBoxShape _lookAheadShape{ToBullet(LookAheadSize / 2)};
    btBoxShape _crateShape{ToBullet(Vector3::One / 2)};
    // A deque, since the world and the two vectors keep pointers to the bodies, and emplace_back
    // doesn't move those already there.
    std::deque<btRigidBody> _bodies;
    std::vector<btRigidBody*> _cars;
    std::vector<btRigidBody*> _lookAheads;
    btDefaultCollisionConfiguration _configuration;
    btCollisionDispatcher _dispatcher{&_configuration};
    btDbvtBroadphase _broadphase;
    btSequentialImpulseConstraintSolver _solver;
    btDiscreteDynamicsWorld _world{&_dispatcher, &_broadphase, &_solver, &_configuration};
    int _step = 0;
};

template <class Street>
void Steps(benchmark::State& state)
{
    Street street;
    for (auto _ : state)
        street.Step();
}

template <class Street>
void Rays(benchmark::State& state)
{
    const Street street;
    for (auto _ : state)
        for (int i = 0; i < RayCount; ++i)
            benchmark::DoNotOptimize(street.Hits(RayAt(i)));
}

/// A whole frame with nothing in it but a bike that goes to and fro at 60 m/s.
void BikeStep(benchmark::State& state)
{
    Mesh ground(Ground());
    SceneObject::Create("Road").AddComponent<MeshCollider>(&ground);
    SceneObject& bike = SceneObject::Create("Bike");
    bike.AddComponent<BoxCollider>(Vector3{0.3f, 0.7f, 1.7f}, Vector3{0, 0.85f, 0});
    for (const float z : {-0.7f, 0.7f})
    {
        bike.AddComponent<WheelCollider>(WheelCollider::Settings{.Center = {0, 0.45f, z}});
        bike.AddComponent<SphereCollider>(0.05f, Vector3{0, 0.45f, z});
    }
    RigidBody& body = bike.AddComponent<RigidBody>(200.0f);
    body.SetCenterOfMass({});

    int step = 15;
    for (auto _ : state)
    {
        // The sign changes every 30 frames. Starting at 15 makes the first stretch 14 frames long,
        // about half of one, so the bike swings about its starting point instead of to one side of
        // it. Y is kept, so that falling and the wheels' support still act.
        body.SetVelocity({0, body.Velocity().Y, ++step / 30 % 2 == 0 ? 60.0f : -60.0f});
        body.SetAngularVelocity({});
        Loop::RunFrame(Time::PhysicsStep);
    }
    Loop::Reset();
}

const auto step = Bench::Promise::Ratio("Physics: step of 30 cars, 20 bodies / the library alone", Steps<OurStreet>,
                                        Steps<BareStreet>, 1.3);
const auto rays =
    Bench::Promise::Ratio("Physics: 1,000 rays / the library alone", Rays<OurStreet>, Rays<BareStreet>, 1.3);
const auto bike = Bench::Promise::Microseconds("Physics: step of a body on two wheels at 60 m/s", BikeStep, 15);
}
