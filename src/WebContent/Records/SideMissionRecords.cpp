/*
 * Describes the records of bike deliveries, fast track runs and bonuses. The child lists of the
 * header, such as the cooldowns of a delivery setting or the items of a bonus, do not appear here:
 * their rows are records with descriptions of their own, and each names its parent by id or code.
 */
#include "WebContent/Records/SideMissionRecords.h"

namespace Game::WebContent
{
DESCRIBE(BikeDeliveryMissions, FIELD(Code), FIELD(BikeId), FIELD(DurationSec), FIELD(GenerationWeight),
         FIELD(BaseRewardMoneyCode), FIELD(BaseRewardMoneyAmount), FIELD(BonusRewardMoneyCode),
         FIELD(BonusRewardMoneyAmount), FIELD(MissionEditorCode), FIELD(TitleCode));
DESCRIBE(BikeDeliveryMissionSettings, FIELD(Id), FIELD(BikesCountGenerationLimit), FIELD(MissionLifeDurationSec),
         FIELD(MissionFinishNitroLevel), FIELD(MissionSingleCollisionDamageModificator),
         FIELD(MissionMultipleCollisionDamageModificator));
DESCRIBE(BikeDeliveryMissionCooldownSettings, FIELD(Id), FIELD(BikeDeliveryMissionSettingId),
         FIELD(UserGameTimeDurationSec), FIELD(CooldownSec));
DESCRIBE(FastTrackMissions, FIELD(Code), FIELD(DistrictSecondaryKey), FIELD(DurationSec), FIELD(BaseRewardAmount),
         FIELD(PointRewardAmount), FIELD(TitleCode), FIELD(DescriptionCode), FIELD(SecondaryDescriptionCode),
         FIELD(DescriptionPhrase));
// One row per admitted type: a run open to two bike types has two rows with the same
// FastTrackMissionCode.
DESCRIBE(FastTrackMissionsRequiredBikeTypes, FIELD(Id), FIELD(FastTrackMissionCode), FIELD(BikeType));
DESCRIBE(Bonus, FIELD(Id), FIELD(Title));
DESCRIBE(BonusItems, FIELD(Id), FIELD(DataAmount), FIELD(DataIntId), FIELD(DataStringId), FIELD(BonusId),
         FIELD(BonusItemTypeCode));
DESCRIBE(BonusItemTypes, FIELD(Code));
DESCRIBE(BonusVariants, FIELD(Id), FIELD(BonusId), FIELD(Item), FIELD(Collection));
DESCRIBE(BonusStuntVariant, FIELD(Id), FIELD(StuntCode));
}
