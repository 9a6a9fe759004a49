#pragma once

#include "WebContent/ContentValues.h"
#include "WebContent/SmartTranslation.h"

namespace Game::WebContent
{
struct Cargos;
struct CollectableTypes;
struct CustomColors;
struct CustomFlags;
struct DistrictGoalRewards;
struct DistrictsTranslations;
struct Goals;
struct GoalsTranslations;
struct MissionTargets;
struct Money;
struct Stunts;

/// A district, with its own values for `MissionGeneratorSettings` and, where not 0, for `StuntMissionSettings`.
struct Districts : ContentRecord
{
    struct AdditionalLikesStruct
    {
        RECORD(AdditionalLikesStruct)
        int32_t PointsCount = 0;
        int32_t LikesCount = 0;
    };

    RECORD(Districts)
    int32_t Id = 0;
    ContentText TechTitle;        ///< its zone in the world
    int32_t ProgressShortage = 0; ///< percent that the goals do not cover
    ContentText DistrictCode;     ///< its zone in the world, too
    int32_t FastTrackMissionsCount = 0;
    int32_t MissionsAmount = 0; ///< deliveries on offer
    int32_t MissionStartMinDistance = 0;
    int32_t MissionFinishMinDistance = 0;
    int32_t TimeMissionProbability = 0;
    int32_t FragilePackageProbability = 0;
    int32_t FragileCommonPackageProbability = 0;
    int32_t FragileHardPackageProbability = 0;
    int32_t RequiredTimeMin = 0;
    int32_t RequiredTimeMax = 0;
    float TimeModifierOnePoint = 0;
    float TimeModifierSeveralPoints = 0;
    int32_t NextPointProbability = 0;
    int32_t MaxPoints = 0;
    int32_t BaseReward = 0;
    int32_t RewardForDistanceSegment = 0;
    int32_t RewardDistanceSegmentLength = 0;
    ContentText TitlePhrase;
    float MissionTimerMin = 0;
    float MissionTimerMax = 0;
    int32_t RespectBaseCountMin = 0;
    int32_t RespectBaseCountMax = 0;
    int32_t RewardSoftMin = 0;
    int32_t RewardSoftMax = 0;
    int32_t RewardLikeMin = 0;
    int32_t RewardLikeMax = 0;
    ContentList<AdditionalLikesStruct> AdditionalLikes;

    ChildList<Goals> DistrictGoalsResolve;
    ChildList<DistrictGoalRewards> DistrictGoalRewardsResolve;
    SmartTranslation<DistrictsTranslations> TranslationsResolve;
};

struct DistrictsTranslations : ContentRecord
{
    RECORD(DistrictsTranslations)
    int32_t Id = 0;
    int32_t DistrictsId = 0;
    ContentText LanguagesCode;
    ContentText Title;
};

/// What progress in a district unlocks; by ascending `Progress`.
struct DistrictGoalRewards : ContentRecord
{
    RECORD(DistrictGoalRewards)
    int32_t Id = 0;
    int32_t DistrictId = 0;
    int32_t Progress = 0;   ///< percent
    ContentText RewardType; ///< "color", "flag", "stunt", "bike", else money
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;
    int32_t Color = 0;
    int32_t Flag = 0;
    ContentText Stunt;

    const WebContent::Money* Money() const;
    const CustomColors* ColorResolve() const;
    const CustomFlags* FlagResolve() const;
    const Stunts* StuntResolve() const;
};

/// A goal of a district. `Kind` decides which of the other fields narrow it.
struct Goals : ContentRecord
{
    RECORD(Goals)
    int32_t Id = 0;
    int32_t X = 0;    ///< the amount to reach
    int32_t Y = 0;    ///< the result that a run or race must have
    ContentText Kind; ///< such as "earnMoney"
    ContentText MoneyType;
    ContentText CargoCode;
    ContentText MissionTargetCode;
    ContentText CollectableCode; ///< a type of collectable, none for all
    ContentText StuntCategoryCode;
    int32_t Bike = 0;
    int32_t DistrictId = 0;
    ContentText DescriptionPhrase;
    ContentText CollectableInstanceCode; ///< one collectable

    SmartTranslation<GoalsTranslations> TranslationsResolve;

    const Money* MoneyTypeResolve() const;
    const Cargos* Cargo() const;
    const MissionTargets* MissionTarget() const;
};

struct GoalsTranslations : ContentRecord
{
    RECORD(GoalsTranslations)
    int32_t Id = 0;
    int32_t GoalsId = 0;
    ContentText LanguagesCode;
    ContentText Description;
};

/// Something to find once.
struct Collectables : ContentRecord
{
    RECORD(Collectables)
    ContentText Code;
    ContentText CollectableTypeCode;
    ContentText Preset;
    ContentText RewardMoneyCode;
    int32_t RewardMoneyAmount = 0;
    ContentText DistrictSecondaryKey; ///< a `DistrictCode`

    const CollectableTypes* CollectableType() const;
};

/// A kind of `Collectables`.
struct CollectableTypes : ContentRecord
{
    RECORD(CollectableTypes)
    ContentText Code;
    ContentText Title;
    ContentText Preset;
    ContentText TitlePhrase;
};

/// A kind of pick-up that comes back.
struct CollectableRepeatableTypes : ContentRecord
{
    RECORD(CollectableRepeatableTypes)
    ContentText Code;
    ContentText Title;
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;
    Milliseconds Cooldown;
    bool Hidden = false;
};
}
