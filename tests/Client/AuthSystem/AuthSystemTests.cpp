/*
 * Drives sign-in, reconnecting and the error window against a realm that runs inside the test. A
 * test makes the realm answer badly, drops its sockets or takes it away, then runs frames until
 * the window shows or the client is ready again. The fixture notes the type of each error shown,
 * so a test can check both what the player was told and that a quiet recovery told nothing.
 * Pressing the window's button is what lets a waiting task go on.
 */
#include "Client/AuthSystem/AuthClient.h"
#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/AuthSystem/ClientErrorHandler.h"
#include "Engine/Base/Time.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Tasks/Waits.h"
#include "LocalRealm/RealmTest.h"
#include "MetaNetwork/DeviceIdProvider.h"

using namespace Engine;
using namespace Game;
using namespace testing;
using enum ClientErrorType;

namespace
{
// Nothing is expected to listen on port 1, so a connection there fails without leaving the
// machine.
constexpr const char* DeadUrl = "http://127.0.0.1:1/";

struct AuthSystemTest : Testing::RealmTest
{
    AuthSystemTest()
    {
        // The window starts hidden, so a test that finds it active knows that an error brought it
        // up.
        Window.GetSceneObject().SetActive(false);
        std::ignore = Window.Shown().Subscribe([this](const ClientError& error) { Shown.push_back(error.Type); });
    }

    /// Presses the button at every error until the task has ended.
    template <class T>
    T AwaitPressing(const Task<T>& task)
    {
        // Pressing on every poll also answers errors that come up later, such as one for each
        // address that fails.
        EXPECT_TRUE(RunUntil([&] {
            Window.Press();
            return task.IsDone();
        }));
        return task.Result();
    }

    void Answer(const std::string& path, int status, const std::string& body)
    {
        // The handler copies the status and the body, because it is called long after this method
        // has returned.
        TheRealm->Http().Route(path, [=](const HttpExchange& exchange) { exchange.Reply(status, body); });
    }

    bool WaitForWindow(float frameSeconds = 0)
    {
        // Pass FrameSeconds where the error comes only after retries, so that time passes while
        // they wait.
        return RunUntil([this] { return Window.IsShown(); }, frameSeconds);
    }

    AuthStatusWindow& Window = SceneObject::Create("Status").AddComponent<AuthStatusWindow>();
    std::vector<ClientErrorType> Shown;
};
}

TEST_F(AuthSystemTest, TheWindowShowsEachErrorsPhrases)
{
    // The brackets show which words were looked up as keys and which were taken over as they
    // stand.
    Window.SetLocalizer([](std::string_view key) { return "<" + std::string(key) + ">"; });
    // An error without a phrase of its own leaves the message empty. A detail follows on a second
    // line. Where a detail is a chain of file positions, only the reason after the last one is
    // shown: both paths to Boot.json and Text.json go and "there is no file assets/icons/Star.*"
    // stays.
    const std::pair<ClientError, std::string> cases[] = {
        {{ClientErrorCategory::Error, WrongVersion},
         "<starterror_title>|<starterror_newversion>|<starterror_update_btn>"},
        {{ClientErrorCategory::Error, AuthRebindError}, "<starterror_title>||<starterror_close_btn>"},
        {{ClientErrorCategory::Warning, ExpiredContent, "a b"},
         "<starterror_title2>|<starterror_expiredcontent>\n<error_detailed> a b|<starterror_reload_btn>"},
        {{ClientErrorCategory::Warning, ExpiredContent,
          "assets/scenes/Boot.json, line 4: assets/ui/Text.json, line 8: there is no file assets/icons/Star.*"},
         "<starterror_title2>|<starterror_expiredcontent>\n<error_detailed> there is no file assets/icons/Star.*|"
         "<starterror_reload_btn>"},
    };
    for (const auto& [error, expected] : cases)
    {
        // No button is pressed between the cases, so the texts have to be those of the latest
        // error even while earlier ones still wait.
        Window.Show(error);
        const auto& texts = Window.Texts().Value();
        EXPECT_EQ(texts.Title + "|" + texts.Message + "|" + texts.Button, expected);
    }
}

TEST_F(AuthSystemTest, InKoreanAReasonInEnglishIsLeftToTheLogExceptForItsFile)
{
    const auto localize = [](std::string_view key) { return key == "error_detailed" ? "내용:" : std::string(key); };
    for (const auto& [detail, told] :
         {std::pair{"closed by the server", ""},
          {"assets/bikes/Wasp.json, line 3: not a number", "\n내용: assets/bikes/Wasp.json"},
          {"두 시에 다시 열립니다", "\n내용: 두 시에 다시 열립니다"}})
    {
        const ClientError error(ClientErrorCategory::Error, TechWork, detail);
        EXPECT_EQ(AuthStatusWindow::TextsOf(error, localize).Message, std::string("starterror_technicalwork") + told);
    }
}

TEST_F(AuthSystemTest, OnePressAnswersAllWaitingErrorsButNotOneThatACallbackShows)
{
    const ClientError error(ClientErrorCategory::Error, NoInternet);
    Task<> again;
    // The callback runs during the press and shows a new error. That one must not be answered by
    // the same press, or the player would never see it.
    const Task<> first = Window.Show(error, [&] { again = Window.Show(error); });
    const Task<> second = Window.Show(error);
    Window.Press();
    EXPECT_TRUE(first.IsDone() && second.IsDone() && !again.IsDone());
    EXPECT_TRUE(Window.GetSceneObject().IsActive());
    Window.Press();
    EXPECT_FALSE(Window.GetSceneObject().IsActive());
}

TEST_F(AuthSystemTest, TwoDeadAddressesBeforeTheLiveOneGiveTwoWindows)
{
    std::vector<std::string> urls(3, DeadUrl);
    // A generator with the same seed foretells the address the client starts from. Going round
    // from there, the live one has to be third: if the draw is 1, the order is 1, 2, 0 and the
    // live address goes to (1 + 2) % 3 = 0.
    urls[(Random(5).Range(0, 3) + 2) % 3] = TheRealm->AuthUrl();
    // Seed right before the client is made. Any other draw from the shared generator in between
    // would shift the start and change the number of windows.
    Random::Shared().Seed(5);
    AuthClient client(urls, "1", &Window);
    EXPECT_EQ(AwaitPressing(client.AuthUntilSuccess()).ServerKey, TheRealm->Meta().ServerKey());
    EXPECT_THAT(Shown, ElementsAre(CantAuthToNakamaServer, CantAuthToNakamaServer));
}

TEST_F(AuthSystemTest, EachBadAnswerHasItsError)
{
    // A known code counts in plain text and in JSON, but only with status 200: the same
    // ERR_TECH_WORKS under 500 is a failed connection. A body that is neither a code nor JSON is
    // one too. A complete-looking answer with an empty contentHash is refused as Unknown.
    const std::tuple<int, std::string, ClientErrorType> cases[] = {
        {200, "ERR_AUTH_REBIND ERR_UNKNOWN", Unknown},
        {200, R"({"error":"ERR_TECH_WORKS"})", TechWork},
        {500, "ERR_TECH_WORKS", CantAuthToNakamaServer},
        {200, "<html>", CantAuthToNakamaServer},
        {200, R"({"contentURL":"a","metaServerIP":"b","serverKey":"c","contentHash":""})", Unknown},
    };
    for (const auto& [status, body, expected] : cases)
    {
        Answer("/", status, body);
        AuthClient client({TheRealm->AuthUrl()}, "1", &Window);
        const auto signIn = client.AuthUntilSuccess();
        ASSERT_TRUE(WaitForWindow());
        EXPECT_EQ(Shown.back(), expected) << body;
        // Cancelling has to take the window down as well, or it would still be open when the next
        // case waits for one.
        signIn.Cancel();
        RunFrames();
        EXPECT_FALSE(Window.IsShown());
    }
}

TEST_F(AuthSystemTest, AnOldBuildIsLedToTheUpdatePage)
{
    WriteAsset("settings/BuildInfoSettings.json",
               R"({"Type":"BuildInfoSettings","AndroidUpdateURL":"https://store.test/"})");
    std::vector<std::string> opened;
    // The redirection lasts as long as this object, so it has to stay in scope until the press.
    const Disposable browser = Device::RedirectBrowser([&](const std::string& url) { opened.push_back(url); });
    Answer("/old/", 200, "ERR_UPDATE_REQUIRED");
    AuthClient client({TheRealm->AuthUrl() + "old/"}, "1", &Window);
    // The task is dropped on purpose: the sign-in goes on without it and still shows its window.
    client.AuthUntilSuccess();
    ASSERT_TRUE(WaitForWindow());
    // The page must wait for the button and not open along with the window.
    EXPECT_THAT(opened, IsEmpty());
    Window.Press();
    EXPECT_THAT(opened, ElementsAre("https://store.test/"));
}

TEST_F(AuthSystemTest, ValuesAreEncodedAndTheKeyIsNeverLogged)
{
    // The key holds an ampersand, which would split a query, and a quote, which would end a JSON
    // string.
    const std::string key = "k&y/\"";
    Answer("/", 200, R"({"contentURL":"a","metaServerIP":"b","serverKey":"k&y\/\"","contentHash":"c"})");
    // Sends the decoded parameters back, the key as a room id and the build as the region's name.
    // If either were encoded wrongly, the lookup of "1 &#" or the comparison with the key would
    // fail.
    TheRealm->Http().Route("/getRealtimeConfig.php", [](const HttpExchange& exchange) {
        const Json region = Json::Object({{"orleansServerRoomId", exchange.Parameter("serverKey")}});
        exchange.Reply(200,
                       Json::Object({{"regions", Json::Object({{exchange.Parameter("build"), region}})}}).ToText());
    });
    AuthClient client({TheRealm->AuthUrl()}, "1 &#", &Window);
    EXPECT_THAT(Await(client.AuthUntilSuccess()).ToString(), Not(HasSubstr("k&y")));
    EXPECT_EQ(Await(client.GetRealtimeConfigAsync("en", "http://m/", key, "u")).Regions.At("1 &#").OrleansServerRoomId,
              key);
    // Both the plain and the percent-encoded form are looked for, since a logged address would
    // carry the second. The fixed count keeps the check from passing on an empty log.
    EXPECT_THAT(LoggedLines(), AllOf(SizeIs(2), Each(Not(AnyOf(HasSubstr("k&y"), HasSubstr("k%26y"))))));
}

TEST_F(AuthSystemTest, RoomListAndPingsReachALocalRealmThoughTheyNameNoPort)
{
    AuthClient client({TheRealm->AuthUrl()}, "1", &Window);
    TheRealm->SetRoomDirectory([](const std::string&) { return RealtimeConfigResponse(); },
                               [] { return RealtimeRoomsConfigResponse{{{.RoomName = "Harbour"}}}; });
    // Before a sign-in there is no room list to be had, and asking gives an invalid response
    // instead of an error window.
    EXPECT_FALSE(Await(client.GetRoomsListAsync()).IsValid());
    Await(client.AuthUntilSuccess());
    EXPECT_EQ(Await(client.GetRoomsListAsync()).RealmList.at(0).RoomName, "Harbour");

    Answer("/*", 404, "");
    Answer("/getRealmList.php", 500, "");
    EXPECT_FALSE(Await(client.GetRoomsListAsync()).IsValid());
    // Any HTTP answer counts as a ping, even the 404 set up above, so "missing page" gets a time.
    // A refused connection and an address that cannot be parsed both give NoAnswer.
    const auto pings = Await(AuthClient::FillMapWithPingAsync(
        {{"dead", "127.0.0.1:1"}, {"missing page", "127.0.0.1/x"}, {"malformed", "a b"}}, 60'000));
    EXPECT_EQ(pings.At("dead"), AuthClient::NoAnswer);
    EXPECT_GT(pings.At("missing page"), 0);
    EXPECT_EQ(pings.At("malformed"), AuthClient::NoAnswer);
    EXPECT_THAT(Shown, IsEmpty());
}

TEST_F(AuthSystemTest, ALostSocketIsMendedUnseenAndALostRealmAfterAPress)
{
    // The realm is replaced by one that saves to a file, so that the account is still there when a
    // second realm opens the same file.
    TheRealm.emplace(LocalRealm::RealmOptions{.DatabasePath = Folder() + "/realm.sqlite"});
    // The port has to be read while the realm is running. The client keeps the address it was
    // given, so the second realm must come up on the same one.
    const LocalRealm::RealmOptions again{.Port = TheRealm->Port(), .DatabasePath = Folder() + "/realm.sqlite"};
    const auto client = MakeClient();
    // The last argument is false for a release build, which keeps passing errors from the player.
    ClientErrorHandler handler(*client, Window, false);
    using enum ClientErrorHandler::Recovery;
    std::vector<ClientErrorHandler::Recovery> recovery;
    std::ignore =
        handler.SessionRecovery().Subscribe([&](ClientErrorHandler::Recovery step) { recovery.push_back(step); });
    const std::string userId = SignIn(*client).UserId;

    TheRealm->Meta().CutSockets();
    // A recovery reports two steps, the second of which is Success.
    ASSERT_TRUE(RunUntil([&] { return recovery.size() == 2; }));
    EXPECT_THAT(Shown, IsEmpty());

    TheRealm.reset();
    ASSERT_TRUE(WaitForWindow(FrameSeconds));
    // Made while no realm is there, the call has to wait for the new session and then succeed
    // instead of failing at once.
    const auto call = client->RpcText("get_time", "{}");
    TheRealm.emplace(again);
    EXPECT_TRUE(AwaitPressing(call));
    EXPECT_EQ(client->Session()->UserId, userId);
    // One for the cut sockets and one for the realm that came back.
    EXPECT_EQ(std::ranges::count(recovery, Success), 2);
    EXPECT_THAT(Shown, ElementsAre(CantAuthToNakamaServer));
    EXPECT_THAT(TakeErrors(), Each(HasSubstr("Unable to get session ready")));
}

TEST_F(AuthSystemTest, ASocketThatNeverOpensIsTriedAFewTimesUntilThePlayerIsTold)
{
    // Only the socket's path is refused; the realm's other addresses answer as before.
    Answer("/ws", 503, "");
    const auto client = MakeClient();
    ClientErrorHandler handler(*client, Window, false);
    Random::Shared().Seed(1);
    // The second round has to last as long and log as much as the first, which shows that giving
    // up leaves no used-up tries behind.
    for (int time = 0; time < 2; ++time)
    {
        const double before = Time::RealNow();
        handler.FastReconnect();
        ASSERT_TRUE(WaitForWindow(FrameSeconds));
        EXPECT_THAT(Time::RealNow() - before, AllOf(Gt(5), Lt(15)));
        // Taking the errors also clears them for the next round, so each round counts its own.
        EXPECT_THAT(TakeErrors(), SizeIs(AllOf(Gt(2), Lt(15))));
        Window.Press();
    }
    EXPECT_THAT(Shown, ElementsAre(NakamaReconnectionError, NakamaReconnectionError));
}

TEST_F(AuthSystemTest, LostSocketsAreReplacedUnseenAsLongAsEachIsOfUse)
{
    const auto client = MakeClient();
    ClientErrorHandler handler(*client, Window, false);
    SignIn(*client);
    const auto loseSocketAfter = [&](float seconds) {
        RunFrames(1, seconds);
        TheRealm->Meta().CutSockets();
        // Wait first until the loss is noticed. Otherwise the next wait could end at once on a
        // client that still believes it is connected.
        ASSERT_TRUE(RunUntil([&] { return !client->IsReady(); }));
        ASSERT_TRUE(RunUntil([&] { return client->IsReady() || Window.IsShown(); }, FrameSeconds));
    };
    // A socket that lasted 4 seconds was of use, so ten such losses in a row add up to nothing.
    for (int loss = 0; loss < 10; ++loss)
        loseSocketAfter(4);
    EXPECT_THAT(Shown, IsEmpty());
    // Sockets lost after 0.1 seconds do add up, and at some point the player is told. The limit of
    // 50 ends the loop if that never happens.
    for (int loss = 0; loss < 50 && Shown.empty(); ++loss)
        loseSocketAfter(0.1f);
    EXPECT_THAT(Shown, ElementsAre(NakamaReconnectionError));
}

TEST_F(AuthSystemTest, AnEvictedGameAsksBeforeItTakesTheAccountBack)
{
    const auto client = MakeClient();
    ClientErrorHandler handler(*client, Window, false);
    SignIn(*client);
    // Sent as raw text, so that the client meets it as it would come over the socket.
    TheRealm->Meta().SendRaw(R"({"notifications":{"notifications":[{"content":"{}","code":-7}]}})");
    ASSERT_TRUE(WaitForWindow());
    // The client must stay disconnected while the question is open; only the press below brings it
    // back.
    EXPECT_FALSE(client->IsReady());
    Window.Press();
    EXPECT_TRUE(RunUntil([&] { return client->IsReady(); }));
    EXPECT_THAT(Shown, ElementsAre(DoubleLoginError));
}

TEST_F(AuthSystemTest, WhatTheRealmCannotSaveIsShownAndKeptUntilItCan)
{
    const std::string path = Folder() + "/realm.sqlite";
    TheRealm.emplace(LocalRealm::RealmOptions{.DatabasePath = path});
    const auto client = MakeClient();
    ClientErrorHandler handler(*client, Window, false);
    SignIn(*client);

    LocalRealm::Database disk(path);
    // The trigger makes each insert into the table fail with this message while reading goes on
    // working, and it can be dropped again at any moment.
    disk.Run("CREATE TRIGGER full BEFORE INSERT ON documents BEGIN SELECT RAISE(FAIL, 'the disk is full'); END");
    const auto call = client->RpcText("get_time", "{}");
    ASSERT_TRUE(WaitForWindow());
    EXPECT_THAT(Window.Texts().Value().Message, HasSubstr("the disk is full"));
    // With the window open, time may pass without a second error: the list at the end holds just
    // one.
    RunSeconds(5);

    // A new device needs a new account row, so this trigger fails its sign-in. It is left in place
    // below, because the first client's account already exists.
    disk.Run("CREATE TRIGGER closed BEFORE INSERT ON accounts BEGIN SELECT RAISE(FAIL, 'the disk is full'); END");
    const auto newcomer = MakeClient("the-second-device");
    const auto signIn = newcomer->TryAuthenticateAndWaitUntilSocketIsReady();
    ASSERT_TRUE(RunUntil([&] { return signIn.IsDone(); }, FrameSeconds));
    EXPECT_FALSE(signIn.Result());
    EXPECT_THAT(ClientErrors.back().DetailedMessage, HasSubstr("the disk is full")) << "at a sign-in too";

    disk.Run("DROP TRIGGER full");
    Window.Press();
    ASSERT_TRUE(RunUntil([&] { return client->IsReady(); }));
    // The call made while nothing could be saved was kept and is answered after the reconnect.
    EXPECT_TRUE(Await(call));
    EXPECT_THAT(Shown, ElementsAre(NakamaStorageError));
    EXPECT_THAT(TakeErrors(), Each(HasSubstr("the disk is full")));
}

TEST_F(AuthSystemTest, AReconnectThatFindsAnotherAccountSendsItNothingAndRestarts)
{
    const LocalRealm::RealmOptions saved{.DatabasePath = Folder() + "/realm.sqlite"};
    TheRealm.emplace(saved);
    const auto client = MakeClient();
    ClientErrorHandler handler(*client, Window, false);
    // Subscribed before anything can go wrong, because a request made earlier would be missed.
    const auto restart = FirstValue(handler.RestartRequested());
    SignIn(*client);

    {
        // Opening the same file as fresh empties it under the running realm, and the scope closes
        // it again before the sockets are cut. The same device then signs in to a different
        // account.
        const LocalRealm::PlayerStore emptied(saved.DatabasePath, /*isFresh*/ true);
    }
    TheRealm->Meta().CutSockets();
    ASSERT_TRUE(WaitForWindow());
    EXPECT_FALSE(client->IsReady());
    Window.Press();
    EXPECT_TRUE(restart.IsDone());
}

TEST_F(AuthSystemTest, ANewGameAfterABanIsANewAccountAndKeepsTheOldLogin)
{
    // A provider made anew reads the stored id, which is how the test sees later whether the id
    // was replaced.
    const std::string bannedId = DeviceIdProvider().DeviceId;
    const auto client = MakeClient(bannedId);
    ClientErrorHandler handler(*client, Window, false);
    const auto restart = FirstValue(handler.RestartRequested());
    TheRealm->Meta().Ban(SignIn(*client).UserId);
    ASSERT_TRUE(WaitForWindow());
    // Another error covers the ban and is dismissed. The ban's own caption has to come back, and
    // the id has to be untouched.
    Window.Show({ClientErrorCategory::Error, NoInternet});
    Window.Dismiss();
    EXPECT_EQ(Window.Texts().Value().Button, "starterror_newgame_btn");
    EXPECT_EQ(DeviceIdProvider().DeviceId, bannedId) << "only the button with that caption gives the account up";
    Window.Press();
    EXPECT_TRUE(restart.IsDone());
    // Signing in works only because the id is now a new one; the old one is still banned.
    SignIn(*MakeClient(DeviceIdProvider().DeviceId));
    EXPECT_THAT(Preferences::GetString(DeviceIdProvider::FormerPrefsKey), HasSubstr(bannedId));
    EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(AuthSystemTest, AReleaseBuildShowsABanButNoPassingError)
{
    const auto client = MakeClient();
    // Release comes first and shows only the ban; debug then shows both, which gives the three
    // entries in this order.
    for (const bool isDebugBuild : {false, true})
        for (const ClientErrorType type : {NakamaRpcTimeoutError, AccountBan})
            ClientErrorHandler(*client, Window, isDebugBuild).Handle({ClientErrorCategory::Error, type});
    EXPECT_THAT(Shown, ElementsAre(AccountBan, NakamaRpcTimeoutError, AccountBan));
}

TEST_F(AuthSystemTest, AnEnvironmentBringsItsVersionCode)
{
    BuildInfoSettings settings;
    // Setting another environment first shows that the second one's code replaces what is there.
    settings.SetServerEnvironment(ServerEnvironment::Test);
    settings.SetServerEnvironment(ServerEnvironment::Custom);
    EXPECT_EQ(settings.BundleVersionCode, 10200);
    EXPECT_EQ(settings.ServerEnvironmentText(), "custom");
}
