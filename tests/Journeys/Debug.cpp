/*
 * Presses the buttons of the debug window as a player would and checks what they leave behind in
 * windows, stored user data, preferences and the error log. The fixture turns the window and the
 * realm's cheats on before a game starts, and its press helpers open the window when it is closed
 * and wait for the server's answers. One long list of buttons is run in the garage and again in
 * the city, so it has to leave the game in a state from which it can be repeated. The last test
 * leaves the window alone and fills the realm's rooms with bots.
 */
#include "Client/DebugWindow/DebugWindow.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Device/Preferences.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Rooms/RoomServer.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "Workshop/Script/Sight.h"

using namespace Game;
using namespace testing;

namespace
{
struct Debug : Testing::Journey
{
    Debug()
    {
        HasDebugWindow = true;
        Options.AllowsCheats = true;
    }

    /// Opens the window if the last action has closed it.
    void Press(const std::string& action)
    {
        // The last action may have closed the window or left it open. Tapping F1 without looking
        // could therefore close it.
        if (!The<DebugWindow>().IsVisible())
            Play("tap F1; wait DebugWindow/Panel");
        Play("click DebugWindow/" + action + "; pass 0.3");
        // What an action changes on the server is checked right after it, so its answers have to
        // be in first.
        AwaitAnswers();
    }

    void PressAll(std::initializer_list<const char*> actions)
    {
        for (const char* action : actions)
            Press(action);
    }

    /// Signs in where the service asks for that.
    void PressForAccount(const std::string& action)
    {
        Press(action);
        if (Sight::IsShown(ObjectName("QuestionWindow")))
            Play("tap F1; click QuestionWindow/Yes; wait no QuestionWindow; pass 1");
    }

    /// What leaves the player where it was pressed.
    void PressWhatStays()
    {
        // The order matters. Stunt missions are added twice because the first is completed and the
        // second cancelled, and what can be toggled is pressed twice so that it ends as it began.
        // `SetClientVersion` leaves the preference that the garage test looks for and then clears.
        PressAll({"CheatsTab",
                  "SkipTutorial",
                  "RegenerateBikeDeliveryMission",
                  "FinishBikeDeliveryMission",
                  "ShowAdvertDebugger",
                  "LoadAdvert",
                  "AddStuntMissions",
                  "StartStuntMission",
                  "CompleteStuntMission",
                  "AddStuntMissions",
                  "StartStuntMission",
                  "CancelStuntMission",
                  "NotificationPatchA",
                  "NotificationPatchB",
                  "SetClientVersion",
                  "SetServerEnvronment",
                  "SetOnBike",
                  "SetOnBike",
                  "ShowHideDebugInfo",
                  "ShowHideDebugInfo",
                  "TeleportToTrackedPoint"});
        // Creating comes before removing, so the account ends without a link and the second run
        // can create one again.
        for (const char* action : {"CheckSocialLink", "CreateSocialLink", "RemoveSocialLink"})
            PressForAccount(action);
        const std::pair<const char*, std::string> windows[] = {{"OpenGarageStuntDemoWindow", "GarageStuntDemoWindow"},
                                                               {"OpenGarageStuntWindow", "GarageStuntWindow"},
                                                               {"OpenNotifications", "NotificationSettingsWindow"},
                                                               {"OpenProfile", "UserProfileWindow"}};
        for (const auto& [action, window] : windows)
        {
            Press(action);
            Play("wait " + window + "; click " + window + "/CloseButton; wait no " + window);
        }
        // Errors are taken in three portions, so that those that are expected further down can't
        // hide one from the buttons above.
        EXPECT_THAT(TakeErrors(), IsEmpty());
        PressAll({"ShowStunts", "BuyFirstStunt", "BuyLastStunt", "EquipLastStunt"});
        // The four stunt buttons are expected to log four errors between them. Even so, the last
        // stunt ends up equipped, as the garage test checks.
        EXPECT_THAT(TakeErrors(), SizeIs(4));
        Press("ThrowTestException");
        EXPECT_THAT(TakeErrors(), ElementsAre("Test Exception!"));

        // Steps that open something are followed by the one that closes it or chooses from it: the
        // log console is closed before the next action, and a quoted name is an entry of the
        // choice just opened. Time scale and resolution end at One and 1280x720, so later steps
        // and pictures aren't affected.
        PressAll({"MainTab",
                  "TimeScales/Zero",
                  "TimeScales/Two",
                  "TimeScales/One",
                  "Actions/TargetFps",
                  "Actions/FixedDelta",
                  "TimeScales/One",
                  "Actions/GroundCheck",
                  "Actions/GroundCheck",
                  "Actions/Telemetry",
                  "Actions/Monitor",
                  "Actions/Monitor",
                  "Actions/ShowFps",
                  "Actions/ShowFps",
                  "Actions/ShowFps",
                  "Actions/ShowLogs",
                  "LogConsole/CloseButton",
                  "Actions/UnloadAssets",
                  "Actions/HardRestart",
                  "LogType/Choice",
                  "'Error'",
                  "LogType/Choice",
                  "'Info'",
                  "Resolution/Choice",
                  "'640x360'",
                  "Resolution/Choice",
                  "'1280x720*'"});
        EXPECT_THAT(TakeErrors(), IsEmpty());
    }
};

TEST_F(Debug, EveryPageHasItsPicture)
{
    StartInGarage();
    Play("tap F1; wait DebugWindow/Panel; pass 0.2; shot cheats.png; click MainTab; pass 0.2; shot main.png");
    Play("click MissionsTab; pass 0.2; shot missions.png; click StatsTab; pass 0.2; shot stats.png");
    Play("click MainTab; click ShowLogs; pass 0.2; shot log.png; click LogConsole/CloseButton; click ShowFps");
    Play("tap Escape; wait no DebugWindow/Panel; pass 0.6; shot overlays.png");
}

TEST_F(Debug, EveryCheatWorksInTheGarageAndInTheCity)
{
    StartInGarage({.Soft = 5000, .Hard = 100});
    // Taken before the cheats run, since two of them finish paid missions.
    const int money = StoredMoney("soft");
    PressWhatStays();
    EXPECT_GT(StoredMoney("soft"), money) << "a bike delivery and a stunt mission were paid";
    EXPECT_TRUE(Stored(&Diff::bikeDeliveryMissions).isPlayed);
    EXPECT_FALSE(Stored(&Diff::notifications).isAllowed);
    EXPECT_EQ(Stored(&Diff::stunts).equippedStunts->back().code, "handstand");
    EXPECT_EQ(Preferences::GetInt("ClientVersion"), -1);
    PressAll({"CheatsTab", "ClearPlayerPrefs"});
    EXPECT_FALSE(Preferences::Has("ClientVersion"));

    Play("tap F1; ride out");
    PressWhatStays();
    Press("MissionsTab");
    // Follow, Delivery, Follow: this way each kind has to take over from the other while that is
    // still running.
    for (const auto& [button, type] : {std::pair{"'Add Follow Mission'", MissionType::Follow},
                                       std::pair{"'Add Delivery Mission'", MissionType::Delivery},
                                       std::pair{"'Add Follow Mission'", MissionType::Follow}})
    {
        Press(button);
        // Comparing the type is what tells the new mission from the one before it; that some
        // mission runs would already be true.
        WaitUntil("the mission runs", [type = type] {
            const std::shared_ptr<IMission> mission = Services().Missions.Controller.Mission();
            return mission && mission->Type() == type;
        });
    }
    // Read before the jump, so that the check doesn't depend on where the arrow points after
    // arrival.
    const Vector3 target = Services().Missions.Tracker.GpsTarget().Value()->GpsArrowTargetPosition();
    PressAll({"CheatsTab", "TeleportToTrackedPoint"});
    EXPECT_LT(Distance(Services().Riding.LocalPlayer->WorldPosition(), target), 20);
}

TEST_F(Debug, ARealmWithoutCheatsRefuses)
{
    // The fixture's constructor has allowed cheats. This has to be undone before the start, while
    // the options can still take effect.
    Options.AllowsCheats = false;
    ShowsEveryError = true;
    StartInGarage();
    Press("LoadTrackScene");
    Play("wait StatusWindow/'*ERR_NOT_ALLOWED*'");
}

TEST_F(Debug, AnAccountIsTakenOverAndTakenBack)
{
    // A new device id makes the next start a new user, whose id is returned.
    const auto startAsSomeoneElse = [this] {
        DeviceIdProvider::StartNewGame();
        StartInGarage();
        return Client().User->UserId();
    };
    // Three users in turn: the first creates the link, the second takes it over and is the owner
    // from then on, and the third gets the owner's account back through it.
    startAsSomeoneElse();
    PressForAccount("CreateSocialLink");
    Quit();
    const std::string owner = startAsSomeoneElse();
    PressForAccount("RebindSocialLink");
    Quit();
    EXPECT_NE(startAsSomeoneElse(), owner);
    PressForAccount("RestoreSocialLink");
    Press("RestartGame");
    // There is no user for a while during the restart, so the pointer is checked before the id.
    WaitUntil("the owner is back", [&] { return Client().User && Client().User->UserId() == owner; });
}

TEST_F(Debug, AnotherWorldAndAnotherBikeAreLoadedAndRidden)
{
    Start({.Bikes = {1, 2}});
    Press("LoadTrackScene");
    // The screen has to be seen coming before it is awaited to go. Otherwise the second wait would
    // be met at once, before the loading has begun.
    Play("wait LoadingScreen; wait no LoadingScreen within 60; shot track.png");
    EXPECT_EQ(Client().ScenesLoader->CurrentWorldSceneName(), "Worlds/HarbourCircuit");
    PressAll({"MainTab", "World/Choice", "'Worlds/Village'"});
    Play("wait LoadingScreen; wait no LoadingScreen within 60");
    EXPECT_EQ(Client().ScenesLoader->CurrentWorldSceneName(), "Worlds/Village");
    Press("MainTab");
    // Bike 3 isn't among those given at the start, so the choice has to work for a bike that the
    // player doesn't own yet.
    for (const auto& [bike, id] : {std::pair{"'Courier'", 1}, std::pair{"'Thunderhead'", 3}})
    {
        PressAll({"Bike/Choice", bike});
        WaitUntil("the bike is equipped", [id = id] { return Client().User->Bikes().EquippedBikeId().Value() == id; });
    }
    Play("tap F1; ride out");
    PressAll({"CheatsTab", "OpenGarage"});
    Play("wait GarageMainWindow");
}

TEST_F(Debug, AHundredBotsFindARoomEach)
{
    // The bots come second to some.
    Options.Rooms.Riders = 4;
    const LocalRealm::RoomServer& rooms = Realm().Rooms();
    WriteAsset(
        "scenes/ManyBots.json",
        R"({"Objects": [{"Components": [{"Type": "BotsEntryPoint", "ClientTemplate": "templates/network/RealtimeClient",
                   "BotsCount": 100, "MaxBotsInRoomCount": 20, "OrleansIP": "127.0.0.1", "RealtimePort": )" +
            std::to_string(rooms.RealtimePort()) + R"(, "RealtimeWWWPort": )" + std::to_string(rooms.WWWPort()) +
            "}]}]}");
    Scene::LoadNow("ManyBots").Activate();
    std::map<std::string, int> bots;
    const auto areAllThere = [&] {
        // This is asked again and again until it holds. Without clearing, the bots of earlier
        // rounds would be counted twice.
        bots.clear();
        int count = 0;
        for (const auto& client : Scene::FindAllAnywhere<RealtimeClient>())
            if (client->IsInRoom())
                count += ++bots[client->Room().Value()->RoomInfo().RoomId] > 0;
        return count == 100;
    };
    WaitUntil("all bots are in a room", areAllThere, 120);
    for (const auto& [room, count] : bots)
        EXPECT_LE(count, Realtime::StandardMaxPlayers);
    // At 20 bots a room at most, 100 need at least 5 rooms.
    EXPECT_GE(bots.size(), 5);
}
}
