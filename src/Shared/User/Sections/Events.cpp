/*
 * Lists the wire fields of timed events; one finished-run description serves all three event
 * aliases.
 */
#include "Shared/User/Sections/Events.h"

namespace Game
{
DESCRIBE(EventsDiff::ChangedEvent, FIELD(id), FIELD(state));
DESCRIBE(EventsDiff, FIELD(startCycleTime), FIELD(cycleDurationSeconds), FIELD(changedEvents));
DESCRIBE(FinishedEventsDiff::Run, FIELD(id), FIELD(uuid));
DESCRIBE(FinishedEventsDiff, FIELD(notRewarded));
}
