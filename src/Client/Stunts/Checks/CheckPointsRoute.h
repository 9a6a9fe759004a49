#pragma once

#include "Client/Respawn/RespawnPoints.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class CustomRespawner;
class TestLapTimeWidget;

/// A gate of a `CheckPointsRoute`, "templates/checks/CheckPoint".
class CheckPoint : public Component
{
    OBJECT_TYPE(CheckPoint)

    /// Fires when the own bike passes, unless it has crashed.
    Observable<> Passed() const;
    /// When a pass counts: on a route only in its turn, without one always.
    Observable<> Taken() const;
    Game::RespawnPointData RespawnPointData() const;
    void SetLit(bool isLit) const;

    /// From now on only `Take` takes it.
    void JoinRoute() { _isOnRoute = true; }
    void Take() { _taken.Execute(); }

private:
    Ref<RespawnDetector> _respawnDetector;
    Game::RespawnPointData::PointType _pointType = Game::RespawnPointData::PointType::CheckPoint;
    std::string _tag;
    Ref<SceneObject> _activeVisualGroup;
    Ref<SceneObject> _deactiveVisualGroup;
    /// Where a bike that has left the course is put; without one, into the gate.
    Ref<Transform> _anchor;

    bool _isOnRoute = false;
    ReactiveCommand<> _taken;
};

/// The line of a test track: it times the laps on a widget of its own, with or without a route.
class FinishCheckPoint final : public CheckPoint
{
    OBJECT_TYPE(FinishCheckPoint)

private:
    void OnStarted() override;
    void OnDestroyed() override;
    void OnTaken();
    float LapTime() const;

    Ref<TestLapTimeWidget> _lapTimeWidgetTemplate;

    Ref<TestLapTimeWidget> _lapTimeWidget;
    /// Seconds of game time.
    std::optional<double> _timerStart;
    std::optional<float> _bestTime;
    DisposableGroup _disposables;
};

/// A closed course. One checkpoint is lit at a time, and a bike that leaves the course is put back to the last one.
class CheckPointsRoute final : public InitializableComponent<Ref<CustomRespawner>>
{
    GAME_COMPONENT(CheckPointsRoute, Ref<CustomRespawner>)

    CheckPoint& CurrentCheckPoint() const { return *_checkPoints.at(_currentCheckPointIndex); }
    /// The checkpoint before the one that is lit; while the first is lit, that one.
    const CheckPoint& PassedCheckPoint() const { return *_checkPoints.at(std::max(_currentCheckPointIndex - 1, 0)); }

private:
    void Init() override;
    void Light(int index);

    /// At least one.
    std::vector<Ref<CheckPoint>> _checkPoints;
    /// They lie beside the course.
    std::vector<Ref<RespawnDetector>> _detectors;

    int _currentCheckPointIndex = 0;
    DisposableSlot _passing;
};
}
