/*
 * Times a physics step with one bike and with a hundred, each steering in a circle of its own on a
 * flat ground. Setting up and getting up to speed happen before the timed loop, and a check after
 * it rejects the result if a bike has slowed down.
 */
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Promise.h"

namespace
{
using namespace Game;

/// Metres between the circles that the bikes ride.
constexpr float Spacing = 120;
// A hundred bikes make a square of ten by ten.
constexpr int RowLength = 10;

void AddGround()
{
    const Ref<Mesh> box = Catalogue::Get<Mesh>("builtin/Box");
    SceneObject& ground = SceneObject::Create("Ground");
    ground.GetTransform().SetLocalPosition({0, -0.5f, 0});
    ground.GetTransform().SetLocalScale({4000, 1, 4000});
    ground.AddComponent<MeshCollider>(box);
    ground.AddComponent<MeshVisual>().Mesh = box;
}

/// Whole frames of one step each: the bikes' rules, their suspension and the solver, without their looks.
template <int BikeCount>
void RideInCircles(benchmark::State& state)
{
    Paths::SetUserData(Paths::DefaultUserData("varnholt-promises")); // the bike reads a preference; nothing is written
    AddGround();
    std::vector<BikePhysics*> bikes;
    for (int index = 0; index < BikeCount; ++index)
    {
        // The division is of integers and gives the row: bike 37 starts at column 7, row 3, which
        // is (840, 0, 360).
        const Vector3 start = Vector3(index % RowLength, 0, index / RowLength) * Spacing;
        PlayerBike& bike = Instantiate(*Catalogue::Get<PlayerBike>("templates/bikes/Courier"), {.Position = start});
        bike.Init({});
        bike.Physics().SetInput({.DriveAxes = {1, 1}});
        bikes.push_back(&bike.Physics());
    }
    // Not timed: the bikes need these steps to reach the speed that the check below asks for.
    for (int step = 0; step < 500; ++step)
        Loop::RunFrame(Time::PhysicsStep);

    for (auto _ : state)
        Loop::RunFrame(Time::PhysicsStep);

    // A bike that stands or has fallen could make the step look cheaper than a ridden one.
    if (std::ranges::any_of(bikes, [](const BikePhysics* bike) { return bike->CurrentSpeedRatio() < 0.9f; }))
        state.SkipWithError("a bike was no longer riding");
    Loop::Reset();
}

// The second limit is a hundred times the first, so the cost may grow in proportion to the bikes,
// but no faster.
const auto oneBike = Bench::Promise::Microseconds("Bike: a physics step of one ridden bike", RideInCircles<1>, 30);
const auto manyBikes =
    Bench::Promise::Microseconds("Bike: a physics step of 100 ridden bikes", RideInCircles<100>, 3000);
}
