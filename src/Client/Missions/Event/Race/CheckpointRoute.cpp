/*
 * Moves the set of active gates along the graph of a race. Begin listens to the gates below its
 * object and opens the start point; each accepted passing goes to Pass, which opens the followers
 * and then reports score and lap.
 */
#include "Client/Missions/Event/Race/CheckpointRoute.h"

#include "Client/Missions/Event/Race/EventRaceCheckPoint.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Scene/Transform.h"

#include <limits>

namespace Game
{
DESCRIBE_TYPE(CheckpointRoute, Component, FIELD(_startPoint), FIELD(_finishPoint));

Disposable CheckpointRoute::Begin()
{
    const auto racing = std::make_shared<DisposableGroup>();
    for (const Ref<EventRaceCheckPoint>& checkPoint : GetSceneObject().FindAllBelow<EventRaceCheckPoint>())
        checkPoint->Passed()
            .Filter([checkPoint] { return checkPoint->IsActive().Value(); })
            .Subscribe([this, checkPoint] { Pass(*checkPoint); })
            .AddTo(*racing);
    _isAtStart = true;
    Activate({_startPoint});
    // The route may be destroyed before the handle is disposed, hence the check of the reference.
    return Disposable::FromAction([self = Ref(this), racing] {
        racing->Clear();
        if (self)
            self->Activate({});
    });
}

void CheckpointRoute::Pass(const EventRaceCheckPoint& passed)
{
    // The first passing clears the flag whatever the layout. With one gate as start and finish,
    // the first passing is no lap and the second is lap 1; with separate gates, each passing of
    // the finish is a lap.
    const bool isLeavingGrid = std::exchange(_isAtStart, false) && _startPoint == _finishPoint;
    const bool isLap = &passed == _finishPoint.Get() && !isLeavingGrid;
    // This has to come before the signals: a listener to the lap may dispose the handle, which
    // closes the gates, and opening the next ones after that would undo it.
    Activate(passed.NextCheckPoints());
    _scoresOnPassCheckPoint.Execute(passed.InteractScores());
    if (isLap)
        _lapCompleted.Execute();
}

void CheckpointRoute::Activate(CheckPoints checkPoints)
{
    // The old gates are closed before the new ones are opened, so a gate that is in both lists
    // ends up active.
    for (const Ref<EventRaceCheckPoint>& checkPoint : _currentActiveCheckPoints.Value())
        if (checkPoint)
            checkPoint->SetActive(false);
    for (const Ref<EventRaceCheckPoint>& checkPoint : checkPoints)
        checkPoint->SetActive(true);
    _currentActiveCheckPoints.SetValue(std::move(checkPoints));
}

float CheckpointRoute::GetRangeToNearestActivePoint(Vector3 position) const
{
    const Ref<EventRaceCheckPoint> nearest = GetNearestActivePoint(position);
    return nearest ? Distance(nearest->GetTransform().Position(), position) : std::numeric_limits<float>::infinity();
}

Ref<EventRaceCheckPoint> CheckpointRoute::GetNearestActivePoint(Vector3 position) const
{
    const CheckPoints& active = _currentActiveCheckPoints.Value();
    const auto nearest = std::ranges::min_element(active, {}, [position](const Ref<EventRaceCheckPoint>& checkPoint) {
        return Distance(checkPoint->GetTransform().Position(), position);
    });
    return nearest == active.end() ? nullptr : *nearest;
}
}
