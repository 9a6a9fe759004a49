/*
 * Provides the common ground for tests of skins: a bike whose readings are set by hand and a
 * fixture that makes skins bound to it. A test changes the bike through its setters or the
 * protected members opened here, runs frames, and looks at parts of the skin found by path. What
 * Init returns is collected in one group, which is cleared when the fixture goes.
 */
#pragma once

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Skin/PlayerBikeLobbySkin.h"
#include "Client/Player/Bike/Transmission/BikeContinuouslyVariableTransmission.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Physics/WheelCollider.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

namespace Testing
{
using namespace Game;

/// A bike at the origin whose readings the test sets. It never moves.
class StagedBike final : public BikePhysics
{
public:
    // MakeParts is static because it runs before the base class is built. The transmission needs
    // the finished bike, so it is initialised in the body.
    explicit StagedBike(const BikeSettings& settings) : BikePhysics(settings, MakeParts())
    {
        Transmission().Init({this});
        SetGrounded(true);
    }

    // Keeps the velocity and both movement flags in step, as nothing else here derives the flags.
    // For example 90 gives 25 metres per second forwards, and a negative speed counts as moving
    // and as backward.
    void SetSpeed(float kilometersPerHour)
    {
        _velocity = Vector3::Forward * (kilometersPerHour / KilometersPerHourPerMeterPerSecond);
        _isMoving.SetValue(kilometersPerHour != 0);
        _isMovingBackward.SetValue(kilometersPerHour < 0);
    }
    void SetGrounded(bool isGrounded) { _isAnyWheelGrounded.SetValue(isGrounded); }

    Vector3 Velocity() const override { return _velocity; }
    int RoundedSpeedKilometersPerHour() const override { return Math::RoundToInt(SpeedKilometersPerHour()); }
    // The rear wheel shares the reading for any wheel, so SetGrounded lifts or lands both.
    const ReadOnlyProperty<bool>& IsRearWheelGrounded() const override { return _isAnyWheelGrounded; }
    Vector3 GetGroundNormal() const override { return Vector3::Up; }
    Vector3 GetAdditionalGravity() const override { return {}; }
    void SetInput(const BikeInputSnapshot& input) override { _input = input; }
    void CrushBike() override { _isCrashed.SetValue(true); }
    void ResetState(Vector3, Quaternion) override { _isCrashed.SetValue(false); }
    void UpdateManeuverability() override {}
    void SyncPlayerNetworkData(SyncBikePhysics&, bool) override {}

    using BikePhysics::_collisionExit, BikePhysics::_mainColliderCollisionStay, BikePhysics::_onCollision;
    using BikePhysics::_isBraking, BikePhysics::_isDrifting, BikePhysics::_leanAngle, BikePhysics::_steerAngle;
    using BikePhysics::_wheeleeVisualAngle;

private:
    static BikeWheelPhysics* MakeWheel(SceneObject& bike)
    {
        SceneObject& wheel = SceneObject::Create("Wheel", &bike);
        // The collider is there for the wheel component but switched off, so it takes no part in
        // the simulation.
        wheel.AddComponent<WheelCollider>().SetEnabled(false);
        return &wheel.AddComponent<BikeWheelPhysics>();
    }

    static BikeParts MakeParts()
    {
        SceneObject& bike = SceneObject::Create("Bike");
        RigidBody& body = bike.AddComponent<RigidBody>();
        // A kinematic body is not moved by forces or gravity, which keeps the bike at the origin.
        body.SetKinematic(true);
        return {.Body = &body,
                .FrontWheel = MakeWheel(bike),
                .RearWheel = MakeWheel(bike),
                .Transmission = &bike.AddComponent<BikeContinuouslyVariableTransmission>()};
    }

    Vector3 _velocity;
};

class LooksTest : public EngineTest
{
public:
    // Releases the skins while Bike and the engine are still alive, because the skins are bound to
    // the bike.
    ~LooksTest() override { Skins.Clear(); }

    // The name picks a template under templates/bikes/skins. The skin is initialised before it is
    // returned, and clearing Skins ends that use.
    PlayerBikeLobbySkin& AddBikeSkin(NetworkType type = NetworkType::Local, const std::string& name = "Courier")
    {
        auto& skin = Instantiate(*Catalogue::Get<PlayerBikeLobbySkin>("templates/bikes/skins/" + name));
        skin.Init({type, &Bike}).AddTo(Skins);
        return skin;
    }

    template <class T>
    static T& Part(const Component& skin, std::string_view path)
    {
        const Ref<SceneObject> part = skin.GetSceneObject().FindChild(path);
        return *Ref<T>(part->Find<T>());
    }

    // Has to stay above Bike, which is constructed from it. Tests also change it afterwards and
    // expect the skins to follow.
    BikeSettings Settings{.MaxSpeed = 100, .MaxSteerAngle = 30, .MaxLeanAngle = 40};
    StagedBike Bike{Settings};
    DisposableGroup Skins;
};
}
