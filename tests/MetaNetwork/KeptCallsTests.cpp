#include "MetaNetwork/KeptCalls.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Preferences.h"
#include "LocalRealm/RealmTest.h"
#include "Shared/User/Calls/Missions.h"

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

using KeptCallsTest = Testing::EngineTest;

/// Each mission is worth 1.
struct PaidCalls : Testing::RealmTest
{
    PaidCalls() { StartRealm(); }

    void StartRealm()
    {
        TheRealm.reset();
        TheRealm.emplace(LocalRealm::RealmOptions{.DatabasePath = Folder() + "/realm.sqlite"});
        TheRealm->Meta().EditRules([](LocalRealm::CallTable& calls) {
            calls.Add(RemoteCall<EmptyRpcParameters>{Claim}, [](LocalRealm::PlayerTransaction& player, const auto&) {
                const Json paid = player.ReadJson("paid");
                player.Write("paid", (paid.IsNull() ? 0 : paid.AsInteger()) + 1);
            });
        });
    }

    std::unique_ptr<NakamaClient> StartGame()
    {
        auto client = MakeClient();
        SignIn(*client);
        client->InjectRpcIdProvider([] { return 0; });
        return client;
    }

    static Matcher<std::optional<std::string>> Pays(int sum)
    {
        return Optional(HasSubstr(Format(R"("paid":{0})", sum)));
    }
};
}

TEST_F(KeptCallsTest, OutliveAKillUnderTheirIdAndBelongToTheirPlayer)
{
    const int first = KeptCalls::Add("rider", Claim, "{}").RpcId;
    Loop::Reset();
    const int second = KeptCalls::Add("rider", Claim, "{}").RpcId;
    const int other = KeptCalls::Add("other", Claim, "{}").RpcId;
    EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(first), HasId(second)));
    EXPECT_NE(first, second);

    KeptCalls::Remove(first);
    EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(second)));
    EXPECT_THAT(KeptCalls::Of("other"), ElementsAre(HasId(other)));
}

TEST_F(KeptCallsTest, ADamagedListIsToldAndTheNextClaimIsKept)
{
    for (const char* damage : {"{", "[]", R"({"Calls":[7]})", R"({"Calls":[{"RpcId":"x"}]})"})
    {
        Preferences::SetString("Quenlore.KeptCalls", damage);
        EXPECT_THAT(KeptCalls::Of("rider"), IsEmpty()) << damage;
        const int id = KeptCalls::Add("rider", Claim, "{}").RpcId;
        EXPECT_THAT(KeptCalls::Of("rider"), ElementsAre(HasId(id))) << damage;
        EXPECT_THAT(TakeErrors(), Each(HasSubstr("cannot be read"))) << damage;
    }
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
    game = StartGame();
    ASSERT_THAT(game->ResumedPay(), SizeIs(1));
    EXPECT_THAT(Await(game->ResumedPay()[0]), Pays(1));
    EXPECT_THAT(Await(game->RpcText(Claim, "{}")), Pays(2));
    EXPECT_THAT(StartGame()->ResumedPay(), IsEmpty());
}

TEST_F(PaidCalls, OneThatTheServerCannotAnswerIsGivenUpAndTheNextIsPaid)
{
    const auto game = StartGame();
    for (const auto& [kind, count] : {std::pair(Fault::Kind::Fail, 20), std::pair(Fault::Kind::Drop, 6)})
    {
        for (int sending = 0; sending < count; ++sending)
            TheRealm->Meta().AddFault({.What = kind, .CallName = Claim, .Text = "broken"});
        const auto cursed = game->RpcText(Claim, "{}");
        const auto next = game->RpcText(Claim, "{}");
        ASSERT_TRUE(RunUntil([&] { return next.IsDone(); }, 0.05f));
        EXPECT_EQ(cursed.Result(), std::nullopt);
        EXPECT_THAT(next.Result(), Pays(kind == Fault::Kind::Fail ? 1 : 2));
    }
    TakeErrors();
}
