/*
 * Checks that a thousand purchases sent by one client each count exactly once while the realm's
 * process dies twice. Three child processes hold the same shop on one database, each waiting for a
 * port on its input, so the test decides when the next takes over. After a death the client must
 * notice the loss and sign in again before the calls still open can be answered.
 */
#include "LocalRealm/Realm.h"
#include "MetaNetwork/NakamaClient.h"
#include "MetaNetwork/NakamaServer.h"
#include "Shared/User/Calls/RemoteCall.h"
#include "Support/ChildProcess.h"
#include "Support/EngineTest.h"

#include <csignal>
#include <iostream>

using namespace Engine;
using namespace Game;
using namespace LocalRealm;
using Testing::ChildProcess;
using RealmCrashTest = Testing::EngineTest;

namespace
{
constexpr RemoteCall<int> Buy{"buy"};
constexpr int PurchaseCount = 1000;
constexpr int Price = 3;

enum class Death
{
    InsideTheRule,
    BeforeTheReply,
    Never,
};

/// Waits to be told its port, says where it listens, and serves until it is killed at the purchase `lastItem`.
void ServeShop(const std::string& databasePath, Death death, int lastItem)
{
    int port = 0;
    std::cin >> port;
    Realm realm({.Port = port, .DatabasePath = databasePath});
    realm.Meta().EditRules([&](CallTable& calls) {
        calls.Add(Buy, [&](PlayerTransaction& player, int item) {
            player.WritePrivate("spent", Records::FromJson<int>(player.ReadPrivate("spent")) + Price);
            // SIGKILL leaves no time for cleaning up, and here "spent" is written but "goods" is
            // not. If that half survived, the repeated purchase 300 would report 903 spent and not
            // 900.
            if (item == lastItem && death == Death::InsideTheRule)
                std::raise(SIGKILL);
            // Queued on the realm's thread and not raised here, so that the rule is not cut off at
            // this line.
            if (item == lastItem && death == Death::BeforeTheReply)
                realm.Thread().Post([] { std::raise(SIGKILL); });
            player.Write("goods", player.Read<int>("goods") + 1);
            player.SetCustomData(player.ReadPrivate("spent"));
        });
    });
    // The flush matters: the test blocks on reading these lines, in this order.
    std::cout << realm.AuthUrl() << "\n" << realm.Port() << "\n" << realm.Meta().ServerKey() << std::endl;
    // Keeps the realm, which lives on this stack, until a signal ends the process.
    pause();
}
}

TEST_F(RealmCrashTest, EachOfAThousandPurchasesCountsOnceThoughTheRealmIsKilledTwice)
{
    const std::string path = Folder() + "/realm.sqlite";
    ChildProcess first([&] { ServeShop(path, Death::InsideTheRule, 300); });
    ChildProcess second([&] { ServeShop(path, Death::BeforeTheReply, 600); });
    ChildProcess third([&] { ServeShop(path, Death::Never, 0); });

    // Port 0 lets the system choose; the later realms get the port read back here, so the client's
    // address stays good.
    first.WriteLine("0");
    const std::string url = first.ReadLine();
    const std::string port = first.ReadLine();
    NakamaClient client({}, "the-first-device", std::make_unique<NakamaServer>(url, first.ReadLine()));
    ASSERT_TRUE(Await(client.TryAuthenticateAndWaitUntilSocketIsReady()));

    std::vector<Task<std::optional<std::string>>> purchases;
    for (int item = 1; item <= PurchaseCount; ++item)
        purchases.push_back(client.Rpc(Buy.Name, item));
    for (const auto& [dead, next] : {std::pair(&first, &second), std::pair(&second, &third)})
    {
        ASSERT_TRUE(RunUntil([&] { return !client.IsReady(); }));
        dead->Kill();
        RunSeconds(2);
        next->WriteLine(port);
        ASSERT_EQ(next->ReadLine(), url);
        ASSERT_TRUE(Await(client.TryAuthenticateAndWaitUntilSocketIsReady()));
    }

    for (int item = 1; item <= PurchaseCount; ++item)
    {
        const Json reply = Json::Parse(Await(purchases[item - 1]).value());
        // A lost purchase would make this one less than the item, and one counted twice would make
        // it one more.
        ASSERT_EQ(reply["diff"]["goods"].AsInteger(), item);
        ASSERT_EQ(reply["customData"].AsInteger(), item * Price);
    }
}
