#pragma once

#include "WebContent/ContentValues.h"

namespace Game::WebContent
{
struct DeliveryEventAreaCargos;
struct DeliveryEventAreas;
struct DeliveryEventBaseRewards;
struct DeliveryEventMechanismReward;
struct DeliveryEventMechanisms;
struct MasteryEventBikeTypes;
struct MasteryEventRewardLikes;
struct MasteryEventStuntCategories;

/// A contest for stunt points.
struct SettingsMasteryEvent : ContentRecord
{
    RECORD(SettingsMasteryEvent)
    int32_t Id = 0;
    int32_t Duration = 0;               ///< seconds
    int32_t MinScorePermit = 0;         ///< least score that counts
    int32_t BikeTypeBonus = 0;          ///< points per landing on the drawn bike type
    int32_t BikeStuntCategoryBonus = 0; ///< multiplier per stunt of a drawn category
    int32_t StuntSecondCategoryBonusChanse = 0;
    ContentText MissionZoneName; ///< zone of the start point

    ChildList<MasteryEventRewardLikes> RewardLikesResolve;
    ChildList<MasteryEventBikeTypes> BikeTypes;
    ChildList<MasteryEventStuntCategories> StuntCategories;
};

/// The likes that a place earns.
struct MasteryEventRewardLikes : ContentRecord
{
    RECORD(MasteryEventRewardLikes)
    int32_t Id = 0;
    int32_t Place = 0;
    int32_t Reward = 0;
    int32_t SettingsId = 0;
};

/// A bike type that a mastery event may draw.
struct MasteryEventBikeTypes : ContentRecord
{
    RECORD(MasteryEventBikeTypes)
    int32_t Id = 0;
    ContentText BikeType;
    int32_t Chance = 0;
    int32_t SettingsId = 0;
};

/// A stunt category that a mastery event may draw.
struct MasteryEventStuntCategories : ContentRecord
{
    RECORD(MasteryEventStuntCategories)
    int32_t Id = 0;
    ContentText Category;
    int32_t Chance = 0;
    int32_t SettingsId = 0;
};

struct SettingsMasteryEventTranslations : ContentRecord
{
    RECORD(SettingsMasteryEventTranslations)
    int32_t Id = 0;
    ContentText LanguagesCode;
    ContentText Title;
    ContentText Description;
};

/// A mass delivery, in which all riders add to one score.
struct SettingsDeliveryEvent : ContentRecord
{
    struct CoopBonusStruct
    {
        RECORD(CoopBonusStruct)
        int32_t Amount = 0; ///< score of all riders together
        float Rate = 0;
    };

    struct DurabilityScoresStruct
    {
        RECORD(DurabilityScoresStruct)
        int32_t Durability = 0; ///< least health of the cargo, percent
        int32_t Score = 0;
    };

    struct BikeTypesStruct
    {
        RECORD(BikeTypesStruct)
        ContentText BikeType;
        int32_t Chance = 0;
    };

    struct PlayerNumberBonusStruct
    {
        RECORD(PlayerNumberBonusStruct)
        int32_t N = 0;
        int32_t Bonus = 0;
    };

    RECORD(SettingsDeliveryEvent)
    int32_t Id = 0;
    int32_t Duration = 0;            ///< seconds
    int32_t MinDistanceToPoints = 0; ///< metres
    int32_t PackBonusScore = 0;
    int32_t BaseRewardScore = 0;
    ContentList<CoopBonusStruct> CoopBonus;
    ContentList<DurabilityScoresStruct> DurabilityScores;
    ContentList<BikeTypesStruct> BikeTypes;
    float BikeTypeBonus = 0; ///< factor on the drawn bike type
    ContentList<PlayerNumberBonusStruct> PlayerNumberBonus;
    int32_t AmountDeliveryActivePoints = 0; ///< lit at once

    ChildList<DeliveryEventBaseRewards> BaseRewardResolve;
    ChildList<DeliveryEventAreas> Areas;
    ChildList<DeliveryEventMechanisms> Mechanisms;
};

struct DeliveryEventBaseRewards : ContentRecord
{
    RECORD(DeliveryEventBaseRewards)
    int32_t Id = 0;
    int32_t SettingsId = 0;
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;
};

struct DeliveryEventAreas : ContentRecord
{
    RECORD(DeliveryEventAreas)
    int32_t Id = 0;
    ContentText Preset;
    int32_t SettingsId = 0;

    ChildList<DeliveryEventAreaCargos> Cargos;
};

/// A kind of package in an area of a mass delivery.
struct DeliveryEventAreaCargos : ContentRecord
{
    RECORD(DeliveryEventAreaCargos)
    int32_t Id = 0;
    int32_t Area = 0;
    ContentText Cargo;
};

/// A side task that can come with a mass delivery.
struct DeliveryEventMechanisms : ContentRecord
{
    RECORD(DeliveryEventMechanisms)
    int32_t Id = 0;
    int32_t Fragile = 0;
    int32_t Mechanism = 0;
    int32_t SettingsId = 0;
    int32_t Chance = 0;

    ChildList<DeliveryEventMechanismReward> Rewards;
};

/// One currency of what a side task of a mass delivery pays.
struct DeliveryEventMechanismReward : ContentRecord
{
    RECORD(DeliveryEventMechanismReward)
    int32_t Id = 0;
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;
    int32_t DeliveryEventMechanismId = 0;
};
}
