/*
 * Checks how deeds become progress on the goals of a district, and how that progress becomes
 * rewards. The fixture wires plain commands into the system as its deeds, so a test executes a
 * command and reads the resulting requests through Reported. Progress is sent as a new total, not
 * as an increment. The last test leaves the small content and checks that the shipped one uses
 * each kind of goal and task.
 */
#include "Client/DistrictGoal/DistrictGoalSystem.h"
#include "Client/DistrictGoal/DistrictRewardsScroller.h"
#include "Client/Districts/DistrictsConfig.h"
#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Shared/PartsTest.h"
#include "Shared/User/Parts/DailyTask.h"
#include "Shared/User/Parts/UserDistrictGoals.h"

using namespace Game;
using namespace testing;

namespace
{
// Several goals share a kind and differ in one condition, such as 15 with a place and 16 without,
// so that one deed shows which of them is picky.
constexpr std::string_view TwoDistricts = R"({
  "cargos": [{"Code": "Food"}, {"Code": "Box"}],
  "stunts": [{"Code": "wave", "Category": "hands"}, {"Code": "clap", "Category": "hands"}, {"Code": "snap", "Category": "hands"}, {"Code": "kick", "Category": "legs"}],
  "collectables": [{"Code": "b1", "CollectableTypeCode": "badge"}, {"Code": "h1", "CollectableTypeCode": "helmet"}],
  "money": [{"Code": "soft"}, {"Code": "hard"}],
  "Districts": [
    {"Id": 1, "TechTitle": "west",
     "DistrictGoalsResolve": [
       {"Id": 11, "Kind": "doStunts", "X": 9, "StuntCategoryCode": "hands"}, {"Id": 12, "Kind": "earnScore", "X": 1000},
       {"Id": 13, "Kind": "completeMissionDelivery", "X": 9, "CargoCode": "Food"}, {"Id": 14, "Kind": "earnMoney", "X": 50, "MoneyType": "soft"},
       {"Id": 15, "Kind": "racePosition", "X": 9, "Y": 3}, {"Id": 16, "Kind": "racePosition", "X": 9}, {"Id": 17, "Kind": "completeMissionTime", "X": 9, "Y": 4},
       {"Id": 18, "Kind": "collectibles", "X": 9, "CollectableCode": "badge"}, {"Id": 19, "Kind": "collectibles", "X": 9},
       {"Id": 20, "Kind": "raceParticipate", "X": 9}, {"Id": 21, "Kind": "eventParticipate", "X": 9}],
     "DistrictGoalRewardsResolve": [
       {"Id": 1, "Progress": 5, "MoneyCode": "soft", "MoneyAmount": 500}, {"Id": 2, "Progress": 5, "MoneyCode": "hard"},
       {"Id": 3, "Progress": 15, "MoneyCode": "soft"}, {"Id": 4, "Progress": 100, "MoneyCode": "soft"}]},
    {"Id": 2, "TechTitle": "east", "DistrictGoalsResolve": [{"Id": 31, "Kind": "earnScore", "X": 1000}, {"Id": 32, "Kind": "buyBike", "X": 1, "Bike": 7}]}]
})";

class DistrictGoals : public Testing::PartsTest
{
protected:
    DistrictGoals() : PartsTest(nullptr, TwoDistricts)
    {
        // Two rectangles that meet at x = 0: the west from -9 to 0, the east from 0 to 9. Tests
        // stay at -5 and 5, away from the shared edge.
        Map.Districts["west"].Points = {{-9, 0, -9}, {0, 0, -9}, {0, 0, 9}, {-9, 0, 9}};
        Map.Districts["east"].Points = {{0, 0, -9}, {9, 0, -9}, {9, 0, 9}, {0, 0, 9}};
        // Init is given pointers and a callback into this fixture, so the connection must end
        // before the members do. RaceStarted also serves as EventStarted, which is why one
        // execution reports both goal 20 and goal 21.
        Goals
            .Init({.Content = GameData.get(),
                   .Goals = &Me.DistrictGoals(),
                   .DistrictsConfig = &Map,
                   .BikePosition = [this] { return Bike; },
                   .Deeds = {.MissionFinished = MissionFinished,
                             .FastTrackEnded = FastTrackEnded,
                             .RaceStarted = RaceStarted,
                             .EventStarted = RaceStarted,
                             .RaceFinished = RaceFinished,
                             .JumpScored = JumpScored,
                             .MoneyChanged = MoneyChanged,
                             .CollectableTaken = CollectableTaken,
                             .BikeBought = BikeBought}})
            .AddTo(Ending);
    }

    /// The goals that were reported since the last look, with their totals.
    std::vector<std::pair<int, int>> Reported()
    {
        std::vector<std::pair<int, int>> reports;
        while (!Link.Calls.empty())
        {
            // Each request is made to fail, so reading the reports also takes back the progress
            // they carried. That lets the cases expect a total of 1 again and again.
            const std::string call = Link.Answer(std::nullopt);
            // A call is a name, a space and then the JSON.
            const Json report = Json::Parse(call.substr(call.find(' ')));
            reports.emplace_back(report["goalId"].AsInteger(), report["x"].AsInteger());
        }
        return reports;
    }

    DistrictsConfig Map;
    // In the west unless a test moves it. No value means that there is no bike to place.
    std::optional<Vector3> Bike{{-5, 0, 0}};
    ReactiveCommand<MissionResult> MissionFinished;
    ReactiveCommand<PlayerDeeds::FastTrackRun> FastTrackEnded;
    ReactiveCommand<std::shared_ptr<IMission>> RaceStarted;
    ReactiveCommand<PlayerDeeds::Race> RaceFinished;
    ReactiveCommand<StuntsResult> JumpScored;
    ReactiveCommand<UserMoney::BalanceChange> MoneyChanged;
    ReactiveCommand<std::string> CollectableTaken;
    ReactiveCommand<int> BikeBought;
    DistrictGoalSystem Goals;
    // Declared last and so destroyed first, while the system and its commands still exist.
    DisposableGroup Ending;
};

TEST_F(DistrictGoals, CountOnlyWhatTheyAskForInTheirDistrict)
{
    // The start point is what places a mission: with the bike left in the west, a delivery that
    // starts in the east doesn't count for goal 13.
    const auto delivery = [](Vector3 start, DeliveryMissionPackageTypes cargo) {
        DeliveryTerms terms{.PackageType = cargo};
        terms.StartPointData.Point = start;
        return std::make_shared<DeliveryMission>(terms);
    };
    const Vector3 west{-5, 0, 0};
    const Vector3 east{5, 0, 0};
    using enum DeliveryMissionPackageTypes;
    // Any mission that starts in the west will do.
    const std::shared_ptr<IMission> race = delivery(west, Box);
    // Y sets a bar whose direction depends on the kind: a fast track needs at least 4, so 3 fails,
    // while a race needs third place or better, so 4 fails. Money counts by its rise, 100 - 80 =
    // 20, and spending counts for nothing. Buying bike 7 reaches goal 32 in the east although the
    // bike is in the west.
    const struct
    {
        std::function<void()> Do;
        std::vector<std::pair<int, int>> Reports;
    } cases[] = {
        {[&] { MissionFinished.Execute({delivery(west, Food), "win"}); }, {{13, 1}}},
        {[&] { MissionFinished.Execute({delivery(west, Food), "lose_timer"}); }, {}},
        {[&] { MissionFinished.Execute({delivery(west, Box), "win"}); }, {}},
        {[&] { MissionFinished.Execute({delivery(east, Food), "win"}); }, {}},
        {[&] { FastTrackEnded.Execute({west, 4}); }, {{17, 1}}},
        {[&] { FastTrackEnded.Execute({west, 3}); }, {}},
        {[&] { RaceStarted.Execute(race); }, {{20, 1}, {21, 1}}},
        {[&] { RaceFinished.Execute({race, 3}); }, {{15, 1}, {16, 1}}},
        {[&] { RaceFinished.Execute({race, 4}); }, {{16, 1}}},
        {[&] { MoneyChanged.Execute({"soft", 80, 100}); }, {{14, 20}}},
        {[&] { MoneyChanged.Execute({"soft", 100, 80}); }, {}},
        {[&] { MoneyChanged.Execute({"hard", 80, 100}); }, {}},
        {[&] { CollectableTaken.Execute("b1"); }, {{18, 1}, {19, 1}}},
        {[&] { CollectableTaken.Execute("h1"); }, {{19, 1}}},
        {[&] { BikeBought.Execute(7); }, {{32, 1}}},
    };
    for (const auto& [deed, reports] : cases)
    {
        deed();
        EXPECT_EQ(Reported(), reports) << &deed - &cases[0].Do;
    }

    // With no position, or one beyond both rectangles, a collectable belongs to no district and
    // even goal 19, which takes any kind, stays still.
    for (const std::optional<Vector3> outside : {std::optional<Vector3>(), std::optional(Vector3{50, 0, 0})})
    {
        Bike = outside;
        CollectableTaken.Execute("b1");
        EXPECT_THAT(Reported(), IsEmpty());
    }
}

TEST_F(DistrictGoals, DeedsThatFollowFasterThanTheRepliesAllCount)
{
    Apply(R"("districts":{"progress":[{"id":1,"goals":[{"id":11,"x":3},{"id":14,"x":30}]}]})");
    // Three of the stunts are of the category hands; kick is of another and unknown is not in the
    // content. The totals climb from the stored 3 to 4, 5 and 6 before any reply has come.
    JumpScored.Execute({.Points = 70, .FinishedStunts = {"wave", "clap", "kick", "snap", "unknown"}});
    EXPECT_THAT(Reported(), ElementsAre(Pair(12, 70), Pair(11, 4), Pair(11, 5), Pair(11, 6)));
    JumpScored.Execute({.FinishedStunts = {"wave"}});
    // The failures took the total back to the stored 3, so one more stunt makes 4 and not 7.
    EXPECT_THAT(Reported(), ElementsAre(Pair(11, 4))) << "all those calls have failed";

    MoneyChanged.Execute({"soft", 0, 25});
    MoneyChanged.Execute({"soft", 25, 30});
    // 30 + 25 = 55 passes the 50 that the goal asks for, so the next 5 send nothing, even with the
    // first report unanswered.
    EXPECT_THAT(Reported(), ElementsAre(Pair(14, 55))) << "it is reached";
    Apply(R"("districts":{"progress":[{"id":1,"goals":[{"id":14,"x":50,"completed":true}]}]})");
    MoneyChanged.Execute({"soft", 30, 60});
    EXPECT_THAT(Reported(), IsEmpty());
}

TEST_F(DistrictGoals, ABarLeadsFromEachRewardToTheNext)
{
    // Rewards 1 and 2 share the threshold 5, and just the second has been received.
    Apply(R"("districts":{"progress":[{"id":1,"goals":[{"id":11,"completed":true}]}],"receivedRewards":[{"id":2}]})");
    const std::vector<DistrictReward> rewards = RewardsOf(GameData->Districts.At(1), Me.DistrictGoals(), *GameData);
    ASSERT_THAT(rewards, SizeIs(4));
    // The first reward has none before it and so no bar. From 5 to 5 there is no distance, and the
    // bar is 0 instead of a division by zero. Half a bar from 5 to 15 means a progress of 10, and
    // the stretch from 15 to 100 has not begun.
    const std::optional<float> bars[] = {std::nullopt, 0, 0.5f, 0};
    const RewardState states[] = {RewardState::CanTakeReward, RewardState::RewardTaken, RewardState::CantTakeReward,
                                  RewardState::CantTakeReward};
    for (size_t row = 0; row < rewards.size(); ++row)
    {
        EXPECT_EQ(rewards[row].Bar, bars[row]) << row;
        EXPECT_EQ(rewards[row].State, states[row]) << row;
    }
}
// Guards against a kind that is added to an enum but that no content asks for.
TEST(GameData, AsksForEveryKindOfDeed)
{
    const Content& content = Testing::ShippedContent();
    for (const EnumDesc::Entry& kind : DescOf(DistrictGoalType()).Entries)
        EXPECT_TRUE(std::ranges::count(content.Goals, kind.Text, &WebContent::Goals::Kind)) << kind.Text;
    for (const EnumDesc::Entry& kind : DescOf(TaskType()).Entries)
        EXPECT_TRUE(std::ranges::any_of(content.DailyTasks, [&](const WebContent::DailyTasks& task) {
            // A task counts if it can be drawn, which takes a weight above 0, or if it is the
            // video task, which may have none.
            return task.VariantType == kind.Text &&
                   (task.GenerateWeight > 0 || task.Id == content.DailySettings->VideoTaskId);
        })) << kind.Text;
}
}
