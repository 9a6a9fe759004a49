#pragma once

#include "WebContent/ContentValues.h"
#include "WebContent/SmartTranslation.h"

namespace Game::WebContent
{
struct CampaignMissionChainsTranslations;
struct CampaignMissionRewards;
struct CampaignMissionsTranslations;

/// A campaign.
struct CampaignMissionChains : ContentRecord
{
    RECORD(CampaignMissionChains)
    int32_t Id = 0;
    int32_t Num = 0;
    int32_t AccessNum = 0; ///< the player's campaign number that unlocks it
    ContentText TitlePhrase;
    ContentText DescriptionPhrase;

    SmartTranslation<CampaignMissionChainsTranslations> TranslationsResolve;
};

struct CampaignMissionChainsTranslations : ContentRecord
{
    RECORD(CampaignMissionChainsTranslations)
    int32_t Id = 0;
    int32_t CampaignMissionChainsId = 0;
    ContentText LanguagesCode;
    ContentText Title;
};

/// A mission of a campaign.
struct CampaignMissions : ContentRecord
{
    RECORD(CampaignMissions)
    ContentText Code;
    ContentText Kind;  ///< "delivery", "follow" or "stunt"
    int32_t Chain = 0; ///< id of the campaign
    int32_t Order = 0;
    ContentText Preset;
    int32_t Fragile = 0;   ///< 0 no, 1 normal, 2 hard
    int32_t Mechanism = 0; ///< id of the side task, if there is one
    bool CautiousTarget = false;
    ContentList<ContentText> BikeCategories;  ///< the first counts
    ContentList<ContentText> StuntCategories; ///< the first counts
    int32_t Timer = 0;                        ///< seconds, 0 for no limit
    ContentText Title;                        ///< phrase
    ContentText DescriptionPhrase;
    int32_t CargoPackageType = 0; ///< 1 food, 2 box, 4 documents, 8 special

    ChildList<CampaignMissionRewards> RewardResolve;
    SmartTranslation<CampaignMissionsTranslations> TranslationsResolve;
};

struct CampaignMissionsTranslations : ContentRecord
{
    RECORD(CampaignMissionsTranslations)
    int32_t Id = 0;
    ContentText CampaignMissionsCode;
    ContentText LanguagesCode;
    ContentText Title;
};

/// A bonus for the first completion.
struct CampaignMissionRewards : ContentRecord
{
    RECORD(CampaignMissionRewards)
    int32_t Id = 0;
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;
    ContentText CampaignMission;
};

/// How follow missions are drawn, judged and paid. The misspelt names are keys of the files.
struct FollowMissonsSettings : ContentRecord
{
    struct DectectionDistancesStruct
    {
        RECORD(DectectionDistancesStruct)
        float Distance = 0;
    };

    struct FollowDistancesStruct
    {
        RECORD(FollowDistancesStruct)
        float Distance = 0;
    };

    RECORD(FollowMissonsSettings)
    int32_t Id = 0;
    float MinCooldown = 0; ///< seconds
    float MaxCooldown = 0;
    int32_t MaxMissionsCount = 0;
    float DistanceToStartPoint = 0; ///< least metres from the player
    float DistanceToFarWaypoint = 0;
    float MinTimer = 0; ///< seconds
    float MaxTimer = 0;
    float RewardTimer = 0; ///< seconds that earn one `RewardSoft`
    int32_t RewardSoft = 0;
    Milliseconds MinBonusTimeMs;
    Milliseconds BonusTimer;
    int32_t BonusSoft = 0;                                      ///< per `BonusTimer` after `MinBonusTimeMs`
    ContentList<DectectionDistancesStruct> DectectionDistances; ///< nearer than this the target notices
    ContentList<FollowDistancesStruct> FollowDistances;         ///< farther than this it is lost
    float DetectionScaleSize = 0;                               ///< a full scale fails the mission
    Milliseconds TimeToUpdateScale;
    float ScaleIncrement = 0; ///< per `TimeToUpdateScale`
    float CarefullTargetTimeMultiplier = 0;
    float CarefullTargetChance = 0; ///< percent
    float TargetChanceCar = 0;      ///< weight, like the next two
    float TargetChancePedestrian = 0;
    float TargetChanceBike = 0;
};
}
