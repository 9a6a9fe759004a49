/*
 * Checks the sums and choices behind campaign missions: delivery and stunt rewards, the limit of a
 * pursuit's bonus, and which mission follows the last. The rewards are computed from the shipped
 * content, so changes to that data change the expected numbers, while the other tests build their
 * own settings and chains.
 */
#include "Client/Missions/Campaign/CampaignData.h"
#include "Client/Missions/Follow/Pursuit.h"
#include "Shared/Missions/DeliveryTerms.h"
#include "WebContent/Content.h"

#include <gmock/gmock.h>

using namespace Game;
using namespace testing;

namespace
{
TEST(CampaignData, PaysByDistanceTimeAndFragility)
{
    const std::unique_ptr<Content> content = Content::LoadShipped();
    const WebContent::MissionGeneratorSettings& deliveries = DeliverySettings(*content);
    const WebContent::StuntMissionSettings& stunts = *content->StuntMissionSettings;
    using namespace CampaignRewards;

    const Vector3 start{10, 0, 0};
    const std::array ends{start + Vector3::Right * 250, start + Vector3::Forward * 90};
    // The ends are 250 m and 90 m from the start. Measured from one end to the next, the second
    // leg would be about 266 m.
    EXPECT_EQ(GetDeliveryMissionBaseReward(deliveries, start, ends), 40 + 2 * 8) << "each from the start";
    EXPECT_FLOAT_EQ(GetDeliveryMissionAdditionalReward(deliveries, 0, 0), 1);
    // The shares are added, giving 1.45; multiplied they would give 1.5.
    EXPECT_FLOAT_EQ(GetDeliveryMissionAdditionalReward(deliveries, 60, 1), 1 + 0.2f + 0.25f);
    EXPECT_FLOAT_EQ(GetDeliveryMissionAdditionalReward(deliveries, 0, 2), 1 + 0.6f);

    EXPECT_EQ(GetStuntMissionRespectPoint(stunts, 60), 550) << "half of the longest";
    EXPECT_EQ(GetStuntMissionBaseReward(stunts, 60), 7);
    EXPECT_EQ(GetStuntMissionBaseReward(stunts, 600), 10) << "no more than the most";
}

TEST(CampaignData, ThePursuitsBonusLimitCountsFullPeriods)
{
    WebContent::FollowMissonsSettings settings;
    settings.MinBonusTimeMs = {3000};
    settings.BonusSoft = 2;
    settings.BonusTimer = {7000};
    // Twenty seconds hold two full periods of 7 s, with or without the first 3 s taken off, so the
    // limit is 2 * 2 = 4. A period of 0 must yield 0 instead of a division.
    EXPECT_EQ(Pursuit::CampaignBonusLimit(settings, 20), 4);
    settings.BonusTimer = {0};
    EXPECT_EQ(Pursuit::CampaignBonusLimit(settings, 20), 0);
}

TEST(CampaignData, GoesOnInItsOwnChainAndThenInTheFirstOtherOpenOne)
{
    const auto mission = [](std::string id, bool isUnlocked, bool isCompleted) {
        return std::make_shared<CampaignMissionData>(
            CampaignMissionData{.Id = std::move(id), .IsUnlocked = isUnlocked, .AlreadyCompleted = isCompleted});
    };
    const auto first = mission("first", true, true);
    const auto second = mission("second", true, false);
    std::array<WebContent::CampaignMissionChains, 3> chains;
    for (int i = 0; i < 3; ++i)
        chains[i].Id = i + 1;
    // Missions are shared pointers, so completing one below also shows inside its chain. The last
    // flag opens the whole chain: "secret" is unlocked itself but lies in a closed one.
    std::array campaigns{CampaignData{&chains[0], {mission("other", true, false)}, true},
                         CampaignData{&chains[1], {first, second, mission("third", false, false)}, true},
                         CampaignData{&chains[2], {mission("secret", true, false)}, false}};

    // The number is a chain's Id, not an index. Its own open mission wins over "other", although
    // that chain comes first.
    EXPECT_EQ(NextMissionAfter(campaigns, 2)->Id, "second");
    second->AlreadyCompleted = true;
    // With "second" completed and "third" locked, the chain has nothing left to offer.
    EXPECT_EQ(NextMissionAfter(campaigns, 2)->Id, "other");
    campaigns[0].MissionsData.clear();
    EXPECT_FALSE(NextMissionAfter(campaigns, 2)) << "what is locked is not offered";
}
}
