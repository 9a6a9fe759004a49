/*
 * Lists the data fields of districts, their goals and rewards, and collectables, and turns keys in
 * these records into pointers to other records. Each `DESCRIBE` names a type's own values, while
 * lists of child records and translations are declared in the header only. The accessors keep no
 * result: each hands one key field and the matching `Content` member to `Follow` on every call.
 */
#include "WebContent/Records/DistrictRecords.h"

#include "WebContent/Content.h"

namespace Game::WebContent
{
DESCRIBE(Districts::AdditionalLikesStruct, FIELD(PointsCount), FIELD(LikesCount));
// `DistrictGoalsResolve`, `DistrictGoalRewardsResolve` and `TranslationsResolve` are left out, as
// the link sits in the other records, in their `DistrictId` or `DistrictsId`.
DESCRIBE(Districts, FIELD(Id), FIELD(TechTitle), FIELD(ProgressShortage), FIELD(DistrictCode),
         FIELD(FastTrackMissionsCount), FIELD(MissionsAmount), FIELD(MissionStartMinDistance),
         FIELD(MissionFinishMinDistance), FIELD(TimeMissionProbability), FIELD(FragilePackageProbability),
         FIELD(FragileCommonPackageProbability), FIELD(FragileHardPackageProbability), FIELD(RequiredTimeMin),
         FIELD(RequiredTimeMax), FIELD(TimeModifierOnePoint), FIELD(TimeModifierSeveralPoints),
         FIELD(NextPointProbability), FIELD(MaxPoints), FIELD(BaseReward), FIELD(RewardForDistanceSegment),
         FIELD(RewardDistanceSegmentLength), FIELD(TitlePhrase), FIELD(MissionTimerMin), FIELD(MissionTimerMax),
         FIELD(RespectBaseCountMin), FIELD(RespectBaseCountMax), FIELD(RewardSoftMin), FIELD(RewardSoftMax),
         FIELD(RewardLikeMin), FIELD(RewardLikeMax), FIELD(AdditionalLikes));
DESCRIBE(DistrictsTranslations, FIELD(Id), FIELD(DistrictsId), FIELD(LanguagesCode), FIELD(Title));
DESCRIBE(DistrictGoalRewards, FIELD(Id), FIELD(DistrictId), FIELD(Progress), FIELD(RewardType), FIELD(MoneyCode),
         FIELD(MoneyAmount), FIELD(Color), FIELD(Flag), FIELD(Stunt));
DESCRIBE(Goals, FIELD(Id), FIELD(X), FIELD(Y), FIELD(Kind), FIELD(MoneyType), FIELD(CargoCode),
         FIELD(MissionTargetCode), FIELD(CollectableCode), FIELD(StuntCategoryCode), FIELD(Bike), FIELD(DistrictId),
         FIELD(DescriptionPhrase), FIELD(CollectableInstanceCode));
DESCRIBE(GoalsTranslations, FIELD(Id), FIELD(GoalsId), FIELD(LanguagesCode), FIELD(Description));
DESCRIBE(Collectables, FIELD(Code), FIELD(CollectableTypeCode), FIELD(Preset), FIELD(RewardMoneyCode),
         FIELD(RewardMoneyAmount), FIELD(DistrictSecondaryKey));
DESCRIBE(CollectableTypes, FIELD(Code), FIELD(Title), FIELD(Preset), FIELD(TitlePhrase));
DESCRIBE(CollectableRepeatableTypes, FIELD(Code), FIELD(Title), FIELD(MoneyCode), FIELD(MoneyAmount), FIELD(Cooldown),
         FIELD(Hidden));

// Within the struct, `Money` means this method, so the header has to write `WebContent::Money` for
// the type. Here the return type stands before the class scope and the short name still finds the
// struct.
const Money* DistrictGoalRewards::Money() const
{
    return Follow(&Content::Money, MoneyCode);
}

// `Color` and `Flag` are integer keys, while `MoneyCode` and `Stunt` are text. `RewardType` tells
// which of them counts, and no accessor checks it.
const CustomColors* DistrictGoalRewards::ColorResolve() const
{
    return Follow(&Content::CustomColors, Color);
}

const CustomFlags* DistrictGoalRewards::FlagResolve() const
{
    return Follow(&Content::CustomFlags, Flag);
}

const Stunts* DistrictGoalRewards::StuntResolve() const
{
    return Follow(&Content::Stunts, Stunt);
}

const Money* Goals::MoneyTypeResolve() const
{
    return Follow(&Content::Money, MoneyType);
}

const Cargos* Goals::Cargo() const
{
    return Follow(&Content::Cargos, CargoCode);
}

const MissionTargets* Goals::MissionTarget() const
{
    return Follow(&Content::MissionTargets, MissionTargetCode);
}

// Leads from one collectable to its kind, the level that `Goals::CollectableCode` names too.
const CollectableTypes* Collectables::CollectableType() const
{
    return Follow(&Content::CollectableTypes, CollectableTypeCode);
}
}
