/*
 * Describes the stunt, stunt mission and skill check records for JSON. The mission list relies on
 * `StuntMissionDTO` having a description of its own.
 */
#include "Shared/User/Calls/Stunts.h"

namespace Game
{
DESCRIBE(EquipStuntRpcParameters, FIELD(buttonCode), FIELD(stuntCode));
DESCRIBE(BuyStuntRpcParameters, FIELD(stuntCode));
DESCRIBE(StuntCheckCompleteRpcParameters, FIELD(stuntCheckCode));
DESCRIBE(AddStuntMissionsRpcParameters, FIELD(availableMissions));
DESCRIBE(CompleteStuntMissionRpcParameters, FIELD(points));
DESCRIBE(StuntRespectReport, FIELD(points));
DESCRIBE(DangerousSpeedReport, FIELD(speed));
DESCRIBE(TakeSpeedCheckRpcParameters, FIELD(speedCheckCode), FIELD(speedCheckSpeed));
DESCRIBE(JumpCheckAreaCompleteRpcParameters, FIELD(jumpCheckCode), FIELD(jumpAreaOrder));
}
