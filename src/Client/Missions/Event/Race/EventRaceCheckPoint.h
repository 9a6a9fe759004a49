#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
/// A gate of a race, on a "templates/events/RaceGate". It is seen while it is active.
class EventRaceCheckPoint final : public Component
{
    OBJECT_TYPE(EventRaceCheckPoint)

    /// What passing it is worth.
    int InteractScores() const { return _interactScores; }
    /// Any of them may be passed after this one.
    const std::vector<Ref<EventRaceCheckPoint>>& NextCheckPoints() const { return _nextCheckPoints; }

    const ReadOnlyProperty<bool>& IsActive() const { return _isActive; }
    void SetActive(bool isActive);
    /// Fires when the own bike passes on its wheels, also while the gate is not active.
    Observable<> Passed() const;

private:
    void OnCreated() override { SetActive(false); }

    int _interactScores = 1;
    std::vector<Ref<EventRaceCheckPoint>> _nextCheckPoints;
    ReactiveProperty<bool> _isActive;
};
}
