#pragma once

#include "WebContent/ContentValues.h"

namespace Game::WebContent
{
struct BikeDeliveryMissionCooldownSettings;
struct BonusItems;
struct BonusVariants;
struct FastTrackMissionsRequiredBikeTypes;

/// Ride a borrowed bike to its goal in time.
struct BikeDeliveryMissions : ContentRecord
{
    RECORD(BikeDeliveryMissions)
    ContentText Code;
    int32_t BikeId = 0;
    int32_t DurationSec = 0;
    int32_t GenerationWeight = 0;
    ContentText BaseRewardMoneyCode;
    int32_t BaseRewardMoneyAmount = 0;
    ContentText BonusRewardMoneyCode;
    int32_t BonusRewardMoneyAmount = 0; ///< per checkpoint
    ContentText MissionEditorCode;      ///< names the start point in the world
    ContentText TitleCode;
};

/// Rules of bike deliveries. The first record counts.
struct BikeDeliveryMissionSettings : ContentRecord
{
    RECORD(BikeDeliveryMissionSettings)
    int32_t Id = 0;
    int32_t BikesCountGenerationLimit = 0; ///< least number of deliverable bikes that the player does not own
    int32_t MissionLifeDurationSec = 0;
    int32_t MissionFinishNitroLevel = 0;               ///< fuel after the mission
    float MissionSingleCollisionDamageModificator = 0; ///< damage per unit of force
    float MissionMultipleCollisionDamageModificator = 0;

    ChildList<BikeDeliveryMissionCooldownSettings> CooldownSettings;
};

/// The pause between bike deliveries after so much play.
struct BikeDeliveryMissionCooldownSettings : ContentRecord
{
    RECORD(BikeDeliveryMissionCooldownSettings)
    int32_t Id = 0;
    int32_t BikeDeliveryMissionSettingId = 0;
    int32_t UserGameTimeDurationSec = 0;
    int32_t CooldownSec = 0;
};

/// A timed run through control points; its start point names it by code.
struct FastTrackMissions : ContentRecord
{
    RECORD(FastTrackMissions)
    ContentText Code;
    ContentText DistrictSecondaryKey;
    int32_t DurationSec = 0;
    int32_t BaseRewardAmount = 0;  ///< first attempt only
    int32_t PointRewardAmount = 0; ///< per point beyond the player's best
    ContentText TitleCode;
    ContentText DescriptionCode; ///< phrase
    ContentText SecondaryDescriptionCode;
    ContentText DescriptionPhrase;

    ChildList<FastTrackMissionsRequiredBikeTypes> RequiredBikeTypesResolve;
};

/// A bike type that is admitted to a run.
struct FastTrackMissionsRequiredBikeTypes : ContentRecord
{
    RECORD(FastTrackMissionsRequiredBikeTypes)
    int32_t Id = 0;
    ContentText FastTrackMissionCode;
    ContentText BikeType;
};

/// A bundle of items.
struct Bonus : ContentRecord
{
    RECORD(Bonus)
    int32_t Id = 0;
    ContentText Title;

    ChildList<BonusItems> Items;
    ChildList<BonusVariants> Variants;
};

/// An item of a bonus.
struct BonusItems : ContentRecord
{
    RECORD(BonusItems)
    int32_t Id = 0;
    int32_t DataAmount = 0;
    int32_t DataIntId = 0;
    ContentText DataStringId;
    int32_t BonusId = 0;
    ContentText BonusItemTypeCode;
};

/// A kind of item that a bonus can hold.
struct BonusItemTypes : ContentRecord
{
    RECORD(BonusItemTypes)
    ContentText Code;
};

struct BonusVariants : ContentRecord
{
    RECORD(BonusVariants)
    int32_t Id = 0;
    int32_t BonusId = 0;
    ContentText Item;
    ContentText Collection;
};

struct BonusStuntVariant : ContentRecord
{
    RECORD(BonusStuntVariant)
    int32_t Id = 0;
    ContentText StuntCode;
};
}
