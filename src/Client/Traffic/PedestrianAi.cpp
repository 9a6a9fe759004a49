/*
 * Walks a pedestrian from waypoint to waypoint of one sidewalk. `Init` draws his speed, direction
 * and sideways offset once; after that each frame runs the walk and pause timer, then the
 * movement, then the animator's pace. Reaching a target picks the next waypoint and moves the hold
 * on to it. The hold is what spawners see as a locked waypoint, so it must go when he is disposed.
 */
#include "Client/Traffic/PedestrianAi.h"

#include "Client/City/TrafficCity.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"
#include "Runtime/Build/Consts.h"

namespace Game
{
DESCRIBE_TYPE(PedestrianAi, Component, FIELD(_animator), FIELD(_animatedDistance));

namespace
{
/// Seconds.
constexpr float ShortestWalk = 5;
/// Metres a second, in a second.
constexpr float Acceleration = 10;
/// Metres; nearer waypoints are passed over.
constexpr float ShortestStep = 1;
/// Seconds between two poses for each metre from the camera.
constexpr float PoseIntervalPerMetre = 0.001f;
}

void PedestrianAi::Init()
{
    const auto& [city, start, settings] = InputParams();
    const TrafficSidewalk& sidewalk = city->Sidewalks.at(start->SidewalkIndex);
    Random& random = Random::Shared();
    _currentVelocity = _targetVelocity = random.Range(settings.MinSpeedMovement, settings.MaxSpeedMovement);
    _moveDirection = random.Value() > 0.5f;
    // A width of 4 and a factor of 0.5 give offsets from -1 to 1 m, so walkers spread across the
    // pavement.
    _sideOffset = random.Range(-sidewalk.Width / 2, sidewalk.Width / 2) * sidewalk.KOffsetFromCell;
    // Starts anywhere from zero, unlike later walks, so pedestrians that appear together do not
    // pause together.
    _timer = random.Range(0.0f, settings.MaxTimeToStop);
    SetMoving(true);

    GetTransform().SetPosition(start->Position);
    // The start stands in as the target for a moment, because `SetCurrentWaypoint` goes on from
    // the present target.
    _targetWaypoint = start;
    SetCurrentWaypoint();
    GetTransform().SetRotation(Quaternion::LookRotation(_targetWaypoint->Position - Position()));
    Streams::EveryFrame().StartWith().Subscribe([this] { UpdateState(); }).AddTo(Disposables());
}

void PedestrianAi::Dispose()
{
    // Frees the waypoint for others; a disposed pedestrian would otherwise keep it locked.
    _hold.Dispose();
    _targetWaypoint = nullptr;
    InitializableComponentBase::Dispose();
}

void PedestrianAi::SetMoving(bool isMoving)
{
    _isMoving = isMoving;
    _animator->SetBool(Consts::HashIsMoving, isMoving);
}

void PedestrianAi::UpdateState()
{
    const RuntimePedestrianSpawnSettings& settings = InputParams().Settings;
    _timer -= Time::Delta();
    if (_timer < 0)
    {
        SetMoving(!_isMoving);
        // The timer serves walks and pauses in turn: walks have a random length, pauses a fixed
        // one.
        _timer = _isMoving ? Random::Shared().Range(ShortestWalk, settings.MaxTimeToStop) : settings.DurationStop;
    }
    // Runs during pauses too, because the speed has to ease down to zero first.
    UpdatePosition();
    PaceAnimator();
}

void PedestrianAi::UpdatePosition()
{
    // At 10 m/s², a walker at 1.5 m/s comes to a stand in 0.15 s.
    _currentVelocity =
        Math::MoveTowards(_currentVelocity, _isMoving ? _targetVelocity : 0, Acceleration * Time::Delta());
    _animator->SetFloat(Consts::HashSpeed, _currentVelocity);
    if (_currentVelocity <= 0)
        return;

    const Vector3 position = Position();
    // Worked out before a new target may be chosen, so this frame's step still goes towards the
    // old one.
    const Vector3 stepped = MoveTowards(position, _targetPosition, _currentVelocity * Time::Delta());
    // Height is left out, so a waypoint somewhat above or below the walker still counts as
    // reached.
    const Vector3 left = Abs(_targetPosition - position);
    if (std::max(left.X, left.Z) < InputParams().Settings.InaccuracyPosition)
        SetCurrentWaypoint();
    GetTransform().SetPosition(stepped);
}

void PedestrianAi::PaceAnimator() const
{
    const Camera* camera = Camera::Main();
    // Without a camera the distance counts as 0, which gives the shortest pose interval. At 50 m
    // the interval is 0.05 s, or 20 poses a second.
    const float distance = camera ? Distance(camera->GetTransform().Position(), Position()) : 0;
    _animator->SetEnabled(distance < _animatedDistance);
    _animator->SetInterval(distance * PoseIntervalPerMetre);
}

void PedestrianAi::SetCurrentWaypoint()
{
    _targetWaypoint = &GetNextWaypoint(*_targetWaypoint);
    _hold = _targetWaypoint->CounterLock.Lock();
    const Vector3 direction = (_targetWaypoint->Position - Position()).Normalized();
    // Turns the direction by a quarter in the ground plane: heading along +z with an offset of 1,
    // the target lies 1 m towards -x.
    _targetPosition = _targetWaypoint->Position + Vector3{-direction.Z, 0, direction.X} * _sideOffset;
    GetTransform().SetRotation(Quaternion::LookRotation(_targetPosition - Position()));
}

const PedestrianWaypoint& PedestrianAi::GetNextWaypoint(const PedestrianWaypoint& from)
{
    const TrafficSidewalk& sidewalk = InputParams().TrafficCity->Sidewalks.at(from.SidewalkIndex);
    const PedestrianWaypoint* candidate = &StepFrom(from, sidewalk);
    // The step count ends the search on a sidewalk whose waypoints all lie within a metre: with
    // five of them, at most five steps are made.
    for (size_t steps = 1;
         steps < sidewalk.Waypoints.size() && Distance(candidate->Position, from.Position) < ShortestStep; ++steps)
        candidate = &StepFrom(*candidate, sidewalk);
    return *candidate;
}

const PedestrianWaypoint& PedestrianAi::StepFrom(const PedestrianWaypoint& waypoint, const TrafficSidewalk& sidewalk)
{
    // At either edge of the gap he turns round. With the gap from 7 to 8, he leaves 7 towards
    // falling indices and 8 towards rising ones, and so does not cross it. The direction drawn in
    // `Init` matters on closed sidewalks only.
    if (sidewalk.IsConnectionBreak && waypoint.WaypointIndex == sidewalk.StartIndexConnectionBreak)
        _shuttleDirection = false;
    else if (sidewalk.IsConnectionBreak && waypoint.WaypointIndex == sidewalk.EndIndexConnectionBreak)
        _shuttleDirection = true;
    return InputParams().TrafficCity->GetNextPedestrianWaypoint(waypoint, sidewalk.IsConnectionBreak ? _shuttleDirection
                                                                                                     : _moveDirection);
}
}
