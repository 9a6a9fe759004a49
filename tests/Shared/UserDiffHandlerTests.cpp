/*
 * Checks what becomes of a server reply: how the diff in it reaches the player's parts, and what
 * the caller of the RPC learns. The fixture's link holds the calls back; answering one returns the
 * text that was sent and passes the given reply on, where an absent reply stands for a failed
 * request. Replies can also come late or as notifications, outside any waiting call. The later
 * tests cover the helpers built on top: asking again, settling, waiting for an advert's
 * validation, typed values and the validity of the loaded state.
 */
#include "Shared/PartsTest.h"
#include "Shared/User/AskUntilAnswered.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Parts/UserBank.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserGarages.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/Settle.h"

using namespace Game;
using namespace Testing;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
using UserDiffHandlerTest = PartsTest;

// A bare section without outer braces, so that it can be joined to others with a comma.
constexpr const char* TenSoft = R"("money":{"money":[{"code":"soft","amount":10}]})";

// Takes the sections as raw JSON members, already separated by commas.
std::string Reply(const std::string& sections)
{
    return "{\"diff\":{" + sections + "}}";
}
}

TEST_F(UserDiffHandlerTest, EveryViewOfACallTellsTheSameOutcome)
{
    // The successful reply has to stay last: it equips bike 2, and from then on the same call is
    // stopped before it is sent. An empty error text counts as no error, while a real one keeps
    // the diff beside it from being applied.
    const struct
    {
        std::optional<std::string> Reply;
        RpcOutcome Outcome;
        std::vector<ClientErrorType> Errors;
    } cases[] = {
        {std::nullopt, RpcOutcome::Failed},
        {"{\"diff\"", RpcOutcome::Failed, {ClientErrorType::NakamaRpcParseError}},
        {"[]", RpcOutcome::Failed, {ClientErrorType::NakamaRpcParseError}},
        {R"({"error":"NO","diff":{"bikes":{"equippedBikeId":2}}})",
         RpcOutcome::Refused,
         {ClientErrorType::NakamaRpcLogicError}},
        {R"({"error":"","diff":{"bikes":{"equippedBikeId":2}}})", RpcOutcome::Succeeded},
    };
    for (const auto& [reply, outcome, errors] : cases)
    {
        SCOPED_TRACE(reply.value_or("no reply"));
        const RpcCall call = Me.Bikes().EquipBike(2);
        const Counter completed(call.Completed());
        int equippedAtSuccess = 0;
        // Reads the state inside the callback, which shows that the diff is applied before success
        // is told.
        std::ignore = call.OnSuccess().Subscribe([&] { equippedAtSuccess = Me.Bikes().EquippedBikeId().Value(); });
        EXPECT_EQ(completed.Count, 0);

        EXPECT_EQ(Link.Answer(reply), R"(bike_equip {"bikeId":2})");
        const bool hasSucceeded = outcome == RpcOutcome::Succeeded;
        EXPECT_EQ(call.Result().Outcome, outcome);
        EXPECT_EQ(completed.Count, 1);
        // Subscribing after the end still yields the outcome once.
        EXPECT_EQ(Counter(call.Success().When(hasSucceeded)).Count, 1);
        EXPECT_EQ(equippedAtSuccess, hasSucceeded ? 2 : 0);
        EXPECT_EQ(Me.Bikes().EquippedBikeId().Value(), equippedAtSuccess);
        // Emptied for each case, so that an error is not counted again in the next one.
        EXPECT_EQ(std::exchange(Errors, {}), errors);
    }
    EXPECT_EQ(Me.Bikes().EquipBike(2).Result().Outcome, RpcOutcome::NotAllowed);
    EXPECT_TRUE(Link.Calls.empty());
}

TEST_F(UserDiffHandlerTest, ACallerWhoGoesAwayDoesNotCostThePlayerTheDiff)
{
    DisposableGroup window;
    Me.Bikes().EquipBike(2).AddTo(window);
    // Disposing the caller's handle drops only the caller's interest. The request stays in the
    // link, and its answer is applied as usual.
    window.Clear();
    Link.Answer(Reply(R"("bikes":{"equippedBikeId":2})"));
    EXPECT_EQ(Me.Bikes().EquippedBikeId().Value(), 2);
}

TEST_F(UserDiffHandlerTest, AppliesSectionsInThePartsOrderBetweenItsTwoSignals)
{
    std::vector<std::string> seen;
    std::ignore = Front.OnBeforeApplyDiff().Subscribe([&] { seen.push_back("before"); });
    std::ignore = Front.OnAfterApplyDiff().Subscribe(
        [&](const RpcAnalyticsData& data) { seen.push_back("after " + data.EventName); });
    std::ignore = Me.Money().Updated().Subscribe([&] { seen.push_back("money"); });
    std::ignore = Me.Bikes().Updated().Subscribe([&] { seen.push_back("bikes"); });
    std::ignore = Me.Garages().Updated().Subscribe([&] { seen.push_back("garages"); });

    // Forced, because the bike costs 600 soft and the test has given the player no money.
    Me.Bikes().BuyBike(2, {"bike_purchase", "2"}, /*force*/ true);
    // The reply names bikes before money, yet money is updated first. The empty bikes section
    // still counts as an update, and garages stay silent because they are not named.
    Link.Answer(Reply(std::string(R"("bikes":{},)") + TenSoft));
    EXPECT_THAT(seen, ElementsAre("before", "money", "bikes", "after bike_purchase"));
}

TEST_F(UserDiffHandlerTest, ABadSectionFailsTheCallButNotTheOtherParts)
{
    const RpcCall unreadable = Me.Bikes().EquipBike(2);
    // The slots cannot be read, so the whole bikes section is dropped together with its readable
    // equippedBikeId. The bank section beside it is applied all the same.
    Link.Answer(Reply(R"("bikes":{"equippedBikeId":2,"slots":7},"bank":{"isPayer":true})"));
    EXPECT_EQ(unreadable.Result().Outcome, RpcOutcome::Failed);
    EXPECT_THAT(Errors, ElementsAre(ClientErrorType::NakamaRpcParseError));
    EXPECT_EQ(Me.Bikes().EquippedBikeId().Value(), 0);
    EXPECT_TRUE(Me.Bank().IsPayer().Value());

    Apply(R"("customization":{"bikes":[{"id":1,"colors":[],"slotsColors":{}}]})");
    const RpcCall senseless = Me.Bikes().EquipBike(2);
    // This section parses but cannot be made into a state. The customization keeps what it had,
    // and the empty bank section is still applied, which sets isPayer back to false.
    Link.Answer(Reply(R"("customization":{"bikes":[{"id":2}]},"bank":{})"));
    EXPECT_EQ(senseless.Result().Outcome, RpcOutcome::Failed);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("customization")));
    EXPECT_TRUE(Me.UserCustomization().FindBike(1));
    EXPECT_FALSE(Me.Bank().IsPayer().Value());
}

TEST_F(UserDiffHandlerTest, StartsANewSessionWhenTheServersCountDoesNotMove)
{
    // Each row builds on the one before. The first count is new and a reply without a diff is not
    // judged; after that a repeated count or a diff without one means a new session, even when the
    // call was refused.
    const std::pair<const char*, bool> replies[] = {{R"({"diff":{"context":{"rpcId":1}}})", false},
                                                    {"{}", false},
                                                    {R"({"diff":{"context":{"rpcId":1}}})", true},
                                                    {R"({"diff":{}})", true},
                                                    {R"({"error":"NO","diff":{}})", true}};
    for (const auto& [reply, isNewSession] : replies)
    {
        const size_t linesBefore = LoggedLines().size();
        Me.Bikes().EquipBike(2);
        Link.Answer(reply);
        EXPECT_EQ(LoggedLines().size() > linesBefore, isNewSession) << reply;
    }
    EXPECT_THAT(LoggedLines().back(), HasSubstr("User session changed."));
}

TEST_F(UserDiffHandlerTest, ALateReplyBringsOnlyWhatNoLaterOneHasOvertaken)
{
    Me.Bikes().EquipBike(2);
    Link.Answer(Reply(std::string(R"("context":{"rpcId":3},)") + TenSoft));
    // Reply 3 brought money but no bikes. The late replies 1 and 2 may therefore still change the
    // bikes, each newer than the last, while their 99 soft is older than the 10 already there.
    for (const std::string call : {"1", "2"})
        Link.LateReplies.Execute(Reply(R"("context":{"rpcId":)" + call +
                                       R"(},"money":{"money":[{"code":"soft","amount":99}]},
                                          "bikes":{"equippedBikeId":)" +
                                       call + "}"));
    EXPECT_EQ(Me.Bikes().EquippedBikeId().Value(), 2) << "the second late one is newer than the first";
    EXPECT_EQ(Me.Money().GetAmount("soft"), 10);
    EXPECT_EQ(Me.ConfirmedRpcId(), 3);
}

TEST_F(UserDiffHandlerTest, WhatIsNeededIsAskedForAgainUntilItIsGranted)
{
    bool isNeeded = true;
    const auto ask = [&] {
        return AskUntilAnswered(Front,
                                [&] { return isNeeded ? Front.Rpc(Calls::GetTime, {}) : RpcCall::NotAllowed(); });
    };
    const Task<RpcResult> granted = ask();
    // The pause doubles after each failure, and a refusal counts as a failure just like a missing
    // reply. Nothing is sent one second before the pause ends, and exactly one call is out a
    // second after it.
    for (const float pause : {3, 6, 12})
    {
        Link.Answer(pause == 6 ? std::optional<std::string>(R"({"error":"NO"})") : std::nullopt);
        RunSeconds(pause - 1);
        EXPECT_TRUE(Link.Calls.empty()) << pause;
        RunSeconds(2);
        ASSERT_EQ(Link.Calls.size(), 1) << pause;
    }
    Link.Answer(std::nullopt);
    // A diff that arrives shows that the link works, so the question is asked again without
    // waiting out the pause. The second diff does not add a second call, and after another failure
    // a further diff no longer shortens the wait.
    Apply(TenSoft);
    Apply(TenSoft);
    Link.Answer(std::nullopt);
    Apply(TenSoft);
    EXPECT_TRUE(Link.Calls.empty()) << "it is the question that has no answer, and not the link that is down";
    RunSeconds(50);
    EXPECT_EQ(Link.Answer(), "get_time {}");
    EXPECT_TRUE(granted.Result().Succeeded());

    const Task<RpcResult> needless = ask();
    Link.Answer(std::nullopt);
    // Once the need is gone the next attempt gives a call that is not allowed, and this ends the
    // task without sending anything.
    isNeeded = false;
    RunSeconds(4);
    EXPECT_TRUE(needless.IsDone() && Link.Calls.empty());

    isNeeded = true;
    {
        DisposableGroup owner;
        ask().AddTo(owner);
        // The owner is disposed while the first pause of 3 s is still running.
        Link.Answer(std::nullopt);
    }
    RunSeconds(4);
    EXPECT_TRUE(Link.Calls.empty()) << "it ends with its owner";
}

TEST_F(UserDiffHandlerTest, AChangeMayFollowTheAgreementAsANotification)
{
    const auto isBought = [this] { return Me.Bikes().IsBikeAlreadyBought(3); };
    const Task<bool> bought = Settle(Front, Front.Rpc(Calls::GetTime, {}), isBought);
    Link.Answer();
    Apply(R"("bikes":{"availableBikes":[{"id":3}]})");
    // Answers a question that Settle has sent by itself after the agreed call. Its reply marks the
    // point by which the change should have arrived.
    Link.Answer();
    RunSeconds(1);
    EXPECT_TRUE(bought.Result());

    const Task<bool> unchanged = Settle(Front, Front.Rpc(Calls::GetTime, {}), [] { return false; });
    Link.Answer();
    Link.Answer();
    RunSeconds(1);
    EXPECT_FALSE(unchanged.Result()) << "a later question has brought nothing";
}

TEST_F(UserDiffHandlerTest, OnlyACleanNotificationWithTheRewardValidatesAnAdvert)
{
    const std::string reward = std::string(TenSoft) + R"(,"videoAds":{})";
    const Task<bool> wait = Front.WaitForValidation({"advert", "item"});
    // None of these three may end the wait: unreadable text, the right reward beside an error, and
    // a clean diff without the reward.
    Link.Notifications.Execute("rubbish");
    Link.Notifications.Execute("{\"error\":\"NO\",\"diff\":{" + reward + "}}");
    Apply(R"("bank":{})");
    EXPECT_FALSE(wait.IsDone());

    std::vector<std::string> reported;
    std::ignore =
        Front.OnAfterApplyDiff().Subscribe([&](const RpcAnalyticsData& data) { reported.push_back(data.EventName); });
    Apply(reward);
    EXPECT_TRUE(wait.Result());

    const Task<bool> inVain = Front.WaitForValidation({"advert", "item"});
    // Each frame lasts the whole timeout, so two of them are sure to pass it.
    RunFrames(2, UserDiffHandler::ValidationTimeout);
    EXPECT_FALSE(inVain.Result());
    Apply(reward);
    // The diff that validates carries the event name of the waiting advert. The same reward after
    // the timeout is still applied, but under no name.
    EXPECT_THAT(reported, ElementsAre("advert", ""));
}

TEST_F(UserDiffHandlerTest, ATypedCallYieldsTheFirstMemberOfTheCustomData)
{
    // The first member is the first in the text, not in the alphabet, hence z before a. Its value
    // does not fit a signed 32-bit integer, and a value of the wrong type gives nothing.
    const std::pair<const char*, std::optional<int64_t>> cases[] = {
        {R"({"customData":{"z":4102444800,"a":1}})", 4102444800},
        {R"({"customData":{"z":"soon"}})", std::nullopt},
        {R"({"customData":{}})", std::nullopt},
        {"{}", std::nullopt}};
    for (const auto& [reply, value] : cases)
    {
        const auto call = Front.RpcForValue<int64_t>(Calls::GetTime);
        Link.Answer(reply);
        EXPECT_EQ(call.Result(), value) << reply;
    }
}

TEST_F(UserDiffHandlerTest, TheStateIsValidOnlyWithTheDocumentOfItsMoney)
{
    const auto isValid = [&] {
        Await(Me.Initialize());
        std::optional<bool> verdict;
        // The verdict has to be given during this call, or value() below throws.
        Me.Validate([&](bool is, const auto&) { verdict = is; });
        return verdict.value();
    };
    EXPECT_FALSE(isValid()) << "the read has failed";
    // Now the read succeeds with no documents at all, which is still not enough: the money
    // document must be there, even if its data is empty.
    Link.Documents.emplace();
    EXPECT_FALSE(isValid());
    Link.Documents->push_back({.Key = "money", .Value = R"({"data":"{}"})"});
    EXPECT_TRUE(isValid());
}
