/*
 * Checks that a call whose loss would cost the player is kept on disk until it is answered, and
 * counts once however often it is sent. The KeptCallsTest cases use the store alone, with
 * Loop::Reset in place of a killed game. The PaidCalls cases put a client and a realm around it:
 * the realm adds 1 to a stored sum for each claim, so the sum in a reply tells how many were
 * applied. Faults planned in the realm spoil the coming sendings, one each.
 */
#include "MetaNetwork/KeptCalls.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Time.h"
#include "Engine/Device/Preferences.h"
#include "LocalRealm/RealmTest.h"
#include "Shared/Link/CallEnvelope.h"
#include "Shared/User/Calls/Missions.h"

#include <atomic>
#include <fstream>
#include <sys/mount.h>

using namespace Engine;
using namespace Game;
using namespace testing;
using LocalRealm::Fault;

namespace
{
constexpr const char* Claim = "mission_complete";

auto HasId(int id)
{
    return Field(&KeptCall::RpcId, id);
}

int AddClaim(const std::string& userId)
{
    const KeptCalls::Addition added = KeptCalls::Add(userId, Claim, "{}");
    EXPECT_TRUE(Testing::EngineTest::RunUntil([&] { return added.Storing.IsDone(); }));
    return added.RpcId;
}

using KeptCallsTest = Testing::EngineTest;

/// Each mission is worth 1.
struct PaidCalls : Testing::RealmTest
{
    PaidCalls() { StartRealm(); }

    // The database file lets sums outlive the realm, unlike the in-memory realm of the base class.
    // Call rules belong to the realm object and have to be added again after each start.
    void StartRealm()
    {
        TheRealm.reset();
        TheRealm.emplace(LocalRealm::RealmOptions{.DatabasePath = Folder() + "/realm.sqlite"});
        TheRealm->Meta().EditRules([](LocalRealm::CallTable& calls) {
            calls.Add(RemoteCall<EmptyRpcParameters>{Claim}, [](LocalRealm::PlayerTransaction& player, const auto&) {
                const Json paid = player.ReadJson("paid");
                // A first claim finds null and writes 1. If it were applied twice, the next claim
                // would answer 3 instead of 2.
                player.Write("paid", (paid.IsNull() ? 0 : paid.AsInteger()) + 1);
            });
        });
    }

    // Kept calls are taken up once the id provider is injected. A test that needs claims or faults
    // in place adds them before that, and a client without a provider leaves kept calls alone.
    std::unique_ptr<NakamaClient> StartGame()
    {
        auto client = MakeClient();
        SignIn(*client);
        client->InjectRpcIdProvider([] { return 0; });
        return client;
    }

    void LetClaimsFail(Fault::Kind kind, int count)
    {
        for (int sending = 0; sending < count; ++sending)
            TheRealm->Meta().AddFault({.What = kind, .CallName = Claim, .Text = "broken"});
    }

    static Matcher<std::optional<std::string>> Pays(int sum)
    {
        return Optional(HasSubstr(Format(R"("paid":{0})", sum)));
    }
};
}

TEST_F(KeptCallsTest, OutliveAKillAndLostPreferencesUnderTheirIdAndBelongToTheirPlayer)
{
    const int first = AddClaim("rider");
    Loop::Reset();
    // Without the preferences, the next id cannot come from a counter kept there, yet it must not
    // repeat the first.
    Files::Remove(Paths::UserData() + "/preferences.json");
    const int second = AddClaim("rider");
    const int other = AddClaim("other");
    KeptCalls::SetFailureCount(first, 6);
    EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(first), HasId(second)));
    EXPECT_EQ(KeptCalls::Of("rider").front().FailureCount, 6);
    EXPECT_NE(first, second);

    KeptCalls::Remove(first);
    EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(second)));
    EXPECT_THAT(KeptCalls::Of("other"), ElementsAre(HasId(other)));
}

TEST_F(KeptCallsTest, OneIsKeptThoughTheDiskIsFull)
{
    const std::string disk = Folder() + "/disk";
    Files::MakeFolder(disk);
    if (mount("none", disk.c_str(), "tmpfs", 0, "size=1m") != 0)
        GTEST_SKIP() << "only the superuser may mount a small disk";
    // Set up right after the mount, so that a failed ASSERT also unmounts. MNT_DETACH works even
    // while a file on the disk is open.
    DisposableSlot unmount;
    unmount = Disposable::FromAction([&disk] { umount2(disk.c_str(), MNT_DETACH); });
    Paths::SetUserData(disk);
    // Called for its side effect: it makes the store set up its room file, which has to exist
    // before the disk is filled.
    KeptCalls::Of("rider");
    ASSERT_TRUE(RunUntil([&] { return Files::Exists(disk + "/kept-calls.room"); }));
    std::ofstream rest(disk + "/rest");
    // Single bytes, each flushed, go on until not even one fits.
    while (rest.put('x').flush())
        ;

    const int id = AddClaim("rider");
    EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(id)));
}

TEST_F(KeptCallsTest, ADamagedOneIsToldAndTheOthersAreKept)
{
    const int id = AddClaim("rider");
    for (const char* damage : {"", "{", "[]", R"({"RpcId":"x"})"})
    {
        Files::Write(Paths::UserData() + "/kept-calls/1-300000000-0", damage);
        // The first read reports the damaged file and the next must not: a repeated error would
        // join the one expected in the following round.
        EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(id))) << damage;
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cannot be read"))) << damage;
        EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(id))) << damage;
    }
}

TEST_F(KeptCallsTest, ThoseOfTheLastReleaseAreTakenOverOnce)
{
    constexpr const char* List = "Quenlore.KeptCalls";
    Preferences::SetString(List, R"({"Calls":[
        {"UserId":"rider","Api":"mission_complete","Data":"{}","RpcId":900000000,"FailureCount":0},
        {"UserId":"rider","Api":"mission_complete","Data":"{}","RpcId":200000007,"FailureCount":0}]})");
    EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(900'000'000), HasId(200'000'007)));
    KeptCalls::Remove(900'000'000);
    Loop::Reset();
    // If the list were read again after the restart, the removed 900000000 would be back.
    EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(200'000'007)));

    Preferences::SetString(List, "{");
    EXPECT_THAT(KeptCalls::Of("rider"), SizeIs(1));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cannot be read")));
}

TEST_F(PaidCalls, AreAppliedOnceAlsoWhenGameAndRealmRestart)
{
    auto game = StartGame();
    TheRealm->Meta().AddFault({.What = Fault::Kind::CutSocket, .CallName = Claim});
    const auto unanswered = game->RpcText(Claim, "{}");
    ASSERT_TRUE(RunUntil([&] { return !game->IsReady(); }));
    game.reset();
    EXPECT_EQ(unanswered.Result(), std::nullopt);

    StartRealm();
    // Hundreds of other calls may come before the next sending.
    game = MakeClient();
    SignIn(*game);
    // The realm must still recognise the claim's id after all these calls. Its repeat then leaves
    // the sum at 1 and a fresh claim makes 2; paid anew, it would be 3.
    for (int number = 0; number < 5 * MostOverdueCalls; ++number)
        EXPECT_TRUE(Await(game->RpcText("get_time", Json::Object({{"number", number}}).ToText())));

    game = StartGame();
    ASSERT_THAT(game->ResumedPay(), SizeIs(1));
    EXPECT_TRUE(Await(game->ResumedPay()[0].Reply));
    EXPECT_THAT(Await(game->RpcText(Claim, "{}")), Pays(2));
    EXPECT_THAT(StartGame()->ResumedPay(), IsEmpty());
}

TEST_F(PaidCalls, AreOnTheDiskWhenTheyReachTheServer)
{
    const auto game = StartGame();
    const std::string folder = Paths::UserData() + "/kept-calls";
    std::atomic<int> stored = 0;
    // Counts, as a claim arrives, the files whose name holds its id. The total grows by one with
    // each claim if its file was written before the sending.
    TheRealm->Meta().WatchCalls([&](const std::string& name, const std::string& payload) {
        const std::string id = Format("{0}", Records::FromText<CallEnvelope>(payload).RpcId);
        for (const std::string& file : Files::List(folder))
            stored += name == Claim && file.find(id) != std::string::npos ? 1 : 0;
    });
    for (int count = 1; count <= 3; ++count)
    {
        EXPECT_TRUE(Await(game->RpcText(Claim, "{}")));
        EXPECT_EQ(stored, count);
        EXPECT_THAT(Files::List(folder), IsEmpty()) << "before the player is told";
    }
    TheRealm->Meta().WatchCalls(nullptr);
}

TEST_F(PaidCalls, OneThatTheServerCannotAnswerLetsOthersPassAndIsPaidBeforeTheNextOfItsKind)
{
    const auto game = StartGame();
    std::vector<std::string> applied;
    std::ignore = game->LateReplyReceived().Subscribe([&](const std::string& text) { applied.push_back(text); });
    int paid = 0;
    for (const Fault::Kind kind : {Fault::Kind::Fail, Fault::Kind::Drop})
    {
        // Seven sendings fail before the eighth is answered. Meanwhile get_time gets through, the
        // removal is refused and the second claim waits for the first.
        LetClaimsFail(kind, 7);
        const auto claim = game->RpcText(Claim, "{}");
        const auto next = game->RpcText(Claim, "{}");
        const auto removal = game->RpcText("delivery_mission_remove", "{}");
        const auto other = game->RpcText("get_time", "{}");
        ASSERT_TRUE(RunUntil([&] { return other.IsDone(); }, 0.01f));
        EXPECT_TRUE(other.Result());
        ASSERT_TRUE(RunUntil([&] { return removal.IsDone(); }, 0.05f));
        EXPECT_EQ(removal.Result(), std::nullopt) << "it could end a ride that has yet to be paid";
        EXPECT_FALSE(claim.IsDone() || next.IsDone());

        ASSERT_TRUE(RunUntil([&] { return next.IsDone(); }, 0.05f));
        EXPECT_TRUE(claim.Result());
        // The first claim's sum arrives as a late reply and the second's with its own answer: 1
        // and 2 in the first round, 3 and 4 in the second.
        EXPECT_THAT(std::optional(applied.back()), Pays(++paid));
        EXPECT_THAT(next.Result(), Pays(++paid));
    }
}

TEST_F(PaidCalls, OneThatWasNeverAnsweredIsTriedOnceByEachGameUntilItIs)
{
    LetClaimsFail(Fault::Kind::Drop, 2);
    AddClaim(SignIn(*MakeClient()).UserId);
    // Two dropped sendings, one for each game. If a game tried twice, the claim would be answered
    // too early and the third game would find nothing to resume.
    for (int count = 0; count < 2; ++count)
    {
        const auto game = StartGame();
        const double start = Time::RealNow();
        const auto other = game->RpcText("get_time", "{}");
        ASSERT_TRUE(RunUntil([&] { return other.IsDone(); }, 0.01f));
        EXPECT_LT(Time::RealNow() - start, 4);
    }
    const auto game = StartGame();
    ASSERT_THAT(game->ResumedPay(), SizeIs(1));
    EXPECT_TRUE(Await(game->ResumedPay()[0].Reply));
    EXPECT_THAT(Await(game->RpcText(Claim, "{}")), Pays(2));
}

TEST_F(PaidCalls, AnAnswerThatCannotBeReadIsNone)
{
    const auto game = StartGame();
    // Each unreadable answer leads to another sending. The sum of 1 at the end shows that they all
    // counted as one claim.
    for (const char* rubbish : {"", "{", "[]", R"({"error":7})"})
        TheRealm->Meta().AddFault({.What = Fault::Kind::Rubbish, .CallName = Claim, .Text = rubbish});
    const auto claim = game->RpcText(Claim, "{}");
    ASSERT_TRUE(RunUntil([&] { return claim.IsDone(); }, 0.05f));
    EXPECT_THAT(claim.Result(), Pays(1));
    EXPECT_EQ(KeptCalls::RefusalIn("{}"), "") << "without an error it has counted";
}

TEST_F(PaidCalls, OneThatNoGameGetsAnsweredIsGivenUpAtLast)
{
    const auto game = MakeClient();
    const int id = AddClaim(SignIn(*game).UserId);
    // One short of the limit: the single dropped sending makes it 100, and the claim is given up.
    // It was never applied, so the next one gets 1.
    KeptCalls::SetFailureCount(id, 99);
    LetClaimsFail(Fault::Kind::Drop, 1);
    game->InjectRpcIdProvider([] { return 0; });
    const auto next = game->RpcText(Claim, "{}");
    ASSERT_TRUE(RunUntil([&] { return next.IsDone(); }, 0.05f));
    EXPECT_EQ(game->ResumedPay().at(0).Reply.Result(), std::nullopt);
    EXPECT_THAT(next.Result(), Pays(1));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("It has failed 100 times")));
}

TEST_F(PaidCalls, ALateReplyAnswersTheClaimThoughItWasSentAgain)
{
    const auto game = StartGame();
    // The realm applies the first sending but holds its reply; the second goes unanswered. The
    // released reply must end the claim, and the next claim then gets 2.
    LetClaimsFail(Fault::Kind::Hold, 1);
    LetClaimsFail(Fault::Kind::Drop, 1);
    std::atomic<int> arrivals = 0;
    TheRealm->Meta().WatchCalls([&](const auto&...) { ++arrivals; });
    const auto claim = game->RpcText(Claim, "{}");
    ASSERT_TRUE(RunUntil([&] { return arrivals == 2; }, 0.05f));
    TheRealm->Meta().WatchCalls(nullptr);
    EXPECT_FALSE(claim.IsDone());
    TheRealm->Meta().ReleaseHeldReplies();
    ASSERT_TRUE(RunUntil([&] { return claim.IsDone(); }));
    EXPECT_THAT(claim.Result(), Pays(1));
    const auto next = game->RpcText(Claim, "{}");
    ASSERT_TRUE(RunUntil([&] { return next.IsDone(); }, 0.05f));
    EXPECT_THAT(next.Result(), Pays(2));
}
