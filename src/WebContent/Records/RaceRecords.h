#pragma once

#include "WebContent/ContentValues.h"
#include "WebContent/SmartTranslation.h"

namespace Game::WebContent
{
struct CustomNitro;
struct RaceBikeTypes;
struct RaceReward;
struct RacesTranslations;

/// A race on a track or through the city.
struct Races : ContentRecord
{
    RECORD(Races)
    int32_t Id = 0;
    int32_t PreparingTime = 0; ///< seconds
    int32_t DurationTime = 0;  ///< seconds
    int32_t MinPlayers = 0;
    int32_t NormalPlayers = 0;
    int32_t MaxPlayers = 0;
    ContentText RaceType;
    ContentText RacePreset; ///< the track's scene below "Worlds/"
    ContentText AreaPreset; ///< zone of the start point
    int32_t Laps = 0;
    int32_t NitroChance = 0;

    ChildList<RaceReward> RaceRewardResolve;
    ChildList<RaceBikeTypes> BikeTypes;
    SmartTranslation<RacesTranslations> TranslationsResolve;
};

/// The prize of a place.
struct RaceReward : ContentRecord
{
    RECORD(RaceReward)
    int32_t Id = 0;
    int32_t Place = 0;
    int32_t RaceId = 0;
    ContentText RewardType; ///< "money", else see `CustomType`
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;
    ContentText CustomType; ///< "flag", "color" or "nitro"
    int32_t CustomFlag = 0;
    int32_t CustomColor = 0;
    int32_t CustomNitro = 0;

    const WebContent::CustomNitro* CustomNitroResolve() const;
};

/// A set of bike types that the server may draw for a race.
struct RaceBikeTypes : ContentRecord
{
    RECORD(RaceBikeTypes)
    int32_t Id = 0;
    int32_t RaceId = 0;
    ContentList<ContentText> BikeTypes;
    int32_t RandomWeight = 0;
};

struct RacesTranslations : ContentRecord
{
    RECORD(RacesTranslations)
    int32_t Id = 0;
    int32_t RacesId = 0;
    ContentText LanguagesCode;
    ContentText Title;
    ContentText Description;
};

/// Rules of all races.
struct SettingsRace : ContentRecord
{
    RECORD(SettingsRace)
    int32_t Id = 0;
    int32_t TimeToLoad = 0;
    int32_t NitroMaxSpeedPercent = 0;
    int32_t NitroSpeedIncreasePercent = 0;
    int32_t NitroDuration = 0;
};

struct SettingsRaceTranslations : ContentRecord
{
    RECORD(SettingsRaceTranslations)
    int32_t Id = 0;
    ContentText LanguagesCode;
    ContentText LoadingText;
};
}
