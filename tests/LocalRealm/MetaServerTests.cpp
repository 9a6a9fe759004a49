/*
 * Drives a realm the way a game does and checks what it keeps: a client signs in with a device id,
 * connects a socket and makes calls, and the tests compare replies, stored documents,
 * notifications and reported errors. MetaServerTest holds the realm and its client, and each
 * restart replaces both. SavedPlayers works on the player store directly and copies its files
 * while it is still open, which stands for a killed process. The later tests put several games on
 * one file and check how the content folder is served and replaced. Errors a test provokes are
 * collected with TakeErrors and matched exactly, so an extra or absent report fails it.
 */
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Device/Device.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/Url.h"
#include "Engine/Net/WebSocket.h"
#include "LocalRealm/RealmTest.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "MetaNetwork/AuthResponses.h"
#include "Shared/Link/CallEnvelope.h"
#include "Shared/Link/KeptCallIds.h"
#include "Shared/User/Calls/Garage.h"
#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Diff.h"
#include "Support/BrokenTexts.h"
#include "Support/FullDisk.h"
#include "WebContent/TestContent.h"

#include <atomic>
#include <filesystem>
#include <future>

using namespace Engine;
using namespace Game;
using namespace LocalRealm;
using namespace testing;

namespace
{
constexpr const char* DeviceId = "the-first-device";

/// Without a realm, on a clock that lets background work begin only when the test says so.
struct SavedPlayers : Testing::EngineTest
{
    /// The files as a kill leaves them at this moment, and the one of that ending damaged.
    std::string Killed(const std::string& path, const std::optional<std::string>& damagedEnding = std::nullopt)
    {
        // The counter gives every copy its own folder, so left1 and left2 of the same store never
        // overwrite each other.
        const std::string left = Format("{0}/left{1}/realm.sqlite", Folder(), ++_killCount);
        // An empty ending is the database itself, while nullopt equals no ending and damages
        // nothing. All three files must exist or value() throws, so a test lets the spare be made
        // before its first kill.
        for (const std::string ending : {"", "-wal", ".spare"})
            Files::Write(left + ending,
                         ending == damagedEnding ? std::string(8192, 'x') : Files::Read(path + ending).value());
        return left;
    }

    // Safeguard only asks for the spare copy; Settle on this clock is what gets it made.
    SimulatedClock TheClock{SimulatedClock::UsualDate};

private:
    int _killCount = 0;
};

struct MetaServerTest : Testing::RealmTest
{
    /// A game with a realm of its own, on the same file and for the same player.
    struct GameBeside
    {
        explicit GameBeside(const RealmOptions& shared) : TheRealm(shared)
        {
            Await(Socket->Connect(Await(Server.AuthenticateDevice(DeviceId))));
        }

        // The order of these three matters: Server is built from TheRealm and Socket from Server,
        // and members are initialised in the order they are declared.
        Realm TheRealm;
        NakamaServer Server{TheRealm.AuthUrl(), TheRealm.Meta().ServerKey()};
        std::unique_ptr<IMetaSocket> Socket = Server.CreateSocket(2);
    };

    MetaServerTest() { Start({}); }

    // Ends the realm that was running, if there was one, and signs the same device in to the new
    // one. Called again with the same DatabasePath it is therefore a restart. Sessions and sockets
    // from before belong to the old realm.
    void Start(const RealmOptions& options)
    {
        TheRealm.emplace(options);
        Server.emplace(TheRealm->AuthUrl(), TheRealm->Meta().ServerKey());
        Session = Await(Server->AuthenticateDevice(DeviceId));
        Socket = Server->CreateSocket(2);
        Await(Socket->Connect(Session));
    }

    // The data travels as text inside the envelope's own text. A refusal comes back as a reply
    // with "error" filled, whereas a failed or unknown call makes Await throw MetaError.
    Json Call(int id, const std::string& name, const std::string& data = "{}")
    {
        return Json::Parse(Await(Socket->Rpc(name, Records::ToText(CallEnvelope{id, data}))));
    }

    Json SetSetting(int id, const std::string& key, const std::string& value)
    {
        return Call(id, "settings_update", Records::ToText(UpdateSettingsRpcParameters{{{key, value}}}));
    }

    // Takes the session as a parameter so that a test can read with a forged or expired one.
    std::vector<StoredObject> Read(const MetaSession& session, const std::string& key,
                                   std::string_view collection = UserModelsCollection)
    {
        return Await(Server->ReadStorage(session, std::string(collection), {key}));
    }

    std::optional<NakamaServer> Server;
    MetaSession Session;
    std::unique_ptr<IMetaSocket> Socket;
};

// The count the realm keeps for the player, which is independent of the id the game sent.
int64_t CountOf(const Json& reply)
{
    return reply["diff"]["context"]["rpcId"].AsInteger();
}
}

TEST_F(MetaServerTest, MergesSettingsAndCountsCallsByItself)
{
    EXPECT_EQ(CountOf(SetSetting(99'900'001, "a", "1")), 1);
    EXPECT_EQ(CountOf(SetSetting(7, "b", "2")), 2);
    // Key "a" is replaced in place and stays ahead of "b", and the diff carries all settings, not
    // just the changed one.
    EXPECT_EQ(SetSetting(8, "a", "3")["diff"]["settings"].ToText(),
              R"([{"key":"a","value":"3"},{"key":"b","value":"2"}])");
    EXPECT_EQ(Read(Session, "context").at(0).Value, R"({"data":"{\"rpcId\":3}"})");
}

TEST_F(MetaServerTest, ARepeatIsAnsweredButNotAppliedAgain)
{
    // A repeat is the same id, name and data together. The exact repeats get the stored reply and
    // leave the count alone, so the three calls that differ in one part count 2, 3 and 4.
    const Json first = SetSetting(5, "a", "1");
    EXPECT_EQ(SetSetting(5, "a", "1"), first);
    EXPECT_EQ(CountOf(SetSetting(5, "a", "2")), 2) << "other data";
    EXPECT_EQ(CountOf(SetSetting(6, "a", "2")), 3) << "other id";
    EXPECT_EQ(CountOf(Call(6, "get_time", R"({"settings":[{"key":"a","value":"2"}]})")), 4) << "other name";
    EXPECT_EQ(SetSetting(5, "a", "1"), first) << "also after other calls";
}

TEST_F(MetaServerTest, WhatAGameRepeatsUntilItIsAnsweredIsKnownAgainAfterManyOfItsKind)
{
    // Ids from FirstKeptRpcId on are remembered in a larger but still limited number. The id grows
    // with the number, so every claim here is a different call.
    const auto claim = [this](int number) { return Call(FirstKeptRpcId + number, "get_time"); };
    const Json first = claim(0);
    for (int number = 1; number < KeptCallsToRemember; ++number)
        EXPECT_EQ(CountOf(claim(number)), number + 1);
    EXPECT_EQ(claim(0), first);
    // One more than is remembered pushes out the oldest. Claim 0 then runs as a new call and
    // counts KeptCallsToRemember + 2 instead of 1.
    claim(KeptCallsToRemember);
    EXPECT_NE(claim(0), first) << "they would fill the disk";
}

TEST_F(MetaServerTest, ARuleThatRefusesOrFailsLeavesNoTrace)
{
    // The rule writes before it fails, so there is something to roll back on both ways out.
    TheRealm->Meta().EditRules([](CallTable& calls) {
        calls.Add(RemoteCall<SettingsKeyValuePair>{"half"}, [](PlayerTransaction& player, const auto& parameters) {
            player.Write("half", 1);
            if (parameters.key == "refuse")
                throw Refusal(RefusalReason::ERR_NOT_OWNED);
            throw std::logic_error("a fault in the rule");
        });
    });
    EXPECT_EQ(Call(1, "half", R"({"key":"refuse"})").ToText(), R"({"error":"ERR_NOT_OWNED"})");
    EXPECT_THAT(Call(1, "half", R"({"key":[]})")["error"].AsText(), StartsWith("ERR_INVALID_VALUE"));
    // Without a key the rule gets past the refusal and throws its logic_error. The game sees only
    // a MetaError, and the text of the fault goes to the realm's errors.
    EXPECT_THROW(Call(1, "half"), MetaError);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("a fault in the rule")));
    EXPECT_THROW(Call(1, "no_such_call"), MetaError);

    EXPECT_THAT(Read(Session, "half"), IsEmpty());
    // None of the failed calls was counted, so the first good one is number 1.
    EXPECT_EQ(CountOf(Call(1, "get_time")), 1);
}

TEST_F(MetaServerTest, ADiffCanComeAsANotification)
{
    std::vector<std::string> heard;
    std::ignore =
        Socket->NotificationReceived().Subscribe([&](const std::string& content) { heard.push_back(content); });
    TheRealm->Meta().EditRules([](CallTable& calls) {
        calls.Add(RemoteCall<EmptyRpcParameters>{"gift"}, [](PlayerTransaction& player, const auto&) {
            player.Write("gift", 1);
            player.DeliverByNotification();
        });
    });
    const MetaSession other = Await(Server->AuthenticateDevice("the-second-device"));
    // Were this sent to the wrong player, a gift of 9 would come first in what is heard below.
    TheRealm->Meta().Update(other.UserId, [](PlayerTransaction& player) { player.Write("gift", 9); });

    // The gift left the reply for the notification, but the count is in both.
    EXPECT_EQ(Call(1, "gift")["diff"].ToText(), R"({"context":{"rpcId":1}})");
    // The third argument is the name the diff uses in place of the key. An update outside a call
    // has no reply to travel in and no count.
    TheRealm->Meta().Update(Session.UserId, [](PlayerTransaction& player) { player.Write("gift", 2, "gifts"); });
    ASSERT_TRUE(RunUntil([&] { return heard.size() >= 2; }));
    EXPECT_THAT(heard, ElementsAre(R"({"error":"","diff":{"gift":1,"context":{"rpcId":1}}})",
                                   R"({"error":"","diff":{"gifts":2}})"));
}

TEST_F(MetaServerTest, OnlyATrueTokenOpensAnythingAndOnlyItsOwnersDocuments)
{
    SetSetting(1, "a", "1");
    EXPECT_THAT(Read(Session, "settings"), SizeIs(1));
    TheRealm->Meta().Update(Session.UserId, [](PlayerTransaction& player) { player.WritePrivate("ledger", 1); });
    EXPECT_THAT(Read(Session, "ledger", "realm"), IsEmpty());

    MetaSession thief = Await(Server->AuthenticateDevice("the-second-device"));
    // The session now names the victim but still carries the thief's own token. The realm goes by
    // the token, so the read finds nothing rather than failing.
    thief.UserId = Session.UserId;
    EXPECT_THAT(Read(thief, "settings"), IsEmpty());

    // Everything up to the last dot is what the token claims; the part after it is the signature.
    const std::string claims = Session.Token.substr(0, Session.Token.rfind('.'));
    // In turn: the owner's claims with a signature made for other claims, with an empty one,
    // without even the dot, and no token at all.
    for (const std::string& token :
         {claims + thief.Token.substr(thief.Token.rfind('.')), claims + ".", claims, std::string()})
    {
        thief.Token = token;
        EXPECT_THROW(Read(thief, "settings"), MetaError);
        Socket = Server->CreateSocket(2);
        EXPECT_THROW(Await(Socket->Connect(thief)), MetaError);
    }
    EXPECT_THROW(Await(NakamaServer(TheRealm->AuthUrl(), "wrong key").AuthenticateDevice(DeviceId)), MetaError);
}

TEST_F(MetaServerTest, TimeHas64BitsAndEndsASession)
{
    // Five billion is above 4,294,967,295, so a time cut to 32 bits would show. The clock shares
    // ownership of the number because the realm, a member of the fixture, outlives this function's
    // variables.
    const auto now = std::make_shared<std::atomic<int64_t>>(5'000'000'000);
    Start({.Clock = [now] { return now->load(); }});
    EXPECT_EQ(Call(1, "get_time")["customData"].Members()[0].AsInteger(), 5'000'000'000);
    *now += SessionTokens::LifeSeconds;
    // The token is exactly LifeSeconds old here, so the last moment of its life already counts as
    // over.
    EXPECT_THROW(Read(Session, "context"), MetaError);
}

TEST_F(MetaServerTest, APlayerIsFoundAgainAfterARestartUnlessItIsFresh)
{
    const std::string path = Folder() + "/new/realm.sqlite";
    Start({.DatabasePath = path});
    const std::string userId = Session.UserId;
    const Json reply = SetSetting(1, "a", "1");

    Start({.DatabasePath = path});
    EXPECT_EQ(Session.UserId, userId);
    // The same call gets the same reply from the new realm, so answered calls are kept in the file
    // and not just in memory.
    EXPECT_EQ(SetSetting(1, "a", "1"), reply);
    // The user id stands in the file as it is, the device id does not.
    EXPECT_THAT(Files::Read(path).value(), AllOf(HasSubstr(userId), Not(HasSubstr(DeviceId))));

    Start({.DatabasePath = path, .IsFresh = true});
    EXPECT_NE(Session.UserId, userId);
    EXPECT_THAT(Read(Session, "settings"), IsEmpty());
}

TEST_F(MetaServerTest, ADamagedFileIsSetAsideAndItsSpareTakesOver)
{
    const std::string path = Folder() + "/realm.sqlite";
    Start({.DatabasePath = path});
    const std::string userId = Session.UserId;
    SetSetting(1, "a", "1");
    TheRealm.reset();

    const std::string whole = Files::Read(path).value();
    const std::string firstPage = whole.substr(0, 4096);
    // An empty file, one of the right length filled with junk, one cut after its first page, and
    // one with zeros after that page. The last two still begin like a good database, so looking at
    // the start alone would not find the damage.
    for (const std::string& damaged : {std::string(), std::string(whole.size(), 'x'), firstPage,
                                       firstPage + std::string(whole.size() - firstPage.size(), '\0')})
    {
        Files::Write(path, damaged);
        Start({.DatabasePath = path});
        EXPECT_EQ(Session.UserId, userId);
        EXPECT_THAT(Read(Session, "settings"), SizeIs(1));
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is damaged")));
        TheRealm.reset();
    }
    // One for each round: a file set aside later must not replace an earlier one.
    EXPECT_THAT(Files::List(Folder()), Contains(HasSubstr(".damaged")).Times(4));
}

TEST_F(SavedPlayers, AreCopiedBesideTheNextCallsAndThenAKillAndOneDamagedFileLoseNothing)
{
    const std::string path = Folder() + "/running/realm.sqlite";
    PlayerStore running(path, /*isFresh*/ false);
    running.Write("me", "c", "money", "900");
    const std::optional<std::string> before = Files::Read(path + ".spare");
    running.Safeguard();
    running.Write("me", "c", "later", "1");
    EXPECT_EQ(Files::Read(path + ".spare"), before) << "the copy is still to be made";
    TheClock.Settle();

    // Only the money is looked for, as it was written before Safeguard. A damaged spare is not
    // reported, because the other two files suffice.
    for (const char* damaged : {"", "-wal", ".spare"})
        EXPECT_EQ(PlayerStore(Killed(path, damaged), /*isFresh*/ false).Read("me", "c", "money"), "900") << damaged;
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(".sqlite is damaged"), HasSubstr("-wal is damaged")));
}

TEST_F(SavedPlayers, ADamagedLogIsTold)
{
    const std::string path = Folder() + "/running/realm.sqlite";
    PlayerStore running(path, /*isFresh*/ false);
    running.Write("me", "c", "money", "1");
    running.Safeguard();
    TheClock.Settle();
    // These amounts come after the spare was made, so the newest of them depends on the log.
    for (const char* amount : {"2", "3", "4"})
        running.Write("me", "c", "money", amount);

    const std::string log = Files::Read(path + "-wal").value();
    EXPECT_EQ(PlayerStore(Killed(path), /*isFresh*/ false).Read("me", "c", "money"), "4");
    // A byte in the log's 32-byte header, one in the middle and one in its last page. Flipping a
    // single bit is enough to lose the "4", and the store has to report that instead of quietly
    // returning an older amount.
    for (const size_t place : {size_t{20}, log.size() / 2, log.size() - 9})
    {
        std::string damaged = log;
        damaged[place] ^= 1;
        // Opening a store may change its files, so each place gets a new copy.
        const std::string left = Killed(path);
        Files::Write(left + "-wal", damaged);
        EXPECT_NE(PlayerStore(left, /*isFresh*/ false).Read("me", "c", "money"), "4") << place;
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("-wal is damaged"))) << place;
    }
}

TEST_F(SavedPlayers, AKillInTheMiddleOfAWriteIsNotTakenForDamage)
{
    constexpr size_t HeaderSize = 32;
    constexpr size_t FrameHeaderSize = 24;
    constexpr size_t FrameSize = FrameHeaderSize + 4096;
    const std::string path = Folder() + "/running/realm.sqlite";
    PlayerStore running(path, /*isFresh*/ false);
    running.Write("me", "c", "money", "1");
    running.Safeguard();
    TheClock.Settle();
    // The text needs at least five pages of 4096 bytes, so its transaction is several frames long
    // and can be cut between them.
    running.Write("me", "c", "long", std::string(20'000, 'x'));

    // The first kill leaves pages of a transaction without its end.
    const std::string begun = Killed(path);
    // SQLite marks the end of a transaction in its last frame. Dropping that frame leaves the
    // others intact but not committed.
    const std::string log = Files::Read(path + "-wal").value();
    Files::Write(begun + "-wal", log.substr(0, log.size() - FrameSize));
    PlayerStore next(begun, /*isFresh*/ false);
    const std::string before = Files::Read(begun + "-wal").value();
    next.Write("me", "c", "money", "2");
    const std::string after = Files::Read(begun + "-wal").value();

    // The second falls between the header of the last page and the page.
    size_t end = after.size();
    // The new write may be shorter than the old log, whose remaining bytes then follow it. Going
    // back over the bytes that are equal in both finds where the new ones end.
    while (end <= before.size() && after[end - 1] == before[end - 1])
        --end;
    // Rounds down to the start of the last written frame and adds its header. With two frames, end
    // is 32 + 2 * 4120 = 8272, and (8272 - 33) / 4120 = 1 gives 32 + 4120 + 24 = 4176. The - 1
    // keeps an end that lies exactly on a frame's border within that frame.
    const size_t written = HeaderSize + (end - HeaderSize - 1) / FrameSize * FrameSize + FrameHeaderSize;
    const std::string left = Killed(begun);
    // New bytes up to the cut and old ones behind it. The min is needed because substr throws when
    // it starts beyond the end.
    Files::Write(left + "-wal", after.substr(0, written) + before.substr(std::min(written, before.size())));
    EXPECT_EQ(PlayerStore(left, /*isFresh*/ false).Read("me", "c", "money"), "1");
}

TEST_F(SavedPlayers, AreThereAfterAKillThoughTheDiskIsFull)
{
    constexpr size_t MoreThanFits = 100'000;
    const std::string path = Folder() + "/running/realm.sqlite";
    PlayerStore running(path, /*isFresh*/ false);
    running.Safeguard();
    TheClock.Settle();
    running.Write("me", "c", "long", std::string(MoreThanFits, 'x'));
    running.Write("me", "c", "money", "1");
    const std::string left = Killed(path);
    {
        // The disk is full only within this block. Opening must still find the money there, and
        // the same files must take new writes afterwards.
        const Testing::FullDisk full(MoreThanFits);
        EXPECT_EQ(PlayerStore(left, /*isFresh*/ false).Read("me", "c", "money"), "1");
    }
    PlayerStore next(left, /*isFresh*/ false);
    next.Write("me", "c", "money", "2");
    EXPECT_EQ(PlayerStore(Killed(left), /*isFresh*/ false).Read("me", "c", "money"), "2");
}

TEST_F(MetaServerTest, AnAccountAndAReadOfItAreBounded)
{
    int id = 1;
    // Stops at the first refused setting. The limit of 100 ends the loop if nothing is refused,
    // and the check after it then fails.
    while (id < 100 && SetSetting(id, std::to_string(id), std::string(3000, 'x'))["error"].AsText().empty())
        ++id;
    EXPECT_LT(id, 100);
    // Asking 256 times for one key returns its document once.
    const std::vector<std::string> keys(256, "settings");
    EXPECT_THAT(Await(Server->ReadStorage(Session, std::string(UserModelsCollection), keys)), SizeIs(1));

    const auto storeMuch = [](PlayerTransaction& player) { player.WritePrivate("x", std::string(1 << 20, 'x')); };
    // The update is made directly and not by a call, so the refusal arrives as an exception.
    EXPECT_THROW(TheRealm->Meta().Update(Session.UserId, storeMuch), Refusal);
}

TEST_F(MetaServerTest, GamesThatStartTogetherInAnEmptyFolderShareOneAccount)
{
    // Whether the games collide depends on timing, so it is tried five times, each in a folder
    // where neither a device id nor a store exists yet.
    for (int round = 0; round < 5; ++round)
    {
        Paths::SetUserData(Folder() + "/" + std::to_string(round));
        std::vector<std::future<std::string>> userIds;
        for (int game = 0; game < 4; ++game)
            userIds.push_back(std::async(std::launch::async, [] {
                const std::string deviceId = Device::UniqueId();
                PlayerStore store(Paths::UserData() + "/realm.sqlite", /*isFresh*/ false);
                std::optional<Account> account;
                // Looking and creating have to be one transaction. Otherwise two games could both
                // find no account and each create one.
                store.Transact([&] {
                    account = store.FindByDevice(deviceId);
                    if (!account)
                        account = store.Create(deviceId);
                });
                return account->UserId;
            }));
        std::set<std::string> distinct;
        for (auto& userId : userIds)
            distinct.insert(userId.get());
        EXPECT_THAT(distinct, SizeIs(1));
    }
}

TEST_F(MetaServerTest, TwoRealmsOnOneFileLoseNothingOfEachOther)
{
    const RealmOptions shared{.DatabasePath = Folder() + "/realm.sqlite"};
    Start(shared);
    const GameBeside second(shared);

    for (int id = 1; id <= 10; ++id)
    {
        // Negative ids keep the second game's calls apart from the first's; with equal ids they
        // would be repeats and not be counted. The call is awaited only after the other game's, so
        // the two can overlap.
        const auto meanwhile = second.Socket->Rpc("get_time", Records::ToText(CallEnvelope{-id, "{}"}));
        Call(id, "get_time");
        Await(meanwhile);
    }
    // Ten calls from each game and this one make 21.
    EXPECT_EQ(CountOf(Call(0, "get_time")), 21);
}

TEST_F(MetaServerTest, WhatOneOfTwoRealmsOnAFileSellsTheOtherTellsBeforeItRefusesIt)
{
    const RealmOptions shared{.DatabasePath = Folder() + "/realm.sqlite",
                              .ContentFolder = WebContentConsts::EmbeddedContentFolderPath(),
                              .PrepareNewPlayer = [](PlayerState& player) { player.EarnSoft(60'000); }};
    Start(shared);
    const GameBeside second(shared);
    const std::array games{&*Socket, &*second.Socket};
    std::array<std::string, 2> heard;
    for (size_t game = 0; game < games.size(); ++game)
        std::ignore = games[game]->NotificationReceived().Subscribe(
            [&heard, game](const std::string& content) { heard[game] += content; });
    // The game's number is the id of the call. With the same id, the second purchase would be a
    // repeat and get the first one's success.
    const auto buy = [&](size_t game, int bikeId) {
        const std::string data = Records::ToText(BuyBikeRpcParameters{.bikeId = bikeId});
        return games[game]->Rpc("bike_buy", Records::ToText(CallEnvelope{static_cast<int>(game), data}));
    };

    // Each game is first to send once: game 0 for bike 2, game 1 for bike 3.
    for (const auto& [bikeId, first] : {std::pair(2, 0), std::pair(3, 1)})
    {
        heard = {};
        // Both are sent before either is awaited, so either may win and the errors are compared in
        // any order.
        const std::array replies{buy(first, bikeId), buy(1 - first, bikeId)};
        const std::array errors{Json::Parse(Await(replies[0]))["error"].AsText(),
                                Json::Parse(Await(replies[1]))["error"].AsText()};
        EXPECT_THAT(errors, UnorderedElementsAre("", "ERR_ALREADY_OWNED"));
        // The replies are in order of sending, so an empty first error means that the other game
        // was refused. What it heard is checked without waiting: the news has to arrive before the
        // refusal.
        const size_t refused = errors[0].empty() ? 1 - first : first;
        EXPECT_THAT(heard[refused], AllOf(HasSubstr("money"), HasSubstr(Format("\"id\":{0}", bikeId))));
        EXPECT_EQ(heard[1 - refused], "") << "it knows by its reply";
    }

    heard = {};
    SetSetting(1, "a", "1");
    EXPECT_TRUE(RunUntil([&] { return heard[1].find("settings") != std::string::npos; })) << "without a call";
    EXPECT_THAT(heard[1], Not(HasSubstr("money"))) << "which is as it was";
}

TEST_F(MetaServerTest, TenThousandBrokenEnvelopesDoNotHarmTheNextGoodOne)
{
    const std::string good = R"({"cid":"1","rpc":{"id":"get_time","payload":"{\"rpcId\":1,\"data\":\"{}\"}"}})";
    std::atomic<bool> isOpen = false;
    std::atomic<bool> isAnswered = false;
    // Declared after the flags and before the socket, so the socket goes first, then the thread,
    // and the flags outlive the callbacks that set them.
    NetThread thread;
    const auto socket = WebSocket::Connect(
        thread, Url::Parse(TheRealm->AuthUrl() + "ws?token=" + Session.Token).value(), WebSocketOptions::Client(),
        {.OnOpen = [&] { isOpen = true; },
         .OnMessage =
             [&](const auto& message) { isAnswered = message.Payload.find("customData") != std::string::npos; }});
    ASSERT_TRUE(RunUntil([&] { return isOpen.load(); }));

    for (const std::string& text : Testing::BrokenTexts(good, 10'000))
        socket->Send(Opcode::Text, text);
    socket->Send(Opcode::Text, good);
    EXPECT_TRUE(RunUntil([&] { return isAnswered.load(); }));
    // Exactly one error for each broken text and none for the good one, all over the same
    // connection.
    EXPECT_THAT(TakeErrors(), SizeIs(10'000));
}

TEST_F(MetaServerTest, ServesItsContentFolderAndNothingBesideIt)
{
    std::filesystem::copy(WebContentConsts::EmbeddedContentFolderPath(), Folder() + "/set");
    Files::Write(Folder() + "/set/cataloghash.bytes", "\"abc\"");
    const std::optional<std::string> prices = Files::Read(Folder() + "/set/bikeprices.bytes");
    Files::Write(Folder() + "/secret.bytes", "secret");
    Start({.ContentFolder = Folder() + "/set"});

    const auto answer = Records::FromText<AuthResponse>(Await(Http::Fetch({.Url = TheRealm->AuthUrl()})).Body);
    EXPECT_EQ(answer.ContentHash, "abc");
    // The file is found despite the capital letter, the query and the additional slash.
    for (const char* path : {"bikePrices.bytes?t=1", "/bikePrices.bytes"})
        EXPECT_EQ(Await(Http::Fetch({.Url = answer.ContentUrl + path})).Body, prices);
    // The encoded part reads "../" once decoded and would lead to the secret file next to the
    // folder.
    EXPECT_EQ(Await(Http::Fetch({.Url = answer.ContentUrl + "%2e%2e%2fsecret.bytes"})).Status, 404);
}

TEST_F(MetaServerTest, ANewlyPackedPriceIsServedAndChargedTogetherFromTheNextSignIn)
{
    const FolderWebContentStorage set(Folder() + "/set");
    std::filesystem::copy(WebContentConsts::EmbeddedContentFolderPath(), Folder() + "/set");
    Start({.ContentFolder = Folder() + "/set"});
    const auto get = [this](const std::string& path) {
        return Await(Http::Fetch({.Url = TheRealm->AuthUrl() + path})).Body;
    };
    const auto pack = [&](const std::string& prices, const std::string& hash) {
        set.Write("bikePrices.bytes", prices);
        set.Write(WebContentConsts::HashFile, Json(hash).ToText());
    };
    // The id and data are the same each time, so the purchase succeeding at the end also shows
    // that a refusal is not remembered as the answer.
    const auto buyBike = [this] { return Call(1, "bike_buy", R"({"bikeId":2})")["error"].AsText(); };
    const std::string dear = get("content/bikePrices.bytes");
    const std::string cheap =
        Testing::ContentFilesWith(R"({"bikePrices": [{"Id": 1, "BikeId": 2, "MoneyCode": "soft", "MoneyAmount": 1}]})")
            .LoadBytes("bikePrices.bytes")
            .value();

    // A set that cannot be read is reported and not taken over, so the sign-in answer keeps the
    // old hash.
    pack("rubbish", "damaged");
    EXPECT_THAT(get(""), Not(HasSubstr("damaged")));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("bikePrices.bytes")));

    pack(cheap, "cheap");
    // Nobody has signed in since the packing, so the old price is both served and charged.
    EXPECT_EQ(get("content/bikePrices.bytes"), dear);
    EXPECT_EQ(buyBike(), "ERR_NOT_ENOUGH_MONEY");

    // Fetching the sign-in answer is what brings in the new set, so it must come before the two
    // checks that follow.
    EXPECT_THAT(get(""), HasSubstr("cheap"));
    EXPECT_EQ(get("content/bikePrices.bytes"), cheap);
    EXPECT_EQ(buyBike(), "");
}
