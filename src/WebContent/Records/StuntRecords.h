#pragma once

#include "WebContent/ContentValues.h"

namespace Game::WebContent
{
struct Money;
struct StuntPrices;

/// A family of stunts.
struct StuntCategories : ContentRecord
{
    RECORD(StuntCategories)
    ContentText Code;
    ContentText Title;
    ContentText Preset;
    ContentText TitlePhrase;
};

/// A trick that is held in the air.
struct Stunts : ContentRecord
{
    RECORD(Stunts)
    ContentText Code;
    ContentText Title; ///< phrase
    ContentText Preset;
    ContentText Category;
    int32_t RespectCountBase = 0; ///< points once held for `RespectTimeBase`
    Milliseconds RespectTimeBase;
    int32_t RespectCountExtra = 0; ///< points per further `StuntSettings::RespectTimeExtra`
    ContentText SourceDescription;
    bool Hidden = false;
    float StuntCountMultiplier = 0; ///< added to the jump's multiplier
    int32_t AnimationCode = 0;      ///< place among the locked stunts of the shop
    float NitroAdditionalRatio = 0; ///< extra share of the refill
    ContentText SourceDescriptionPhrase;
    ContentText TitlePhrase;

    ChildList<WebContent::StuntPrices> StuntPrices;

    const StuntCategories* CategoryResolve() const;
};

/// One currency of a stunt's price. A stunt without a price is not for sale.
struct StuntPrices : ContentRecord
{
    RECORD(StuntPrices)
    int32_t Id = 0;
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;
    ContentText StuntCode;

    const WebContent::Money* Money() const;
};

/// How a jump is scored. Angles are degrees.
struct StuntSettings : ContentRecord
{
    RECORD(StuntSettings)
    int32_t Id = 0;
    Milliseconds RespectTimeExtra;
    float StuntCircleMultiplier = 0;        ///< per full flip
    float StuntCirclePenaltyMultiplier = 0; ///< lost per `StuntCirclePenaltyDegrees` missing
    int32_t StuntEdgeCount = 0;             ///< points per sideways spin
    int32_t StuntCirclePenaltyDegrees = 0;
    float StuntIncompletePenaltyCountRatio = 0;
    float StuntIncompletePenaltyMultiplierRatio = 0;
    int32_t RespectForCompletedCircle = 0;
    int32_t LostPointsForIncompleteCircle = 0;
    int32_t IdealLandingAngle = 0;
    int32_t GoodLandingAngle = 0;
    float IdealLandingMultiplier = 0;
    float GoodLandingMultiplier = 0;
    ContentText IdealLandingTitle;           ///< phrase
    ContentText GoodLandingTitle;            ///< phrase
    int32_t MinLandingRotation = 0;          ///< least pitch for a rated landing
    Milliseconds DangerousDrivingCooldownMs; ///< per car
};

/// A grade for a jump, with two weighted rewards.
struct StyleRanks : ContentRecord
{
    RECORD(StyleRanks)
    int32_t Id = 0;
    ContentText TitleCode;
    int32_t Threshold = 0; ///< least points times multiplier
    ContentText Preset;
    int32_t MoneyWeight1 = 0;
    ContentText MoneyCode1;
    int32_t MoneyAmount1 = 0;
    int32_t MoneyWeight2 = 0;
    ContentText MoneyCode2;
    int32_t MoneyAmount2 = 0;
};

/// What a near miss earns, with two weighted rewards.
struct DangerousDrivingRewards : ContentRecord
{
    RECORD(DangerousDrivingRewards)
    int32_t Id = 0;
    int32_t Threshold = 0; ///< least km/h
    int32_t PointsReward = 0;
    int32_t MoneyWeight1 = 0;
    ContentText MoneyCode1;
    int32_t MoneyAmount1 = 0;
    int32_t MoneyWeight2 = 0;
    ContentText MoneyCode2;
    int32_t MoneyAmount2 = 0;
};

/// How stunt missions are drawn and paid. Times are seconds.
struct StuntMissionSettings : ContentRecord
{
    struct AdditionalLikesStruct
    {
        RECORD(AdditionalLikesStruct)
        int32_t PointsCount = 0;
        int32_t LikesCount = 0;
    };

    struct BikeChancesStruct
    {
        RECORD(BikeChancesStruct)
        ContentText BikeType;
        int32_t ChanceWeight = 0;
    };

    struct StuntChancesStruct
    {
        RECORD(StuntChancesStruct)
        ContentText StuntCategory;
        int32_t ChanceWeight = 0;
    };

    RECORD(StuntMissionSettings)
    int32_t Id = 0;
    float GenerationCooldown = 0;
    float MissionTTL = 0; ///< how long an offer lives
    int32_t GenerationMissionCount = 0;
    float MissionTimerMin = 0;
    float MissionTimerMax = 0;
    int32_t RespectBaseCountMin = 0;
    int32_t RespectBaseCountMax = 0;
    int32_t RewardSoftMin = 0;
    int32_t RewardSoftMax = 0;
    int32_t RewardLikeMin = 0;
    int32_t RewardLikeMax = 0;
    ContentList<AdditionalLikesStruct> AdditionalLikes; ///< for points beyond the goal
    ContentList<BikeChancesStruct> BikeChances;
    float BikeTypeMultiplierBonus = 0;
    ContentList<StuntChancesStruct> StuntChances;
    float StuntCategoryMultiplierBonus = 0;
};
}
