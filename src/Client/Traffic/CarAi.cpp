#include "Client/Traffic/CarAi.h"

#include "Client/City/TrafficStateModel.h"
#include "Client/Traffic/CarSkin.h"
#include "Client/Traffic/CarSpawnSettings.h"
#include "Client/Traffic/CarView.h"
#include "Client/Traffic/RightOfWay.h"
#include "Client/Traffic/TriggerEventDetector.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "RealtimeNetwork/Tree/NetworkCar.h"

namespace Game
{
DESCRIBE_TYPE(CarAi, Component, FIELD(_view), FIELD(_networkCar), FIELD(_rigidbody), FIELD(_aheadTrigger),
              FIELD(_timeToStartMove), FIELD(_threshold));

namespace
{
/// Metres a second, below which a braking car stands.
constexpr float StandingSpeed = 0.01f;

// Cosines between the headings of two cars.
constexpr float SameWay = 0.7f;
constexpr float Across = 0.3f;

// Cars that block each other on an intersection would stand for ever. After some seconds, which differ from car to
// car so that one of them is first, a driver squeezes past.
constexpr float LeastPatience = 4;
constexpr int PatienceSteps = 7;
constexpr float PatienceStep = 0.5f;
constexpr float SqueezingSeconds = 3;
}

void CarAi::Init()
{
    _rigidbody->SetKinematic(true);
    _rigidbody->SetUsesGravity(false);
    _aheadTrigger->GetSceneObject().SetActive(false);
    if (!_networkCar)
        return ChangeCarSkin(0);

    // The origin, where a car waits for its place, may be the middle of a street.
    GetSceneObject().SetActive(Position() != Vector3::Zero);
    _networkCar->SyncCarParams()
        .CarSkinTemplateId()
        .Subscribe([this](int id) { ChangeCarSkin(id); })
        .AddTo(Disposables());
    if (IsMy())
        return;
    _networkCar->SyncCarWaypoints()
        .Changed()
        .StartWith()
        .Subscribe([this] { HoldToldWaypoints(); })
        .AddTo(Disposables());
    // It is moved in physics steps, which do not keep time with the frames.
    Streams::EveryFrame()
        .Subscribe(
            [this] { _view->ShiftSkin(_rigidbody->Velocity() * (Time::PhysicsStep * Time::PhysicsStepFraction())); })
        .AddTo(Disposables());
}

void CarAi::Dispose()
{
    if (_view)
        _view->Dispose();
    _route.reset();
    _toldWaypoints.reset();
    _crossing.Clear();
    _currentSpeed = 0;
    InitializableComponentBase::Dispose();
}

bool CarAi::IsMy() const
{
    return !_networkCar || _networkCar->IsMy();
}

const CarWaypoints* CarAi::Waypoints() const
{
    return _route ? &_route->Waypoints() : _toldWaypoints ? &*_toldWaypoints : nullptr;
}

void CarAi::ChangeCarSkin(int id)
{
    const CarAiParams& params = InputParams();
    if (!_view || params.CarSpawnSettings->CarSkins.empty())
        return;
    _view->Dispose();
    _view->Init({params.TemplatePool, id, params.CarSpawnSettings});
    _view->NearMiss().Subscribe([this] { _dangerousDriving.Execute(InputParams().ID); }).AddTo(_view->Disposables());
    _aheadTrigger->GetTransform().SetLocalPosition(Vector3::Forward * _view->Skin()->Nose());
}

void CarAi::Show()
{
    if (_view)
        _view->ShowVisual();
}

void CarAi::Hide()
{
    if (_view)
        _view->HideVisual();
}

void CarAi::HoldToldWaypoints()
{
    const SyncCarWaypoints& told = _networkCar->SyncCarWaypoints();
    const TrafficWaypointRef current{told.CurrentWaypoint().Value()};
    const TrafficWaypointRef next{told.NextWaypoint().Value()};
    if (current == next)
        return; // nothing was told yet
    const TrafficCity& city = *InputParams().TrafficCity;
    _toldWaypoints.emplace(city.GetWaypoint(current), city.GetWaypoint(next),
                           city.GetWaypoint(TrafficWaypointRef{told.AfterNextWaypoint().Value()}));

    // The own cars give way to it, but not before it is well past its line: two that wait could wait for each other.
    _crossing.Clear();
    if (const Ref<RightOfWay> rightOfWay = InputParams().RightOfWay;
        rightOfWay && _toldWaypoints->Current->IsIntersectionPath() && _toldWaypoints->Next->IsIntersectionPath())
        _crossing = rightOfWay->Enter(city.LaneOf(*_toldWaypoints->Next));
}

void CarAi::TellWaypoints() const
{
    const CarWaypoints& held = _route->Waypoints();
    if (_networkCar)
        _networkCar->SyncCarWaypoints().SendCarWaypoints(held.Current->WaypointId, held.Next->WaypointId,
                                                         held.AfterNext->WaypointId);
}

void CarAi::StartDrive(const TrafficWaypoint& startWaypoint)
{
    const bool isDriving = _route.has_value();
    _route.emplace(*InputParams().TrafficCity, startWaypoint, InputParams().CarPreset.LaneShiftRatio);
    TellWaypoints();
    GetTransform().SetPose(_route->Position(), _route->Direction());
    _heldUntil = 0;
    _withRedLights = DriverPatience(InputParams().RedLightPatience);
    _withOthers = DriverPatience(LeastPatience + PatienceStep * static_cast<float>(InputParams().ID % PatienceSteps),
                                 _timeToStartMove + SqueezingSeconds);
    if (isDriving)
        return;

    GetSceneObject().SetActive(true);
    _aheadTrigger->GetSceneObject().SetActive(true);
    Streams::EveryFrame().Subscribe([this] { UpdatePosition(); }).AddTo(Disposables());
    _aheadTrigger->TriggerStay()
        .Subscribe([this](Ref<Collider> other) { OnSomethingAhead(*other); })
        .AddTo(Disposables());
}

void CarAi::UpdatePosition()
{
    const CarAiParams& params = InputParams();
    const TrafficWaypoint* stopLine = _route->StopLineAhead();
    if (!stopLine && !_route->Waypoints().Next->IsIntersectionPath())
        _crossing.Clear();
    const bool mayDrive = Time::Now() >= _heldUntil && (!stopLine || AskToPass(*stopLine));
    _currentSpeed =
        TrafficCarBehaviour(params.CarPreset, params.DriverPreset).SpeedAfter(Time::Delta(), _currentSpeed, mayDrive);
    if (!mayDrive && _currentSpeed < StandingSpeed)
    {
        _currentSpeed = 0;
        return;
    }
    _withRedLights.DriveOn();
    if (!stopLine)
        _withRedLights.Calm();

    if (_route->Advance(_currentSpeed * Time::Delta()))
        TellWaypoints();
    const Vector3 position = _route->Position();
    GetTransform().SetPose(position, _route->Steer(GetTransform().Rotation()));
    if (!_view)
        return;
    if (std::abs(_route->Waypoints().Next->Position.Y - position.Y) > _threshold)
        _view->UpdatePositionAndRotation();
    else
        _view->ResetPositionAndRotation();
}

bool CarAi::AskToPass(const TrafficWaypoint& stopLine)
{
    const CarAiParams& params = InputParams();
    const TrafficLane& lane = params.TrafficCity->LaneOf(stopLine);
    if (lane.IntersectionPaths.front().TrafficLight || !params.RightOfWay)
        return params.StateModel->CheckTrafficLight(stopLine) || !_withRedLights.Wait(Time::Now());
    if (!_crossing.IsActive() && params.RightOfWay->IsFree(lane))
        _crossing = params.RightOfWay->Enter(lane);
    return _crossing.IsActive();
}

void CarAi::OnSomethingAhead(const Collider& other)
{
    const RigidBody* body = other.Body();
    if (other.IsTrigger() || body == _rigidbody.Get())
        return;
    const double now = Time::Now();
    if (now >= _heldUntil)
        _withOthers.DriveOn();
    // Whatever he waits for wears his patience out, but he squeezes only past cars that stand across his way.
    const bool isPatient = _withOthers.Wait(now);
    CarAi* car = body ? body->GetSceneObject().Find<CarAi>() : nullptr;
    if (car && !QueuesBehind(*car) && (!isPatient || KeepsToAnotherLane(*car)))
        return;
    _heldUntil = now + _timeToStartMove;
    if (car)
        car->_withRedLights.BeHurriedBy(_withRedLights);
}

bool CarAi::QueuesBehind(const CarAi& other) const
{
    const Vector3 forward = other.GetTransform().Forward();
    return Dot(GetTransform().Forward(), forward) > SameWay && Dot(forward, other.Position() - Position()) > 0;
}

bool CarAi::KeepsToAnotherLane(const CarAi& other) const
{
    // In a bend the trigger sweeps over the lane of the oncoming cars, but only the ways over an intersection cross.
    const CarWaypoints* held = other.Waypoints();
    return Dot(GetTransform().Forward(), other.GetTransform().Forward()) < Across && held &&
           !held->Next->IsIntersectionPath();
}
}
