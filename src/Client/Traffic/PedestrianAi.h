#pragma once

#include "Client/City/Waypoints.h"
#include "Client/Traffic/IObjectAi.h"
#include "Client/Traffic/PedestrianSpawnSettings.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Animator;
}

namespace Game
{
struct TrafficCity;
struct TrafficSidewalk;

struct PedestrianAiParams
{
    const Game::TrafficCity* TrafficCity = nullptr;
    const PedestrianWaypoint* StartWaypoint = nullptr;
    RuntimePedestrianSpawnSettings Settings;
};

/// Walks round one sidewalk, or to and fro if that has a gap, and pauses now and then. A pedestrian is scenery: no
/// other client sees it, and it heeds nothing.
class PedestrianAi final : public InitializableComponent<PedestrianAiParams>, public IObjectAi
{
    GAME_COMPONENT(PedestrianAi, PedestrianAiParams)

    void Show() { GetSceneObject().SetActive(true); }
    void Hide() { GetSceneObject().SetActive(false); }

    Vector3 Position() const override { return GetTransform().Position(); }
    bool IsMy() const override { return true; }
    bool IsVisible() const override { return GetSceneObject().IsActive(); }
    bool IsMoving() const { return _isMoving; }
    /// It holds that one. Null while it is not initialised.
    const PedestrianWaypoint* TargetWaypoint() const { return _targetWaypoint; }

    void Dispose() override;

private:
    void Init() override;
    void SetMoving(bool isMoving);
    void UpdateState();
    void UpdatePosition();
    void PaceAnimator() const;
    void SetCurrentWaypoint();
    const PedestrianWaypoint& GetNextWaypoint(const PedestrianWaypoint& from);
    const PedestrianWaypoint& StepFrom(const PedestrianWaypoint& waypoint, const TrafficSidewalk& sidewalk);

    /// Has the parameters "IsMoving" and "Speed".
    Ref<Animator> _animator;
    /// Metres from the camera beyond which it is not posed.
    float _animatedDistance = 90;

    const PedestrianWaypoint* _targetWaypoint = nullptr;
    CounterLock::Handle _hold;
    /// Lies beside the target waypoint, by `_sideOffset` metres to the walker's left.
    Vector3 _targetPosition;
    float _sideOffset = 0;
    /// True towards rising waypoint indices: round a closed sidewalk, and along one with a gap.
    bool _moveDirection = true;
    bool _shuttleDirection = true;
    /// Metres a second.
    float _currentVelocity = 0;
    float _targetVelocity = 0;
    /// Seconds left of the present walk or pause.
    float _timer = 0;
    bool _isMoving = false;
};
}
