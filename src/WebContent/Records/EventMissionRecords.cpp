/*
 * Lists the data fields of the mastery and delivery events and of the records that hang below
 * them. Child records point upwards by integer id: most name their event in `SettingsId`, while
 * cargos name an area in `Area` and side task rewards name their task in
 * `DeliveryEventMechanismId`.
 */
#include "WebContent/Records/EventMissionRecords.h"

namespace Game::WebContent
{
DESCRIBE(SettingsMasteryEvent, FIELD(Id), FIELD(Duration), FIELD(MinScorePermit), FIELD(BikeTypeBonus),
         FIELD(BikeStuntCategoryBonus), FIELD(StuntSecondCategoryBonusChanse), FIELD(MissionZoneName));
DESCRIBE(MasteryEventRewardLikes, FIELD(Id), FIELD(Place), FIELD(Reward), FIELD(SettingsId));
DESCRIBE(MasteryEventBikeTypes, FIELD(Id), FIELD(BikeType), FIELD(Chance), FIELD(SettingsId));
DESCRIBE(MasteryEventStuntCategories, FIELD(Id), FIELD(Category), FIELD(Chance), FIELD(SettingsId));
// Unlike `EventTypesTranslations`, these rows hold no key of the record they translate, only a
// language.
DESCRIBE(SettingsMasteryEventTranslations, FIELD(Id), FIELD(LanguagesCode), FIELD(Title), FIELD(Description));
// The four nested structs are elements of lists inside one `SettingsDeliveryEvent`, so they need
// neither an `Id` nor a `SettingsId`.
DESCRIBE(SettingsDeliveryEvent::CoopBonusStruct, FIELD(Amount), FIELD(Rate));
DESCRIBE(SettingsDeliveryEvent::DurabilityScoresStruct, FIELD(Durability), FIELD(Score));
DESCRIBE(SettingsDeliveryEvent::BikeTypesStruct, FIELD(BikeType), FIELD(Chance));
DESCRIBE(SettingsDeliveryEvent::PlayerNumberBonusStruct, FIELD(N), FIELD(Bonus));
DESCRIBE(SettingsDeliveryEvent, FIELD(Id), FIELD(Duration), FIELD(MinDistanceToPoints), FIELD(PackBonusScore),
         FIELD(BaseRewardScore), FIELD(CoopBonus), FIELD(DurabilityScores), FIELD(BikeTypes), FIELD(BikeTypeBonus),
         FIELD(PlayerNumberBonus), FIELD(AmountDeliveryActivePoints));
DESCRIBE(DeliveryEventBaseRewards, FIELD(Id), FIELD(SettingsId), FIELD(MoneyCode), FIELD(MoneyAmount));
DESCRIBE(DeliveryEventAreas, FIELD(Id), FIELD(Preset), FIELD(SettingsId));
DESCRIBE(DeliveryEventAreaCargos, FIELD(Id), FIELD(Area), FIELD(Cargo));
DESCRIBE(DeliveryEventMechanisms, FIELD(Id), FIELD(Fragile), FIELD(Mechanism), FIELD(SettingsId), FIELD(Chance));
DESCRIBE(DeliveryEventMechanismReward, FIELD(Id), FIELD(MoneyCode), FIELD(MoneyAmount),
         FIELD(DeliveryEventMechanismId));
}
