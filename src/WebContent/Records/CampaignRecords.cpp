/*
 * Lists the stored fields of the campaign records and of the settings for follow missions. Child
 * lists and translations are members of some of these records too, but they stay out of the field
 * lists, because their rows belong to tables of their own.
 */
#include "WebContent/Records/CampaignRecords.h"

namespace Game::WebContent
{
DESCRIBE(CampaignMissionChains, FIELD(Id), FIELD(Num), FIELD(AccessNum), FIELD(TitlePhrase), FIELD(DescriptionPhrase));
DESCRIBE(CampaignMissionChainsTranslations, FIELD(Id), FIELD(CampaignMissionChainsId), FIELD(LanguagesCode),
         FIELD(Title));
DESCRIBE(CampaignMissions, FIELD(Code), FIELD(Kind), FIELD(Chain), FIELD(Order), FIELD(Preset), FIELD(Fragile),
         FIELD(Mechanism), FIELD(CautiousTarget), FIELD(BikeCategories), FIELD(StuntCategories), FIELD(Timer),
         FIELD(Title), FIELD(DescriptionPhrase), FIELD(CargoPackageType));
DESCRIBE(CampaignMissionsTranslations, FIELD(Id), FIELD(CampaignMissionsCode), FIELD(LanguagesCode), FIELD(Title));
DESCRIBE(CampaignMissionRewards, FIELD(Id), FIELD(MoneyCode), FIELD(MoneyAmount), FIELD(CampaignMission));
DESCRIBE(FollowMissonsSettings::DectectionDistancesStruct, FIELD(Distance));
DESCRIBE(FollowMissonsSettings::FollowDistancesStruct, FIELD(Distance));
// Times come in two forms here: plain numbers such as `MinTimer` are seconds, while the
// `Milliseconds` members are not. The three target chances are weights against each other, so 2, 1
// and 1 mean a half and two quarters, whereas `CarefullTargetChance` is a percentage by itself.
DESCRIBE(FollowMissonsSettings, FIELD(Id), FIELD(MinCooldown), FIELD(MaxCooldown), FIELD(MaxMissionsCount),
         FIELD(DistanceToStartPoint), FIELD(DistanceToFarWaypoint), FIELD(MinTimer), FIELD(MaxTimer),
         FIELD(RewardTimer), FIELD(RewardSoft), FIELD(MinBonusTimeMs), FIELD(BonusTimer), FIELD(BonusSoft),
         FIELD(DectectionDistances), FIELD(FollowDistances), FIELD(DetectionScaleSize), FIELD(TimeToUpdateScale),
         FIELD(ScaleIncrement), FIELD(CarefullTargetTimeMultiplier), FIELD(CarefullTargetChance),
         FIELD(TargetChanceCar), FIELD(TargetChancePedestrian), FIELD(TargetChanceBike));
}
