#pragma once

#include "Client/Missions/Event/EventStartPoint.h"

namespace Game
{
/// Marks where a mastery event is best played, "templates/events/MasteryPoint". It enlists the player wherever they
/// are.
class EventMasteryMissionPoint final : public EventStartPoint
{
    GAME_COMPONENT(EventMasteryMissionPoint, EventStartPointParams)

private:
    void OnTick() override;
};
}
