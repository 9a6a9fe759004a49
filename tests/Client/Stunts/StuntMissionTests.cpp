/*
 * Checks how a stunt mission collects points, pays its reward and is generated. Points enter
 * through the Respect command or are gathered in the jump model; the controller decides by zone,
 * bike and stunt whether and how they reach the mission, whose points the tests read. Begin must
 * come first in each test of a mission, as it creates model and controller afresh. The generator
 * is tested without them, on the same content.
 */
#include "Client/StuntMissionSystem/StuntMissionController.h"
#include "Client/StuntMissionSystem/StuntMissionGenerator.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/StuntMissionSystem/StuntMissionUI.h"
#include "Client/Stunts/StuntsModel.h"
#include "Engine/Base/Random.h"
#include "Support/EngineTest.h"
#include "WebContent/TestContent.h"

using namespace Game;
using namespace testing;

namespace
{
// The bonuses of 0.5 and 0.25 and the ranges of 100 let the expected results be worked out by
// hand. The weight of 0 rules out the street bike.
constexpr std::string_view RoundNumbers = R"({
  "bikes": [{"Id": 1, "Type": "street"}, {"Id": 2, "Type": "cross"}],
  "stunts": [{"Code": "wave", "Category": "hands"}, {"Code": "kick", "Category": "legs"}],
  "districts": [{"Id": 1, "DistrictCode": "rich", "RewardLikeMax": 30, "AdditionalLikes": [{"PointsCount": 7, "LikesCount": 1}]}],
  "stuntMissionSettings": {"MissionTimerMin": 60, "MissionTimerMax": 160, "RespectBaseCountMin": 100, "RespectBaseCountMax": 200,
    "RewardLikeMin": 10, "RewardLikeMax": 10, "BikeTypeMultiplierBonus": 0.5, "StuntCategoryMultiplierBonus": 0.25,
    "AdditionalLikes": [{"PointsCount": 500, "LikesCount": 2}],
    "BikeChances": [{"BikeType": "street", "ChanceWeight": 0}, {"BikeType": "cross", "ChanceWeight": 3}]}
})";

class StuntMissionRules : public Testing::EngineTest
{
protected:
    void Begin()
    {
        Mission =
            std::make_shared<StuntMissionModel>(StuntMissionDTO{.timer = 2,
                                                                .basePoints = 100,
                                                                .baseRewardLike = 5,
                                                                .bikeType = "cross",
                                                                .stuntCategory = "legs",
                                                                .additionalLikes = {{100, 9}, {200, 3}, {400, 4}}});
        // Bike and zone are handed over as functions, so a test can change them after Begin and
        // the controller sees the new value.
        Controller = std::make_shared<StuntMissionController>(
            Mission, StuntMissionRider{GameData.get(), &Jump, Respect, [this] { return BikeId; }},
            [this] { return IsInZone; });
    }

    // The zone is set before the jump starts, because the controller judges a jump by the place
    // where it begins.
    void TakeOff(bool isInZone)
    {
        IsInZone = isInZone;
        Jump.ResetModel();
        Jump.StartJump();
    }

    void Land(bool isInZone, int points)
    {
        IsInZone = isInZone;
        // The points of a jump are announced before its end, while it still counts as under way.
        Respect.Execute(points);
        Jump.EndJump(true);
    }

    std::unique_ptr<Content> GameData = Testing::ContentWith(RoundNumbers);
    StuntsModel Jump;
    ReactiveCommand<int> Respect;
    int BikeId = 1;
    bool IsInZone = true;
    std::shared_ptr<StuntMissionModel> Mission;
    // Declared last and so destroyed first, before the jump and the content to which it holds
    // pointers.
    std::shared_ptr<StuntMissionController> Controller;
};

TEST_F(StuntMissionRules, AJumpCountsByWhereItBeginsAndANearMissByEitherEndOfTheLastJump)
{
    const struct
    {
        bool BeginsInside;
        bool EndsInside;
        // A jump begun inside earns its 10 and the near miss after it 1, together 11. If only the
        // landing is inside, the 1 remains.
        int Points;
    } cases[] = {{true, false, 11}, {false, true, 1}, {false, false, 0}};
    for (const auto& [beginsInside, endsInside, points] : cases)
    {
        Begin();
        // Points before any jump must not count, or each sum would be at least 100.
        Respect.Execute(100);
        TakeOff(beginsInside);
        Land(endsInside, 10);
        Respect.Execute(1);
        EXPECT_EQ(Mission->RespectPoint().Value(), points);
    }
}

TEST_F(StuntMissionRules, WhatIsInDemandRaisesTheJumpThatIsStillInTheAirAtTheEnd)
{
    Begin();
    int ends = 0;
    DisposableSlot listening;
    listening = Controller->OnCompleted().Subscribe([&] { ++ends; });
    TakeOff(true);
    Jump.AddCompletedStunt("wave", 1);
    EXPECT_EQ(Jump.RespectMultiplier().Value(), 1);

    BikeId = 2;
    TakeOff(true);
    Jump.AddCompletedStunt("kick", 1);
    Jump.AddPoints(40);
    // The mission lasts two seconds, so it ends while the bike is still in the air.
    RunSeconds(3);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(Jump.RespectPoint().Value(), 0) << "or it would be scored again";
    Land(true, 50);
    // 40 points times 1 + 0.5 for the cross bike + 0.25 for the leg stunt make 70. The 50 of the
    // landing come after the end and add nothing.
    EXPECT_EQ(Mission->RespectPoint().Value(), 70);
}

TEST_F(StuntMissionRules, TheRewardAndTheBarGoByTheStepsThatAreReached)
{
    const struct
    {
        int Points;
        int Likes;
        // Base and first further step share the bar: 50 of 100 points give 0.023 + 0.4885 / 2 =
        // 0.26725, and 150 lies halfway from 0.5115 to 1. Later steps fill it anew from 0.023, so
        // 300, halfway from 200 to 400, is at 0.5115 again. The step at 100 pays nothing extra, as
        // it does not lie above the base: 300 points earn 5 + 3 likes.
        float Bar;
    } cases[] = {{50, 0, 0.26725f},  {99, 0, 0.50662f}, {100, 5, 0.5115f},
                 {150, 5, 0.75575f}, {300, 8, 0.5115f}, {450, 12, 1}};
    for (const auto& [points, likes, bar] : cases)
    {
        Begin();
        Mission->AddPoints(points);
        EXPECT_EQ(Mission->HasBasePoints(), likes > 0) << points;
        EXPECT_EQ(Mission->GetCurrentReward(), likes) << points;
        EXPECT_NEAR(StuntMissionProgressView::BarValueOf(*Mission), bar, 0.0001f) << points;
    }
}

TEST_F(StuntMissionRules, EachDistrictGetsOneMissionInItsFirstFreeZoneAndByItsOwnBounds)
{
    Random random(2);
    // District "a" is not in the content and falls back on the general settings, while "rich"
    // brings its own maximum and steps.
    const StuntMissionGenerator generator({{"a1", "a"}, {"a2", "a"}, {"a3", "a"}, {"r", "rich"}}, *GameData, random);
    const std::vector<std::string> listed{"a1"};
    EXPECT_THAT(generator.GenerateMissions(1, {}), ElementsAre(Field(&StuntMissionDTO::missionId, "a1")));

    // Three are asked for, but two districts give only two missions. Zone "a1" is taken, so "a2"
    // follows.
    const std::vector<StuntMissionDTO> missions = generator.GenerateMissions(3, listed);
    ASSERT_THAT(missions,
                ElementsAre(Field(&StuntMissionDTO::missionId, "a2"), Field(&StuntMissionDTO::missionId, "r")));
    EXPECT_EQ(missions[0].baseRewardLike, 10);
    EXPECT_EQ(missions[0].additionalLikes.at(0).pointsCount, 500);
    // One share sets time, points and reward alike: a timer of 110 would mean 0.5, and so 150
    // points and 20 likes. The tolerance allows for rounding to whole numbers.
    const float share = (missions[1].timer - 60) / 100;
    EXPECT_NEAR(missions[1].basePoints, 100 + share * 100, 0.51);
    EXPECT_NEAR(missions[1].baseRewardLike, 10 + share * 20, 0.51);
    EXPECT_EQ(missions[1].additionalLikes.at(0).pointsCount, 7);
    EXPECT_EQ(missions[1].bikeType, "cross");
    EXPECT_EQ(missions[1].stuntCategory, "");
}
}
