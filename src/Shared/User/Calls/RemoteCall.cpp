/*
 * Describes the two records that several groups of calls share.
 */
#include "Shared/User/Calls/RemoteCall.h"

namespace Game
{
DESCRIBE(EmptyRpcParameters);
DESCRIBE(MissionIdRpcParameters, FIELD(missionId));
}
