#pragma once

#include "Client/Missions/MissionType.h"
#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"
#include "Shared/User/RewardMoney.h"

#include <span>

namespace Game
{
class CampaignMissionSceneData;
class Content;
class UserCampaign;

namespace WebContent
{
struct CampaignMissionChains;
struct CampaignMissions;
struct MissionGeneratorSettings;
struct StuntMissionSettings;
}

/// "settings/CampaignConfig"
class CampaignConfig final : public Asset
{
    OBJECT_TYPE(CampaignConfig)

    /// Lets every mission of an open campaign be played. The server pays only those that are due.
    bool ForceUnlockAllCampaigns = false;
};

/// A mission of a campaign, as this player finds it in this world.
struct CampaignMissionData
{
    Game::MissionType MissionType = MissionType::CampaignDelivery;
    std::string Id;
    const WebContent::CampaignMissions* Terms = nullptr;
    Ref<CampaignMissionSceneData> Place;

    RewardMoney BaseReward;
    /// What a delivery's base is multiplied by.
    float RewardRate = 1;
    /// Paid for the first time only, so there is none once it is completed.
    std::vector<RewardMoney> BonusRewards;
    bool IsUnlocked = false;
    bool AlreadyCompleted = false;
};

using CampaignMission = std::shared_ptr<const CampaignMissionData>;

/// A campaign: a chain of missions that are opened one after another.
struct CampaignData
{
    const WebContent::CampaignMissionChains* Chain = nullptr;
    /// By their order; only those that have a place in this world.
    std::vector<CampaignMission> MissionsData;
    bool IsUnlocked = false;
};

/// The campaigns that have a mission in this world, by their numbers. A mission is open once all that have a lower
/// order in its chain are completed.
std::vector<CampaignData> PrepareCampaigns(const Content& content, const UserCampaign& player,
                                           std::span<const Ref<CampaignMissionSceneData>> places,
                                           bool isEveryMissionUnlocked);

/// What is offered after a mission of that campaign: the first open one that is not completed, there or else in the
/// other open campaigns. Null if there is none.
CampaignMission NextMissionAfter(std::span<const CampaignData> campaigns, int campaignId);

namespace CampaignRewards
{
/// More for a limit of time, and for fragile cargo.
float GetDeliveryMissionAdditionalReward(const WebContent::MissionGeneratorSettings& settings, int timer, int fragile);
/// Soft money, by the distance of each end from the start.
int GetDeliveryMissionBaseReward(const WebContent::MissionGeneratorSettings& settings, Vector3 start,
                                 std::span<const Vector3> ends);
/// Soft money.
inline constexpr int FollowMissionBaseReward = 50;
// For a mission of so many seconds: the points that win, and the likes that they pay.
int GetStuntMissionRespectPoint(const WebContent::StuntMissionSettings& settings, int timer);
int GetStuntMissionBaseReward(const WebContent::StuntMissionSettings& settings, int timer);
}
}
