#pragma once

#include "Client/Missions/Event/EventSession.h"

namespace Game
{
/// Ends when a result interrupts nothing: no mission, nor that one's own result, and no jump. A game that is killed
/// meanwhile leaves it to the next to show.
Task<> WaitUntilFreeForResult(EventWorld world, EventRunId run);

/// Opens the result of an event that the game data knows, with any rows in their order. If a mission runs, it waits for
/// its end. The task ends when the window has been closed, and closes it if it is cancelled.
Task<> ShowEventResult(const EventWorld& world, const EventRunId& run, const EventResultData& result);
}
