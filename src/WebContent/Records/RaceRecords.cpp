/*
 * Lists the data fields of races, their prizes, bike sets and common rules, and resolves the nitro
 * prize. Prizes and bike sets point to their race through `RaceId`.
 */
#include "WebContent/Records/RaceRecords.h"

#include "WebContent/Content.h"

namespace Game::WebContent
{
DESCRIBE(Races, FIELD(Id), FIELD(PreparingTime), FIELD(DurationTime), FIELD(MinPlayers), FIELD(NormalPlayers),
         FIELD(MaxPlayers), FIELD(RaceType), FIELD(RacePreset), FIELD(AreaPreset), FIELD(Laps), FIELD(NitroChance));
DESCRIBE(RaceReward, FIELD(Id), FIELD(Place), FIELD(RaceId), FIELD(RewardType), FIELD(MoneyCode), FIELD(MoneyAmount),
         FIELD(CustomType), FIELD(CustomFlag), FIELD(CustomColor), FIELD(CustomNitro));
DESCRIBE(RaceBikeTypes, FIELD(Id), FIELD(RaceId), FIELD(BikeTypes), FIELD(RandomWeight));
DESCRIBE(RacesTranslations, FIELD(Id), FIELD(RacesId), FIELD(LanguagesCode), FIELD(Title), FIELD(Description));
DESCRIBE(SettingsRace, FIELD(Id), FIELD(TimeToLoad), FIELD(NitroMaxSpeedPercent), FIELD(NitroSpeedIncreasePercent),
         FIELD(NitroDuration));
DESCRIBE(SettingsRaceTranslations, FIELD(Id), FIELD(LanguagesCode), FIELD(LoadingText));

// `CustomNitro` is a struct, a `Content` member and an integer field here; the second argument is
// the field, which matters only where `CustomType` is "nitro".
const CustomNitro* RaceReward::CustomNitroResolve() const
{
    return Follow(&Content::CustomNitro, CustomNitro);
}
}
