#include "Client/Missions/Campaign/CampaignData.h"

#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Shared/Missions/DeliveryTerms.h"
#include "Shared/User/Parts/UserCampaign.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(CampaignConfig, Asset, FIELD(ForceUnlockAllCampaigns));

namespace
{
std::optional<MissionType> TypeOf(const WebContent::CampaignMissions& terms)
{
    using enum MissionType;
    static const std::map<std::string_view, MissionType> kinds{
        {"delivery", CampaignDelivery}, {"follow", CampaignFollow}, {"stunt", CampaignStunt}};
    const auto kind = kinds.find(terms.Kind);
    return kind == kinds.end() ? std::nullopt : std::optional(kind->second);
}

RewardMoney BaseRewardOf(const CampaignMissionData& mission, const Content& content)
{
    const std::string soft(content.UiSettings->SoftMoneyCode);
    switch (mission.MissionType)
    {
    case MissionType::CampaignDelivery: {
        const std::vector<Vector3> ends = mission.Place.As<DeliveryCampaignMissionSceneData>()->EndPoints();
        return {soft, CampaignRewards::GetDeliveryMissionBaseReward(DeliverySettings(content),
                                                                    mission.Place->StartPosition(), ends)};
    }
    case MissionType::CampaignFollow: return {soft, CampaignRewards::FollowMissionBaseReward};
    default:
        return {std::string(content.UiSettings->LikeMoneyCode),
                CampaignRewards::GetStuntMissionBaseReward(*content.StuntMissionSettings, mission.Terms->Timer)};
    }
}

/// Null without a place.
std::shared_ptr<CampaignMissionData> Prepare(const WebContent::CampaignMissions& terms, const Content& content,
                                             std::span<const Ref<CampaignMissionSceneData>> places)
{
    const auto isItsPlace = [&, type = TypeOf(terms)](const Ref<CampaignMissionSceneData>& place) {
        return place->MissionId() == terms.Code && place->MissionType() == type;
    };
    const auto place = std::ranges::find_if(places, isItsPlace);
    if (place == places.end())
        return nullptr;

    const auto mission = std::make_shared<CampaignMissionData>(CampaignMissionData{
        .MissionType = (*place)->MissionType(), .Id = terms.Code, .Terms = &terms, .Place = *place});
    mission->BaseReward = BaseRewardOf(*mission, content);
    if (mission->MissionType == MissionType::CampaignDelivery)
        mission->RewardRate =
            CampaignRewards::GetDeliveryMissionAdditionalReward(DeliverySettings(content), terms.Timer, terms.Fragile);
    return mission;
}
}

std::vector<CampaignData> PrepareCampaigns(const Content& content, const UserCampaign& player,
                                           std::span<const Ref<CampaignMissionSceneData>> places,
                                           bool isEveryMissionUnlocked)
{
    std::vector<CampaignData> campaigns;
    for (const WebContent::CampaignMissionChains& chain : content.CampaignMissionChains)
    {
        std::vector<const WebContent::CampaignMissions*> chained;
        for (const WebContent::CampaignMissions& terms : content.CampaignMissions)
            if (terms.Chain == chain.Id)
                chained.push_back(&terms);
        std::ranges::stable_sort(chained, {}, &WebContent::CampaignMissions::Order);

        CampaignData campaign{.Chain = &chain, .IsUnlocked = player.Num() >= chain.AccessNum};
        std::optional<int> firstOpenOrder;
        for (const WebContent::CampaignMissions* terms : chained)
        {
            const bool isCompleted = player.IsMissionCompleted(chain.Id, terms->Code);
            if (!isCompleted && !firstOpenOrder)
                firstOpenOrder = terms->Order;
            const std::shared_ptr<CampaignMissionData> mission = Prepare(*terms, content, places);
            if (!mission)
                continue;
            mission->AlreadyCompleted = isCompleted;
            mission->IsUnlocked = isEveryMissionUnlocked || terms->Order <= firstOpenOrder.value_or(terms->Order);
            if (!isCompleted)
                mission->BonusRewards = PriceOf(terms->RewardResolve);
            campaign.MissionsData.push_back(mission);
        }
        if (!campaign.MissionsData.empty())
            campaigns.push_back(std::move(campaign));
    }
    std::ranges::stable_sort(campaigns, {}, [](const CampaignData& campaign) { return campaign.Chain->Num; });
    return campaigns;
}

CampaignMission NextMissionAfter(std::span<const CampaignData> campaigns, int campaignId)
{
    const auto firstOpen = [](const CampaignData& campaign) -> CampaignMission {
        const auto isOpen = [](const CampaignMission& one) { return one->IsUnlocked && !one->AlreadyCompleted; };
        const auto mission = std::ranges::find_if(campaign.MissionsData, isOpen);
        return mission == campaign.MissionsData.end() ? nullptr : *mission;
    };
    for (const bool isOwn : {true, false})
        for (const CampaignData& campaign : campaigns)
            if ((campaign.Chain->Id == campaignId) == isOwn && (isOwn || campaign.IsUnlocked))
                if (CampaignMission next = firstOpen(campaign))
                    return next;
    return nullptr;
}

namespace CampaignRewards
{
namespace
{
float ShareOfLongest(const WebContent::StuntMissionSettings& settings, int timer)
{
    return Math::Clamp01(static_cast<float>(timer) / settings.MissionTimerMax);
}

int Between(int least, int most, float share)
{
    return Math::RoundToInt(static_cast<float>(least) + static_cast<float>(most - least) * share);
}
}

float GetDeliveryMissionAdditionalReward(const WebContent::MissionGeneratorSettings& settings, int timer, int fragile)
{
    float rate = 1;
    if (timer >= 1)
        rate += settings.TimedRewardRates().at(0);
    if (fragile > 0)
        rate += settings.FragileRewardRates().at(fragile - 1);
    return rate;
}

int GetDeliveryMissionBaseReward(const WebContent::MissionGeneratorSettings& settings, Vector3 start,
                                 std::span<const Vector3> ends)
{
    int reward = settings.BaseReward;
    for (const Vector3 end : ends)
        reward += settings.RewardForDistanceSegment *
                  Math::TruncateToInt(Distance(start, end) / static_cast<float>(settings.RewardDistanceSegmentLength));
    return reward;
}

int GetStuntMissionRespectPoint(const WebContent::StuntMissionSettings& settings, int timer)
{
    return Between(settings.RespectBaseCountMin, settings.RespectBaseCountMax, ShareOfLongest(settings, timer));
}

int GetStuntMissionBaseReward(const WebContent::StuntMissionSettings& settings, int timer)
{
    return Between(settings.RewardLikeMin, settings.RewardLikeMax, ShareOfLongest(settings, timer));
}
}
}
