#pragma once

#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Sections/Missions.h"
#include "Shared/User/UserPart.h"

namespace Game
{
class UserCampaign final : public UserPart<CampaignDiff>
{
public:
    using Money = CampaignMoney;

    explicit UserCampaign(const UserServices& services);

    /// Chains whose `AccessNum` is at most this are open.
    int Num() const { return _campaign.num; }
    bool IsMissionCompleted(int chainId, std::string_view missionId) const;
    /// `reward` is what the ride has earned; the server adds the bonus of a first completion.
    RpcCall CompleteMission(const std::string& missionId, const std::vector<Money>& reward, bool doubled,
                            const RpcAnalyticsData& analyticsData = {});

private:
    void Apply(const CampaignDiff& section) override;

    CampaignDiff _campaign;
};
}
