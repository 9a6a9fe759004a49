#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
class CheckpointRoute;

/// Where a race is ridden, in the city or on a circuit: its grid and its gates.
class EventRaceTrackPoint final : public Component
{
    OBJECT_TYPE(EventRaceTrackPoint)

    CheckpointRoute& Route() const { return *_eventRaceCheckPointsRoute; }
    /// `place` counts from 1. Who is in no queue has 0 and gets the first, and who is beyond the grid the last.
    Transform& StartPosition(int place) const;

private:
    Ref<CheckpointRoute> _eventRaceCheckPointsRoute;
    /// The first place first.
    std::vector<Ref<Transform>> _raceStartPositions;
};
}
