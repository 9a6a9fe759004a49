/*
 * Describes the records for stunts, their prices, jump scoring, ranks and stunt missions, and
 * follows two of their codes to other records. A stunt leads to its category through Category, a
 * price to its currency through MoneyCode; both hand Follow a table of Content, hence the include
 * of Content.h. The price list of a stunt is not described with it, as its rows are records that
 * name the stunt in StuntCode.
 */
#include "WebContent/Records/StuntRecords.h"

#include "WebContent/Content.h"

namespace Game::WebContent
{
DESCRIBE(StuntCategories, FIELD(Code), FIELD(Title), FIELD(Preset), FIELD(TitlePhrase));
DESCRIBE(Stunts, FIELD(Code), FIELD(Title), FIELD(Preset), FIELD(Category), FIELD(RespectCountBase),
         FIELD(RespectTimeBase), FIELD(RespectCountExtra), FIELD(SourceDescription), FIELD(Hidden),
         FIELD(StuntCountMultiplier), FIELD(AnimationCode), FIELD(NitroAdditionalRatio), FIELD(SourceDescriptionPhrase),
         FIELD(TitlePhrase));
DESCRIBE(StuntPrices, FIELD(Id), FIELD(MoneyCode), FIELD(MoneyAmount), FIELD(StuntCode));
DESCRIBE(StuntSettings, FIELD(Id), FIELD(RespectTimeExtra), FIELD(StuntCircleMultiplier),
         FIELD(StuntCirclePenaltyMultiplier), FIELD(StuntEdgeCount), FIELD(StuntCirclePenaltyDegrees),
         FIELD(StuntIncompletePenaltyCountRatio), FIELD(StuntIncompletePenaltyMultiplierRatio),
         FIELD(RespectForCompletedCircle), FIELD(LostPointsForIncompleteCircle), FIELD(IdealLandingAngle),
         FIELD(GoodLandingAngle), FIELD(IdealLandingMultiplier), FIELD(GoodLandingMultiplier), FIELD(IdealLandingTitle),
         FIELD(GoodLandingTitle), FIELD(MinLandingRotation), FIELD(DangerousDrivingCooldownMs));
DESCRIBE(StyleRanks, FIELD(Id), FIELD(TitleCode), FIELD(Threshold), FIELD(Preset), FIELD(MoneyWeight1),
         FIELD(MoneyCode1), FIELD(MoneyAmount1), FIELD(MoneyWeight2), FIELD(MoneyCode2), FIELD(MoneyAmount2));
DESCRIBE(DangerousDrivingRewards, FIELD(Id), FIELD(Threshold), FIELD(PointsReward), FIELD(MoneyWeight1),
         FIELD(MoneyCode1), FIELD(MoneyAmount1), FIELD(MoneyWeight2), FIELD(MoneyCode2), FIELD(MoneyAmount2));
// This struct and the next two are element types of lists in StuntMissionSettings; a new field in
// one of them belongs in its own DESCRIBE, not in that of the settings.
DESCRIBE(StuntMissionSettings::AdditionalLikesStruct, FIELD(PointsCount), FIELD(LikesCount));
DESCRIBE(StuntMissionSettings::BikeChancesStruct, FIELD(BikeType), FIELD(ChanceWeight));
DESCRIBE(StuntMissionSettings::StuntChancesStruct, FIELD(StuntCategory), FIELD(ChanceWeight));
DESCRIBE(StuntMissionSettings, FIELD(Id), FIELD(GenerationCooldown), FIELD(MissionTTL), FIELD(GenerationMissionCount),
         FIELD(MissionTimerMin), FIELD(MissionTimerMax), FIELD(RespectBaseCountMin), FIELD(RespectBaseCountMax),
         FIELD(RewardSoftMin), FIELD(RewardSoftMax), FIELD(RewardLikeMin), FIELD(RewardLikeMax), FIELD(AdditionalLikes),
         FIELD(BikeChances), FIELD(BikeTypeMultiplierBonus), FIELD(StuntChances), FIELD(StuntCategoryMultiplierBonus));

// The record is looked up anew at each call and not kept in the stunt.
const StuntCategories* Stunts::CategoryResolve() const
{
    return Follow(&Content::StuntCategories, Category);
}

// The return type is looked up before the class scope is entered, so Money is the record here.
// Inside the class the name means this method, and the header has to write WebContent::Money.
const Money* StuntPrices::Money() const
{
    return Follow(&Content::Money, MoneyCode);
}
}
