/*
 * Checks the parts of the player's state one by one against the small game data. A test usually
 * applies a diff section through the fixture, reads the part's models or counts its signals, and
 * then sends an action and answers it through the link. Actions that local checks can rule out
 * must end without a call. Time has two sources here: the server clock, which the tests set by
 * hand, and the frames that are run, so tests about cooldowns and expiry have to move the one the
 * part reads, or both.
 */
#include "Engine/Base/Loop.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/PartsTest.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Diff.h"
#include "Shared/User/IAdvertSystem.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserCampaign.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/Parts/UserFastTrackMissions.h"
#include "Shared/User/Parts/UserFinishedEvents.h"
#include "Shared/User/Parts/UserFollowMissions.h"
#include "Shared/User/Parts/UserGarages.h"
#include "Shared/User/Parts/UserJumpChecks.h"
#include "Shared/User/Parts/UserMissions.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/Parts/UserNitro.h"
#include "Shared/User/Parts/UserNotifications.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/Parts/UserSocial.h"
#include "Shared/User/Parts/UserSpeedChecks.h"
#include "Shared/User/Parts/UserStuntChecks.h"
#include "Shared/User/Parts/UserStuntMissions.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/Parts/UserTutorial.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/Sections/Goals.h"
#include "Shared/User/Sections/Missions.h"
#include "Shared/User/Sections/Stunts.h"

using namespace Game;
using namespace Testing;
using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;

namespace
{
// An advert system that is ready at once and reports each advert as watched to the end. It keeps
// the amounts it was asked to show, so a test can check what the player was promised.
struct ReadyAdverts : IAdvertSystem
{
    bool IsAdvertReady() const override { return true; }
    Task<ConsentState> Init() override { return {}; }
    void SetConsentState(bool) override {}
    Task<> LoadAdvert() override { return {}; }
    void ShowDebugger() override {}
    Observable<bool> ShowAdvert(const AdvertCustomData& customData) override
    {
        Promised.push_back(customData.baseAmount);
        return Streams::Return(true);
    }

    // One base amount per advert shown, in the order of showing.
    std::vector<int> Promised;
};

// The advert system is the first base because it is handed to PartsTest as a pointer: bases are
// built in this order and destroyed in reverse, so it exists for the whole life of the other.
class UserPartsTest : protected ReadyAdverts, public PartsTest
{
protected:
    UserPartsTest() : PartsTest(this) {}

    // Names one currency only. The others keep their amounts, since the money list is merged and
    // not replaced.
    void SetMoney(const std::string& code, int amount)
    {
        Apply(R"("money":{"money":[{"code":")" + code + R"(","amount":)" + std::to_string(amount) + "}]}");
    }

    // Takes the count before the target, while the DTO wants the target first. The list is
    // replaced as a whole, so a task set by an earlier call is gone afterwards.
    void SetTask(int id, int count, int target)
    {
        Apply(R"("dailyTasks":{"tasksProgress":[)" + Records::ToText(TaskProgressDTO{id, target, count}) + "]}");
    }

    // The text is fixed when this is called and does not follow the server clock later. Negative
    // seconds lie in the past.
    std::string Time(int64_t secondsFromNow) const { return std::to_string(ServerTime.Now + secondsFromNow); }
};

// True only for a call that has ended without any answer from the link. IsDone() is asked first,
// so that the result of a call still under way is not read.
bool IsStopped(const RpcCall& call)
{
    return call.IsDone() && call.Result().Outcome == RpcOutcome::NotAllowed;
}
}

TEST_F(UserPartsTest, EachListFollowsItsPolicy)
{
    // There are three policies. A pair of 1 and 1 means that entries are merged and never removed
    // by a list, 1 and 0 that a list replaces the old one only when it is sent, and 0 and 0 that a
    // section without the list empties it too.
    const struct
    {
        // An entry may hold several objects that must still count as one: the hidden stunt, the
        // repeated code and the unknown code are all left out.
        std::string Section, List, Entry;
        // Some parts offer no list to count, so a progress or a yes or no serves as the number.
        // The speed check, for one, gives 1 for its first step and 0 for none.
        std::function<size_t()> Count;
        size_t AfterAbsent, AfterEmpty;
    } lists[] = {
        {"money", "money", R"({"code":"soft","amount":1})", [&] { return Me.Money().MoneyValues().Count(); }, 1, 1},
        {"bikes", "availableBikes", R"({"id":1})", [&] { return Me.Bikes().AvailableBikes().Count(); }, 1, 0},
        {"bikes", "slots", R"({"bikeId":1})", [&] { return Me.Bikes().Slots().Count(); }, 1, 0},
        {"garages", "availableGarages", R"({"code":"a"})", [&] { return Me.Garages().AvailableGarages().Count(); }, 1,
         0},
        {"customization", "flags", R"({"id":2})", [&] { return Me.UserCustomization().AvailableFlags().Count(); }, 1,
         0},
        {"tutorial", "hardSteps", R"({"step":"a"})", [&] { return Me.Tutorial().HardSteps().Count(); }, 1, 1},
        {"collectables", "availableCollectables", R"({"code":"a"})",
         [&] { return Me.Collectables().AvailableCollectables().Count(); }, 1, 0},
        {"collectables", "repeatableCollectables", R"({"id":1})",
         [&] { return Me.Collectables().RepeatableCollectables().Models().size(); }, 1, 1},
        {"social", "linkedAuth", R"({"type":"a"})", [&] { return Me.Social().LinkedAuth().Count(); }, 1, 1},
        {"notifications", "allowanceMap", R"({"contentId":1})",
         [&] { return Me.Notifications().AllowanceMap().Count(); }, 1, 1},
        {"dailyTasks", "tasksProgress", R"({"contentId":1})", [&] { return Me.DailyTasks().Tasks().Count(); }, 0, 0},
        {"districts", "progress", R"({"id":1})", [&] { return Me.DistrictGoals().AvailableDistricts().Count(); }, 1, 0},
        {"districts", "receivedRewards", R"({"id":1})", [&] { return Me.DistrictGoals().ReceivedRewards().Count(); }, 1,
         0},
        {"stunts", "equippedStunts", R"({"code":"wave"},{"code":"secret"})",
         [&] { return Me.Stunts().EquippedStunts().size(); }, 1, 0},
        {"stunts", "availableStunts", R"({"code":"wave"},{"code":"wave"},{"code":"?"})",
         [&] { return Me.Stunts().AvailableStunts().size(); }, 1, 1},
        {"stuntMissions", "availableMissions", R"({"missionId":"a"})",
         [&] { return Me.StuntMissions().AllMissions().Count(); }, 0, 0},
        {"speedChecks", "availableSpeedChecks", R"({"code":"avenue"})",
         [&] { return Me.SpeedChecks().GetCurrentProgress("avenue"); }, 1, 0},
        {"jumpChecks", "inProgressJumpChecks", R"({"code":"a"})",
         [&] { return Me.JumpChecks().InProgressJumpChecks().Count(); }, 0, 0},
        {"followMissions", "generatedMissions", R"({"startPoint":"1|2,5|3|4","targetType":"car"})",
         [&] { return Me.FollowMissions().AvailableMissions().Count(); }, 0, 0},
        {"fastTrackMissions", "missions", R"({"code":"a"})", [&] { return Me.FastTrackMissions().Missions().Count(); },
         0, 0},
        {"masteryEvent", "notRewarded", R"({"uuid":"a"})", [&] { return Me.MasteryEvent().HasNotRewardedUUID("a"); }, 1,
         0},
        {"tournamentEvent", "notRewarded", R"({"uuid":"a"})",
         [&] { return Me.TournamentEvent().HasNotRewardedUUID("a"); }, 0, 0},
    };
    for (const auto& list : lists)
    {
        SCOPED_TRACE(list.Section + "." + list.List);
        // No value leaves the list out of the section, whereas an empty text sends it as an empty
        // array. The difference between the two is what the policies are about.
        const auto countAfter = [&](const std::optional<std::string>& entries) {
            Apply("\"" + list.Section + "\":{" + (entries ? "\"" + list.List + "\":[" + *entries + "]" : "") + "}");
            return list.Count();
        };
        EXPECT_EQ(countAfter(list.Entry), 1u);
        EXPECT_EQ(countAfter(std::nullopt), list.AfterAbsent);
        // Filled again, because the section without the list may have emptied it, and the next
        // line must start from one entry.
        EXPECT_EQ(countAfter(list.Entry), 1u);
        EXPECT_EQ(countAfter(""), list.AfterEmpty);
    }
}

TEST_F(UserPartsTest, ASlotKeepsItsSubscribersWhileTheListNamesIt)
{
    Apply(
        R"("bikes":{"slots":[{"bikeId":1,"slotCode":"engine","level":2},{"bikeId":2,"slotCode":"engine","level":4}]})");
    std::vector<int> levels;
    // The subscriber gets the current level at once, which is the 2 in the expected values.
    std::ignore = Me.Bikes().Slots()[0]->Level().Subscribe([&](int level) { levels.push_back(level); });
    // The brakes now stand where the engine stood. The subscriber must get 3 and not 5, as a slot
    // is found by its bike and code and not by its place in the list.
    Apply(
        R"("bikes":{"slots":[{"bikeId":1,"slotCode":"brakes","level":5},{"bikeId":1,"slotCode":"engine","level":3}]})");
    EXPECT_THAT(levels, ElementsAre(2, 3));
    EXPECT_EQ(Me.Bikes().GetBikeSlotLevelNumber(1, "brakes"), 5);
    // The new list no longer names the engine of bike 2, so its level falls from 4 back to the
    // basic 1.
    EXPECT_EQ(Me.Bikes().GetBikeSlotLevelNumber(2, "engine"), 1);
}

TEST_F(UserPartsTest, MoneyTellsOfRealChangesAndJudgesPrices)
{
    const Counter changes(Me.Money().MoneyChanged());
    // Only this line is a change. The next repeats the amount, hard money is at 0 already, and the
    // last code is not in the game data.
    SetMoney("soft", 5);
    SetMoney("soft", 5);
    SetMoney("hard", 0);
    SetMoney("unknown", 1);
    EXPECT_EQ(changes.Count, 1);

    // An empty price can always be paid. Two entries in the same currency are added up, so 3 and 3
    // are too much for 5. One unknown currency spoils the whole price, and credit may go below
    // zero, so it covers 1000 with nothing in hand.
    const std::pair<Price, bool> prices[] = {{{}, true},
                                             {{{"soft", 5}}, true},
                                             {{{"soft", 6}}, false},
                                             {{{"soft", 3}, {"soft", 3}}, false},
                                             {{{"soft", 1}, {"unknown", 1}}, false},
                                             {{{"credit", 1000}}, true}};
    for (const auto& [price, isAffordable] : prices)
        EXPECT_EQ(Me.Money().CanSpend(price), isAffordable) << &price - &prices[0].first;

    // The data sells 100 soft for 10 hard, that is 10 soft for 1 hard. The cost is rounded up, so
    // 15 soft cost 2, and it is at least 1 even when nothing is wanted.
    for (const auto& [wanted, cost] : {std::pair(0, 1), {1, 1}, {10, 1}, {15, 2}})
        EXPECT_EQ(Me.Money().TryGetExchangeFor("soft", wanted), (RewardMoney{"hard", cost}));
    // No currency is exchanged into hard money in the data.
    EXPECT_FALSE(Me.Money().TryGetExchangeFor("hard", 1));
}

TEST_F(UserPartsTest, LocalChecksStopWhatCannotSucceed)
{
    // The player owns just enough to meet the refusals below: 100 soft is too little for a bike at
    // 600, while the first bike, the cheap garage and the wave stunt are owned and cannot be
    // bought twice. The regeneration time is this very second, which still holds a refresh back.
    SetMoney("soft", 100);
    Apply(R"("bikes":{"availableBikes":[{"id":1}]},"garages":{"availableGarages":[{"code":"cheap"}]},
             "stunts":{"availableStunts":[{"code":"wave"}]},"fastTrackMissions":{"regenerationTime":)" +
          Time(0) + "}");
    IUserCustomization& looks = Me.UserCustomization();
    // Besides missing money and things owned already, the rows cover unknown ids and codes, things
    // without a price, a colour that does not belong to the bike, looks that are not owned, a
    // negative reward index, a button out of range and a jump area that does not exist.
    const RpcCall calls[] = {Me.Money().ExchangeAmount("hard", "soft", 10),
                             Me.Bikes().BuyBike(1),
                             Me.Bikes().BuyBike(2),
                             Me.Bikes().BuyBike(99),
                             Me.Garages().BuyGarage("cheap", 1),
                             Me.Garages().BuyGarage("dear", 99),
                             looks.BuyBikeCustomizationColor(1, 1),
                             looks.BuyBikeCustomizationColor(1, 3),
                             looks.SetBikeCustomizationColor(1, 1, 2),
                             looks.SetBikeCustomizationFlag(1, 2),
                             looks.UserNitroCustomization().BuyNitroCustomization(1),
                             looks.UserNitroCustomization().SetNitroCustomization(1, 4),
                             Me.Nitro().UpgradeNitroLevel(2),
                             Me.DailyTasks().ReportDailyTask(1, 1),
                             Me.DailyTasks().SkipDailyTask(1),
                             Me.DailyTasks().TakeDailyReward(0),
                             Me.DailyTasks().TakeDailyReward(-1),
                             Me.Stunts().BuyStunt("wave"),
                             Me.Stunts().BuyStunt("prize"),
                             Me.Stunts().EquipStunt(3, "wave"),
                             Me.Stunts().EquipStunt(0, "prize"),
                             Me.StuntChecks().CompleteCheck("?"),
                             Me.JumpChecks().CompleteArea("steps", 1),
                             Me.FastTrackMissions().FinishMission("alleys", 1),
                             Me.FastTrackMissions().RefreshMissions()};
    // No answer is given before this check, so a call that got through to the link would still be
    // open and fail it.
    for (const RpcCall& call : calls)
        EXPECT_TRUE(IsStopped(call)) << "call " << &call - calls;

    using enum UpgradeBikeSlotError;
    // The price of 100 soft may use up the money to the last coin.
    EXPECT_EQ(Me.Bikes().GetUpgradeBikeSlotError(1, "engine"), Available);
    // The player does not own bike 2, and this is told as an internal error and not as a missing
    // upgrade.
    EXPECT_EQ(Me.Bikes().GetUpgradeBikeSlotError(2, "engine"), Internal);
    // The next level exists but has no price, unlike the horn below, which has no next level and
    // so counts as being at its maximum.
    EXPECT_EQ(Me.Bikes().GetUpgradeBikeSlotError(1, "nitro"), Internal);
    EXPECT_EQ(Me.Bikes().GetUpgradeBikeSlotError(1, "horn"), Maximum);
    // The price is 1 like, and the player has none.
    EXPECT_EQ(Me.Bikes().GetUpgradeBikeSlotError(1, "brakes"), NotAffordable);
}

// clang-format off
TEST_F(UserPartsTest, EachActionSendsItsCallAndReportsItsAnalytics)
{
    // Grants what the local checks ask for, so that each action below is really sent: money,
    // bikes, a colour, a flag, a task, daily points, a stunt, a fast track mission and a bike
    // delivery.
    Apply(R"("money":{"money":[{"code":"soft","amount":999},{"code":"hard","amount":99}]},
             "bikes":{"equippedBikeId":1,"availableBikes":[{"id":1},{"id":2}]},
             "customization":{"bikes":[{"id":1,"colors":[{"id":7}],"slotsColors":{}}],"flags":[{"id":3}]},
             "dailyTasks":{"dailyProgress":{"dailyPoints":10},"tasksProgress":[{"contentId":1,"targetCount":4}]},
             "stunts":{"availableStunts":[{"code":"prize"}]},"fastTrackMissions":{"missions":[{"code":"alleys"}]},
             "bikeDeliveryMissions":{"missionCode":"dealer"})");
    IUserCustomization& looks = Me.UserCustomization();
    // The rows are evaluated from top to bottom, as a braced list guarantees, and all calls are
    // made before the first is answered. They wait in the link in the order of the table, so a new
    // row may stand anywhere, but it must send exactly one call.
    const struct
    {
        // Made while the table is built, with the state applied above. An action that depends on
        // the answer to an earlier row would not find it here.
        RpcCall Call;
        // The full text that is sent, and the event name with the item of the first money change.
        // An action without analytics leaves the second one empty.
        std::string Sent, Reported;
    } actions[] = {
        {Me.Money().ExchangeAmount("hard", "soft", 5), R"(money_exchange {"sourceMoneyCode":"hard","targetMoneyCode":"soft","targetAmount":5})", "bank_exchange sell_hard_buy_soft"},
        {Me.Bikes().BuyBike(3, {"own", "item"}), R"(bike_buy {"bikeId":3,"force":false})", "own item"},
        {Me.Bikes().EquipBike(2), R"(bike_equip {"bikeId":2})"},
        {Me.Bikes().UpgradeBikeSlot(1, "engine"), R"(bike_upgrade {"bikeId":1,"slotCode":"engine"})", "bike_upgrade 1_engine_2"},
        {Me.Garages().BuyGarage("cheap", 1, {"own", "item"}), R"(garage_buy {"garageCode":"cheap","garagePriceSetId":1})", "own item"},
        {Me.Nitro().SetNitroAmount(2, 9), R"(nitro_set_amount {"bikeId":2,"nitroAmount":9})"},
        {Me.Nitro().UpgradeNitroLevel(2), R"(nitro_upgrade_level {"bikeId":2})"},
        {looks.BuyBikeCustomizationColor(1, 2), R"(custom_color_buy {"bikeId":1,"colorId":2})", "motopaint_purchase moto_1/paint_2"},
        {looks.SetBikeCustomizationColor(1, 3, 7), R"(custom_color_set {"bikeId":1,"colorId":7,"slot":3})", "custom_color_set BikeId[1] BikeSlotId[3] ColorId[7]"},
        {looks.BuyBikeCustomizationFlag(2), R"(custom_flag_buy {"flagId":2})", "motoflag_purchase 2"},
        {looks.SetBikeCustomizationFlag(1, 3), R"(custom_flag_set {"bikeId":1,"flagId":3})", "custom_flag_set BikeId[1] FlagId[3]"},
        {looks.DisableBikeCustomizationFlag(1), R"(custom_flag_set {"bikeId":1})", "custom_flag_set BikeId[1] FlagId[null]"},
        {looks.UserNitroCustomization().BuyNitroCustomization(4), R"(nitro_buy_customization {"nitroCustomId":4})"},
        {looks.UserNitroCustomization().SetNitroCustomization(2, 3), R"(nitro_set_customization {"bikeId":2,"nitroCustomId":3})"},
        {Me.Tutorial().ReportHardProgress("ride", 2), R"(tutorial_progress {"step":"ride","progress":2})"},
        {Me.Tutorial().ReportSoftComplete("hint"), R"(tutorial_complete {"step":"hint"})"},
        {Me.Collectables().TakeCollectable("a", {"own", "item"}), R"(collectable_take {"collectableCode":"a"})", "own item"},
        {Me.Collectables().RepeatableCollectables().Collect(4, "coin"), R"(collectable_repeatable_take {"id":4,"code":"coin"})", "reward bonus_coin"},
        {Me.Settings().UpdateCompletedMissionsAmount(), R"(settings_update {"settings":[{"key":"completedMissionsAmount","value":"1"}]})"},
        {Me.Settings().AddSentAnalyticsTutorialStep("a", 1, "b"), R"(settings_update {"settings":[{"key":"sentAnalyticsTutorialSteps","value":"{\"steps\":[{\"step\":\"a\",\"index\":1,\"result\":\"b\"}]}"}]})"},
        {Me.ProfileSettings().NickChange("Zed"), R"(nick_change {"nick":"Zed"})"},
        {Me.ProfileSettings().GenderChange("female"), R"(gender_change {"gender":"female"})"},
        {Me.Social().CreateSocialLink("GameCenter", AuthToken{"u", 7, "s", "t", "p", "b"}, true), R"(createSocialLink {"authCode":"GameCenter","authToken":{"publicKeyUrl":"u","timestamp":7,"signature":"s","salt":"t","playerID":"p","bundleID":"b"},"silently":true})", "social_connect GameCenter"},
        {Me.Social().RemoveSocialLink("n", "t"), R"(removeSocialLink {"authCode":"n","authToken":"t","silently":false})"},
        {Me.Social().RebindSocialLink("n", "t"), R"(rebindSocialLink {"authCode":"n","authToken":"t","silently":false})"},
        {Me.Social().RestoreSocialLink("n", "t"), R"(restoreSocialLink {"authCode":"n","authToken":"t","silently":false})"},
        {Me.Notifications().UpdateBatch(true, {{2, false}}, 5, 6), R"(updateBatch {"isAllowed":true,"allowanceMap":[{"contentId":2,"isAllowed":false}],"from":5,"to":6})"},
        {Me.DailyTasks().GenerateDailyTasks(), "daily_generate_tasks {}"},
        {Me.DailyTasks().ReportDailyTask(1, 2), R"(daily_report_task {"contentId":1,"increment":2})"},
        {Me.DailyTasks().SkipDailyTask(1), R"(daily_skip_task {"contentId":1})"},
        {Me.DailyTasks().TakeDailyReward(0), "daily_take_reward {}", "dailyquest_reward 0"},
        {Me.DistrictGoals().SetGoalProgress(1, 2, true, 3, 4), R"(district_set_goal_progress {"districtId":1,"goalId":2,"completed":true,"x":3,"y":4})"},
        {Me.DistrictGoals().GetGoalReward(3, std::nullopt), R"(district_get_goal_reward {"districtId":3,"rewardId":null})", "maptargets_reward 3/"},
        {Me.Stunts().BuyStunt("wave"), R"(buyStunt {"stuntCode":"wave"})", "stunt_purchase wave"},
        {Me.Stunts().EquipStunt(2, "prize"), R"(equipStunt {"buttonCode":2,"stuntCode":"prize"})"},
        {Me.StuntChecks().CompleteCheck("square"), R"(stunt_check_sequence_complete {"stuntCheckCode":"square"})", "stunt_check square/0"},
        {Me.StuntMissions().AddStuntMissions({}), R"(addStuntMissions {"availableMissions":[]})"},
        {Me.StuntMissions().StartStuntMission("a"), R"(startStuntMission {"missionId":"a"})"},
        {Me.StuntMissions().CompleteStuntMission(5), R"(completeStuntMission {"points":5})"},
        {Me.StuntMissions().CancelStuntMission(), "cancelStuntMission {}"},
        {Me.SpeedChecks().TakeSpeedCheck("avenue", 61, {"own", "item"}), R"(speed_check_take {"speedCheckCode":"avenue","speedCheckSpeed":61})", "own item"},
        {Me.JumpChecks().CompleteArea("steps", 0), R"(jump_check_area_complete {"jumpCheckCode":"steps","jumpAreaOrder":0})", "jump_check steps/0"},
        {Me.Missions().RemoveDeliveryActiveMission("a"), R"(delivery_mission_remove {"missionId":"a"})"},
        {Me.Missions().RewardMission(1, 2, 3, {"own", "item"}), R"(mission_complete {"missionReward":1,"mechanismId":2,"mechanismProgress":3})", "own item"},
        {Me.FollowMissions().RemoveAvailableMission("a"), R"(follow_mission_remove {"missionId":"a"})"},
        {Me.FollowMissions().AddReward(5, {"own", "item"}), R"(follow_mission_add_reward {"reward":5})", "own item"},
        {Me.FastTrackMissions().FinishMission("alleys", 1), R"(fast_track_mission_finish {"missionCode":"alleys","pointsReachedCount":1})"},
        {Me.FastTrackMissions().RefreshMissions(), "fast_track_mission_refresh {}"},
        {Me.BikeDeliveryMissions().TryStartMission(), "bike_delivery_mission_start {}"},
        {Me.BikeDeliveryMissions().TryFinishMission(false, 2), R"(bike_delivery_mission_finish {"isVictory":false,"checkpointsCount":2})", "bike_delivery victory"},
        {Me.BikeDeliveryMissions().ForceRegenerateMission(), "bike_delivery_mission_regenerate {}"},
        {Me.Campaign().CompleteMission("m1", {{5, "soft"}}, false, {"own", "item"}), R"(campaign_mission_complete {"mission_code":"m1","reward":[{"moneyAmount":5,"moneyCode":"soft"}],"double":false})", "own item"},
    };
    std::string reported;
    std::ignore = Front.OnAfterApplyDiff().Subscribe([&](const RpcAnalyticsData& data) {
        // An empty record overwrites the text of the row before. It has to be recognised first,
        // because it may have no money change to read an item from.
        reported = data.IsEmpty() ? "" : data.EventName + " " + data.MoneyChangeDecomposition->at(0).ItemId;
    });
    for (const auto& action : actions)
    {
        // The reply has no diff, yet the signal after applying is still raised, and the next line
        // relies on that.
        ASSERT_EQ(Link.Answer(R"({"customData":{"status":true}})"), action.Sent);
        EXPECT_EQ(reported, action.Reported);
        EXPECT_TRUE(action.Call.Result().Succeeded()) << action.Sent;
    }
}
// clang-format on

TEST_F(UserPartsTest, NitroFollowsItsLevel)
{
    // Taken before the diff, and read again after it: the model is updated in place and not
    // exchanged for another.
    const std::shared_ptr<NitroModel> nitro = Me.Nitro().FindNitroModel(2);
    EXPECT_EQ(nitro->NitroCurrentMaxAmount(), 100);
    // The base of 100 and the 50 that the second level adds.
    EXPECT_EQ(nitro->NextNitroCurrentMaxAmount(), 150);
    // The entry for a bike that is not in the data must not keep the next entry from being
    // applied.
    Apply(R"("nitro":{"nitroAmounts":[{"bikeId":99},{"bikeId":2,"amount":30,"levelNumber":2}]})");
    EXPECT_EQ(nitro->Amount().Value(), 30);
    // The base of 110 percent and the 10 of the second level make 120 percent.
    EXPECT_FLOAT_EQ(nitro->NitroMaxSpeedRatio(), 1.2f);
    // Beyond the last level there is nothing to add, so the next maximum is the total one.
    EXPECT_EQ(nitro->NextNitroCurrentMaxAmount(), nitro->NitroTotalMaxAmount());
    EXPECT_TRUE(Me.Nitro().IsMaxLevelReached(2));

    // The least activation of 10 ms holds 2.5 periods of 4 ms, and 14 ms hold 3.5. A half goes to
    // the even neighbour, so the results are 2 and 4, where ordinary rounding would give 3 for the
    // first.
    EXPECT_EQ(nitro->NitroStartAmount(), 2);
    const auto longer = ContentWith(
        R"({"nitroSettings": {"NitroConsumptionAmount": 1, "NitroConsumptionPeriodMs": 4, "NitroMinActivationMs": 14}})");
    EXPECT_EQ(NitroModel(*longer, 1).NitroStartAmount(), 4);
}

TEST_F(UserPartsTest, AdvertsKeepToCooldownAndLimit)
{
    IUserVideoAdsController& adverts = Me.VideoAdsController();
    // The cooldown is 60 s: 59 are too few and 60 are enough. The row between has used up the
    // daily limit of 100 soft, which stops an advert regardless of the time.
    const std::pair<std::string, AdvertState> cases[] = {{R"("adSeenTime":)" + Time(-59), AdvertState::Unavailable},
                                                         {R"("adSoftCurrencyReward":100)", AdvertState::Unavailable},
                                                         {R"("adSeenTime":)" + Time(-60), AdvertState::Ready}};
    const Counter shown(adverts.AdvertShown());
    for (const auto& [counts, state] : cases)
    {
        Apply(R"("videoAds":{)" + counts + "}");
        EXPECT_EQ(adverts.GetAdvertState(), state);
        // An advert that may not be shown still gives its answer, false, so that a caller is never
        // left waiting.
        EXPECT_EQ(Counter(adverts.ShowMissionAdvert("soft", 15, "delivery").When(state == AdvertState::Ready)).Count,
                  1);
    }
    // The multiplier of 1.5 adds 7.5 to a reward of 15, and that is promised as 8. The rows that
    // were stopped have promised nothing.
    EXPECT_THAT(Promised, ElementsAre(8));
    EXPECT_EQ(shown.Count, 1);
    // The result is dropped on purpose: the advert must be shown and counted without a subscriber.
    adverts.ShowMissionAdvert("soft", 15, "delivery");
    EXPECT_EQ(shown.Count, 2) << "it counts though nobody waits for its end any more";
}

TEST_F(UserPartsTest, YesterdaysAdvertSumsAreResetAtTheStartAndAfterMidnight)
{
    // A check time a whole day back lies before today's midnight at any hour, so the refresh is
    // due as soon as the watch starts.
    Apply(R"("videoAds":{"adCheckTime":)" + Time(-SecondsPerDay) + "}");
    Disposable watch = Me.VideoAdsController().StartWatchingForRefresh();
    // The answer moves the check time to now. Without it the sums would still count as
    // yesterday's.
    EXPECT_EQ(Link.Answer(R"({"diff":{"videoAds":{"adCheckTime":)" + Time(0) + "}}}"), "video_ad_refresh {}");

    // Moves the server clock and the loop together, in a single long frame. Either one alone would
    // leave the watch with a timer and a date that disagree.
    const auto sleep = [&](int seconds) {
        ServerTime.Now += seconds;
        Loop::RunFrame(static_cast<float>(seconds), FrameSeconds);
    };
    // This sleep has to stop short of the next refresh, and the following one has to carry the
    // clock past it, with one second more than the safe wait.
    sleep(16 * 60 * 60);
    EXPECT_TRUE(Link.Calls.empty());
    sleep(UserVideoAdsController::SafeAwaitingTimeSec + 1);
    EXPECT_EQ(Link.Answer(), "video_ad_refresh {}");
    watch.Dispose();
    // Two more days would bring at least one midnight, so silence shows that the watch has ended.
    sleep(2 * SecondsPerDay);
    EXPECT_TRUE(Link.Calls.empty());
}

TEST_F(UserPartsTest, OnlyAnAcceptedTakeIsCollected)
{
    const Counter unique(Me.Collectables().Collected());
    const Counter repeatable(Me.Collectables().RepeatableCollectables().Collected());
    // The first reply refuses and the second accepts. Both takes are made again each time, and a
    // single signal from each shows that the refusal raised none.
    for (const char* reply : {R"({"error":"NO"})", "{}"})
    {
        Me.Collectables().TakeCollectable("a");
        Me.Collectables().RepeatableCollectables().Collect(1, "coin");
        Link.Answer(reply);
        Link.Answer(reply);
    }
    EXPECT_EQ(unique.Count, 1);
    EXPECT_EQ(repeatable.Count, 1);

    // The unknown code is not counted as taken, which leaves one badge out of the two in the town.
    Apply(R"("collectables":{"availableCollectables":[{"code":"a"},{"code":"unknown"}]})");
    const auto [taken, total] = Me.Collectables().GetProgress("badge", "town");
    EXPECT_EQ(std::pair(taken, total), std::pair(1, 2));
    EXPECT_TRUE(IsStopped(Me.Collectables().TakeCollectable("a")));
    // Unlike most stopped calls, a second take of the same thing is also logged as an error.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Unable to take collectable with code a")));
}

TEST_F(UserPartsTest, VisitedRoomsComeFromTheServerOnceAndKeepToTheLimit)
{
    IUserSettings& settings = Me.Settings();
    // The value of a setting is a text that holds JSON of its own, hence the escaped quotes.
    Apply(R"("settings":[{"key":"lastVisitedRooms","value":"{\"rooms\":[{\"roomName\":\"A\"},{\"roomName\":\"B\"}]}"},
                         {"key":"completedMissionsAmount","value":"4"}])");
    // New rooms go to the end and the oldest is dropped at the limit of 3: A B becomes A B C, then
    // B C D. B is in the list already, so it is not added twice and keeps its place.
    for (const char* room : {"C", "D", "B"})
        settings.AddRoomToVisited(room, "");
    // The rooms were taken from the server once, so this later value does not touch them. The
    // amount cannot be read as a number, and the old 4 stays.
    Apply(R"("settings":[{"key":"lastVisitedRooms","value":""},{"key":"completedMissionsAmount","value":"many"}])");
    const auto room = [](const char* name) { return Field(&ShortRoomInfo::roomName, name); };
    EXPECT_THAT(settings.GetLastVisitedRooms(), ElementsAre(room("B"), room("C"), room("D")));
    EXPECT_EQ(settings.CompletedMissionsAmount().Value(), 4);

    // The argument lists the rooms that exist. The name matches regardless of case, so c keeps C.
    // D is there only with another second value, and B is not there at all, so both are removed.
    settings.RemoveMissingVisitedRooms({{"c", ""}, {"D", "ko"}});
    EXPECT_THAT(settings.GetLastVisitedRooms(), ElementsAre(room("C")));
}

TEST_F(UserPartsTest, SkipPricesShrinkWithProgressWithoutARoundingError)
{
    // The full price is 10 for an easy task and 100 for a hard one, times the share still to do. 3
    // of 4 left cost 7.5, rounded up to 8. 3 of 10 left must cost exactly 30: in floating point 1
    // - 0.7 is slightly more than 0.3, and rounding that up would give 31. A finished task, one
    // without a target and one not in the data cost the least price, 1.
    const std::array<int, 4> cases[] = {{1, 0, 4, 10}, {1, 1, 4, 8},   {1, 4, 4, 1}, {1, 0, 0, 1},
                                        {2, 2, 5, 60}, {2, 7, 10, 30}, {99, 0, 4, 1}};
    for (const auto& [id, count, target, price] : cases)
    {
        SetTask(id, count, target);
        EXPECT_EQ(Me.DailyTasks().Tasks().At(id)->SkipPrice(), (RewardMoney{"hard", price}))
            << count << " of " << target;
    }
}

TEST_F(UserPartsTest, ADailyTaskIsAnnouncedWhenItReachesItsTargetExceptAtTheLoad)
{
    const Counter completed(Me.DailyTasks().TasksCompleted());
    // Complete from its first appearance, which is the load, so it is not announced. The next line
    // replaces the list and this task with it.
    SetTask(2, 5, 5);
    SetTask(1, 3, 4);
    EXPECT_FALSE(Me.DailyTasks().HasNotifications().Value());
    SetTask(1, 4, 4);
    // The same state again is not a new completion.
    SetTask(1, 4, 4);
    EXPECT_EQ(completed.Count, 1);
    EXPECT_TRUE(Me.DailyTasks().HasNotifications().Value());

    // The data lists the tiers out of order, and they must come sorted as 10, 25 and 50 points.
    // The first is taken, 30 points are enough for the second, and the third is still out of
    // reach.
    Apply(R"("dailyTasks":{"dailyProgress":{"nextRewardIndex":1,"dailyPoints":30}})");
    const std::vector<DailyProgressItem>& tiers = Me.DailyTasks().ProgressItems();
    EXPECT_EQ(tiers[0].State(), RewardState::RewardTaken);
    EXPECT_EQ(tiers[1].State(), RewardState::CanTakeReward);
    EXPECT_EQ(tiers[2].State(), RewardState::CantTakeReward);
    // Counted from the tier before: 30 - 10 points out of 25 - 10. The ratio is not cut at 1.
    EXPECT_FLOAT_EQ(tiers[1].Ratio(), 20.0f / 15);
}

TEST_F(UserPartsTest, AFailedReportTakesItsPredictionBack)
{
    SetTask(1, 1, 4);
    const std::shared_ptr<DailyTask> task = Me.DailyTasks().Tasks().At(1);
    // The prediction goes to 6 of 4 before any answer. The task then counts as done, which is why
    // the next report is stopped.
    Me.DailyTasks().ReportDailyTask(1, 5);
    EXPECT_TRUE(IsStopped(Me.DailyTasks().ReportDailyTask(1, 1)));
    // The failure takes back the whole increment of 5 and leaves the count the server knows.
    Link.Answer(std::nullopt);
    EXPECT_EQ(task->PredictCurrentCount(), 1);

    // A diff in between has taken it back already.
    EXPECT_FALSE(IsStopped(Me.DailyTasks().ReportDailyTask(1, 1)));
    // The diff sets the count to 2 and ends the prediction. The failure that follows must not
    // subtract once more, which would give 1.
    SetTask(1, 2, 4);
    Link.Answer(std::nullopt);
    EXPECT_EQ(task->PredictCurrentCount(), 2);
}

TEST_F(UserPartsTest, ADistrictsPercentageSumsItsGoals)
{
    // 20 percent are held back by the data, and the four goals share the other 80. A goal at half
    // its target gives 10. The goal of buying a bike gives nothing for a partial x and needs to be
    // completed. One goal is not limited to its own 20, so x of 1000 against 2 runs up to the
    // limit of the sum, 100.
    const std::pair<std::string, int> cases[] = {
        {R"({"id":4,"x":1})", 0},
        {R"({"id":1,"completed":true})", 20},
        {R"({"id":1,"x":2},{"id":2,"x":2},{"id":3,"x":1})", 50},
        {R"({"id":1,"x":2},{"id":2,"x":2},{"id":3,"x":2})", 60},
        {R"({"id":1,"x":2},{"id":2,"x":2},{"id":3,"x":2},{"id":4,"completed":true})", 80},
        {R"({"id":1,"x":1000})", 100}};
    for (const auto& [goals, percent] : cases)
    {
        Apply(R"("districts":{"progress":[{"id":1,"goals":[)" + goals + "]}]}");
        EXPECT_EQ(Me.DistrictGoals().GetPercentCompletedGoalsInDistrict(1), percent) << goals;
        // The first reward of the district stands at 20 percent.
        EXPECT_EQ(Me.DistrictGoals().CanTakeRewardInDistrict(1), percent >= 20);
    }
}

TEST_F(UserPartsTest, AStuntCheckAimsAtItsNextSequence)
{
    const auto& check = *Me.StuntChecks().StuntChecks()[0];
    // The data lists order 20 first, so the next sequence is chosen by order and not by place.
    EXPECT_THAT(check.TargetStunts(), ElementsAre("wave"));
    // The number is the order of the last sequence passed. -1 and 15 match no sequence, and both
    // count as none passed.
    for (const auto& [order, progress] : {std::pair(-1, "0/2"), {10, "1/2"}, {15, "0/2"}, {20, "1/2"}})
    {
        Apply(R"("stuntChecks":{"inProgressStuntChecks":[)" + Records::ToText(StuntCheckDTO{"square", order}) + "]}");
        EXPECT_EQ(check.ProgressFormat(), progress);
        // Whether the check is complete has to be asked here: the progress text is the same for 10
        // and for 20.
        EXPECT_EQ(check.IsCompleted(), order == 20);
    }
}

TEST_F(UserPartsTest, AStuntMissionExpiresToTheSecondAndItsZoneCanBeUsedAgain)
{
    // Brings the same mission id with a new generation time, as when a zone is used for another
    // mission.
    const auto generate = [&] {
        Apply(
            R"("stuntMissions":{"availableMissions":[{"missionId":"zone","state":"STATE_AVAILABLE"}],"lastGenerationTime":)" +
            Time(0) + "}");
        return Me.StuntMissions().AllMissions().At("zone");
    };
    const auto mission = generate();
    // A mission lives for 300 s, so one second is left.
    ServerTime.Now += 299;
    EXPECT_EQ(mission->TimeLeft(), 1);
    EXPECT_EQ(mission->State(), StuntMissionState::STATE_AVAILABLE);

    const Counter expired(mission->Expired());
    // The signal comes from the frames that run, while the state is worked out from the server
    // clock. That clock has not moved here, and the line after the next moves it by the missing
    // second.
    RunSeconds(2.1f);
    EXPECT_EQ(expired.Count, 1);
    ServerTime.Now += 1;
    EXPECT_EQ(mission->State(), StuntMissionState::STATE_EXPIRED);
    // The list has a mission of this id already, but the new generation time must give it a full
    // life again instead of the expired one.
    EXPECT_EQ(generate()->TimeLeft(), 300);
}

TEST_F(UserPartsTest, AStuntMissionWhoseStartIsAnsweredTooLateCanStillBeStarted)
{
    const auto missionIn = [&](const char* state) {
        // The generation time is the current one, so the mission cannot expire in the course of
        // the test.
        const StuntMissionDiff section{ServerTime.Now, std::vector{StuntMissionDTO{"zone", state}}};
        return "\"stuntMissions\":" + Records::ToText(section);
    };
    UserStuntMissions& missions = Me.StuntMissions();
    Apply(missionIn("STATE_AVAILABLE"));
    const auto mission = missions.AllMissions().At("zone");
    missions.StartStuntMission("zone");
    // Sent while the first start has no answer yet, so two calls are waiting in the link.
    const RpcCall secondTry = missions.StartStuntMission("zone");
    Link.Answer(std::nullopt);
    // The server did start the mission, but this reply to the first call comes after it was given
    // up as failed, and the mission stays available here.
    Link.LateReplies.Execute("{\"diff\":{" + missionIn("STATE_INPROGRESS") + "}}");
    EXPECT_EQ(mission->State(), StuntMissionState::STATE_AVAILABLE);

    // This refusal says that the mission is started already, which is what the caller wanted. It
    // is turned into a success, and the state follows even though no diff came with it.
    Link.Answer(R"({"error":"ERR_ALREADY_DONE"})");
    EXPECT_TRUE(secondTry.Result().Succeeded());
    EXPECT_EQ(mission->State(), StuntMissionState::STATE_INPROGRESS);
}

TEST_F(UserPartsTest, ASpeedLadderMustBeBeatenStepByStep)
{
    IUserSpeedChecks& checks = Me.SpeedChecks();
    EXPECT_TRUE(checks.CanTakeSpeedCheck("avenue", 61));
    // The speed has to be higher than the threshold of 60, not just equal to it.
    EXPECT_FALSE(checks.CanTakeSpeedCheck("avenue", 60));
    const Counter completed(checks.Completed());
    // The index is the last step passed, and speed and reward belong to the next one. On the last
    // step they stay at 100 and 2. An index beyond the ladder shows the first step again, 60 and
    // 10.
    for (const auto& [index, speed, reward] : {std::tuple(0, 80, 20), {1, 100, 2}, {2, 100, 2}, {7, 60, 10}})
    {
        Apply(R"("speedChecks":{"availableSpeedChecks":[)" +
              Records::ToText(SpeedChecksDiff::SpeedCheck{"avenue", index}) + "]}");
        EXPECT_EQ(checks.GetSpeedCheckRequiredSpeed("avenue"), speed);
        EXPECT_EQ(checks.GetSpeedCheckReward("avenue").Amount, reward);
        // After the last step no speed is enough. The index 7 also counts as finished, although
        // the first step is shown for it.
        EXPECT_EQ(checks.CanTakeSpeedCheck("avenue", 500), index < 2);
    }
    EXPECT_EQ(completed.Count, 2);
    EXPECT_EQ(checks.GetSpeedCheckBestSpeed("avenue"), 60);
}

TEST_F(UserPartsTest, ARemovedDeliveryIsNoLongerActive)
{
    Me.Missions().ActiveMission().SetValue({.Id = "a"});
    // Both replies bring the same empty list. Whether the active mission is cleared depends only
    // on the id that was asked to be removed: b leaves a in place, and a leaves an empty id.
    for (const auto& [removed, left] : {std::pair("b", "a"), {"a", ""}})
    {
        Me.Missions().RemoveDeliveryActiveMission(removed);
        Link.Answer(R"({"diff":{"deliveryMission":{"generatedMissions":[]}}})");
        EXPECT_EQ(Me.Missions().ActiveMission().Value().Id, left);
    }
}

TEST_F(UserPartsTest, TheNextFollowMissionIsSetByTheServersClock)
{
    const RpcCall add = Me.FollowMissions().AddAvailableMission({.Id = "a"});
    // The add is refused, but the next generation time is sent nevertheless, so the following
    // answer belongs to that call.
    Link.Answer(R"({"error":"NO"})");
    const std::string setTime = Link.Answer();
    // The sent text is the name of the call, a space and the JSON, so it is cut at the first
    // space.
    const int64_t time = Json::Parse(setTime.substr(setTime.find(' ')))["nextGenerationTime"].AsInteger();
    // The cooldown is drawn between 60 and 120 s, which allows a range and not one value.
    EXPECT_THAT(time - ServerTime.Now, testing::AllOf(testing::Ge(60), testing::Le(120)));
    // The refusal of the add remains its result, even though the second call went well.
    EXPECT_FALSE(add.Result().Succeeded());
}

TEST_F(UserPartsTest, ABikeDeliveryRegeneratesAfterCooldownAndExpiryAndCanBeHeldBack)
{
    IUserBikeDeliveryMissions& delivery = Me.BikeDeliveryMissions();
    const int64_t now = ServerTime.Now;
    // The two times are the end of the cooldown and the expiry of the offer. With the flag set
    // only the cooldown counts; without it an offer must also have expired, so 9 s are left in the
    // second row. -1 means that nothing has to be waited for.
    const std::pair<BikeDeliveryMissionsDiff, int> cases[] = {{{"a", true, now + 5, now + 9}, 5},
                                                              {{"a", false, now - 5, now + 9}, 9},
                                                              {{"a", true, now - 5, now + 9}, -1},
                                                              {{"a", false, now - 5, now - 2}, -1}};
    for (const auto& [offer, secondsLeft] : cases)
    {
        // Applied directly to the part and not through a reply, since the rows are written as
        // typed diffs.
        delivery.ApplyDiff(delivery.MapDiff(offer));
        EXPECT_EQ(delivery.GetRegenerationTimeLeft(), secondsLeft);
        // With 0 seconds or more left the call must be stopped here; otherwise it goes to the
        // link.
        EXPECT_EQ(IsStopped(delivery.TryRegenerateMission()), secondsLeft >= 0);
    }

    // From here the part shows the state that was passed in. Diffs are held back, and no call to
    // regenerate may go out.
    delivery.BlockServerSend(delivery.GetState());
    Apply(R"("bikeDeliveryMissions":{"missionCode":"b"})");
    Apply(R"("bikeDeliveryMissions":{"missionCode":"c"})");
    EXPECT_EQ(Await(delivery.TryRegenerateMission()).Outcome, RpcOutcome::NotAllowed);
    EXPECT_EQ(delivery.MissionCode().Value(), "a");
    // Only the last of the held diffs shows: a gives way to c without another diff.
    delivery.UnblockServerSend();
    EXPECT_EQ(delivery.MissionCode().Value(), "c");
}

TEST_F(UserPartsTest, CampaignMissionsAreMatchedByTheirWholeCode)
{
    // The codes stand in one text, separated by a comma, a semicolon or a space. A plain search
    // would find m1 in m10 and m2 in xm2, so the whole code has to match, and an empty code
    // matches nothing. The second chain has no missions field, which reads as none completed.
    Apply(R"("campaign":{"chains":[{"chainId":3,"missions":"m10,xm2;m3 m30"},{"chainId":4}]})");
    for (const auto& [code, isCompleted] :
         {std::pair("m10", true), {"m1", false}, {"m2", false}, {"m3", true}, {"m30", true}, {"", false}})
        EXPECT_EQ(Me.Campaign().IsMissionCompleted(3, code), isCompleted) << code;
    EXPECT_FALSE(Me.Campaign().IsMissionCompleted(4, "m10"));
}
