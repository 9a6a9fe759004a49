#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
class EventRaceCheckPoint;

/// The way of a race, from gate to gate; the gates are below its object. Only an active gate can be passed: the next
/// one, or all branches of a fork. Passing one of them makes those active that follow it.
class CheckpointRoute final : public Component
{
    OBJECT_TYPE(CheckpointRoute)

    using CheckPoints = std::vector<Ref<EventRaceCheckPoint>>;

    /// The own rider is to pass the first gate. No gate is active once the handle is disposed.
    [[nodiscard]] Disposable Begin();

    /// Empty before the start, and after a gate that none follows.
    const ReadOnlyProperty<CheckPoints>& CurrentActiveCheckPoints() const { return _currentActiveCheckPoints; }
    /// Measured in a straight line; infinite while no gate is active.
    float GetRangeToNearestActivePoint(Vector3 position) const;
    /// The next gate, or the nearest branch; none while no gate is active.
    Ref<EventRaceCheckPoint> GetNearestActivePoint(Vector3 position) const;

    /// What each passed gate is worth. By then the next ones are active.
    Observable<int> ScoresOnPassCheckPoint() const { return _scoresOnPassCheckPoint; }
    /// Fires at the finish point, after its score. Where that is the start point too, leaving the grid over it is no
    /// lap.
    Observable<> LapCompleted() const { return _lapCompleted; }

private:
    void Pass(const EventRaceCheckPoint& passed);
    void Activate(CheckPoints checkPoints);

    Ref<EventRaceCheckPoint> _startPoint;
    /// The line that ends a lap.
    Ref<EventRaceCheckPoint> _finishPoint;

    bool _isAtStart = false;
    ReactiveProperty<CheckPoints> _currentActiveCheckPoints;
    ReactiveCommand<int> _scoresOnPassCheckPoint;
    ReactiveCommand<> _lapCompleted;
};
}
