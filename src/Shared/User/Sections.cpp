#include "Shared/User/Sections.h"

namespace Game
{
DESCRIBE(IdEntry, FIELD(id));
DESCRIBE(CodeEntry, FIELD(code));
DESCRIBE(ContextDiff, FIELD(rpcId));
DESCRIBE(MoneyDiff::Money, FIELD(code), FIELD(amount));
DESCRIBE(MoneyDiff, FIELD(money));
DESCRIBE(BankDiff, FIELD(isPayer));
DESCRIBE(BikesDiff::Slot, FIELD(bikeId), FIELD(slotCode), FIELD(level));
DESCRIBE(BikesDiff, FIELD(equippedBikeId), FIELD(availableBikes), FIELD(slots));
DESCRIBE(GaragesDiff, FIELD(availableGarages));
DESCRIBE(NitroDiff::Amount, FIELD(bikeId), FIELD(amount), FIELD(levelNumber));
DESCRIBE(NitroDiff, FIELD(nitroAmounts));
DESCRIBE(NitroCustomizationDTO::Used, FIELD(bikeId), FIELD(fireColor), FIELD(traceShape), FIELD(traceColor));
DESCRIBE(NitroCustomizationDTO, FIELD(usedNitro), FIELD(availableNitro));
DESCRIBE(CustomizationDiff::SlotsColors, FIELD(slot1), FIELD(slot2), FIELD(slot3));
DESCRIBE(CustomizationDiff::Bike, FIELD(id), FIELD(colors), FIELD(slotsColors), FIELD(flagId), FIELD(flagDisabled));
DESCRIBE(CustomizationDiff, FIELD(bikes), FIELD(flags), FIELD(nitro));
DESCRIBE(TutorialDiff::HardStep, FIELD(step), FIELD(progress));
DESCRIBE(TutorialDiff::SoftStep, FIELD(step), FIELD(complete));
DESCRIBE(TutorialDiff, FIELD(hardSteps), FIELD(softSteps));
DESCRIBE(VideoAdsDiff, FIELD(adSeenTime), FIELD(adCheckTime), FIELD(adSoftCurrencyReward),
         FIELD(adStyleCurrencyReward));
DESCRIBE(CollectablesDiff::Repeatable, FIELD(id), FIELD(collectedTimestamp));
DESCRIBE(CollectablesDiff, FIELD(availableCollectables), FIELD(repeatableCollectables));
DESCRIBE(SettingsKeyValuePair, FIELD(key), FIELD(value));
DESCRIBE(ProfileDiff, FIELD(nickModificationTime), FIELD(hasNickBeenChanged), FIELD(gender));
DESCRIBE(SocialDiff::LinkedAuth, FIELD(type));
DESCRIBE(SocialDiff, FIELD(linkedAuth));
DESCRIBE(AllowanceDiff, FIELD(contentId), FIELD(isAllowed));
DESCRIBE(NotificationsDiff, FIELD(isAllowed), FIELD(from), FIELD(to), FIELD(allowanceMap));
DESCRIBE(DailyProgressDTO, FIELD(nextRewardIndex), FIELD(dailyPoints));
DESCRIBE(TaskProgressDTO, FIELD(contentId), FIELD(targetCount), FIELD(currentCount), FIELD(rewarded));
DESCRIBE(DailyTasksDiff, FIELD(nextGenerationTime), FIELD(dailyProgress), FIELD(tasksProgress));
DESCRIBE(DistrictsDiff::Goal, FIELD(id), FIELD(completed), FIELD(x), FIELD(y));
DESCRIBE(DistrictsDiff::District, FIELD(id), FIELD(goals));
DESCRIBE(DistrictsDiff, FIELD(progress), FIELD(receivedRewards));
DESCRIBE(StuntDiff::EquippedStunt, FIELD(code), FIELD(button));
DESCRIBE(StuntDiff, FIELD(equippedStunts), FIELD(availableStunts));
DESCRIBE(StuntCheckDTO, FIELD(code), FIELD(completedSequenceOrder));
DESCRIBE(StuntChecksDiff, FIELD(inProgressStuntChecks));
DESCRIBE(StuntMissionLikePointDTO, FIELD(pointsCount), FIELD(likesCount));
DESCRIBE(StuntMissionDTO, FIELD(missionId), FIELD(state), FIELD(timer), FIELD(basePoints), FIELD(baseRewardSoft),
         FIELD(baseRewardLike), FIELD(bikeType), FIELD(stuntCategory), FIELD(additionalLikes));
DESCRIBE(StuntMissionDiff, FIELD(lastGenerationTime), FIELD(availableMissions));
DESCRIBE(SpeedChecksDiff::SpeedCheck, FIELD(code), FIELD(thresholdIndex), FIELD(speed));
DESCRIBE(SpeedChecksDiff, FIELD(availableSpeedChecks));
DESCRIBE(JumpChecksDiff::JumpCheckArea, FIELD(order));
DESCRIBE(JumpChecksDiff::JumpCheck, FIELD(code), FIELD(areaOrders));
DESCRIBE(JumpChecksDiff, FIELD(inProgressJumpChecks));
DESCRIBE(DeliveryMissionsDiff::Mission, FIELD(id), FIELD(startMissionTime), FIELD(lifeTime), FIELD(packageType),
         FIELD(mechanismId), FIELD(mechanismProgress), FIELD(startPoint), FIELD(endPointsData), FIELD(flags),
         FIELD(title), FIELD(rateTimeIndex), FIELD(requiredTime), FIELD(reward), FIELD(rewardRate), FIELD(cargoHealth));
DESCRIBE(DeliveryMissionsDiff, FIELD(nextGenerationTime), FIELD(generatedMissions));
DESCRIBE(FollowMissionsDiff::Mission, FIELD(id), FIELD(startPoint), FIELD(duration), FIELD(baseReward),
         FIELD(detectionDistance), FIELD(followDistance), FIELD(isCarefulTarget), FIELD(targetType),
         FIELD(generationTime));
DESCRIBE(FollowMissionsDiff, FIELD(nextGenerationTime), FIELD(generatedMissions));
DESCRIBE(FastTrackMissionsDiff::Mission, FIELD(code), FIELD(pointsReachedCount));
DESCRIBE(FastTrackMissionsDiff, FIELD(regenerationTime), FIELD(missions));
DESCRIBE(BikeDeliveryMissionsDiff, FIELD(missionCode), FIELD(isPlayed), FIELD(nextRegenerationTime),
         FIELD(nextExpirationTime));
DESCRIBE(CampaignChain, FIELD(chainId), FIELD(missions));
DESCRIBE(CampaignDiff, FIELD(num), FIELD(chains));
DESCRIBE(EventsDiff::ChangedEvent, FIELD(id), FIELD(state));
DESCRIBE(EventsDiff, FIELD(startCycleTime), FIELD(cycleDurationSeconds), FIELD(changedEvents));
DESCRIBE(FinishedEventsDiff::Run, FIELD(id), FIELD(uuid));
DESCRIBE(FinishedEventsDiff, FIELD(notRewarded));
}
