/*
 * Gives bike tests a flat world, ready bikes and a way to drive them. AddBike comes first; Ride
 * and Launch then set an input and run frames. That input stays in force after they return, so a
 * launched bike is still on the throttle.
 */
#pragma once

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

namespace Testing
{
using namespace Game;

/// Endless flat ground at y = 0.
class BikeTest : public EngineTest
{
public:
    static constexpr BikeInputSnapshot Throttle{.DriveAxes = {0, 1}};
    static constexpr BikeInputSnapshot Brake{.DriveAxes = {0, -1}};

    // The box is 1 m thick with its centre at -0.5, which puts its top at y = 0.
    BikeTest() { AddBox({0, -0.5f, 0}, {2000, 1, 2000}); }

    static SceneObject& AddBox(Vector3 center, Vector3 size, Vector3 degrees = {})
    {
        SceneObject& box = SceneObject::Create("Box");
        box.GetTransform().SetPose(center, Quaternion::FromEuler(degrees));
        box.AddComponent<BoxCollider>(size);
        return box;
    }

    static PlayerBike& Template(const std::string& name)
    {
        return *Catalogue::Get<PlayerBike>("templates/bikes/" + name);
    }

    /// A shipped bike without its looks, at rest at the origin.
    static BikePhysics& AddBike(const std::string& name = "Courier",
                                const std::function<void(BikeSettings&)>& edit = {})
    {
        PlayerBike& bike = Instantiate(Template(name));
        // The settings are edited before Init, so the bike is set up with the edited values. The
        // second after it lets the bike settle on its wheels.
        if (edit)
            edit(bike.GetSceneObject().Find<BikePhysicsSettings>()->Values);
        bike.Init({});
        RunSeconds(1);
        return bike.Physics();
    }

    static void Ride(BikePhysics& bike, const BikeInputSnapshot& input, float seconds)
    {
        bike.SetInput(input);
        RunSeconds(seconds);
    }

    /// Has a standing bike roll straight ahead at that many m/s.
    static void Launch(BikePhysics& bike, float speed)
    {
        Ride(bike, Throttle, 0.6f);
        // Speed over circumference is turns per second, times 60 for rpm: 20 m/s on a 2 m wheel is
        // 600.
        bike.Transmission().SetRearWheelRpmAndSyncEngine(speed / bike.RearWheel().Circumference() * 60);
        RunFrames();
    }
};
}
