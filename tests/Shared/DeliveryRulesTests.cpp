/*
 * Checks how deliveries are generated, timed, rewarded and stored, using settings round enough to
 * work out by hand. The doors lie on one axis, so a point's x is also its distance from a player
 * or start at the origin. `With` builds a generator from doors, the game data, a district test and
 * the seeded draws; the tests then adjust `District`, which is passed to the calls. Later tests
 * take finished terms on to the rewards and to the stored record.
 */
#include "Engine/Base/Random.h"
#include "Shared/Missions/DeliveryMissionGenerator.h"
#include "Shared/Missions/DeliveryRewards.h"
#include "Shared/User/MissionData.h"
#include "Support/EngineTest.h"
#include "WebContent/TestContent.h"

using namespace Game;
using namespace testing;

namespace
{
using Packages = DeliveryMissionPackageTypes;
constexpr MissionFlags None = MissionFlags::None;
constexpr MissionFlags Timed = MissionFlags::Time;
constexpr MissionFlags Fragile = MissionFlags::Fragile;

constexpr std::string_view RoundNumbers = R"({
  "missionGeneratorSettings": [{"Id": 1, "MissionRewardSpecialPackageRate": 0.5,
    "DifficultyModifiers": [
      {"Category": "RatesOnePoint", "Order": 0, "Coefficient": 10}, {"Category": "RatesOnePoint", "Order": 1, "Coefficient": 20},
      {"Category": "RatesSeveralPoints", "Order": 0, "Coefficient": 20}, {"Category": "RatesTimedReward", "Order": 0, "Coefficient": 0.25},
      {"Category": "RatesFragileReward", "Order": 0, "Coefficient": 1}, {"Category": "RatesFragileReward", "Order": 1, "Coefficient": 2}],
    "GenericSettingsResolve": [
      {"Code": "a", "Category": "CargoIntegrity", "Order": 1, "Threshold": 0.5, "Value": 0.5},
      {"Code": "b", "Category": "RemainingMissionTimeReward", "Order": 1, "Threshold": 0.5, "Value": 0.999},
      {"Code": "c", "Category": "RemainingMissionTimeReward", "Order": 2, "Threshold": 1, "Value": 2}]}]
})";

DeliveryTerms EndingAt(std::vector<float> ends, MissionFlags flags = None)
{
    DeliveryTerms terms{.Flags = flags};
    for (const float x : ends)
        terms.EndPointsData.push_back({MissionPointType::Finish, {x, 0, 0}});
    return terms;
}

/// Doors along the x axis, of which the district has those below 1,000 m.
class DeliveryRules : public Testing::EngineTest
{
protected:
    DeliveryRules()
    {
        District.MissionStartMinDistance = 50;
        District.MissionFinishMinDistance = 200;
        District.TimeModifierOnePoint = 2;
        District.TimeModifierSeveralPoints = 3;
        District.BaseReward = 100;
        District.RewardForDistanceSegment = 10;
        District.RewardDistanceSegmentLength = 100;
    }

    // A door given `{}` for what it sends can only be an end. By default it takes all the packages
    // that these tests send.
    static DeliveryMissionBuildingData Door(float x, Packages sends, Packages takes = Packages{15})
    {
        return {
            .StartPoints = {{x, 0, 0}}, .EndPoints = {{x, 0, 0}}, .StartPackageTypes = sends, .EndPackageTypes = takes};
    }

    DeliveryMissionGenerator With(std::vector<DeliveryMissionBuildingData> doors = {})
    {
        return {std::move(doors), *GameData, [](const std::string&, Vector3 point) { return point.X < 1000; }, Draws};
    }

    std::unique_ptr<Content> GameData = Testing::ContentWith(RoundNumbers);
    WebContent::Districts District;
    // The fixed seed makes the draws the same in each run.
    Random Draws{1};
};

TEST_F(DeliveryRules, TheLimitAndTheRewardFollowFromTheEndsAndTheFlags)
{
    const DeliveryMissionGenerator generator = With();
    // 300 m at the first one-point rate of 10 takes 30, and the district's modifier of 2 makes
    // that 60.
    EXPECT_EQ(generator.GetMissionRequiredTime(EndingAt({300}), District), 60);
    EXPECT_EQ(generator.GetMissionRequiredTime(EndingAt({100, 200}), District), 218);
    // Both ends are measured from the start and not along the route: 299 m and 300 m give five
    // whole segments of 100 m, so 100 + 5 * 10 = 150. The route itself is only 300 m long and
    // would give 130.
    EXPECT_EQ(generator.GetMissionBaseReward(EndingAt({299, 300}), District), 150);

    // The bonuses are added to 1: 0.25 for the time and 1 for the fragile cargo. On the next line
    // the hard variant takes the coefficient 2 in place of the 1, giving 3 and not 4.
    EXPECT_EQ(generator.GetMissionAdditionalReward(EndingAt({}, Timed | Fragile)), 2.25f);
    EXPECT_EQ(generator.GetMissionAdditionalReward(EndingAt({}, Fragile | MissionFlags::FragileHard)), 3);
    EXPECT_EQ(generator.GetMissionAdditionalReward({.PackageType = Packages::Special}), 1.5f);

    // Game data that lacks a speed or a segment's length divides by nothing.
    DeliveryTerms beyondTheList = EndingAt({100, 200});
    // Asks for the second rate for several points, where the settings have only the first.
    beyondTheList.RateTimeIndex = 1;
    District.RewardDistanceSegmentLength = 0;
    EXPECT_EQ(generator.GetMissionRequiredTime(beyondTheList, District), 0);
    EXPECT_EQ(generator.GetMissionBaseReward(beyondTheList, District), 100);
}

TEST_F(DeliveryRules, AnEndTakesThePackageAndIsFarEnoughInTheDistrictAndFree)
{
    // A probability of 100 is certain, which fixes the flags in the title whatever is drawn.
    District.FragilePackageProbability = District.FragileHardPackageProbability = District.TimeMissionProbability = 100;
    // Only 300 can be the end for the food sent from 100. The door at 299 is 199 m away, below the
    // minimum of 200, the one at 400 takes boxes only, and the one at 1,000 is outside the
    // district.
    DeliveryMissionGenerator generator =
        With({Door(100, Packages::Food), Door(299, {}), Door(300, {}), Door(400, {}, Packages::Box), Door(1000, {})});

    const DeliveryTerms first = generator.CreateMission({}, {}, District).value();
    EXPECT_EQ(first.StartPointData.Point.X, 100);
    EXPECT_EQ(first.EndPointsData, EndingAt({300}).EndPointsData);
    EXPECT_EQ(first.Title, "Mission  Fragile (Hard) Timed");
    // The 200 m from the start to the end, at a rate of 10, take 20, doubled by the modifier.
    EXPECT_EQ(first.RequiredTime, 40);

    // Here only the end is in use, which gives no mission and no error. Below, `first` occupies
    // the start as well, and that is reported.
    EXPECT_FALSE(generator.CreateMission({}, std::vector{EndingAt({300})}, District));
    EXPECT_THAT(TakeErrors(), IsEmpty());
    EXPECT_FALSE(generator.CreateMission({}, std::vector{first}, District));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("There are no available mission start points.")));
}

TEST_F(DeliveryRules, AStartComesNearerThanItShouldOnlyWhereThereIsNoOther)
{
    // Both starts are nearer than the 50 m asked for. The one at 30 must win all twenty draws, so
    // the fallback does not choose freely between them.
    DeliveryMissionGenerator generator = With({Door(10, Packages::Box), Door(30, Packages::Box), Door(500, {})});
    for (int draw = 0; draw < 20; ++draw)
        EXPECT_EQ(generator.CreateMission({}, {}, District).value().StartPointData.Point.X, 30);
    // From 20 both starts are 10 m away, which is still enough. The 9 m below are not, so the
    // fallback has a lower bound of its own.
    EXPECT_TRUE(generator.CreateMission({20, 0, 0}, {}, District));

    EXPECT_FALSE(With({Door(9, Packages::Box), Door(500, {})}).CreateMission({}, {}, District));
    EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(DeliveryRules, ASideTaskIsNeverThatOfTheDeliveryBeforeNorOneThatNeedsPoints)
{
    District.MaxPoints = 2;
    District.NextPointProbability = 100;
    // In the shipped data a box comes with collecting, 2, or with near misses, 3.
    DeliveryMissionGenerator generator = With({Door(100, Packages::Box), Door(400, {}), Door(500, {}), Door(600, {})});
    // Collecting needs points, so near misses are all that a box can come with here. They may not
    // follow themselves, so the deliveries alternate between 3 and none. The calls pass no earlier
    // missions, so the generator itself remembers the last one and has to be kept between them.
    for (const int expected : {3, 0, 3, 0})
    {
        const DeliveryTerms terms = generator.CreateMission({}, {}, District).value();
        EXPECT_EQ(terms.MechanismId, expected);
        // Without a side task there is one end, even though a further point is certain by the
        // settings.
        EXPECT_THAT(terms.EndPointsData, SizeIs(expected == 0 ? 1 : 2));
    }
}

TEST_F(DeliveryRules, TheCityOffersTheSideTasksThatDailyTasksAskFor)
{
    DeliveryMissionGenerator generator = With({Door(100, Packages{15}), Door(400, {})});
    std::set<int> drawn;
    for (int i = 0; i < 200; ++i)
        drawn.insert(generator.CreateMission({}, {}, District)->MechanismId);

    for (const WebContent::DailyTaskMechanism& asked : GameData->DailyTaskMechanism)
        EXPECT_TRUE(drawn.contains(asked.MechanismId)) << asked.MechanismId;
}

TEST_F(DeliveryRules, TheBaseRewardIsRoundedToEvenAndTheTimeRewardCutOff)
{
    const auto base = [this](DeliveryTerms terms, float health) {
        return DeliveryRewards::GetMissionBaseReward(DeliverySettings(*GameData), terms, health);
    };
    // Half of 101 is 50.5 and goes down to 50, while half of 103 is 51.5 and goes up to 52.
    // Rounding halves upwards would give 51 in the first case.
    EXPECT_EQ(base({.Reward = 101, .RewardRate = 0.5f}, 100), 50);
    EXPECT_EQ(base({.Reward = 103, .RewardRate = 0.5f}, 51), 52);
    // The threshold of 0.5 includes a health of exactly 50, so the reward is halved; at 51 above
    // it was not.
    EXPECT_EQ(base({.Reward = 100}, 50), 50);
    EXPECT_EQ(base({.Reward = 100, .IsCargoIntegrityIgnoredForReward = true}, 1), 100);

    const auto time = [this](MissionFlags flags, double limit, double taken) {
        const DeliveryTerms terms{.Flags = flags, .RequiredTime = limit, .Reward = 100};
        return DeliveryRewards::GetMissionTimeReward(DeliverySettings(*GameData), terms, taken);
    };
    // With 31 of 60 seconds left the share is above 0.5 and the rate is 2. With exactly half left
    // the rate is 0.999, and 99.9 is cut to 99.
    EXPECT_EQ(time(Timed, 60, 29), 200);
    EXPECT_EQ(time(Timed, 60, 30), 99);
    EXPECT_EQ(time(Timed, 0, 30), 0);
    EXPECT_EQ(time(None, 60, 30), 0);
}

TEST_F(DeliveryRules, AStoredDeliveryKeepsTheEndsThatAreLeftAndNamesItsFlags)
{
    StoredDelivery ridden{EndingAt({0.1f, 12.5f}, Timed | Fragile), {1'700'000'000, 7, 62.5f}};
    ridden.Terms.Id = "one";
    ridden.Terms.PackageType = Packages::Documents;
    // The end at 12.5 is done, so the record below lists only the one at 0.1.
    ridden.Terms.EndPointsData[1].SetDelivered();

    DeliveryMissionsDiff::Mission sent = DeliveryMissionGeneratedData::ToDiff(ridden.ToRecord());
    EXPECT_EQ(sent.flags, "Time, Fragile");
    EXPECT_EQ(sent.packageType, "Documents");
    EXPECT_THAT(sent.endPointsData, ElementsAre("0.1|0|0|Finish"));
    EXPECT_EQ(StoredDelivery().ToRecord().Flags, "None");

    // Captures `sent` by reference, so each call reads the flags as last changed. Case, order and
    // spacing of the names do not matter, but one unknown name refuses the whole record.
    const auto read = [&sent] { return StoredDelivery::FromRecord(DeliveryMissionGeneratedData::FromDiff(sent)); };
    sent.flags = "fragile,time";
    EXPECT_EQ(read().value().ToRecord(), ridden.ToRecord());
    sent.flags = "Time, Wet";
    EXPECT_FALSE(read());
}
}
