#include "Shared/User/Parts/UserCampaign.h"

#include "Shared/User/Diff.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
UserCampaign::UserCampaign(const UserServices& services) : UserPart(services, &Diff::campaign) {}

void UserCampaign::Apply(const CampaignDiff& section)
{
    _campaign = section;
    _updated.Execute();
}

bool UserCampaign::IsMissionCompleted(int chainId, std::string_view missionId) const
{
    return PlayerRules::IsCampaignMissionCompleted(_campaign, chainId, missionId);
}

RpcCall UserCampaign::CompleteMission(const std::string& missionId, const std::vector<Money>& reward, bool doubled,
                                      const RpcAnalyticsData& analyticsData)
{
    return Call(Calls::CampaignMissionComplete, {missionId, reward, doubled}, analyticsData);
}
}
