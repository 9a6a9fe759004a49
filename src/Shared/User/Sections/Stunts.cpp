/*
 * Lists the members of the stunt, stunt mission and skill check records. The three kinds of check
 * each have their own record and a differently named list.
 */
#include "Shared/User/Sections/Stunts.h"

namespace Game
{
DESCRIBE(StuntDiff::EquippedStunt, FIELD(code), FIELD(button));
DESCRIBE(StuntDiff, FIELD(equippedStunts), FIELD(availableStunts));
DESCRIBE(StuntCheckDTO, FIELD(code), FIELD(completedSequenceOrder));
DESCRIBE(StuntChecksDiff, FIELD(inProgressStuntChecks));
DESCRIBE(StuntMissionLikePointDTO, FIELD(pointsCount), FIELD(likesCount));
// `state` goes as text, and `additionalLikes` brings in `StuntMissionLikePointDTO`, described just
// above.
DESCRIBE(StuntMissionDTO, FIELD(missionId), FIELD(state), FIELD(timer), FIELD(basePoints), FIELD(baseRewardSoft),
         FIELD(baseRewardLike), FIELD(bikeType), FIELD(stuntCategory), FIELD(additionalLikes));
DESCRIBE(StuntMissionDiff, FIELD(lastGenerationTime), FIELD(availableMissions));
DESCRIBE(SpeedChecksDiff::SpeedCheck, FIELD(code), FIELD(thresholdIndex), FIELD(speed));
DESCRIBE(SpeedChecksDiff, FIELD(availableSpeedChecks));
DESCRIBE(JumpChecksDiff::JumpCheckArea, FIELD(order));
DESCRIBE(JumpChecksDiff::JumpCheck, FIELD(code), FIELD(areaOrders));
DESCRIBE(JumpChecksDiff, FIELD(inProgressJumpChecks));
}
