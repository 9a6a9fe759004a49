/*
 * Asks to register on ticks when the event is about to start, without checking a zone.
 */
#include "Client/Missions/Event/Mastery/EventMasteryMissionPoint.h"

namespace Game
{
DESCRIBE_TYPE(EventMasteryMissionPoint, EventStartPoint);

void EventMasteryMissionPoint::OnTick()
{
    if (IsAboutToStart())
        AskToRegister();
}
}
