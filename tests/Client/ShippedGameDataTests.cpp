/*
 * These tests hold the shipped content to minimum amounts and to completeness. Small helpers
 * reduce a table to its set of distinct texts, which is then counted or compared with the kinds
 * the code knows. The content is loaded once and read by all of them, so a failure points to the
 * data or to a kind added without data.
 */
#include "Client/DistrictGoal/DistrictGoalSystem.h"
#include "Client/Events/Tournaments/TournamentMechanic.h"
#include "Shared/Events/EventKind.h"
#include "Shared/User/Parts/DailyTask.h"
#include "WebContent/TestContent.h"

#include <gmock/gmock.h>
#include <set>

using namespace Game;

namespace
{
/// How much there is to do and to own. What stands in the city is counted by `citytool check`.
class ShippedGameData : public testing::Test
{
protected:
    using Names = std::set<std::string>;

    // The member may be a pointer to a field or a function, as std::invoke takes both. Its result
    // must make a string, and repeated values count once.
    template <class Table, class Member>
    static Names Different(const Table& table, Member member)
    {
        Names names;
        for (const auto& record : table)
            names.emplace(std::invoke(member, record));
        return names;
    }

    // Takes the texts from the enum's description, so a new enumerator with an entry there is
    // demanded of the data at once.
    template <class Enum>
    static Names AllOf()
    {
        return Different(DescOf(Enum()).Entries, &EnumDesc::Entry::Text);
    }

    template <class Prices>
    static bool IsSoldFor(const Prices& prices, std::string_view money)
    {
        // all_of is true for an empty list, so a bike without prices needs the first check to stay
        // out. A bike priced in two currencies counts for neither.
        return !prices.empty() &&
               std::ranges::all_of(prices, [&](const auto& price) { return price.MoneyCode == money; });
    }

    static int64_t BikesFor(std::string_view money)
    {
        return std::ranges::count_if(GameData.Bikes,
                                     [&](const auto& bike) { return IsSoldFor(bike.BikePrices, money); });
    }

    template <class Field, class Value>
    static bool IsDistrictReward(Field field, const Value& value)
    {
        return std::ranges::any_of(GameData.DistrictGoalRewards,
                                   [&](const auto& reward) { return std::invoke(field, reward) == value; });
    }

    static inline const Content& GameData = Testing::ShippedContent();
};

TEST_F(ShippedGameData, HasEnoughOfEverything)
{
    using namespace WebContent;
    // The counts are signed, as std::ssize gives them, to compare with Least without mixing signs.
    // What names the entry that fell short.
    const struct
    {
        const char* What;
        int64_t Count;
        int64_t Least;
    } amounts[] = {
        {"bikes", std::ssize(GameData.Bikes), 6},
        {"types of bike", std::ssize(Different(GameData.Bikes, &Bikes::Type)), 3},
        {"bikes for soft money", BikesFor("soft"), 3},
        {"bikes for hard money", BikesFor("hard"), 1},
        {"hidden bikes", std::ranges::count_if(GameData.Bikes, &Bikes::IsHidden), 1},
        {"bikes to deliver",
         std::ssize(Different(GameData.BikeDeliveryMissions,
                              [](const auto& mission) { return std::to_string(mission.BikeId); })),
         3},
        {"colours", std::ssize(GameData.CustomColors), 12},
        {"flags", std::ssize(GameData.CustomFlags), 6},
        {"nitro looks", std::ssize(GameData.CustomNitro), 9},
        {"stunts", std::ssize(GameData.Stunts), 9},
        {"campaigns", std::ssize(GameData.CampaignMissionChains), 3},
    };
    for (const auto& [what, count, least] : amounts)
        EXPECT_GE(count, least) << what;

    // The totals above could hide an empty chain, so each is counted by itself.
    for (const CampaignMissionChains& chain : GameData.CampaignMissionChains)
        EXPECT_GE(std::ranges::count(GameData.CampaignMissions, chain.Id, &CampaignMissions::Chain), 4) << chain.Id;
    for (const Districts& district : GameData.Districts)
    {
        EXPECT_GE(std::ranges::count(GameData.Collectables, district.DistrictCode, &Collectables::DistrictSecondaryKey),
                  10)
            << district.TechTitle;
        // A superset: a district may give other rewards too, but none of these four may be
        // missing.
        EXPECT_THAT(Different(district.DistrictGoalRewardsResolve, &DistrictGoalRewards::RewardType),
                    testing::IsSupersetOf({"money", "color", "flag", "stunt"}))
            << district.TechTitle;
    }
}

TEST_F(ShippedGameData, HasEveryKindOfActivity)
{
    using namespace WebContent;
    Names sideTasks;
    for (const CampaignMissions& mission : GameData.CampaignMissions)
        if (const Mechanisms* sideTask = GameData.Mechanisms.Find(mission.Mechanism))
            sideTasks.emplace(sideTask->Type);
    EXPECT_EQ(sideTasks, Different(GameData.Mechanisms, &Mechanisms::Type));
    EXPECT_EQ(Different(GameData.CampaignMissions, &CampaignMissions::Kind), (Names{"delivery", "follow", "stunt"}));
    // Equality works both ways: it fails for an enumerator without a task and for a text in the
    // data that the enum lacks.
    EXPECT_EQ(Different(GameData.DailyTasks, &DailyTasks::VariantType), AllOf<TaskType>());
    EXPECT_EQ(Different(GameData.Goals, &Goals::Kind), AllOf<DistrictGoalType>());

    std::set<const EventKind*> events;
    Names tournaments;
    for (const EventEntries& row : GameData.EventEntries)
        if (row.Enabled)
        {
            events.insert(EventKind::Of(row));
            if (const auto* tournament = GameData.SettingsTournamentEvent.Find(row.Tournament))
                tournaments.emplace(tournament->TournamentMechanic);
        }
    // The set holds pointers, so several rows of one kind count once and the sizes agree when each
    // kind has an enabled row.
    EXPECT_EQ(events.size(), EventKind::All().size());
    EXPECT_EQ(tournaments, Different(TournamentMechanics, &TournamentMechanic::Name));
}

TEST_F(ShippedGameData, WhatIsNotForSaleCanBeWon)
{
    using namespace WebContent;
    // A bike without a price must be hidden, and a reward of type "bike" must exist. A stunt
    // without one needs a reward that carries its own code.
    for (const Bikes& bike : GameData.Bikes)
        EXPECT_TRUE(!bike.BikePrices.empty() ||
                    (bike.IsHidden && IsDistrictReward(&DistrictGoalRewards::RewardType, "bike")))
            << bike.Title;
    for (const Stunts& stunt : GameData.Stunts)
        EXPECT_TRUE(!stunt.StuntPrices.empty() || IsDistrictReward(&DistrictGoalRewards::Stunt, stunt.Code))
            << stunt.Code;
}
}
