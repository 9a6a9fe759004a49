/*
 * Exercises the rules that the local realm applies to a player's calls: what a call costs or pays,
 * when it is refused, and what survives restarts, damaged saves, late replies and changed game
 * data. Tables of steps go through Play, which moves the shared server clock, sends the raw call
 * for the main player, compares three balances with the expected change, and then lets a second
 * player send the same call with extreme numbers. Steps build on each other, so their order and
 * waits are part of the expectation. Other tests use the typed interfaces behind Me() and then
 * look again through Join or Restart. Expected amounts depend on SmallGameData, so a change there
 * moves results here.
 */
#include "Engine/Base/Text.h"
#include "Shared/SmallGameData.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserCampaign.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserFollowMissions.h"
#include "Shared/User/Parts/UserGarages.h"
#include "Shared/User/Parts/UserMissions.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/Parts/UserNitro.h"
#include "Shared/User/Parts/UserNotifications.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/Parts/UserSocial.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/Parts/UserTutorial.h"
#include "Shared/User/RefusalReason.h"
#include "Shared/UserTest.h"

#include <climits>
#include <variant>

using namespace Game;
using namespace Testing;
using enum RefusalReason;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
/// One call as any client might send it, past the local checks, and what must come of it.
struct Step
{
    // The name goes out as it stands through an untyped RemoteCall, so a misspelt one shows up
    // only when the step runs.
    std::string Call;
    // JSON text, parsed when the step is played. Fields may be left out or have impossible values,
    // which the typed interfaces would not let through.
    std::string Parameters;
    /// The refusal, or the change of the soft, hard and like balances.
    std::variant<std::array<int, 3>, RefusalReason> Outcome;
    // Seconds by which the server clock moves on before the call. Waits add up over a table: 59
    // and then 1 put the second call 60 seconds after the step that came before both.
    int SecondsBefore = 0;
};

// Losses are negative: Pays(15, -2) means 15 soft gained for 2 hard. Pays() with nothing expects
// the call to succeed and leave the balances alone, which is not the same as a refusal.
std::array<int, 3> Pays(int soft = 0, int hard = 0, int like = 0)
{
    return {soft, hard, like};
}

// Copies the JSON with number in place of each integer, at any depth. Text, flags, nulls and
// fractions stay, so an id of 1 beside the code "coin" becomes -2147483648 beside "coin" for
// INT_MIN, while a speed of 50.5 goes out unchanged.
Json WithEveryNumber(const Json& json, int number)
{
    if (!json.IsObject() && !json.IsList())
        return json.GetKind() == Json::Kind::Integer ? Json(number) : json;
    // The copy has the same kind as its source, so the call still has the expected shape and only
    // its numbers are absurd. An empty object or list comes back empty.
    Json changed = json.IsObject() ? Json::Object() : Json::List();
    for (const Json& child : json.IsObject() ? json.Members() : json.Items())
        json.IsObject() ? changed.Add(child.Name(), WithEveryNumber(child, number))
                        : changed.Add(WithEveryNumber(child, number));
    return changed;
}

// Gives the tests a fixed purse and the step player. Tests that don't depend on exact amounts,
// such as the first two, use UserTest directly and see a new player as the game data makes one.
class GameRulesTest : public UserTest
{
protected:
    GameRulesTest() : UserTest(SmallGameData)
    {
        // Refusals for lack of money depend on these amounts. With 1000 soft, one bike at 600 can
        // be bought and a second cannot. No likes are set, so that balance starts at 0.
        SetSection("money", R"({"money":[{"code":"soft","amount":1000},{"code":"hard","amount":50}]})");
    }

    // Sends a call by name, without the typed interfaces and whatever they check first. The result
    // is handed back unjudged, since a refusal is often what a step wants.
    static RpcResult Send(Player& player, const std::string& call, const Json& parameters)
    {
        RpcResult result = Await(player.Front.Rpc(RemoteCall<Json>{call}, parameters));
        // Whatever the call sent as a notification is there before the next reply.
        Await(player.Front.Rpc(Calls::GetTime, {}));
        return result;
    }

    // Reads what the client's own state shows, in the order of Pays. An amount is therefore right
    // here only after the reply or notification that carries it has been applied.
    static std::array<int, 3> Balances(const Player& player)
    {
        const IUserMoney& money = player.State->Money();
        return {money.GetAmount("soft"), money.GetAmount("hard"), money.GetAmount("like")};
    }

    // Writes raw text into the main player's store, with no rule or parser in between, so that it
    // may be broken JSON. A player who is already signed in keeps the state in memory; the tests
    // load a new one to see the effect.
    void Overwrite(std::string_view collection, std::string_view key, std::string_view text)
    {
        TheRealm->Meta().Update(Me().UserId(), [&](LocalRealm::PlayerTransaction& player) {
            player.Store().Write(player.UserId(), collection, key, text);
        });
    }

    /// A second player sends each step with absurd numbers first, which must neither break a rule nor make anyone rich.
    void Play(std::initializer_list<Step> steps)
    {
        // This player has its own account and purse, so its calls never disturb the balances
        // expected of the main player. The device name is fixed, and a test that calls Play again
        // meets the same account with its earlier progress.
        const std::unique_ptr<Player> cheat = Join("the-device-of-a-cheat");
        for (const Step& step : steps)
        {
            // The checks are shared by all rows, so a failure needs the call and its parameters
            // beside it to tell which row it belongs to.
            SCOPED_TRACE(step.Call + " " + step.Parameters);
            // The clock moves before either player sends, so both meet the same waits. It is not
            // put back afterwards, and later steps and calls to Play go on from there.
            ServerTime.Now += step.SecondsBefore;
            const Json parameters = Json::Parse(step.Parameters);
            Check(step, parameters);
            // The absurd calls come before the real one and may change what it meets, for instance
            // by using up a limit. That is why a refusal is accepted here and only a call that
            // fails outright counts as an error.
            for (const Json& sent :
                 {WithEveryNumber(parameters, INT_MIN), WithEveryNumber(parameters, INT_MAX), parameters})
                EXPECT_NE(Send(*cheat, step.Call, sent).Outcome, RpcOutcome::Failed) << sent.ToText();
            // Looked at after each step, so the row that lets a balance wrap round, fall below 0
            // or reach 10000 is the one reported.
            EXPECT_THAT(Balances(*cheat), testing::Each(testing::AllOf(testing::Ge(0), testing::Lt(10'000))));
        }
    }

private:
    // Judges one step for the main player. A refusal must leave all three balances as they were; a
    // success must change them by exactly the amounts given, so that a wrong payment in another
    // currency is noticed too.
    void Check(const Step& step, const Json& parameters)
    {
        // Taken before the call, since the state changes with the reply. With 1000 soft and 50
        // hard, Pays(15, -2) turns this into 1015 and 48.
        std::array<int, 3> expected = Balances(*ThePlayer);
        const RefusalReason* refusal = std::get_if<RefusalReason>(&step.Outcome);
        for (size_t i = 0; !refusal && i < expected.size(); ++i)
            expected[i] += std::get<0>(step.Outcome)[i];

        const RpcResult result = Send(*ThePlayer, step.Call, parameters);
        // Compared as text, and before the flag, so that an unexpected refusal names its reason in
        // the report.
        EXPECT_EQ(result.Error, refusal ? EnumText(*refusal) : "");
        EXPECT_EQ(result.Succeeded(), !refusal);
        EXPECT_EQ(Balances(*ThePlayer), expected);
    }
};
}

TEST_F(UserTest, ANewPlayerHasAllThatTheFirstRideTakesAndEveryRefusalHasADescription)
{
    // The currency is looked up through the settings, not written as "soft", so the check holds
    // for whichever code the game data names.
    EXPECT_GT(Me().Money().GetAmount(GameData->UiSettings->SoftMoneyCode), 0);
    // A bike that is equipped but not owned would be an inconsistent start, so the two parts of
    // the state are compared with each other.
    EXPECT_TRUE(Me().Bikes().IsBikeAlreadyBought(Me().Bikes().EquippedBikeId().Value()));
    EXPECT_THAT(Me().Garages().AvailableGarages().Items(),
                ElementsAre(testing::Field(&UserGarages::Garage::Code, "oldtown")));
    EXPECT_THAT(Me().Stunts().EquippedStunts(), testing::SizeIs(3));
    EXPECT_LE(Me().FollowMissions().NextGenerateTime().Value(), ServerTime.Now) << "so the client makes an offer";
    // Goes through the enum's own description, so a reason added later without an entry in
    // ServerErrors fails here with its name.
    for (const EnumDesc::Entry& reason : DescOf(RefusalReason()).Entries)
        EXPECT_TRUE(GameData->ServerErrors.Contains(reason.Text)) << reason.Text;
}

TEST_F(UserTest, AsManyStuntMissionsAsTheGameDataAsksForFitIntoOneCall)
{
    // The mission is filled up to the limits in the settings: the largest rewards, an id of 36
    // characters and all like tiers. Raising a limit or the count in the game data makes this call
    // grow with it.
    const auto& settings = *GameData->StuntMissionSettings;
    StuntMissionDTO mission{.missionId = std::string(36, 'f'),
                            .state = "STATE_AVAILABLE",
                            .timer = 100.123f,
                            .basePoints = settings.RespectBaseCountMax,
                            .baseRewardSoft = settings.RewardSoftMax,
                            .baseRewardLike = settings.RewardLikeMax,
                            .bikeType = "street",
                            .stuntCategory = "hands"};
    for (const auto& tier : settings.AdditionalLikes)
        mission.additionalLikes.push_back({tier.PointsCount, tier.LikesCount});
    // The same mission is repeated as often as one call may hold. What matters is the size and
    // number, so equal ids do no harm to the test.
    const std::vector missions(settings.GenerationMissionCount, mission);
    EXPECT_TRUE(Await(Front().Rpc(Calls::AddStuntMissions, {missions})).Succeeded());
}

TEST_F(GameRulesTest, WhatWasDoneIsThereAfterARestartOfBothSides)
{
    // The first restart moves the realm to a database file before anything is done. The second one
    // opens the same file, so what is found there must have been saved.
    const LocalRealm::RealmOptions saved{.DatabasePath = Folder() + "/realm.sqlite"};
    Restart(saved);
    // The fraction, the negative number and the large one in the start point must come back
    // exactly, as the mission is compared whole after the restart.
    const DeliveryMissionGeneratedData delivery{
        .Id = "d", .StartPoint = {{1.5f, -2, 3e7f}, "Start"}, .EndPointsData = {{{4, 5, 6}, "Finish"}}};
    const FollowMissionGeneratedData follow{
        .Id = "f", .StartPoint = {{1, 2, 3}, 0.1f}, .TargetType = FollowMissionTargetType::Bike};
    // The calls wait in functions because each may need the success of an earlier one: a bike is
    // bought before it is equipped, a colour before it is set, and the daily tasks are generated,
    // then reported, then rewarded.
    const std::function<RpcCall()> actions[] = {
        [&] { return Me().Bikes().BuyBike(2); },
        [&] { return Me().Bikes().EquipBike(2); },
        [&] { return Me().Bikes().UpgradeBikeSlot(1, "engine"); },
        [&] { return Me().UserCustomization().BuyBikeCustomizationColor(1, 2); },
        [&] { return Me().UserCustomization().SetBikeCustomizationColor(1, 3, 2); },
        [&] { return Me().DailyTasks().GenerateDailyTasks(); },
        [&] { return Me().DailyTasks().ReportDailyTask(1, 4); },
        [&] { return Me().DailyTasks().TakeDailyReward(0); },
        [&] { return Me().Missions().SetDeliveryActiveMission(delivery); },
        [&] { return Me().FollowMissions().AddAvailableMission(follow); },
        [&] { return Me().Settings().AddRoomToVisited("Harbour", "en"); },
        [&] { return Me().Settings().SaveDeviceConfiguration(); },
        [&] { return Me().ProfileSettings().NickChange("Zed"); }};
    // The reference matters: its address less the start of the array gives the index of the
    // failing action, which a copy could not. ASSERT stops at the first failure, since later
    // actions build on it.
    for (const auto& action : actions)
        ASSERT_TRUE(Await(action()).Succeeded()) << "action " << &action - actions;
    // Remembered instead of written out as numbers, because only equality before and after the
    // restart is wanted here.
    const std::array<int, 3> balances = Balances(*ThePlayer);

    Restart(saved);
    EXPECT_EQ(Balances(*ThePlayer), balances);
    EXPECT_EQ(Me().Bikes().EquippedBikeId().Value(), 2);
    EXPECT_EQ(Me().Bikes().GetBikeSlotLevelNumber(1, "engine"), 2);
    EXPECT_EQ(Me().UserCustomization().FindBike(1)->SlotsColors.Slot3, 2);
    EXPECT_EQ(Me().DailyTasks().ProgressItems()[0].State(), RewardState::RewardTaken);
    EXPECT_GT(Me().DailyTasks().TimeBeforeNextGeneration(), 0);
    EXPECT_EQ(Me().Missions().ActiveMission().Value(), delivery);
    EXPECT_THAT(Me().FollowMissions().AvailableMissions().Items(), ElementsAre(follow));
    EXPECT_THAT(Me().Settings().GetLastVisitedRooms(), ElementsAre(ShortRoomInfo{"Harbour", "en"}));
    EXPECT_EQ(Me().Username().Value(), "Zed");
}

TEST_F(GameRulesTest, OneBrokenDocumentAmongTwentyNineCostsOnlyItsOwnPart)
{
    // Counts the sections that have a document in the store. A section added to Diff and saved for
    // a new player changes the count and has to be reflected in the expected 29.
    int documentCount = 0;
    TheRealm->Meta().Update(Me().UserId(), [&](LocalRealm::PlayerTransaction& player) {
        for (const FieldDesc& section : Diff::Desc.Fields)
            documentCount += !player.ReadJson(DocumentKey(section)).IsNull();
    });
    EXPECT_EQ(documentCount, 29);
    // The outer JSON is sound, but the text in its data field ends inside a list. The error
    // therefore arises only when the inner text is parsed.
    Overwrite(UserModelsCollection, "money", R"({"data":"{\"money\":["})");

    // A second User reads the same documents over the same connection. Money stays empty after
    // exactly one error, while the bikes and the profile, from documents of their own, load as
    // usual.
    User loaded(Me().UserId(), Front(), *GameData, nullptr, ServerTime);
    Await(loaded.Initialize());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Unable to parse storage object.")));
    EXPECT_TRUE(loaded.Money().MoneyValues().IsEmpty());
    EXPECT_EQ(loaded.Bikes().EquippedBikeId().Value(), 1);
    EXPECT_EQ(loaded.ProfileSettings().Gender().Value(), "male");
}

TEST_F(GameRulesTest, ADamagedDocumentComesBackFromItsCopy)
{
    ASSERT_TRUE(Await(Me().Bikes().BuyBike(2)).Succeeded());
    ASSERT_TRUE(Await(Me().Social().CreateSocialLink("Facebook", "token", false)).Succeeded());
    // Four kinds of damage: inner text that is cut off, a list with a 7 among its objects, an
    // empty document and a broken ledger. The bikes document still parses and names bike 3, so the
    // check further down that bike 3 is not owned shows that it was rejected whole.
    Overwrite(UserModelsCollection, "money", R"({"data":"{\"money\":["})");
    Overwrite(UserModelsCollection, "bikes", R"({"data":"{\"availableBikes\":[{\"id\":3},7]}"})");
    Overwrite(UserModelsCollection, "context", "");
    Overwrite("realm", "ledger", "{");

    ThePlayer = Join();
    // One error for each of the four documents, none of them hiding another.
    EXPECT_THAT(TakeErrors(), testing::AllOf(testing::SizeIs(4), testing::Each(HasSubstr("its copy takes over"))));
    EXPECT_TRUE(Me().Bikes().IsBikeAlreadyBought(2));
    EXPECT_FALSE(Me().Bikes().IsBikeAlreadyBought(3));
    // Linking again succeeds but must not pay again, which shows that the memory of the first
    // payment outlived the damage. The balances are 1000 - 600 = 400 soft for the bike and 50 + 10
    // = 60 hard for the first link.
    EXPECT_TRUE(Await(Me().Social().CreateSocialLink("Facebook", "token", false)).Succeeded());
    EXPECT_THAT(Balances(*ThePlayer), ElementsAre(400, 60, 0));
}

TEST_F(GameRulesTest, ADamagedNoteOfTheRealmHoldsUpNoPay)
{
    // The first text does not parse at all; the second parses but is a number where more is
    // needed. Both must lead to the same fresh start.
    for (const char* damage : {"{", "7"})
    {
        for (const char* note : {"kept calls", "goalTargets"})
            Overwrite("realm", note, damage);
        ThePlayer = Join();
        const Json mission = Json::Parse(R"({"mission_code":"m10"})");
        EXPECT_TRUE(Send(*ThePlayer, "campaign_mission_complete", mission).Succeeded()) << damage;
        // Two damaged notes give two errors. Unlike the documents of the test before, these start
        // over instead of coming back from a copy, and the call sent in between still succeeds.
        EXPECT_THAT(TakeErrors(), testing::AllOf(testing::SizeIs(2), testing::Each(HasSubstr("begins anew"))));
    }
}

TEST_F(GameRulesTest, ASaveOutlastsGameDataThatWithdrawsWhatItHolds)
{
    const LocalRealm::RealmOptions saved{.DatabasePath = Folder() + "/realm.sqlite"};
    Restart(saved);
    // Bike 3 is bought and equipped because it is missing from the next game data. The purchases
    // come to 1300 soft, more than the fixture's 1000, so these amounts rest on the purse that the
    // newly opened database gives a player.
    Play({{"bike_buy", R"({"bikeId":3})", Pays(-600)},
          {"bike_equip", R"({"bikeId":3})", Pays()},
          {"bike_buy", R"({"bikeId":2})", Pays(-600)},
          {"nitro_upgrade_level", R"({"bikeId":2})", Pays(0, -5)},
          {"bike_upgrade", R"({"bikeId":1,"slotCode":"engine"})", Pays(-100)},
          {"campaign_mission_complete", R"({"mission_code":"m10"})", Pays(0, 3)}});
    // The player goes before the data is exchanged, because a User is built on *GameData and must
    // not outlive what it refers to.
    const auto restartWith = [&](std::string_view gameData) {
        ThePlayer.reset();
        GameData = ContentWith(gameData);
        Restart(saved);
    };
    // Bike 1's engine level and bike 2's nitro level, read together so that both can be compared
    // before and after in one line.
    const auto levels = [&] {
        return std::pair(Me().Bikes().GetBikeSlotLevelNumber(1, "engine"),
                         Me().Nitro().FindNitroModel(2)->Level().Value());
    };

    // This data drops bike 3 and the levels of the engine slot, and for bike 2 it knows nitro
    // level 3 but not the saved level 2. The equipped bike then falls back to 1 and both levels
    // read as 1, while the finished mission m10 still counts.
    restartWith(R"({
        "bikes": [{"Id": 1, "Order": 2, "DefaultColorId": 2}, {"Id": 2, "Order": 3}, {"Id": 5, "Order": 1}],
        "BikeSlotLevels": [{"Id": 1, "Bike": 1, "Slot": "brakes", "Level": 2}],
        "nitroProgressionSettings": [{"Id": 1, "BikeId": 2, "LevelNumber": 3}],
        "nitroSettings": {"DefaultFireColorId": 5},
        "campaignMissions": [{"Code": "m10", "Chain": 1}]})");
    EXPECT_EQ(Me().Bikes().EquippedBikeId().Value(), 1);
    EXPECT_EQ(levels(), std::pair(1, 1));
    EXPECT_EQ(Me().Campaign().Num(), 1);
    // Neither look was bought. Colour 2 and nitro colour 5 may be set because the new data names
    // them as defaults.
    IUserCustomization& looks = Me().UserCustomization();
    EXPECT_TRUE(Await(looks.SetBikeCustomizationColor(1, 1, 2)).Succeeded());
    EXPECT_TRUE(Await(looks.UserNitroCustomization().SetNitroCustomization(2, 5)).Succeeded());

    // With the old data back, bike 3 and both levels of 2 are there again. So withdrawn things are
    // passed over when read, but not erased from the save.
    restartWith(SmallGameData);
    EXPECT_TRUE(Me().Bikes().IsBikeAlreadyBought(3));
    EXPECT_EQ(levels(), std::pair(2, 2));
}

TEST_F(GameRulesTest, WhoIsOnTheWayToATargetThatIsRaisedKeepsTheShareAndItsReward)
{
    const LocalRealm::RealmOptions saved{.DatabasePath = Folder() + "/realm.sqlite"};
    Restart(saved);
    // Goal 1 stands at 1 of 2 and goal 2 has some progress as well. The reward is deliberately
    // left untaken until the target has been raised.
    Play({{"district_set_goal_progress", R"({"districtId":1,"goalId":1,"x":1})", Pays()},
          {"district_set_goal_progress", R"({"districtId":1,"goalId":2,"x":1})", Pays()}});
    const int percent = Me().DistrictGoals().GetPercentCompletedGoalsInDistrict(1);
    ThePlayer.reset();
    // The target of goal 1 goes from 2 to 5. Half of 5 is 2.5, and the progress becomes 3, rounded
    // up so that the share never drops. The replacement depends on the exact spelling in
    // SmallGameData, spaces included.
    GameData = ContentWith(Text::Replace(SmallGameData, R"("Id": 1, "X": 2)", R"("Id": 1, "X": 5)"));
    // The second start finds the target already raised and must leave the 3 alone. Scaling again
    // from the old target would make it grow with each restart.
    for (int start = 0; start < 2; ++start)
    {
        Restart(saved);
        EXPECT_EQ(Me().DistrictGoals().GetGoalCurrentProgress(1, 1), 3);
        EXPECT_GE(Me().DistrictGoals().GetPercentCompletedGoalsInDistrict(1), percent);
    }
    // No progress is reported after the raise, so the 90 are paid for what was done under the old
    // target.
    Play({{"district_get_goal_reward", R"({"districtId":1,"rewardId":1})", Pays(90)}});

    ThePlayer.reset();
    // From 5 down to 3 the progress stays 3 and so completes the goal. Keeping the share would
    // give 1.8 of 3 and take away what was already reached.
    GameData = ContentWith(Text::Replace(SmallGameData, R"("Id": 1, "X": 2)", R"("Id": 1, "X": 3)"));
    Restart(saved);
    EXPECT_TRUE(Me().DistrictGoals().CheckGoalCompleted(1, 1)) << "one that is lowered may be reached by that";
}

TEST_F(GameRulesTest, AGoalOfPossessionIsMetThoughTheGameEndedBeforeItsReport)
{
    // The purchase is made but no goal progress is reported, as if the game had closed in between.
    // The next join has to work out the 20 percent from what the player owns.
    ASSERT_TRUE(Await(Me().Bikes().BuyBike(2)).Succeeded());
    EXPECT_EQ(Join()->State->DistrictGoals().GetPercentCompletedGoalsInDistrict(1), 20);
}

TEST_F(GameRulesTest, AClockThatWasAYearAheadLocksNothingForAYear)
{
    // The list lives to the end of the test, because its array lasts as long as the variable. It
    // is played twice, and the second time each step must succeed and pay just as it did a year
    // ahead.
    const std::initializer_list<Step> steps = {
        {"daily_generate_tasks", "{}", Pays()},
        {"fast_track_mission_refresh", "{}", Pays()},
        {"addStuntMissions", "{}", Pays()},
        {"bike_delivery_mission_regenerate", "{}", Pays()},
        {"video_ad_reward", R"({"currency":"soft","baseAmount":100})", Pays(100)},
        {"collectable_repeatable_take", R"({"id":1,"code":"coin"})", Pays(5)}};
    ServerTime.Now += 365 * SecondsPerDay;
    Play(steps);
    ASSERT_TRUE(Await(Me().ProfileSettings().NickChange("Zed")).Succeeded());
    Await(Me().FollowMissions().AddAvailableMission({.Id = "f"}));

    // Times saved so far now lie a year in the future. The player joins at the corrected time and
    // waits one day, which is enough for the waits of these calls, but not if the saved times were
    // taken at their word.
    ServerTime.Now -= 365 * SecondsPerDay;
    ThePlayer = Join();
    ServerTime.Now += SecondsPerDay;
    Play(steps);
    EXPECT_TRUE(Me().ProfileSettings().IsAvailableChangeName());
    EXPECT_LT(Me().FollowMissions().NextGenerateTime().Value(), ServerTime.Now);
}

TEST_F(GameRulesTest, OnlyPickUpsThatAreCoolingDownCountTowardsTheirLimit)
{
    std::vector<CollectablesDiff::Repeatable> places;
    // Places 1 to 1024 were all taken just now. Place 0 is not among them, so its refusal comes
    // from their number and not from a wait of its own.
    for (int id = 1; id <= 1024; ++id)
        places.push_back({id, ServerTime.Now});
    SetSection("collectables", Records::ToText(CollectablesDiff{.repeatableCollectables = places}));
    // After 59 seconds all 1024 still cool down and the limit holds. One second later, at 60, they
    // no longer count and the coin is paid.
    Play({{"collectable_repeatable_take", R"({"id":0,"code":"coin"})", ERR_LIMIT_REACHED, 59},
          {"collectable_repeatable_take", R"({"id":0,"code":"coin"})", Pays(5), 1}});
}

TEST_F(GameRulesTest, OfTwoPurchasesInOneFrameWithMoneyForOneTheSecondIsRefused)
{
    // Both calls leave before either reply is awaited, so the client cannot know that the first
    // has spent the money. The realm takes them in order: 1000 - 600 leaves 400, too little for
    // bike 3.
    const RpcCall first = Me().Bikes().BuyBike(2);
    const RpcCall second = Me().Bikes().BuyBike(3);
    EXPECT_EQ(Await(second).Error, "ERR_NOT_ENOUGH_MONEY");
    EXPECT_TRUE(first.Result().Succeeded());
    // The running client and a newly joined one must agree, which shows that the refused purchase
    // left nothing behind on either side. ThePlayer is empty after the move.
    for (const auto& view : {std::move(ThePlayer), Join()})
    {
        EXPECT_EQ(view->State->Money().GetAmount("soft"), 400);
        EXPECT_EQ(view->State->Bikes().AvailableBikes().Count(), 2);
    }
}

TEST_F(GameRulesTest, APurchaseWhoseReplyComesTooLateStillShows)
{
    // The realm carries out the purchase but keeps the reply back, so the client gives up and
    // reports a failure.
    TheRealm->Meta().AddFault({.What = LocalRealm::Fault::Kind::Hold});
    const RpcCall purchase = Me().Bikes().BuyBike(2);
    ASSERT_TRUE(RunUntil([&] { return purchase.IsDone(); }, FrameSeconds));
    EXPECT_EQ(purchase.Result().Outcome, RpcOutcome::Failed);
    // This call is answered normally and carries a newer balance: 1000 - 600 - 100 = 300. The held
    // reply, with its older amount, arrives only after it.
    ASSERT_TRUE(Await(Me().Bikes().UpgradeBikeSlot(1, "engine")).Succeeded());

    // The wait is set up before the reply is released, as the event could otherwise pass unseen.
    const auto late = FirstValue(Front().OnAfterApplyDiff());
    TheRealm->Meta().ReleaseHeldReplies();
    Await(late);
    // The late reply still brings what is new in it, the nitro of bike 2, but must not turn the
    // engine back to level 1 or the balance back to 400.
    EXPECT_EQ(Me().Nitro().FindNitroModel(2)->Amount().Value(), 100);
    EXPECT_EQ(Me().Bikes().GetBikeSlotLevelNumber(1, "engine"), 2);
    EXPECT_EQ(Me().Money().GetAmount("soft"), 300);
}

TEST_F(GameRulesTest, EqualRewardsEarnedOnASilentLinkAreEachPaidOnce)
{
    using enum LocalRealm::Fault::Kind;
    // Four calls with the same name and points, which only their identity can tell apart. Two meet
    // a held answer and two a dropped one; to the client all four look like failures.
    for (const auto kind : {Hold, Hold, Drop, Drop})
    {
        TheRealm->Meta().AddFault({.What = kind});
        const RpcCall reward = Front().Rpc(Calls::StuntPerformed, {50});
        ASSERT_TRUE(RunUntil([&] { return reward.IsDone(); }, FrameSeconds));
        EXPECT_EQ(reward.Result().Outcome, RpcOutcome::Failed);
    }
    // Cutting the connection makes the client sign in again, which is its chance to settle the
    // calls that were never answered. The GetTime that follows is awaited so that the balance is
    // read after that.
    TheRealm->Meta().CutSockets();
    ASSERT_TRUE(RunUntil([&] { return !ThePlayer->Client->IsReady(); }));
    SignIn(*ThePlayer->Client);
    Await(Front().Rpc(Calls::GetTime, {}));
    // Four rewards of 3 make 1012. Less would mean that one was lost, more that one was paid
    // twice.
    for (const auto& view : {std::move(ThePlayer), Join()})
        EXPECT_EQ(view->State->Money().GetAmount("soft"), 1000 + 4 * 3);
}

TEST_F(GameRulesTest, RewardsOfTheRideComeInBurstsButNotWithoutEnd)
{
    // Tries 100 stunts and 100 rides at one moment of the clock and counts the successes of each.
    // 50 and 51 are values that earn a reward, so a refusal can only be about the number of calls.
    const auto paidOfAHundred = [&] {
        std::pair<int, int> paid;
        for (int count = 0; count < 100; ++count)
        {
            paid.first += Await(Front().Rpc(Calls::StuntPerformed, {50})).Succeeded();
            paid.second += Await(Front().Rpc(Calls::DrivingPerformed, {51})).Succeeded();
        }
        return paid;
    };
    // Each kind has its own stock of 30. Five seconds later 5 stunts and 10 rides are paid, so one
    // comes back in one second and two in the other.
    EXPECT_EQ(paidOfAHundred(), std::pair(30, 30));
    ServerTime.Now += 5;
    EXPECT_EQ(paidOfAHundred(), std::pair(5, 10));
    // Measured from the later time, the seconds passed would be negative. The stocks must be full
    // again instead of staying empty for a day.
    ServerTime.Now -= SecondsPerDay;
    EXPECT_EQ(paidOfAHundred(), std::pair(30, 30)) << "a clock that was set back locks nobody out";
}

TEST_F(GameRulesTest, MadeUpDeliveriesPayLikeRealOnesAndNoFaster)
{
    // Accepts and completes 30 deliveries without moving the clock and returns the soft money
    // gained. The ids differ, so that each counts as a delivery of its own, and refused ones add
    // nothing.
    const auto paidOfThirty = [&] {
        const int before = Me().Money().GetAmount("soft");
        for (int count = 0; count < 30; ++count)
        {
            // Each delivery claims nine ends, 20000 soft and a rate of 9, far above what is paid.
            // The start is the origin, so the distance to an end is exactly 900.
            const DeliveryMissionPointData far{{0, 0, 900}, "Finish"};
            Await(Me().Missions().SetDeliveryActiveMission({.Id = std::to_string(count),
                                                            .PackageType = "Box",
                                                            .StartPoint = {{}, "Start"},
                                                            .EndPointsData = std::vector(9, far),
                                                            .Flags = "None",
                                                            .Reward = 20'000,
                                                            .RewardRate = 9}));
            Await(Me().Missions().RewardMission(20'000, 0, 0));
        }
        return Me().Money().GetAmount("soft") - before;
    };
    constexpr int Most = 280; // to two ends, 900 m off
    // Six are paid at once: 6 * 280 = 1680. Afterwards 17 seconds bring one more and 300 seconds
    // bring 20, which fits one delivery in 15 seconds. The stock can thus grow beyond the six of
    // the start.
    EXPECT_EQ(paidOfThirty(), 6 * Most);
    ServerTime.Now += 17;
    EXPECT_EQ(paidOfThirty(), Most);
    ServerTime.Now += 300;
    EXPECT_EQ(paidOfThirty(), 20 * Most) << "real ones may have waited for an answer";
}

TEST_F(GameRulesTest, CheatsWorkOnlyWhereTheyAreAllowed)
{
    // Bike 4 is not for sale, so only force could get it. The refusal must name the lack of
    // permission, and the same call succeeds once the realm is started with cheats allowed.
    EXPECT_EQ(Await(Me().Bikes().BuyBike(4, {}, /*force*/ true)).Error, "ERR_NOT_ALLOWED");
    Restart({.AllowsCheats = true});
    EXPECT_TRUE(Await(Me().Bikes().BuyBike(4, {}, /*force*/ true)).Succeeded());
}

TEST_F(GameRulesTest, NicknamesAreFitUniqueAndRare)
{
    const std::unique_ptr<Player> other = Join("the-second-device");
    ASSERT_TRUE(Await(other->State->ProfileSettings().NickChange("Taken")).Succeeded());
    // Order matters. The first four names are refused for being too short, for markup, for an
    // invisible character and for differing from a taken name only in case. The fifth then
    // succeeds at once, so refusals do not use up the change; after it the sixth comes too early.
    const std::pair<const char*, const char*> cases[] = {{"ab", "ERR_INVALID_VALUE"},
                                                         {"<b>me", "ERR_INVALID_VALUE"},
                                                         {"Ta\u200Bken", "ERR_INVALID_VALUE"},
                                                         {"tAKEN", "ERR_PROFILE_NICK_ALREADY_USED"},
                                                         {"라이더", ""},
                                                         {"Again", "ERR_TOO_EARLY"}};
    for (const auto& [nick, error] : cases)
        EXPECT_EQ(Await(Me().ProfileSettings().NickChange(nick)).Error, error);
    EXPECT_EQ(Me().Username().Value(), "라이더");
    EXPECT_EQ(Me().ProfileSettings().GetTimeChangeName(), 100);
}

TEST_F(GameRulesTest, ANewRiderGetsNoNameThatAnotherHasChosen)
{
    // The chosen name is written in small letters, while names given to new riders begin with a
    // capital. The number 2 is passed over all the same, so the comparison ignores case.
    ASSERT_TRUE(Await(Me().ProfileSettings().NickChange("rider2")).Succeeded());
    EXPECT_EQ(Join("the-second-device")->State->Username().Value(), "Rider3");
}

TEST_F(GameRulesTest, ASocialLinkOpensItsAccountOnlyToWhoeverHasItsProof)
{
    // Both tokens name the same player and differ only in the signature, so knowing the player's
    // id is not enough to reach the account.
    const AuthToken proof{.signature = "signed", .playerID = "G:1"};
    const AuthToken forged{.signature = "guessed", .playerID = "G:1"};
    ASSERT_TRUE(Await(Me().Social().CreateSocialLink("GameCenter", proof, false)).Succeeded());

    const std::unique_ptr<Player> second = Join("the-second-device");
    IUserSocial& social = second->State->Social();
    // Linking never takes an account over, even with the right proof; that needs a restore. After
    // the restore the second device signs in as the first player, which a new join shows.
    EXPECT_EQ(Await(social.CreateSocialLink("GameCenter", proof, false)).Error, "ERR_SOCIAL_LINK_ALREADY_USED");
    EXPECT_EQ(Await(social.RestoreSocialLink("GameCenter", forged)).Error, "ERR_NOT_FOUND");
    EXPECT_TRUE(Await(social.RestoreSocialLink("GameCenter", proof)).Succeeded());
    EXPECT_EQ(Join("the-second-device")->State->UserId(), Me().UserId());

    const std::unique_ptr<Player> third = Join("the-third-device");
    // Rebinding moves the link to the third account. A restore with the same proof now leads the
    // second device there, and the first account, though still open on its own device, has no link
    // left to remove.
    EXPECT_TRUE(Await(third->State->Social().RebindSocialLink("GameCenter", proof)).Succeeded());
    EXPECT_THAT(third->State->Social().LinkedAuth().Items(), ElementsAre("GameCenter"));
    EXPECT_TRUE(Await(Join("the-second-device")->State->Social().RestoreSocialLink("GameCenter", proof)).Succeeded());
    EXPECT_EQ(Join("the-second-device")->State->UserId(), third->State->UserId());
    EXPECT_EQ(Join()->State->UserId(), Me().UserId()) << "a restore moves only the device that asks";
    EXPECT_EQ(Await(Me().Social().RemoveSocialLink("GameCenter", proof)).Error, "ERR_NOT_FOUND");
}

TEST_F(GameRulesTest, AWatchedAdvertIsPaidByANotification)
{
    // The wait begins before the call, because the notification that confirms the advert may come
    // as soon as the call is handled.
    const Task<bool> validation = Front().WaitForValidation();
    Front().Rpc(Calls::VideoAdReward, {"soft", 40});
    EXPECT_TRUE(Await(validation));
    EXPECT_EQ(Me().Money().GetAmount("soft"), 1040);

    // The 60 seconds are the wait between two adverts; without them the second would be refused
    // and there would be no late notification to test.
    ServerTime.Now += 60;
    const Task<bool> late = Front().WaitForValidation();
    TheRealm->Meta().AddFault({.What = LocalRealm::Fault::Kind::Hold});
    Front().Rpc(Calls::VideoAdReward, {"soft", 40});
    const RpcCall purchase = Me().Bikes().BuyBike(2);
    ASSERT_TRUE(RunUntil([&] { return purchase.IsDone(); }, FrameSeconds));
    // The purchase has been answered while the advert's message is still held. That message
    // carries an older balance, so it must confirm the advert without replacing the amount noted
    // here.
    const int balance = Me().Money().GetAmount("soft");
    TheRealm->Meta().ReleaseHeldReplies();
    EXPECT_TRUE(Await(late));
    EXPECT_EQ(Me().Money().GetAmount("soft"), balance) << "the purchase is newer";
}

TEST_F(GameRulesTest, TheEventCycleEndsSomeTimeAfterItsLastEvent)
{
    ASSERT_TRUE(Await(Me().Events().GetEventCycleData()).Succeeded());
    EXPECT_EQ(Me().Events().CycleDurationSeconds(), 700);
    // A cycle lasts 700 seconds and the next begins 2 seconds later, so the present lies less than
    // 702 seconds after the latest start.
    EXPECT_THAT(ServerTime.Now - Me().Events().CycleStartTime(), testing::AllOf(testing::Ge(0), testing::Lt(702)));

    const int64_t start = Me().Events().CycleStartTime();
    // Ten whole periods are 7020 seconds. The clock is then at the same point of a later cycle, so
    // the start must have moved by exactly as much.
    ServerTime.Now += 10 * 702;
    Await(Me().Events().GetEventCycleData());
    EXPECT_EQ(Me().Events().CycleStartTime(), start + 10 * 702) << "two seconds lie between cycles";
}

// clang-format off
TEST_F(GameRulesTest, MoneyAdvertsAndCollectables)
{
    // Exchanges cost one hard for 10 soft, rounded up: 15 soft take 2 hard, and with 48 left 481
    // soft would take 49. Adverts need 60 seconds between them and stop after three, the one in
    // hard money counting though it pays nothing. A refresh brings them back only after a day. A
    // claim of 501 soft is cut to 100, and a coin can be taken again after 60 seconds.
    Play({
        {"money_exchange", R"({"sourceMoneyCode":"hard","targetMoneyCode":"soft","targetAmount":15})", Pays(15, -2)},
        {"money_exchange", R"({"sourceMoneyCode":"like","targetMoneyCode":"soft","targetAmount":15})", ERR_NOT_FOUND},
        {"money_exchange", R"({"sourceMoneyCode":"hard","targetMoneyCode":"soft","targetAmount":-15})", ERR_INVALID_VALUE},
        {"money_exchange", R"({"sourceMoneyCode":"hard","targetMoneyCode":"soft","targetAmount":481})", ERR_NOT_ENOUGH_MONEY},
        {"video_ad_reward", R"({"currency":"soft","baseAmount":-1})", ERR_INVALID_VALUE},
        {"video_ad_reward", R"({"currency":"hard","baseAmount":1})", Pays()},
        {"video_ad_reward", R"({"currency":"like","baseAmount":8})", Pays(0, 0, 8), 60},
        {"video_ad_reward", R"({"currency":"soft","baseAmount":100})", ERR_LIMIT_REACHED, 59},
        {"video_ad_reward", R"({"currency":"soft","baseAmount":501})", Pays(100), 1},
        {"video_ad_refresh", "{}", Pays(), 60},
        {"video_ad_reward", R"({"currency":"soft","baseAmount":1})", ERR_LIMIT_REACHED},
        {"video_ad_refresh", "{}", Pays(), SecondsPerDay},
        {"video_ad_reward", R"({"currency":"soft","baseAmount":1})", Pays(1)},
        {"video_ad_reward", R"({"currency":"hard","baseAmount":0})", Pays(), 60},
        {"collectable_take", R"({"collectableCode":"a"})", Pays(7)},
        {"collectable_take", R"({"collectableCode":"a"})", ERR_ALREADY_DONE},
        {"collectable_take", R"({"collectableCode":"z"})", ERR_NOT_FOUND},
        {"collectable_repeatable_take", R"({"id":1,"code":"coin"})", Pays(5)},
        {"collectable_repeatable_take", R"({"id":1,"code":"coin"})", ERR_TOO_EARLY, 59},
        {"collectable_repeatable_take", R"({"id":1,"code":"coin"})", Pays(5), 1},
    });
}

TEST_F(GameRulesTest, BikesGaragesAndNitro)
{
    // Bike 2 is first tried for everything that needs ownership and then bought. Of 1000 soft, 600
    // go to the bike and 100 to the engine, so the brakes fail with 300 left. Engine and nitro
    // each stop after one upgrade, and a garage is sold only with a price set of its own.
    Play({
        {"bike_equip", R"({"bikeId":2})", ERR_NOT_OWNED},
        {"bike_upgrade", R"({"bikeId":2,"slotCode":"engine"})", ERR_NOT_OWNED},
        {"nitro_upgrade_level", R"({"bikeId":2})", ERR_NOT_OWNED},
        {"nitro_set_amount", R"({"bikeId":2,"nitroAmount":1})", ERR_NOT_OWNED},
        {"bike_buy", R"({"bikeId":4})", ERR_NOT_FOR_SALE},
        {"bike_buy", R"({"bikeId":1})", ERR_ALREADY_OWNED},
        {"bike_buy", R"({"bikeId":2})", Pays(-600)},
        {"bike_upgrade", R"({"bikeId":1,"slotCode":"engine"})", Pays(-100)},
        {"bike_upgrade", R"({"bikeId":1,"slotCode":"engine"})", ERR_LIMIT_REACHED},
        {"bike_upgrade", R"({"bikeId":1,"slotCode":"brakes"})", ERR_NOT_ENOUGH_MONEY},
        {"bike_upgrade", R"({"bikeId":1,"slotCode":"nitro"})", ERR_NOT_FOUND},
        {"nitro_upgrade_level", R"({"bikeId":2})", Pays(0, -5)},
        {"nitro_upgrade_level", R"({"bikeId":2})", ERR_LIMIT_REACHED},
        {"nitro_set_amount", R"({"bikeId":2,"nitroAmount":999})", Pays()},
        {"garage_buy", R"({"garageCode":"dear","garagePriceSetId":1})", ERR_INVALID_VALUE},
        {"garage_buy", R"({"garageCode":"cheap","garagePriceSetId":1})", Pays(-50)},
        {"garage_buy", R"({"garageCode":"cheap","garagePriceSetId":1})", ERR_ALREADY_OWNED},
    });
    // Buying does not equip, so bike 1 is still the one in use. The requested nitro amount of 999
    // was accepted but cut to 150.
    EXPECT_EQ(Me().Bikes().EquippedBikeId().Value(), 1);
    EXPECT_EQ(Me().Nitro().FindNitroModel(2)->Amount().Value(), 150);
}

TEST_F(GameRulesTest, Looks)
{
    // For colours, flags and nitro looks the pattern is the same: not usable before purchase, paid
    // once, then free to set. Colour 1 can be set without buying it, and only slots that exist are
    // accepted. The flag call without a flagId takes the flag off again.
    Play({
        {"custom_color_set", R"({"bikeId":1,"colorId":2,"slot":1})", ERR_NOT_OWNED},
        {"custom_color_buy", R"({"bikeId":1,"colorId":3})", ERR_NOT_FOR_SALE},
        {"custom_color_buy", R"({"bikeId":2,"colorId":3})", ERR_NOT_OWNED},
        {"custom_color_buy", R"({"bikeId":1,"colorId":2})", Pays(-20)},
        {"custom_color_buy", R"({"bikeId":1,"colorId":2})", ERR_ALREADY_OWNED},
        {"custom_color_set", R"({"bikeId":1,"colorId":2,"slot":4})", ERR_INVALID_VALUE},
        {"custom_color_set", R"({"bikeId":1,"colorId":1,"slot":1})", Pays()},
        {"custom_flag_set", R"({"bikeId":1,"flagId":2})", ERR_NOT_OWNED},
        {"custom_flag_buy", R"({"flagId":3})", ERR_NOT_FOR_SALE},
        {"custom_flag_buy", R"({"flagId":2})", Pays(-30)},
        {"custom_flag_buy", R"({"flagId":2})", ERR_ALREADY_OWNED},
        {"custom_flag_set", R"({"bikeId":1,"flagId":2})", Pays()},
        {"custom_flag_set", R"({"bikeId":1})", Pays()},
        {"nitro_set_customization", R"({"bikeId":1,"nitroCustomId":4})", ERR_NOT_OWNED},
        {"nitro_buy_customization", R"({"nitroCustomId":5})", ERR_NOT_FOR_SALE},
        {"nitro_buy_customization", R"({"nitroCustomId":4})", Pays(-40)},
        {"nitro_buy_customization", R"({"nitroCustomId":4})", ERR_ALREADY_OWNED},
        {"nitro_set_customization", R"({"bikeId":1,"nitroCustomId":4})", Pays()},
    });
    EXPECT_TRUE(Me().UserCustomization().FindBike(1)->FlagDisabled);
    // Item 4 changes the shape of the trace and leaves the fire colour at 1, so one look does not
    // reset the other.
    const auto& nitro = Me().UserCustomization().UserNitroCustomization().NitroEquippedModels().front();
    EXPECT_EQ(std::pair(nitro.FireColorId().Value(), nitro.TraceShapeId().Value()), std::pair(1, 4));
}

TEST_F(GameRulesTest, ProfileAndTutorial)
{
    // The hard money for a Facebook link is paid once: after the link is removed, linking again
    // with another token succeeds but brings nothing. The profile batch is refused as a whole when
    // a time is negative or a contentId is unknown.
    Play({
        {"gender_change", R"({"gender":"bike"})", ERR_INVALID_VALUE},
        {"gender_change", R"({"gender":"female"})", Pays()},
        {"updateBatch", R"({"from":-1})", ERR_INVALID_VALUE},
        {"updateBatch", R"({"allowanceMap":[{"contentId":9}]})", ERR_NOT_FOUND},
        {"updateBatch", R"({"isAllowed":true,"allowanceMap":[{"contentId":2}],"to":60})", Pays()},
        {"tutorial_progress", R"({"step":"ride","progress":2})", Pays()},
        {"tutorial_progress", R"({"step":"ride","progress":1})", Pays()},
        {"tutorial_complete", R"({"step":""})", ERR_INVALID_VALUE},
        {"tutorial_complete", R"({"step":"hint"})", Pays()},
        {"createSocialLink", R"({"authCode":"Facebook"})", ERR_INVALID_VALUE},
        {"createSocialLink", R"({"authCode":"Pigeon","authToken":"t"})", ERR_NOT_FOUND},
        {"createSocialLink", R"({"authCode":"Facebook","authToken":"t"})", Pays(0, 10)},
        {"removeSocialLink", R"({"authCode":"Facebook"})", Pays()},
        {"removeSocialLink", R"({"authCode":"Facebook"})", ERR_NOT_FOUND},
        {"createSocialLink", R"({"authCode":"Facebook","authToken":"u"})", Pays()},
    });
    EXPECT_EQ(Me().ProfileSettings().GetCurrentGender(), GenderType::Female);
    EXPECT_TRUE(Me().Notifications().AllowanceMap().At(1)->IsAllowed().Value());
    // The entry for 2 was sent without a flag of its own and so counts as not allowed. Content 1
    // was not named and stays allowed.
    EXPECT_FALSE(Me().Notifications().AllowanceMap().At(2)->IsAllowed().Value());
    // The later report of 1 does not take back the 2 that was reached.
    EXPECT_EQ(Me().Tutorial().HardSteps().At("ride")->Progress().Value(), 2);
    EXPECT_TRUE(Me().Tutorial().SoftSteps().At("hint")->Complete().Value());
}

TEST_F(GameRulesTest, DailyTasks)
{
    // Skipping costs hard money and finishes the task, so after paying 8 the first reward of 300
    // is due. Reports beyond the target are accepted, but the second reward is paid once. On the
    // next day a reward is earned and not taken; the draw a day later pays those 300 itself.
    Play({
        {"daily_take_reward", "{}", ERR_NOT_EARNED},
        {"daily_generate_tasks", "{}", Pays()},
        {"daily_generate_tasks", "{}", ERR_TOO_EARLY},
        {"daily_report_task", R"({"contentId":99,"increment":1})", ERR_NOT_FOUND},
        {"daily_report_task", R"({"contentId":4,"increment":1})", Pays()},
        {"daily_report_task", R"({"contentId":1,"increment":-1})", ERR_INVALID_VALUE},
        {"daily_report_task", R"({"contentId":1,"increment":1})", Pays()},
        {"daily_take_reward", "{}", ERR_NOT_EARNED},
        {"daily_skip_task", R"({"contentId":3})", ERR_NOT_ALLOWED},
        {"daily_skip_task", R"({"contentId":2})", ERR_NOT_ENOUGH_MONEY},
        {"daily_skip_task", R"({"contentId":1})", Pays(0, -8)},
        {"daily_skip_task", R"({"contentId":1})", ERR_ALREADY_DONE},
        {"daily_take_reward", "{}", Pays(300)},
        {"daily_report_task", R"({"contentId":2,"increment":99})", Pays()},
        {"daily_report_task", R"({"contentId":2,"increment":99})", Pays()},
        {"daily_take_reward", "{}", Pays(0, 0, 2)},
        {"daily_take_reward", "{}", ERR_NOT_EARNED},
        {"daily_generate_tasks", "{}", Pays(), SecondsPerDay},
        {"daily_report_task", R"({"contentId":1,"increment":4})", Pays()},
        {"daily_generate_tasks", "{}", Pays(300), SecondsPerDay},
    });
    // The new draw starts the day's points at 0, while the total is kept across the days.
    EXPECT_EQ(Me().DailyTasks().Progress().DailyPoints, 0);
    EXPECT_EQ(Me().DailyTasks().Progress().TotalPoints, 40);
}

TEST_F(GameRulesTest, DistrictGoals)
{
    // The client's word that a goal is completed is not enough: goal 1 needs 2, so x of 1 with the
    // flag set is stored but earns no reward. A count of 99 is accepted, and the reward is paid
    // once both goals have moved on. A rewardId of null succeeds without paying.
    Play({
        {"district_set_goal_progress", R"({"districtId":2,"goalId":1,"x":1})", ERR_INVALID_VALUE},
        {"district_set_goal_progress", R"({"districtId":1,"goalId":4,"x":2,"completed":true})", ERR_NOT_EARNED},
        {"district_set_goal_progress", R"({"districtId":1,"goalId":1,"x":1,"completed":true})", Pays()},
        {"district_get_goal_reward", R"({"districtId":1,"rewardId":1})", ERR_NOT_EARNED},
        {"district_set_goal_progress", R"({"districtId":1,"goalId":1,"x":99})", Pays()},
        {"district_set_goal_progress", R"({"districtId":1,"goalId":2,"x":2})", Pays()},
        {"district_get_goal_reward", R"({"districtId":1,"rewardId":1})", Pays(90)},
        {"district_get_goal_reward", R"({"districtId":1,"rewardId":1})", ERR_NOT_EARNED},
        {"district_get_goal_reward", R"({"districtId":1,"rewardId":null})", Pays()},
    });
    // Besides the 90 soft the rewards brought a colour, a flag and a stunt. The colour is for bike
    // 2, which this player does not own, so it is kept for later.
    EXPECT_EQ(Me().UserCustomization().FindBike(2)->Colors.back().Id, 3);
    EXPECT_EQ(Me().UserCustomization().AvailableFlags()[0].Id, 3);
    EXPECT_EQ(Me().Stunts().AvailableStunts().back().Code, "prize");
}

TEST_F(GameRulesTest, StuntsAndChecks)
{
    // The square check needs the wave stunt and pays 3 likes, then 6, then nothing more. Limits
    // are tried on both sides: 49 points earn nothing and 50 earn 3 soft, a speed of 60 earns
    // nothing and 61 earns 10. At 101 the next speed reward is due, and after it a speed of 200
    // brings nothing.
    Play({
        {"equipStunt", R"({"buttonCode":0,"stuntCode":"wave"})", ERR_NOT_OWNED},
        {"stunt_check_sequence_complete", R"({"stuntCheckCode":"square"})", ERR_NOT_OWNED},
        {"buyStunt", R"({"stuntCode":"prize"})", ERR_NOT_FOR_SALE},
        {"buyStunt", R"({"stuntCode":"wave"})", Pays(-60)},
        {"buyStunt", R"({"stuntCode":"wave"})", ERR_ALREADY_OWNED},
        {"equipStunt", R"({"buttonCode":3,"stuntCode":"wave"})", ERR_INVALID_VALUE},
        {"equipStunt", R"({"buttonCode":0,"stuntCode":"wave"})", Pays()},
        {"equipStunt", R"({"buttonCode":2,"stuntCode":"wave"})", Pays()},
        {"stunt_check_sequence_complete", R"({"stuntCheckCode":"square"})", Pays(0, 0, 3)},
        {"stunt_check_sequence_complete", R"({"stuntCheckCode":"square"})", Pays(0, 0, 6)},
        {"stunt_check_sequence_complete", R"({"stuntCheckCode":"square"})", ERR_ALREADY_DONE},
        {"stunt_performed", R"({"points":49})", ERR_NOT_EARNED},
        {"stunt_performed", R"({"points":50})", Pays(3)},
        {"stunt_performed", R"({"points":200})", Pays(0, 0, 1)},
        {"driving_performed", R"({"speed":50.5})", Pays(2)},
        {"speed_check_take", R"({"speedCheckCode":"avenue","speedCheckSpeed":60})", ERR_NOT_EARNED},
        {"speed_check_take", R"({"speedCheckCode":"avenue","speedCheckSpeed":61})", Pays(10)},
        {"speed_check_take", R"({"speedCheckCode":"avenue","speedCheckSpeed":101})", Pays(20, 2)},
        {"speed_check_take", R"({"speedCheckCode":"avenue","speedCheckSpeed":200})", ERR_NOT_EARNED},
        {"jump_check_area_complete", R"({"jumpCheckCode":"steps","jumpAreaOrder":1})", ERR_NOT_FOUND},
        {"jump_check_area_complete", R"({"jumpCheckCode":"steps","jumpAreaOrder":0})", Pays(15)},
        {"jump_check_area_complete", R"({"jumpCheckCode":"steps","jumpAreaOrder":0})", ERR_ALREADY_DONE},
    });
    // Equipping the stunt on button 2 took it off button 0, so it is never on two buttons. Only
    // buttons 1 and 2 are left filled.
    EXPECT_THAT(Me().Stunts().EquippedStunts(),
                ElementsAre(testing::Field(&UserStunts::EquippedStunt::Button, 1),
                            testing::Field(&UserStunts::EquippedStunt::Button, 2)));
}

TEST_F(GameRulesTest, StuntMissions)
{
    // Refused lists start no wait, so the correct one is accepted at once; the next needs 300
    // seconds. The state sent with mission a is not believed, as nothing can be completed before a
    // start. For 500 points a pays 200 soft and 4 + 2 = 6 likes, since the tier at 900 is not
    // reached. The mission under way keeps its reward of 7 although the new list offers 9 under
    // the same id.
    Play({
        {"addStuntMissions", R"({"availableMissions":[{"missionId":"a","basePoints":100,"baseRewardSoft":201}]})", ERR_INVALID_VALUE},
        {"addStuntMissions", R"({"availableMissions":[{},{},{}]})", ERR_LIMIT_REACHED},
        {"addStuntMissions", R"({"availableMissions":[{"missionId":"b","basePoints":100,"baseRewardSoft":9},
            {"missionId":"a","state":"STATE_INPROGRESS","basePoints":100,"baseRewardSoft":200,"baseRewardLike":4,
             "additionalLikes":[{"pointsCount":500,"likesCount":2},{"pointsCount":900,"likesCount":4}]}]})", Pays()},
        {"addStuntMissions", "{}", ERR_TOO_EARLY},
        {"completeStuntMission", R"({"points":500})", ERR_NOT_FOUND},
        {"startStuntMission", R"({"missionId":"b"})", Pays()},
        {"cancelStuntMission", "{}", Pays()},
        {"completeStuntMission", R"({"points":500})", ERR_NOT_FOUND},
        {"startStuntMission", R"({"missionId":"a"})", Pays()},
        {"completeStuntMission", R"({"points":500})", Pays(200, 0, 6)},
        {"startStuntMission", R"({"missionId":"a"})", ERR_ALREADY_DONE},
        {"addStuntMissions", R"({"availableMissions":[{"missionId":"a","basePoints":100,"baseRewardSoft":9}]})", Pays(), 300},
        {"startStuntMission", R"({"missionId":"a"})", Pays()},
        {"completeStuntMission", R"({"points":99})", Pays()},
        // New missions are drawn in the middle of a ride.
        {"addStuntMissions", R"({"availableMissions":[{"missionId":"a","basePoints":100,"baseRewardSoft":7}]})", Pays(), 300},
        {"startStuntMission", R"({"missionId":"a"})", Pays()},
        {"addStuntMissions", R"({"availableMissions":[{"missionId":"a","basePoints":100,"baseRewardSoft":9}]})", Pays(), 300},
        {"completeStuntMission", R"({"points":100})", Pays(7)},
        {"completeStuntMission", R"({"points":100})", ERR_NOT_FOUND},
        {"startStuntMission", R"({"missionId":"a"})", Pays()},
    });
}

TEST_F(GameRulesTest, DeliveriesAndFollowMissions)
{
    // Rewards are claimed after the mission has been removed, so a removal must not cancel the
    // pay. Bad values are refused without using up the claim. A delivery already paid earns
    // nothing when it is added again, and claims are cut: 1001 to 120, and 501 to 500 for a follow
    // mission. Delivery b names no mechanism, so a claim with one is invalid. Only one follow
    // mission may be on offer.
    Play({
        {"mission_complete", R"({"missionReward":100})", ERR_NOT_EARNED},
        {"delivery_mission_add", R"({"mission":{"id":"a","startPoint":"nowhere"}})", ERR_INVALID_VALUE},
        {"delivery_mission_add", R"({"mission":{"id":"a","startPoint":"1|2|3|Start","mechanismId":1}})", Pays()},
        {"delivery_mission_remove", R"({"missionId":"a"})", Pays()},
        {"mission_complete", R"({"missionReward":-1})", ERR_INVALID_VALUE},
        {"mission_complete", R"({"missionReward":100,"mechanismId":1,"mechanismProgress":10})", Pays(125)},
        {"mission_complete", R"({"missionReward":100})", ERR_NOT_EARNED, 10},
        {"delivery_mission_add", R"({"mission":{"id":"a","startPoint":"1|2|3|Start"}})", Pays()},
        {"mission_complete", R"({"missionReward":100})", ERR_NOT_EARNED},
        {"delivery_mission_add", R"({"mission":{"id":"a","packageType":"Box","flags":"None","startPoint":"1|2|3|Start","endPointsData":["1|2|250|Finish"]}})", Pays()},
        {"delivery_mission_add", R"({"mission":{"id":"a","startPoint":"1|2|3|Start"}})", Pays()},
        {"mission_complete", R"({"missionReward":1001})", Pays(120)},
        {"delivery_mission_add", R"({"mission":{"id":"b","startPoint":"1|2|3|Start"}})", Pays()},
        {"mission_complete", R"({"missionReward":1,"mechanismId":1})", ERR_INVALID_VALUE},
        {"mission_complete", R"({"missionReward":1})", Pays(1)},
        {"delivery_mission_add", R"({"mission":{"id":"c","startPoint":"1|2|3|Start"}})", Pays()},
        {"mission_complete", R"({"missionReward":1})", Pays(1)},
        {"delivery_mission_remove", R"({"missionId":"c"})", Pays()},
        {"follow_mission_add_reward", R"({"reward":500})", ERR_NOT_EARNED},
        {"follow_mission_add", R"({"mission":{"id":"a","startPoint":"1|2|3|4","targetType":"Ship"}})", ERR_INVALID_VALUE},
        {"follow_mission_add", R"({"mission":{"id":"a","startPoint":"1|2|3|4","targetType":"Car"}})", Pays()},
        {"follow_mission_add", R"({"mission":{"id":"b","startPoint":"1|2|3|4","targetType":"Car"}})", ERR_LIMIT_REACHED},
        {"follow_mission_remove", R"({"missionId":"a"})", Pays()},
        {"follow_mission_add_reward", R"({"reward":-1})", ERR_INVALID_VALUE},
        {"follow_mission_add_reward", R"({"reward":501})", Pays(500)},
        {"follow_mission_add_reward", R"({"reward":500})", ERR_NOT_EARNED},
        {"follow_mission_add", R"({"mission":{"id":"b","startPoint":"1|2|3|4","targetType":"Car"}})", Pays()},
        {"follow_mission_remove", R"({"missionId":"b"})", Pays()},
        {"follow_mission_add_reward", R"({"reward":500})", Pays(500)},
        {"follow_mission_set_time", R"({"nextGenerationTime":0})", Pays()},
    });
    EXPECT_EQ(Me().Missions().ActiveMission().Value().Id, "");
    EXPECT_TRUE(Me().FollowMissions().AvailableMissions().IsEmpty());
    // The client asked for time 0, which would mean an offer at once. The realm sets 60 seconds
    // from now instead.
    EXPECT_EQ(Me().FollowMissions().NextGenerateTime().Value(), ServerTime.Now + 60);

    // Ten seconds later 50 of the 60 would still be left, but removing a mission while none is on
    // offer brings the time forward to now.
    Play({{"follow_mission_remove", R"({"missionId":"b"})", Pays(), 10}});
    EXPECT_EQ(Me().FollowMissions().NextGenerateTime().Value(), ServerTime.Now) << "no wait while none is on offer";
    Play({{"follow_mission_remove", R"({"missionId":"b"})", Pays(), 100}});
    EXPECT_EQ(Me().FollowMissions().NextGenerateTime().Value(), ServerTime.Now) << "a time that has come is told anew";
}

TEST_F(GameRulesTest, FastTracksAndBikeDeliveries)
{
    // A track pays 200 once and 10 for each point not reached before: 3 points give 230, going on
    // to 5 gives 20, and after the daily refresh 1 point gives 210. A bike delivery drawn at 0 is
    // started at 599 seconds, cannot be redrawn at 649 or 748, and can be at 750. It pays only
    // after a start, and only once.
    Play({
        {"fast_track_mission_finish", R"({"missionCode":"alleys","pointsReachedCount":3})", Pays(230)},
        {"fast_track_mission_finish", R"({"missionCode":"alleys","pointsReachedCount":3})", ERR_NOT_EARNED},
        {"fast_track_mission_finish", R"({"missionCode":"alleys","pointsReachedCount":5})", Pays(20)},
        {"fast_track_mission_refresh", "{}", ERR_TOO_EARLY},
        {"fast_track_mission_refresh", "{}", Pays(), SecondsPerDay},
        {"fast_track_mission_finish", R"({"missionCode":"alleys","pointsReachedCount":1})", Pays(210)},
        {"bike_buy", R"({"bikeId":2})", Pays(-600)},
        {"bike_equip", R"({"bikeId":2})", Pays()},
        {"fast_track_mission_finish", R"({"missionCode":"alleys","pointsReachedCount":2})", Pays(10)},
        {"bike_delivery_mission_start", "{}", ERR_NOT_FOUND},
        {"bike_delivery_mission_regenerate", "{}", Pays()},
        {"bike_delivery_mission_finish", R"({"isVictory":true})", ERR_NOT_EARNED},
        {"bike_delivery_mission_start", "{}", Pays(), 599},
        {"bike_delivery_mission_regenerate", "{}", ERR_TOO_EARLY, 50},
        {"bike_delivery_mission_finish", R"({"isVictory":true,"checkpointsCount":4})", Pays(350, 0, 8)},
        {"bike_delivery_mission_finish", R"({"isVictory":true})", ERR_ALREADY_DONE},
        {"bike_delivery_mission_regenerate", "{}", ERR_TOO_EARLY, 99},
        {"bike_delivery_mission_regenerate", "{}", Pays(), 2},
        {"bike_delivery_mission_finish", R"({"isVictory":false})", Pays()},
    });
    // Bike 2 was equipped for a paid finish above as well. What is different now is that bike 1 is
    // no longer owned, and that alone makes the track refuse the call.
    SetSection("bikes", R"({"availableBikes":[{"id":2}],"equippedBikeId":2})");
    Play({{"fast_track_mission_finish", R"({"missionCode":"alleys","pointsReachedCount":3})", ERR_NOT_ALLOWED}});
}

TEST_F(GameRulesTest, TheTutorialsBikeDeliveryIsRiddenAtAnyTimeAndPaysOnce)
{
    // Progress in GARAGE_BACKUPGRADE lifts the wait between draws and lets a finished delivery be
    // started again. The second victory succeeds but pays nothing. Progress in CITY_BIKE ends
    // this, and the usual refusal returns.
    Play({
        {"bike_delivery_mission_regenerate", "{}", Pays()},
        {"bike_delivery_mission_regenerate", "{}", ERR_TOO_EARLY},
        {"tutorial_progress", R"({"step":"GARAGE_BACKUPGRADE","progress":1})", Pays()},
        {"bike_delivery_mission_regenerate", "{}", Pays()},
        {"bike_delivery_mission_start", "{}", Pays()},
        {"bike_delivery_mission_finish", R"({"isVictory":true,"checkpointsCount":4})", Pays(350, 0, 8)},
        {"bike_delivery_mission_start", "{}", Pays()},
        {"bike_delivery_mission_finish", R"({"isVictory":true,"checkpointsCount":4})", Pays()},
        {"tutorial_progress", R"({"step":"CITY_BIKE","progress":1})", Pays()},
        {"bike_delivery_mission_start", "{}", ERR_ALREADY_DONE},
    });
}

TEST_F(GameRulesTest, Campaign)
{
    // The missions follow the chain m10, m1, m2, not the number in their code. The first
    // completion of m10 pays 3 hard and up to 1000 soft, so 1001 is cut. The mission can be
    // reported again for likes, but hard money claimed by the client is not paid.
    Play({
        {"campaign_mission_complete", R"({"mission_code":"m1"})", ERR_NOT_EARNED},
        {"campaign_mission_complete", R"({"mission_code":"m10","double":true})", ERR_NOT_ALLOWED},
        {"campaign_mission_complete", R"({"mission_code":"m10","reward":[{"moneyCode":"soft","moneyAmount":1001}]})", Pays(1000, 3)},
        {"campaign_mission_complete", R"({"mission_code":"m10","reward":[{"moneyCode":"hard","moneyAmount":1}]})", Pays()},
        {"campaign_mission_complete", R"({"mission_code":"m10","reward":[{"moneyCode":"like","moneyAmount":23}]})", Pays(0, 0, 23)},
        {"campaign_mission_complete", R"({"mission_code":"m2"})", ERR_NOT_EARNED},
        {"campaign_mission_complete", R"({"mission_code":"m1"})", Pays()},
        {"campaign_mission_complete", R"({"mission_code":"m2"})", Pays()},
    });
    // Three different missions were finished; the repeated reports of m10 do not add to the count.
    EXPECT_EQ(Me().Campaign().Num(), 3);
}
// clang-format on
