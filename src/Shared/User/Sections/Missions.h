#pragma once

// Deliveries, pursuits, fast tracks and the campaign.

#include "Shared/User/Sections/Common.h"

namespace Game
{
struct DeliveryMissionsDiff
{
    RECORD(DeliveryMissionsDiff)
    /// The wire form of `DeliveryMissionGeneratedData`.
    struct Mission
    {
        RECORD(Mission)
        std::string id;
        int64_t startMissionTime = 0;
        double lifeTime = 0;
        std::string packageType;
        int mechanismId = 0;
        int mechanismProgress = 0;
        std::string startPoint;
        std::vector<std::string> endPointsData;
        std::string flags;
        std::string title;
        int rateTimeIndex = 0;
        double requiredTime = 0;
        int reward = 0;
        float rewardRate = 0;
        float cargoHealth = 0;
    };
    int64_t nextGenerationTime = 0;
    /// The last one is the running delivery; one with an empty id says that there is none.
    OptionalList<Mission> generatedMissions;
};

struct FollowMissionsDiff
{
    RECORD(FollowMissionsDiff)
    /// The wire form of `FollowMissionGeneratedData`.
    struct Mission
    {
        RECORD(Mission)
        std::string id;
        std::string startPoint;
        float duration = 0;
        int baseReward = 0;
        float detectionDistance = 0;
        float followDistance = 0;
        bool isCarefulTarget = false;
        std::string targetType;
        float generationTime = 0;
    };
    int64_t nextGenerationTime = 0;
    /// Absent means none.
    OptionalList<Mission> generatedMissions;
};

struct FastTrackMissionsDiff
{
    RECORD(FastTrackMissionsDiff)
    struct Mission
    {
        RECORD(Mission)
        std::string code;
        /// The best result.
        int pointsReachedCount = 0;
    };
    int64_t regenerationTime = 0;
    /// Absent means none.
    OptionalList<Mission> missions;
};

struct BikeDeliveryMissionsDiff
{
    RECORD(BikeDeliveryMissionsDiff)
    /// Empty when none is on offer.
    std::string missionCode;
    bool isPlayed = false;
    int64_t nextRegenerationTime = 0;
    int64_t nextExpirationTime = 0;
};

struct CampaignChain
{
    RECORD(CampaignChain)
    int chainId = 0;
    /// The codes of the completed missions, as one text.
    std::string missions;
};

struct CampaignDiff
{
    RECORD(CampaignDiff)
    /// Chains whose `AccessNum` is at most this are open.
    int num = 0;
    OptionalList<CampaignChain> chains;
};
}
