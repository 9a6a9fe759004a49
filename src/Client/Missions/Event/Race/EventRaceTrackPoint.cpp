#include "Client/Missions/Event/Race/EventRaceTrackPoint.h"

#include "Client/Missions/Event/Race/CheckpointRoute.h"
#include "Engine/Scene/Transform.h"

namespace Game
{
DESCRIBE_TYPE(EventRaceTrackPoint, Component, FIELD(_eventRaceCheckPointsRoute), FIELD(_raceStartPositions));

Transform& EventRaceTrackPoint::StartPosition(int place) const
{
    return *_raceStartPositions.at(std::clamp<int>(place, 1, std::ssize(_raceStartPositions)) - 1);
}
}
