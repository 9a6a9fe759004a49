#include "Client/Player/FreeRide.h"

#include "Client/CameraSystem/WorldCamera.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(FreeRide, Component, FIELD(_worldCamera), FIELD(_controls), FIELD(_crashCooldownSec));

namespace
{
constexpr float WatchSeconds = 0.1f;
/// A bike this many metres below the start has fallen off the world.
constexpr float FallDepth = 50;

// A safe place has ground no steeper than this cosine, and room for a ball that rolls this far ahead of it.
constexpr float FlatCosine = 0.99f;
constexpr float RoomAhead = 12;
constexpr float RoomRadius = 0.5f;
constexpr float RoomHeight = 0.9f;

bool IsAtSafePlace(const BikePhysics& bike, Vector3 heading)
{
    if (bike.IsCrashed().Value() || !bike.IsAllWheelsGrounded().Value() || bike.GetGroundNormal().Y < FlatCosine)
        return false;
    const RigidBody& body = bike.Rigidbody();
    const CastFilter obstacles{.Layers = Physics::LayersMetBy(body.GetSceneObject().Layer()), .Ignored = &body};
    return !Physics::CastSphere({body.Position() + Vector3::Up * RoomHeight, heading}, RoomRadius, RoomAhead,
                                obstacles);
}
}

void FreeRide::Init()
{
    const Params& params = InputParams();
    _safePlace = Start();
    _worldCamera->Init({.Player = this}).AddTo(Disposables());
    if (_controls)
        _controls->Init({this, _worldCamera, this}).AddTo(Disposables());

    FollowBike(*this, &BikePhysics::IsCrashed)
        .Subscribe([this](bool is) { OnCrashedChanged(is); })
        .AddTo(Disposables());
    Streams::Interval(WatchSeconds).Subscribe([this] { WatchBike(); }).AddTo(Disposables());
    if (params.User && params.Content)
        params.User->Bikes().EquippedBikeId().Subscribe([this](int id) { Equip(id); }).AddTo(Disposables());
}

void FreeRide::Dispose()
{
    RemoveBike();
    InitializableComponentBase::Dispose();
}

BikePhysicsInputHandler& FreeRide::PhysicsInputHandler() const
{
    return _controls->PhysicsInputHandler();
}

BikeInputUi& FreeRide::Controls() const
{
    return _controls->BikeInputUi();
}

void FreeRide::Equip(int bikeId)
{
    if (const auto* record = InputParams().Content->Bikes.Follow(bikeId))
        ChangeBike(*Catalogue::Get<BikePreset>(record->Preset)->Bike, bikeId);
}

void FreeRide::ChangeBike(const PlayerBike& bikeTemplate, int bikeId)
{
    RemoveBike();
    PlayerBike& bike = Instantiate(bikeTemplate, {&GetSceneObject(), _safePlace.Position, _safePlace.Rotation});
    bike.Init({bikeId, InputParams().User, InputParams().Content});
    BikePhysics& physics = bike.Physics();
    _isCrashed.Follow(physics.IsCrashed());
    _isAnyWheelGrounded.Follow(physics.IsAnyWheelGrounded());
    _isAllWheelsGrounded.Follow(physics.IsAllWheelsGrounded());
    _frontSurface.Follow(physics.FrontWheelSurfaceInContact());
    _onTriggerEntered.Follow(physics.OnTriggerEntered());
    _onCollision.Follow(physics.OnCollision());
    _bike.SetValue(&bike);
    _physics.SetValue(&physics);
}

Observable<> FreeRide::WaitUntilBikeAndCharacterReady() const
{
    return _bike.First([](Ref<PlayerBike> bike) { return bike != nullptr; }).AsUnit();
}

Vector3 FreeRide::WorldPosition() const
{
    return _bike.Value() ? _bike.Value()->GetTransform().Position() : _safePlace.Position;
}

Quaternion FreeRide::WorldRotation() const
{
    return _bike.Value() ? _bike.Value()->GetTransform().Rotation() : Quaternion();
}

void FreeRide::RemoveBike()
{
    StopBikeResetting();
    const Ref<PlayerBike> bike = _bike.Value();
    _bike.SetValue(nullptr);
    _physics.SetValue(nullptr);
    if (!bike)
        return;
    bike->Dispose();
    bike->GetSceneObject().DestroyImmediate();
}

void FreeRide::OnCrashedChanged(bool isCrashed)
{
    if (isCrashed)
        _pendingReset = Streams::Timer(_crashCooldownSec).Subscribe([this] { ResetBikeSamePlace(); });
}

void FreeRide::WatchBike()
{
    if (!_bike.Value())
        return;
    const BikePhysics& bike = _bike.Value()->Physics();
    const Vector3 position = bike.Rigidbody().Position();
    const Vector3 heading = (bike.Rigidbody().Rotation() * Vector3::Forward).WithY(0).Normalized();
    if (position.Y < Start().Position.Y - FallDepth)
        ResetBikeToInitialState();
    else if (IsAtSafePlace(bike, heading))
        _safePlace = {position, Quaternion::LookRotation(heading)};
}

void FreeRide::ResetBikeSamePlace()
{
    ResetTo(_safePlace);
}

void FreeRide::ResetBikeToInitialState()
{
    ResetTo(Start());
}

void FreeRide::ResetTo(Place place)
{
    Reset(place.Position, place.Rotation, _isCrashed.Value() ? "bike_crashed" : "respawn_button_pressed");
}

void FreeRide::Reset(Vector3 position, Quaternion direction, const std::string& reason)
{
    StopBikeResetting();
    _safePlace = {position, direction};
    if (const Ref<PlayerBike> bike = _bike.Value())
        bike->Physics().ResetState(position, direction);
    _respawned.Execute(reason);
}

FreeRide::Place FreeRide::Start() const
{
    return {InputParams().Position, InputParams().Rotation};
}
}
