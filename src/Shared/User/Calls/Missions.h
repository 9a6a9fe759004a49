/*
 * Ties the calls on delivery, follow, fast track, bike delivery and campaign missions to their
 * parameter records. Adding a delivery or follow mission sends the whole mission, while removing
 * one sends its id in the shared `MissionIdRpcParameters`. Starting, refreshing or regenerating
 * takes no parameters.
 */
#pragma once

// Deliveries, pursuits, fast tracks and the campaign.

#include "Shared/User/Calls/RemoteCall.h"
#include "Shared/User/Sections/Missions.h"

namespace Game
{
struct AddDeliveryMissionRpcParameters
{
    RECORD(AddDeliveryMissionRpcParameters)
    DeliveryMissionsDiff::Mission mission;
};

// There is no mission id here, so removing a finished delivery or follow mission needs its own
// call with the id.
struct RewardMissionRpcParameters
{
    RECORD(RewardMissionRpcParameters)
    int missionReward = 0;
    int mechanismId = 0;
    int mechanismProgress = 0;
};

// The mission type belongs to the missions section, so its shape must be changed with both uses in
// mind.
struct AddFollowMissionRpcParameters
{
    RECORD(AddFollowMissionRpcParameters)
    FollowMissionsDiff::Mission mission;
};

struct SetFollowTimeRpcParameters
{
    RECORD(SetFollowTimeRpcParameters)
    int64_t nextGenerationTime = 0;
};

struct AddFollowRewardRpcParameters
{
    RECORD(AddFollowRewardRpcParameters)
    int reward = 0;
};

struct FastTrackMissionFinishRpcParameters
{
    RECORD(FastTrackMissionFinishRpcParameters)
    std::string missionCode;
    int pointsReachedCount = 0;
};

// Names no mission, and `BikeDeliveryMissionStart` sends none either, so the receiver must know
// which run is meant. `isVictory` starts as false: an unfilled record reports a loss.
struct FinishBikeDeliveryMissionRpcParameters
{
    RECORD(FinishBikeDeliveryMissionRpcParameters)
    bool isVictory = false;
    int checkpointsCount = 0;
};

struct CampaignMoney
{
    RECORD(CampaignMoney)
    int moneyAmount = 0;
    std::string moneyCode;
};

struct CompleteCampaignMissionRpcParameters
{
    // Keep the underscore: the description takes the JSON name from this member.
    RECORD(CompleteCampaignMissionRpcParameters)
    std::string mission_code;
    std::vector<CampaignMoney> reward;
    // A flag beside the amounts; setting it changes nothing in `reward`.
    bool doubled = false;
};

namespace Calls
{
inline constexpr RemoteCall<AddDeliveryMissionRpcParameters> DeliveryMissionAdd{"delivery_mission_add"};
inline constexpr RemoteCall<MissionIdRpcParameters> DeliveryMissionRemove{"delivery_mission_remove"};
inline constexpr RemoteCall<RewardMissionRpcParameters> MissionComplete{"mission_complete"};
inline constexpr RemoteCall<AddFollowMissionRpcParameters> FollowMissionAdd{"follow_mission_add"};
inline constexpr RemoteCall<SetFollowTimeRpcParameters> FollowMissionSetTime{"follow_mission_set_time"};
inline constexpr RemoteCall<AddFollowRewardRpcParameters> FollowMissionAddReward{"follow_mission_add_reward"};
inline constexpr RemoteCall<MissionIdRpcParameters> FollowMissionRemove{"follow_mission_remove"};
inline constexpr RemoteCall<FastTrackMissionFinishRpcParameters> FastTrackMissionFinish{"fast_track_mission_finish"};
inline constexpr RemoteCall<EmptyRpcParameters> FastTrackMissionRefresh{"fast_track_mission_refresh"};
inline constexpr RemoteCall<EmptyRpcParameters> BikeDeliveryMissionStart{"bike_delivery_mission_start"};
inline constexpr RemoteCall<FinishBikeDeliveryMissionRpcParameters> BikeDeliveryMissionFinish{
    "bike_delivery_mission_finish"};
inline constexpr RemoteCall<EmptyRpcParameters> BikeDeliveryMissionRegenerate{"bike_delivery_mission_regenerate"};
inline constexpr RemoteCall<CompleteCampaignMissionRpcParameters> CampaignMissionComplete{"campaign_mission_complete"};
}
}
