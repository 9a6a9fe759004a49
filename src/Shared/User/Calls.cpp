/*
 * Lists the fields of the structures that carry the parameters of server calls, along with a few
 * smaller structures of reports, tokens and money. There is no logic here: each entry ties a type
 * to the members that its description covers. FIELD takes the name from the member, so renaming a
 * member also changes its described name, and a new member is not described until it is added to
 * its entry.
 */
#include "Shared/User/Calls.h"

namespace Game
{
// For calls without arguments: the type is described all the same, with no fields.
DESCRIBE(EmptyRpcParameters);
DESCRIBE(MoneyExchangeRpcParameters, FIELD(sourceMoneyCode), FIELD(targetMoneyCode), FIELD(targetAmount));
DESCRIBE(BuyBikeRpcParameters, FIELD(bikeId), FIELD(force));
DESCRIBE(EquipBikeRpcParameters, FIELD(bikeId));
DESCRIBE(UpgradeBikeSlotRpcParameters, FIELD(bikeId), FIELD(slotCode));
DESCRIBE(BuyGarageRpcParameters, FIELD(garageCode), FIELD(garagePriceSetId));
DESCRIBE(SetNitroRpcParameters, FIELD(bikeId), FIELD(nitroAmount));
DESCRIBE(UpgradeNitroRpcParameters, FIELD(bikeId));
DESCRIBE(BuyBikeCustomizationColorRpcParameters, FIELD(bikeId), FIELD(colorId));
DESCRIBE(SetBikeCustomizationColorRpcParameters, FIELD(bikeId), FIELD(colorId), FIELD(slot));
DESCRIBE(BuyBikeCustomizationFlagRpcParameters, FIELD(flagId));
DESCRIBE(SetBikeCustomizationFlagRpcParameters, FIELD(bikeId), FIELD(flagId));
DESCRIBE(DisableBikeCustomizationFlagRpcParameters, FIELD(bikeId));
DESCRIBE(BuyNitroCustomizationRpcParameters, FIELD(nitroCustomId));
DESCRIBE(SetNitroCustomizationRpcParameters, FIELD(bikeId), FIELD(nitroCustomId));
DESCRIBE(TutorialProgressRpcParameters, FIELD(step), FIELD(progress));
DESCRIBE(TutorialSoftCompleteRpcParameters, FIELD(step));
DESCRIBE(AdvertCustomData, FIELD(currency), FIELD(baseAmount));
DESCRIBE(TakeCollectableRpcParameters, FIELD(collectableCode));
DESCRIBE(TakeRepeatableCollectableRpcParameters, FIELD(id), FIELD(code));
DESCRIBE(UpdateSettingsRpcParameters, FIELD(settings));
DESCRIBE(ProfileNickChangeRpcParameters, FIELD(nick));
DESCRIBE(ProfileGenderChangeRpcParameters, FIELD(gender));
// The names are kept exactly as spelled, so `playerID` and `bundleID` end in a capital D, unlike
// `bikeId` and the other ids here.
DESCRIBE(AuthToken, FIELD(publicKeyUrl), FIELD(timestamp), FIELD(signature), FIELD(salt), FIELD(playerID),
         FIELD(bundleID));
DESCRIBE(SocialLinkParameters, FIELD(authCode), FIELD(authToken), FIELD(silently));
DESCRIBE(UpdateNotificationsRpcParameters, FIELD(isAllowed), FIELD(allowanceMap), FIELD(from), FIELD(to));
DESCRIBE(ReportDailyTaskRpcParameters, FIELD(contentId), FIELD(increment));
DESCRIBE(SkipDailyTaskRpcParameters, FIELD(contentId));
// The position is given as two separate numbers, `x` and `y`, not as one vector field.
DESCRIBE(DistrictSetGoalProgressRpcParameters, FIELD(districtId), FIELD(goalId), FIELD(completed), FIELD(x), FIELD(y));
DESCRIBE(DistrictGetGoalRewardRpcParameters, FIELD(districtId), FIELD(rewardId));
DESCRIBE(EquipStuntRpcParameters, FIELD(buttonCode), FIELD(stuntCode));
DESCRIBE(BuyStuntRpcParameters, FIELD(stuntCode));
DESCRIBE(StuntCheckCompleteRpcParameters, FIELD(stuntCheckCode));
// Takes missions in the plural, whereas the delivery and follow entries below have a single
// `mission` field.
DESCRIBE(AddStuntMissionsRpcParameters, FIELD(availableMissions));
DESCRIBE(CompleteStuntMissionRpcParameters, FIELD(points));
DESCRIBE(StuntRespectReport, FIELD(points));
DESCRIBE(DangerousSpeedReport, FIELD(speed));
DESCRIBE(TakeSpeedCheckRpcParameters, FIELD(speedCheckCode), FIELD(speedCheckSpeed));
DESCRIBE(JumpCheckAreaCompleteRpcParameters, FIELD(jumpCheckCode), FIELD(jumpAreaOrder));
DESCRIBE(MissionIdRpcParameters, FIELD(missionId));
DESCRIBE(AddDeliveryMissionRpcParameters, FIELD(mission));
DESCRIBE(RewardMissionRpcParameters, FIELD(missionReward), FIELD(mechanismId), FIELD(mechanismProgress));
DESCRIBE(AddFollowMissionRpcParameters, FIELD(mission));
DESCRIBE(SetFollowTimeRpcParameters, FIELD(nextGenerationTime));
DESCRIBE(AddFollowRewardRpcParameters, FIELD(reward));
DESCRIBE(FastTrackMissionFinishRpcParameters, FIELD(missionCode), FIELD(pointsReachedCount));
DESCRIBE(FinishBikeDeliveryMissionRpcParameters, FIELD(isVictory), FIELD(checkpointsCount));
DESCRIBE(CampaignMoney, FIELD(moneyAmount), FIELD(moneyCode));
// `double` is a C++ keyword and can't name a member, so the member is `doubled` and the described
// name is given by hand. `mission_code` needs no such help, but its underscore sets it apart from
// the `missionCode` of the fast track entry; the two are not interchangeable.
DESCRIBE(CompleteCampaignMissionRpcParameters, FIELD(mission_code), FIELD(reward), FIELD_AS(doubled, "double"));
}
