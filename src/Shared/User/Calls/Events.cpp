/*
 * Lists the JSON members of the event records, matching their headers.
 */
#include "Shared/User/Calls/Events.h"

namespace Game
{
DESCRIBE(EventRunId, FIELD(eventId), FIELD(eventUUID));
DESCRIBE(EventScoreRpcParameters, FIELD(eventId), FIELD(score), FIELD(eventUUID));
}
