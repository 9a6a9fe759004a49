/*
 * Runs a closed loop of gates and times laps at a finish line. A route lights one gate, waits for
 * its pass, takes it and lights the next, while detectors beside the course send the rider back to
 * the gate before. A finish gate listens to Taken, which a route feeds through Take once the gate
 * has joined, and which follows the detector directly until then.
 */
#include "Client/Stunts/Checks/CheckPointsRoute.h"

#include "Client/Respawn/CustomRespawner.h"
#include "Client/UI/Widgets/TestLapTimeWidget.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Instantiate.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(CheckPoint, Component, FIELD(_respawnDetector), FIELD(_pointType), FIELD(_tag), FIELD(_activeVisualGroup),
              FIELD(_deactiveVisualGroup), FIELD(_anchor));
DESCRIBE_TYPE(FinishCheckPoint, CheckPoint, FIELD(_lapTimeWidgetTemplate));
DESCRIBE_TYPE(CheckPointsRoute, Component, FIELD(_checkPoints), FIELD(_detectors));

Observable<> CheckPoint::Passed() const
{
    return _respawnDetector->BikeInteracted();
}

Observable<> CheckPoint::Taken() const
{
    // The flag is read at each pass, not at subscription, so a listener that came before JoinRoute
    // still stops hearing passes out of turn.
    return Streams::Merge(_taken, Passed().Filter([this] { return !_isOnRoute; }));
}

RespawnPointData CheckPoint::RespawnPointData() const
{
    const Transform& anchor = _anchor ? *_anchor : GetTransform();
    return {.Anchor = {anchor.Position(), anchor.Rotation()}, .Type = _pointType, .Tag = _tag, .IsCustomPoint = true};
}

void CheckPoint::SetLit(bool isLit) const
{
    _activeVisualGroup->SetActive(isLit);
    _deactiveVisualGroup->SetActive(!isLit);
}

void FinishCheckPoint::OnStarted()
{
    _lapTimeWidget = &Instantiate(*_lapTimeWidgetTemplate);
    _lapTimeWidget->GetSceneObject().SetActive(false);
    Taken().Subscribe([this] { OnTaken(); }).AddTo(_disposables);
}

void FinishCheckPoint::OnDestroyed()
{
    _disposables.Clear();
    if (_lapTimeWidget)
        _lapTimeWidget->GetSceneObject().Destroy();
}

// The first pass only starts the clock; a later one ends a lap and starts the next. Passes at 10,
// 40 and 65 seconds give laps of 30 and 25, and each becomes the best time.
void FinishCheckPoint::OnTaken()
{
    if (!_timerStart)
    {
        _lapTimeWidget->GetSceneObject().SetActive(true);
        _lapTimeWidget->ResetBestLapTime();
        Streams::EveryFrame().Subscribe([this] { _lapTimeWidget->SetCurrentTime(LapTime()); }).AddTo(_disposables);
    }
    else if (!_bestTime || LapTime() < *_bestTime)
    {
        _bestTime = LapTime();
        _lapTimeWidget->SetBestLapTime(*_bestTime);
    }
    _timerStart = Time::Now();
}

float FinishCheckPoint::LapTime() const
{
    return static_cast<float>(Time::Now() - *_timerStart);
}

void CheckPointsRoute::Init()
{
    if (_checkPoints.empty())
        return Log::Error("A route needs a checkpoint, and " + GetSceneObject().Path() + " has none");

    for (const Ref<CheckPoint>& checkPoint : _checkPoints)
    {
        checkPoint->JoinRoute();
        checkPoint->SetLit(false);
    }
    const auto putBack = [this] {
        InputParams()->RespawnToSpawnPoint(PassedCheckPoint().RespawnPointData(), "check_point_failed");
    };
    for (const Ref<RespawnDetector>& detector : _detectors)
        detector->BikeInteracted().Subscribe(putBack).AddTo(Disposables());
    Light(0);
    AtDispose([this] {
        _passing.Clear();
        if (const Ref<CheckPoint>& lit = _checkPoints[_currentCheckPointIndex])
            lit->SetLit(false);
    });
}

void CheckPointsRoute::Light(int index)
{
    // Off before on: with a single gate, or on the first call, both indexes are the same and the
    // reverse order would leave it dark.
    CurrentCheckPoint().SetLit(false);
    _currentCheckPointIndex = index;
    CurrentCheckPoint().SetLit(true);
    // The slot drops the gate before, from within that gate's own callback, so Light stands last
    // there. With three gates the index goes 0, 1, 2, 0.
    _passing = CurrentCheckPoint().Passed().Subscribe([this] {
        CurrentCheckPoint().Take();
        Light((_currentCheckPointIndex + 1) % static_cast<int>(_checkPoints.size()));
    });
}
}
