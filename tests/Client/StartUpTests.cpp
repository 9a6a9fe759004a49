/*
 * Boots the whole client against a realm that runs inside the test, and checks what a start, a
 * restart, a failure on the way and a shut-down leave behind. What a start reads, such as asset
 * files and realm options, has to be in place before the step that reads it. Boot begins a run,
 * and the waits for the world or for a status message then carry it on. Loop::Reset ends it, after
 * which the same test may boot again. TheRealm can be emptied and filled anew, which plays a
 * server that goes away and returns.
 */
#include "Client/AuthSystem/EnvironmentData.h"
#include "Client/EntryPoints/ClientInitializationScene.h"
#include "Client/GameTest.h"
#include "Client/GarageRoom/GarageRoom.h"
#include "Client/ServerTime/ServerTimeSystem.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Client/World/WorldSteps.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/DamagedFiles.h"
#include "Engine/Device/LocalServices.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Input/Input.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Tasks/Waits.h"
#include "LocalRealm/Rooms/RoomServer.h"
#include "MetaNetwork/NakamaClient.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/User.h"
#include "WebContent/TestContent.h"
#include "Workshop/Script/GarageVerbs.h"

#include <filesystem>
#include <latch>
#include <set>

using namespace Game;
using namespace testing;
using LocalRealm::Fault;

namespace
{
struct StartUpTest : Testing::GameTest
{
    // The name finds the function of this struct, which hides the one in GameTest. It is static,
    // so it may be called before the base has been constructed.
    StartUpTest() : GameTest(RealmWithGameData()) {}

    // Takes the options of the base and changes only the world of the rooms. Tests that replace
    // TheRealm start from here too, or their rooms would be in another world than the client.
    static LocalRealm::RealmOptions RealmWithGameData()
    {
        LocalRealm::RealmOptions options = GameTest::RealmWithGameData();
        options.Rooms.World = "Village";
        return options;
    }

    /// The milestones that this run has reported, if their flag is `isFirstStart`.
    static std::vector<std::string> Milestones(bool isFirstStart)
    {
        std::vector<std::string> names;
        // The parameters are the last item of a request. The names keep the order of the requests,
        // on which the comparison with ElementsAre relies.
        for (const Json& request : LocalServices::Instance().Analytics.Requests())
            if (const Json& parameters = request.Items().back(); parameters["first_start"] == Json(isFirstStart))
                names.push_back(parameters["step_name"].AsText());
        return names;
    }

    /// So that a test of many starts does not load a city each time.
    void EmptyTheTown()
    {
        // The entry point finds its start by the reference "#City", so an object of that name must
        // stay in the scene even though the town is empty. The file has to be written before the
        // world loads.
        WriteAsset("scenes/Worlds/Village.json", R"({"Objects": [
            {"Template": "templates/world/Systems", "Components": [{"Type": "WorldEntryPoint",
                "Scene": {"Start": "#City", "DistrictsConfig": "settings/TwoDistricts"}}]},
            {"Name": "City", "Components": [{"Type": "ZeltGraph"}]}]})");
    }

    /// Runs the game again and again, and disturbs each run one load step later than the one before.
    void AtEveryStepOfAStart(const std::function<void()>& disturb)
    {
        const auto stepsBegun = [] { return The<LoadingScreen>().LoadScheduler().Nodes().size(); };
        const auto isLoaded = [] { return The<LoadingScreen>().CurrentStep() == LoadingStep::Loaded; };
        size_t steps = 0;
        // An ASSERT inside `disturb` leaves only that function, so the loop has to look for a
        // failure itself. Otherwise it ends with the first run that was loaded before its
        // disturbance.
        for (bool gotThrough = false; !gotThrough && !HasFailure();)
        {
            Boot();
            // Waits for more steps than the run before had begun: the first run stops at one or
            // more, and if that was 3, the next goes on to at least 4. A run with no further step
            // ends the wait by being loaded.
            ASSERT_TRUE(RunUntil([&] { return stepsBegun() > steps || isLoaded(); }));
            steps = stepsBegun();
            // Read before the disturbance, which may change the current step. The run that got
            // through is still disturbed once, in its loaded state.
            gotThrough = isLoaded();
            // Names the step begun last in the message of a failure, as the same `disturb` runs at
            // every one of them.
            SCOPED_TRACE(The<LoadingScreen>().LoadScheduler().Nodes().back().Id);
            disturb();
            Loop::Reset();
        }
    }
};

TEST_F(StartUpTest, ANewPlayerPassesEveryMilestoneAndIsNoLongerNewAfterARestart)
{
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    // The whole list in the order of reporting, which is not that of the numbers: "10" comes
    // before "09", and a "04" follows the "05".
    EXPECT_THAT(Milestones(true),
                ElementsAre("03_tech_authsuccess", "04_tech_downloadremoteconfigsuccess",
                            "05_tech_contentdownloadsuccess", "04_tech_updatecontentsuccess",
                            "06_tech_parsecontentsuccess", "06_1_tech_validatecontentsuccess",
                            "07_tech_nakamaauthsuccess", "08_tech_worldloadsuccess", "10_tech_playerloaded",
                            "09_tech_realtimeserverconnected", "step_name_11_tech_apploading_finish"));
    EXPECT_EQ(Client().ScenesLoader->CurrentWorldSceneName(), "Worlds/Village");
    EXPECT_TRUE(The<WorldEntryPoint>().Services().Params.GarageRoom);
    // The first number in the id counts the starts: "1.1." here, and "2.1." after the restart
    // below.
    EXPECT_THAT(The<LoadingScreen>().LoadScheduler().Nodes().front().Id, HasSubstr("1.1."));
    // A copy, since the restart replaces the client and its user.
    const std::string userId = Client().User->UserId();

    Restart();
    ASSERT_TRUE(ReachesTheWorld());
    EXPECT_EQ(Client().User->UserId(), userId);
    EXPECT_THAT(Milestones(false), Contains("03_tech_authsuccess"));
    EXPECT_THAT(The<LoadingScreen>().LoadScheduler().Nodes().front().Id, HasSubstr("2.1."));
}

TEST_F(StartUpTest, TheButtonOfABanLeadsIntoANewGame)
{
    EmptyTheTown();
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    const std::string banned = Client().User->UserId();
    TheRealm->Meta().Ban(banned);
    EXPECT_THAT(AwaitStatusMessage(), HasSubstr("banned"));
    // Escape must not close this window, because its button is the way on. The frames give the key
    // time to take effect before the check.
    Input::Send::Press(Key::Escape);
    RunFrames(2);
    EXPECT_TRUE(The<AuthStatusWindow>().IsShown());
    The<AuthStatusWindow>().Press();
    ASSERT_TRUE(ReachesTheWorld());
    EXPECT_NE(Client().User->UserId(), banned);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("User account banned")));
}

TEST_F(StartUpTest, ARestartDisposesWorldGarageAndClientInThatOrder)
{
    WriteAsset("Unused.json", "{}");
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    SkipGarage(); // a visit would end with the world
    // The load is held only inside this function and ends with it. What remains is a reference
    // that turns false once the object is gone.
    const Engine::Ref<SceneObject> unused = [] {
        const std::shared_ptr<AssetLoad> load = Catalogue::Load("Unused");
        load->Wait();
        return load->Get<SceneObject>();
    }();
    const Engine::Ref<TemplatePool> pool = Client().TemplatePool;
    std::vector<std::string> disposed;
    // Each callback notes its name only if the pool and the otherwise unused asset still exist at
    // that moment. So the list proves both the order and that neither is released before the last
    // of the three is disposed.
    const auto note = [&](const char* name) {
        return [&, name] { disposed.push_back(pool && unused ? name : "too late"); };
    };
    The<ClientInitializationScene>().SetOnDispose(note("client"));
    The<GarageRoom>().SetOnDispose(note("garage"));
    The<WorldEntryPoint>().SetOnDispose(note("world"));
    GameRestarter& restarter = The<ClientEntryPoint>().Restarter();
    ASSERT_TRUE(RunUntil([&] { return restarter.HasSavedData() && restarter.LastNetId != 0; }));
    // Waits until no call is under way before the number is read, so that a late answer cannot
    // change it ahead of the comparison after the restart.
    ASSERT_TRUE(RunUntil([] { return !Client().NakamaClient->HasCallsUnderWay(); }));
    const int64_t netId = restarter.LastNetId;

    Restart();
    RunFrames();

    EXPECT_THAT(disposed, ElementsAre("world", "garage", "client"));
    // The references to the old objects must have turned false, and after so short a run the new
    // client has neither user nor content yet.
    EXPECT_FALSE(pool || unused || Client().User || Client().Content);
    // The restarter outlives the client, so the reference taken before the restart still holds,
    // and the number must carry over.
    EXPECT_EQ(restarter.LastNetId, netId);
}

TEST_F(StartUpTest, ARestartLosesNoQueuedCall)
{
    EmptyTheTown();
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    // No frame runs between these calls and the restart. The second call decides the outcome: were
    // it lost, or the order turned round, "female" would not be the value afterwards.
    for (const char* gender : {"male", "female"})
        Client().User->ProfileSettings().GenderChange(gender);
    Restart();
    ASSERT_TRUE(ReachesTheWorld());
    EXPECT_EQ(Client().User->ProfileSettings().Gender().Value(), "female");
}

TEST_F(StartUpTest, TwentyRestartsLeaveNothingBehind)
{
    // Some threads are kept for later work: as many as were ever needed at once, which a busy machine decides.
    const auto fillUpIdleThreads = [] {
        constexpr int MoreThanAreKept = 8;
        // No job can leave before all eight have arrived, which takes eight threads at once. So
        // the number of idle threads is at its full height whenever it is counted. The jobs share
        // the latch, which must last until the last of them has left it.
        const auto allAtWork = std::make_shared<std::latch>(MoreThanAreKept);
        std::vector<Task<>> jobs;
        for (int job = 0; job < MoreThanAreKept; ++job)
            jobs.push_back(RunInBackground([allAtWork] { allAtWork->arrive_and_wait(); }));
        const Task<> done = AllOf(jobs);
        EXPECT_TRUE(RunUntil([&] { return done.IsDone(); }));
    };
    // With the default, any number of listeners passes the wait below. The last round hands in the
    // number of the first, and so gives late listeners time to end before they are counted.
    const auto countAfterARestart = [&](int64_t settledListeners = INT64_MAX) {
        Restart();
        EXPECT_TRUE(ReachesTheWorld());
        // The room's welcome opens a typeface that stays, so every round must get that far.
        EXPECT_TRUE(RunUntil([] { return !Client().RealtimeClient->Room().Value()->SyncChat().Messages().empty(); }));
        RunFrames();
        // The client is unloaded before the count, so that only what outlasts it is measured.
        The<ClientEntryPoint>().Restarter().ScenesLoader().UnloadClient();
        RunFrames(2);
        // A wait for a frame or for a time may outlast the client, but must end.
        EXPECT_TRUE(RunUntil([&] { return Loop::ListenerCount() <= settledListeners; }, FrameSeconds));
        fillUpIdleThreads();
        // Linux lists one directory entry here for each thread of the process.
        const auto threads = std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
        return std::array<int64_t, 3>{Object::LiveCount(), Loop::ListenerCount(), threads};
    };
    EmptyTheTown();
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    // Measured after a restart and not after the first start, so that things made once and then
    // kept are already in it. With the eighteen rounds and the last one below this makes twenty.
    const std::array<int64_t, 3> first = countAfterARestart();
    for (int restart = 0; restart < 18; ++restart)
        countAfterARestart();
    // Compares objects, listeners and threads one by one. Fewer than in the first round is
    // allowed, more is not.
    EXPECT_THAT(countAfterARestart(first[1]), Pointwise(Le(), first));
}

TEST_F(StartUpTest, ARestartMayComeAtAnyFrameOfTheStart)
{
    EmptyTheTown();
    Boot();
    // Each round lets the new start live one frame longer than the round before, until one lives
    // long enough to be loaded.
    for (int frames = 0; The<LoadingScreen>().CurrentStep() != LoadingStep::Loaded; ++frames)
    {
        Restart();
        int left = frames;
        // With `frames` at 2 the condition sees 2, 1 and 0, and is true at its third look.
        ASSERT_TRUE(RunUntil([&] { return left-- == 0; }));
    }
    // Inactive objects are searched too, so that a world left over from a start that was cut short
    // cannot hide.
    EXPECT_THAT(Scene::FindAllAnywhere<WorldEntryPoint>(Inactive::Include), SizeIs(1));
    EXPECT_THAT(Scene::FindAllAnywhere<TemplatePool>(Inactive::Include), SizeIs(2)) << "the client's and the room's";
}

TEST_F(StartUpTest, TheGameMayBeClosedAtAnyStepOfTheStart)
{
    EmptyTheTown();
    AtEveryStepOfAStart([] { Scene::AnnounceQuitting(); });
}

TEST_F(StartUpTest, TheServerMayGoAtAnyStepOfTheStartAndComeBack)
{
    EmptyTheTown();
    LocalRealm::RealmOptions options = RealmWithGameData();
    // The database lies in a file, so that each new realm still knows the player of the one
    // before.
    options.DatabasePath = Folder() + "/realm.sqlite";
    // The first realm gets its port without a wish; the later ones must take the same, or the
    // client would look for them in vain.
    options.Port = TheRealm.emplace(options).Port();
    std::set<std::string> players;
    AtEveryStepOfAStart([&] {
        TheRealm.reset();
        RunFrames(10);
        TheRealm.emplace(options);
        const auto isPlaying = [] {
            // Pressed at every look, because the message may come at any time during the wait.
            The<AuthStatusWindow>().Press();
            // Loaded alone would not do: in the last run that was reached before the server went,
            // so the connection has to be ready again as well.
            return The<LoadingScreen>().CurrentStep() == LoadingStep::Loaded && Client().NakamaClient->IsReady();
        };
        ASSERT_TRUE(RunUntil(isPlaying, FrameSeconds / 4));
        players.insert(Client().User->UserId());
    });
    // However often the start was broken off, it must be the same player and not a new account.
    EXPECT_THAT(players, SizeIs(1));
    // How many errors there are depends on the step that was hit, so they are taken without a
    // comparison.
    TakeErrors();
}

TEST_F(StartUpTest, AServerThatComesLaterIsFoundWithoutAPress)
{
    LocalRealm::RealmOptions options = RealmWithGameData();
    // Port and address are noted while the realm still exists, since it is gone by the time of the
    // boot.
    options.Port = TheRealm->Port();
    BuildInfoSettings::LoadInstance()->AuthUrls = {TheRealm->AuthUrl()};
    TheRealm.reset();
    Boot();
    EXPECT_EQ(AwaitStatusMessage(), "The server cannot be reached.");

    TheRealm.emplace(options);
    // One frame of ten seconds, long enough for the client to ask again by itself.
    RunFrames(1, 10);
    ASSERT_TRUE(ReachesTheWorld());
    EXPECT_FALSE(The<AuthStatusWindow>().IsShown());
}

TEST_F(StartUpTest, ALocalRealmThatCannotStartTellsWhy)
{
    Boot();
    // The return type has to be written out, as it would be deduced as void from a body that only
    // throws.
    BuildInfoSettings::LoadInstance()->StartLocalRealm = []() -> std::string { throw std::runtime_error("disk full"); };
    EXPECT_THAT(AwaitStatusMessage(), AllOf(HasSubstr("Your progress"), HasSubstr("disk full")));
}

TEST_F(StartUpTest, WhoBeginsAnewBecauseOfDamagedFilesIsToldOnce)
{
    EmptyTheTown();
    LocalRealm::RealmOptions options = RealmWithGameData();
    options.DatabasePath = Paths::UserData() + "/realm.sqlite";
    options.PrepareNewPlayer = nullptr;
    // Both copies of a file are damaged together, since with a good spare no new game would begin.
    // The second set takes the device id along with the preferences.
    const std::vector<std::string> damages[] = {{"realm.sqlite", "realm.sqlite.spare"},
                                                {"device-id", "preferences.json", "preferences.spare.json"}};
    // Three runs for each set: an undisturbed one that leaves good files, one that finds them
    // damaged, and one that must reach the world without a press.
    for (const std::vector<std::string>& damaged : damages)
        for (const bool isTold : {false, true, false})
        {
            for (const std::string& file : damaged)
                if (isTold)
                    Files::Write(Paths::UserData() + "/" + file, "damaged");
            TheRealm.emplace(options);
            Boot();
            if (isTold)
            {
                EXPECT_THAT(AwaitStatusMessage(), HasSubstr("a new game begins"));
                The<AuthStatusWindow>().Press();
            }
            ASSERT_TRUE(ReachesTheWorld());
            // The client ends first, then the realm that it talks to. Only then are the files free
            // to be overwritten for the next run.
            Loop::Reset();
            TheRealm.reset();
        }
    // Two files of the first set and three of the second, each damaged once.
    EXPECT_THAT(DamagedFiles::Names(), SizeIs(5));
    EXPECT_THAT(TakeErrors(), Each(HasSubstr("damaged")));
}

TEST_F(StartUpTest, WhoGoesOnWithTheSpareCopyIsToldOnceThatTheLastSecondsMayBeMissing)
{
    EmptyTheTown();
    LocalRealm::RealmOptions options = RealmWithGameData();
    options.DatabasePath = Paths::UserData() + "/realm.sqlite";
    const std::vector<std::string> preferences = {"preferences.json", "preferences.spare.json"};
    // Only the database without its spare calls for a message. The preferences are lost once
    // before and once after it: the loss alone must not bring up the message, nor make it come a
    // second time.
    const std::vector<std::string> damages[] = {{}, preferences, {"realm.sqlite"}, {}, preferences};
    for (const std::vector<std::string>& damaged : damages)
    {
        const bool isTold = damaged.size() == 1;
        for (const std::string& file : damaged)
            Files::Write(Paths::UserData() + "/" + file, "damaged");
        TheRealm.emplace(options);
        Boot();
        if (isTold)
        {
            EXPECT_THAT(AwaitStatusMessage(), HasSubstr("Your last seconds of play may be missing"));
            The<AuthStatusWindow>().Press();
        }
        ASSERT_TRUE(ReachesTheWorld());
        Loop::Reset();
        TheRealm.reset();
    }
    EXPECT_THAT(TakeErrors(), Each(HasSubstr("damaged")));
}

TEST_F(StartUpTest, ABannedPlayerIsTold)
{
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    TheRealm->Meta().Ban(Client().User->UserId());
    // No frame runs between the ban and this reset, so it is the second start that meets the ban.
    Loop::Reset();

    Boot();
    EXPECT_EQ(AwaitStatusMessage(), "This account has been banned.");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("banned")));
}

TEST_F(StartUpTest, AWorldThatCannotLoadOffersARestart)
{
    WriteAsset("scenes/Worlds/Village.json", R"({"Objects": []})");
    Boot();
    EXPECT_THAT(AwaitStatusMessage(), HasSubstr("Details: Failed to find"));
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("Failed to find 'WorldEntryPoint' on root objects in scene 'Worlds/Village'")));

    // Takes the test's own scene away, so that the restart finds a world it can load.
    Files::Remove(Folder() + "/assets/scenes");
    The<AuthStatusWindow>().Press();
    EXPECT_TRUE(ReachesTheWorld());
}

TEST_F(StartUpTest, AWorldWithoutTheBikeStaysBehindTheLoadingScreenAndSaysSo)
{
    EmptyTheTown();
    WriteAsset("bikes/Courier.json", "{");
    Boot();
    EXPECT_THAT(AwaitStatusMessage(), HasSubstr("Details: assets/bikes/Courier.json, line 1"));
    EXPECT_NE(The<LoadingScreen>().CurrentStep(), LoadingStep::Loaded);
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Courier")));
}

TEST_F(StartUpTest, ARoomInAnotherWorldIsRefusedWithTheNameOfThatWorld)
{
    EmptyTheTown();
    LocalRealm::RealmOptions options = RealmWithGameData();
    options.Rooms.World = "HarbourCircuit";
    TheRealm.emplace(options);
    Boot();
    EXPECT_THAT(AwaitStatusMessage(), HasSubstr("Start the game with --world HarbourCircuit"));
    EXPECT_FALSE(Client().RealtimeClient->IsInRoom());
    // Gives the client time for another attempt. It must make none, which the single error below
    // confirms.
    RunSeconds(3);
    EXPECT_FALSE(Client().RealtimeClient->IsInRoom());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("--world HarbourCircuit")));
}

TEST_F(StartUpTest, ALocalGameServerTakesThePlaceOfTheRegion)
{
    EmptyTheTown();
    const LocalRealm::RoomServer local({.World = World, .Riders = 2});
    Catalogue::Get<EnvironmentData>("settings/EnvironmentData")->LocalGameServer = {local.RealtimePort(),
                                                                                    local.WWWPort()};
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    // The two riders of the local server and the player.
    EXPECT_TRUE(RunUntil([] { return Client().RealtimeClient->NetworkPlayers().Count() == 3; }));
    // The client has to end before `local` is destroyed at the end of this function, as it is
    // still connected to it.
    Loop::Reset();
}

TEST_F(StartUpTest, AnUpdateThatTheServerBrokeOffIsCompletedByTheNextStart)
{
    ContentPacker packer;
    for (const std::string& name : Files::List(Paths::Asset("content")))
        packer.AddText(name, Text::Replace(*Files::Read(Paths::Asset("content/" + name)), "Try again", "Once more"));
    const MemoryWebContentStorage newer = packer.Pack();
    const auto serve = [&](bool isWhole) {
        // The handler stays with the realm after `serve` returns, so it holds its own copies.
        TheRealm->Http().Route("/content/*", [newer, isWhole](const HttpExchange& exchange) {
            const std::string name = exchange.Path.substr(exchange.Path.rfind('/') + 1);
            // In the broken state the catalogue arrives but the files it names do not, so the
            // client knows of an update that it cannot complete.
            exchange.Reply(isWhole || name == "catalog.bytes" ? 200 : 503, newer.LoadBytes(name).value_or(""));
        });
    };
    serve(false);
    Boot();
    EXPECT_EQ(AwaitStatusMessage(), "The game data could not be read.\nDetails: Download error HTTP status 503");
    TakeErrors();
    RunFrames(1, 10);
    EXPECT_FALSE(The<AuthStatusWindow>().IsShown()) << "it asks again without a press";
    AwaitStatusMessage();
    TakeErrors();
    Loop::Reset();

    serve(true);
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    const WebContent::Phrases& phrase = Client().Content->Phrases.At("starterror_reconnect_btn");
    // Only the newer pack has this text, so the phrase shows that the update was completed and is
    // in use.
    EXPECT_EQ(phrase.TranslationsResolve.Translate("en-US")->Text, "Once more");
}

TEST_F(StartUpTest, TheServersClockIsAskedUntilItAnswersAndThenGoesOnWithTheUptime)
{
    LocalRealm::RealmOptions options = RealmWithGameData();
    // The server's clock stands still, so any progress seen later comes from the client's uptime.
    options.Clock = [] { return 1'700'000'000; };
    TheRealm.emplace(options);
    TheRealm->Meta().AddFault({.What = Fault::Kind::Refuse, .CallName = "get_time"});
    // Lets the uptime run before the start. A clock that took the server's answer as given at
    // uptime zero would be some twelve seconds ahead.
    RunFrames(1, 12.7f);
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Unable to sync server time.")));

    // One frame of 87.5 seconds brings the uptime to about 100.2.
    Loop::RunFrame(100.2f - 12.7f, FrameSeconds);
    EXPECT_EQ(The<ServerTimeSystem>().GetTimeSec(), 1'700'000'088);
}

TEST_F(StartUpTest, AStepThatKeepsFailingIsShownWithItsReason)
{
    // The largest signed 64-bit number: the answer is well formed, but no time can be reckoned
    // from it.
    const std::string absurd = R"({"error":"","customData":{"time":9223372036854775807}})";
    // Three bad answers use up the attempts and bring up the message, whereas the single refusal
    // in the test above is overcome without one. The press then meets a server without faults.
    for (int count = 0; count < 3; ++count)
        TheRealm->Meta().AddFault({.What = Fault::Kind::Rubbish, .CallName = "get_time", .Text = absurd});
    Boot();
    ASSERT_TRUE(RunUntil([] { return The<AuthStatusWindow>().IsShown(); }, FrameSeconds));
    EXPECT_THAT(AwaitStatusMessage(), HasSubstr("Unable to sync server time."));
    The<AuthStatusWindow>().Press();
    EXPECT_TRUE(ReachesTheWorld());
    EXPECT_THAT(TakeErrors(), SizeIs(3));
}

TEST_F(StartUpTest, TheServersDaysAndTheRoomsClockIgnoreTheTimeZoneOfTheDevice)
{
    constexpr float SecondsThatATestMayTake = 600;
    TheRealm.reset();             // its threads read the environment
    // In this notation a minus sign means east of Greenwich.
    setenv("TZ", "EAST-9", true); // nine hours east
    tzset();
    EmptyTheTown();
    TheRealm.emplace(RealmWithGameData());
    Boot();
    ASSERT_TRUE(ReachesTheWorld());

    const IServerTimeSystem& server = The<ServerTimeSystem>();
    // The first, the second and the last second of one day. Nine hours of shift would move the
    // borders by 32400 seconds, and the room's clock below far beyond its limit of 600.
    for (const int64_t time : {SecondsPerDay, SecondsPerDay + 1, 2 * SecondsPerDay - 1})
    {
        EXPECT_EQ(server.GetDayStartTime(time), SecondsPerDay) << time;
        EXPECT_EQ(server.GetNextDayStartTime(time), 2 * SecondsPerDay) << time;
    }
    EXPECT_THAT(The<WorldEntryPoint>().Services().Riding.TimeProvider.GetCurrentTime(),
                AllOf(Ge(0), Lt(SecondsThatATestMayTake)));
    Loop::Reset();
    TheRealm.reset();
}

TEST_F(StartUpTest, AChangedSettingReachesTheDiskWithinSeconds)
{
    Boot();
    ASSERT_TRUE(ReachesTheWorld());
    Preferences::SetInt("Changed", 1);
    // A single frame of three seconds has to be enough for the change to be saved, without a call
    // that asks for it.
    Loop::RunFrame(3, FrameSeconds);
    Loop::Reset();
    EXPECT_EQ(Preferences::GetInt("Changed"), 1);
}
}
