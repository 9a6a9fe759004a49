#pragma once

#include "Client/Missions/Event/EventSession.h"

namespace Game
{
/// Ends when a result interrupts nothing: no mission, nor that one's own result, and no jump.
Task<> WaitUntilFreeForResult(EventWorld world);

/// Opens the result of an event, with any rows in their order. If a mission runs, it waits for its end. The task ends
/// when the window has been closed, and closes it if it is cancelled.
Task<> ShowEventResult(const EventWorld& world, const WebContent::EventEntries& row, const EventResultData& result);
}
