#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMission.h"
#include "WebContent/Content.h"
#include "WebContent/TestContent.h"

#include <gtest/gtest.h>

using namespace Game;

TEST(MassDeliveryRules, TheCargosHealthAndTheCommonTotalPickTheirSteps)
{
    const auto content = Testing::ContentWith(R"({"settingsDeliveryEvent": [{
        "Id": 7,
        "CoopBonus": [{"Amount": 250}, {"Amount": 100}, {"Amount": 500}],
        "DurabilityScores": [{"Durability": 50, "Score": 20}, {"Durability": 90, "Score": 30}, {"Durability": 10, "Score": 5}]
    }]})");
    const WebContent::SettingsDeliveryEvent& settings = content->SettingsDeliveryEvent.At(7);
    for (const auto& [health, score] : {std::pair(95.f, 30), {90.f, 30}, {60.f, 20}, {10.f, 5}, {9.f, 0}})
        EXPECT_EQ(DeliveryScore(settings, health), score) << health;
    for (const auto& [total, target] : {std::pair(0, 100), {100, 250}, {260, 500}, {600, 500}})
        EXPECT_EQ(CoopTarget(settings, total), target) << total;
}
