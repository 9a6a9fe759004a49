/*
 * Provides the cheats page of the debug window. A table pairs each action's name with a member
 * function, and Init hands it over to have the controls made. Actions on the user, the missions or
 * the world run only while a world is loaded; those on preferences, adverts and the crash reporter
 * do without one. Actions that wait for the server run as coroutines and look at the world again
 * afterwards. Windows and sign-ins started here are collected in _disposable, which is cleared
 * when the world unloads.
 */
#include "Client/DebugWindow/DebugCheatsPage.h"

#include "Client/CameraSystem/WorldCamera.h"
#include "Client/DebugWindow/DebugCornerInfo.h"
#include "Client/DebugWindow/LoadWorld.h"
#include "Client/DebugWindow/WorldDebugContext.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/UI/Garage/Stunts/GarageStuntDemoWindow.h"
#include "Client/UI/Garage/Stunts/GarageStuntWindow.h"
#include "Client/UI/Settings/Notifications/NotificationSettingsWindow.h"
#include "Client/UI/Settings/Profile/UserProfileWindow.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/InterfaceServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/SessionServices.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/DeviceServices.h"
#include "Engine/Device/Preferences.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Runtime/Extensions/StringExtensions.h"
#include "Runtime/Log.h"
#include "Shared/User/Calls/Debug.h"
#include "Shared/User/IAdvertSystem.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserNotifications.h"
#include "Shared/User/Parts/UserStuntMissions.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(DebugCheatsPage, DebugPage, FIELD(_debugCornerInfo));

namespace
{
constexpr std::string_view DebugInfoHiddenKey = "debugInfoIsHidden";
constexpr const char* SecondStuntMissionId = "001";

// Only the id differs between two test missions. The state is stored as the text of the enum
// value, as the DTO takes it.
StuntMissionDTO TestStuntMission(const char* id)
{
    return {.missionId = id,
            .state = EnumText(StuntMissionState::STATE_AVAILABLE),
            .timer = 1000,
            .basePoints = 250,
            .baseRewardSoft = 100,
            .baseRewardLike = 10,
            .bikeType = "A",
            .stuntCategory = "CODE"};
}

/// The first stunt of the shop, which leaves out those that are hidden. Empty if there is none.
std::string FirstStunt(const Content& content)
{
    const auto first = std::ranges::find(content.Stunts, false, &WebContent::Stunts::Hidden);
    return first == content.Stunts.end() ? "" : std::string(first->Code);
}

// Walks the whole list and keeps overwriting the result, so the last match wins. With A priced, B
// without prices and C hidden, the result is A. It stays empty if nothing matches.
std::string LastStunt(const Content& content)
{
    std::string last;
    for (const WebContent::Stunts& stunt : content.Stunts)
        if (!stunt.Hidden && !stunt.StuntPrices.empty()) // else it can only be won
            last = stunt.Code;
    return last;
}
}

// The functions differ in what they take: SetClientVersion an int, SetServerEnvronment a string,
// SetOnBike a bool. Changing a signature therefore also changes the kind of action that the entry
// stands for. The table is built on the first call and shared from then on.
const std::vector<DebugActionEntry<DebugCheatsPage>>& DebugCheatsPage::Actions()
{
    static const std::vector<DebugActionEntry<DebugCheatsPage>> table = {
        {"SkipTutorial", &Self::SkipTutorial},
        {"RegenerateBikeDeliveryMission", &Self::RegenerateBikeDeliveryMission},
        {"FinishBikeDeliveryMission", &Self::FinishBikeDeliveryMission},
        {"ShowAdvertDebugger", &Self::ShowAdvertDebugger},
        {"LoadAdvert", &Self::LoadAdvert},
        {"AddStuntMissions", &Self::AddStuntMissions},
        {"StartStuntMission", &Self::StartStuntMission},
        {"CompleteStuntMission", &Self::CompleteStuntMission},
        {"CancelStuntMission", &Self::CancelStuntMission},
        {"NotificationPatchA", &Self::NotificationPatchA},
        {"NotificationPatchB", &Self::NotificationPatchB},
        {"ShowStunts", &Self::ShowStunts},
        {"BuyFirstStunt", &Self::BuyFirstStunt},
        {"BuyLastStunt", &Self::BuyLastStunt},
        {"EquipLastStunt", &Self::EquipLastStunt},
        {"RestartGame", &Self::RestartGame},
        {"OpenGarage", &Self::OpenGarage},
        {"OpenGarageStuntDemoWindow", &Self::OpenGarageStuntDemoWindow},
        {"OpenGarageStuntWindow", &Self::OpenGarageStuntWindow},
        {"OpenNotifications", &Self::OpenNotifications},
        {"OpenProfile", &Self::OpenProfile},
        {"CheckSocialLink", &Self::CheckSocialLink},
        {"CreateSocialLink", &Self::CreateSocialLink},
        {"RemoveSocialLink", &Self::RemoveSocialLink},
        {"RebindSocialLink", &Self::RebindSocialLink},
        {"RestoreSocialLink", &Self::RestoreSocialLink},
        {"TeleportToTrackedPoint", &Self::TeleportToTrackedPoint},
        {"SetClientVersion", &Self::SetClientVersion},
        {"SetServerEnvronment", &Self::SetServerEnvronment},
        {"ClearPlayerPrefs", &Self::ClearPlayerPrefs},
        {"SetOnBike", &Self::SetOnBike},
        {"ShowHideDebugInfo", &Self::ShowHideDebugInfo},
        {"ThrowTestException", &Self::ThrowTestException},
        {"LoadTrackScene", &Self::LoadTrackScene},
    };
    return table;
}

// The user must exist by now, as the corner info takes the id from it. The visibility comes from
// the preferences, so a choice made in an earlier run still holds.
void DebugCheatsPage::Init()
{
    DebugPage::Init();
    _debugCornerInfo->Initialize(Client().User->UserId());
    _debugCornerInfo->SetVisible(IsDebugInfoVisible());
    CreateDebugActions(Actions());
}

void DebugCheatsPage::OnWorldLoaded(WorldDebugContext& world)
{
    DebugPage::OnWorldLoaded(world);
    _debugCornerInfo->SetCamera(world.World.Scene.Camera);
}

// Undoes OnWorldLoaded in reverse: the corner info lets go of the world's camera and the collected
// windows and sign-ins are released before the base class handles the unloading.
void DebugCheatsPage::OnWorldUnloaded()
{
    _debugCornerInfo->SetCamera(nullptr);
    _disposable.Clear();
    DebugPage::OnWorldUnloaded();
}

// The player's state

void DebugCheatsPage::SkipTutorial()
{
    if (_world)
        _world->World.Interface.Tutorial.SkipTutorial();
}

void DebugCheatsPage::RegenerateBikeDeliveryMission()
{
    if (_world)
        Client().User->BikeDeliveryMissions().ForceRegenerateMission();
}

void DebugCheatsPage::FinishBikeDeliveryMission()
{
    if (_world)
        Client().User->BikeDeliveryMissions().TryFinishMission(true, 1);
}

void DebugCheatsPage::AddStuntMissions()
{
    if (_world)
        Client().User->StuntMissions().AddStuntMissions(
            {TestStuntMission("000"), TestStuntMission(SecondStuntMissionId)});
}

void DebugCheatsPage::StartStuntMission()
{
    // This is the id of the second mission that AddStuntMissions hands over, so that action is the
    // one to run first.
    if (_world)
        Client().User->StuntMissions().StartStuntMission(SecondStuntMissionId);
}

void DebugCheatsPage::CompleteStuntMission()
{
    constexpr int Points = 500;
    if (_world)
        Client().User->StuntMissions().CompleteStuntMission(Points);
}

void DebugCheatsPage::CancelStuntMission()
{
    if (_world)
        Client().User->StuntMissions().CancelStuntMission();
}

void DebugCheatsPage::PatchNotifications(bool isAllowed, int from, int to)
{
    if (!_world)
        return;
    const auto& rules = Client().Content->Notifications;
    OrderedMap<int, bool> allowances;
    // The first and the last rule get the same allowance, and those between are left out: ids 3, 5
    // and 9 give entries for 3 and 9. A single rule gives one entry. The check for emptiness is
    // needed because an empty list has no element before its end.
    if (!rules.empty())
        allowances[rules.begin()->Id] = allowances[std::prev(rules.end())->Id] = isAllowed;
    Client().User->Notifications().UpdateBatch(isAllowed, allowances, from, to);
}

void DebugCheatsPage::ShowStunts()
{
    if (!_world)
        return;
    std::vector<std::string> equipped;
    for (const UserStunts::EquippedStunt& stunt : Client().User->Stunts().EquippedStunts())
        equipped.push_back(Format("{0} - {1}", stunt.Code, stunt.Button));
    std::vector<std::string> available;
    for (const UserStunts::AvailableStunt& stunt : Client().User->Stunts().AvailableStunts())
        available.push_back(stunt.Code);
    // As an error, so that it is seen wherever errors are.
    Log::Error("equippedStunts = " + Text::Join(equipped, ",") + " availableStunts = " + Text::Join(available, ","));
}

// Waits for the call to end before it logs, so that the lists are read after the purchase or the
// equipping and not before. The call's result is not looked at. ShowStunts checks the world anew,
// since it may have been unloaded during the wait.
Task<> DebugCheatsPage::ShowStuntsAfter(RpcCall call)
{
    co_await call;
    ShowStunts();
}

void DebugCheatsPage::BuyFirstStunt()
{
    if (_world)
        ShowStuntsAfter(Client().User->Stunts().BuyStunt(FirstStunt(*Client().Content)));
}

void DebugCheatsPage::BuyLastStunt()
{
    if (_world)
        ShowStuntsAfter(Client().User->Stunts().BuyStunt(LastStunt(*Client().Content)));
}

void DebugCheatsPage::EquipLastStunt()
{
    // Picks its stunt through LastStunt just as BuyLastStunt does, so both act on the same one.
    if (_world)
        ShowStuntsAfter(Client().User->Stunts().EquipStunt(0, LastStunt(*Client().Content)));
}

// Places and windows

void DebugCheatsPage::RestartGame()
{
    if (_world)
        _world->World.Session.AuthSystem->RestartGame(false);
    // The debug window is asked to close even if there was no world to act on. The actions below
    // that open the garage or a window do the same.
    RequestDebugWindowClose();
}

void DebugCheatsPage::OpenGarage()
{
    if (_world)
        _world->World.Garage.GaragesSystem.OpenGarageRoom(true);
    RequestDebugWindowClose();
}

void DebugCheatsPage::OpenGarageStuntDemoWindow()
{
    if (_world)
        Client()
            .WindowManager
            ->Show<GarageStuntDemoWindow>({.BikeId = Client().User->Bikes().EquippedBikeId().Value(),
                                           .StuntCode = FirstStunt(*Client().Content),
                                           .StuntDemo = _world->World.Scene.StuntDemo})
            .AddTo(_disposable);
    RequestDebugWindowClose();
}

void DebugCheatsPage::OpenGarageStuntWindow()
{
    if (_world)
    {
        const auto& checks = Client().User->StuntChecks().StuntChecks().Items();
        // The window is given the first stunt check of the user, or null when there is none.
        Client()
            .WindowManager
            ->Show<GarageStuntWindow>(
                {.StuntCheck = checks.empty() ? nullptr : checks.front(), .StuntDemo = _world->World.Scene.StuntDemo})
            .AddTo(_disposable);
    }
    RequestDebugWindowClose();
}

void DebugCheatsPage::OpenNotifications()
{
    if (_world)
        Client()
            .WindowManager->Show<NotificationSettingsWindow>(&*_world->World.Session.NotificationSystem)
            .AddTo(_disposable);
    RequestDebugWindowClose();
}

void DebugCheatsPage::OpenProfile()
{
    if (_world)
        Client().WindowManager->Show<UserProfileWindow>(&*_world->World.Session.AuthSystem).AddTo(_disposable);
    RequestDebugWindowClose();
}

// Needs both a bike and a tracked point; without either, it returns early and the debug window
// stays open. The bike is put 3 units above the target, so (10, 2, 5) becomes (10, 5, 5). If a
// point is tracked but has no GPS target, the bike goes to (0, 3, 0).
void DebugCheatsPage::TeleportToTrackedPoint()
{
    constexpr Vector3 Raised{0, 3, 0};
    const Ref<PlayerBike> bike = _world ? _world->World.Riding.LocalPlayer->Bike().Value() : nullptr;
    if (!bike || !_world->World.Missions.Tracker.TrackedPointCode().Value())
        return;
    const MarkerPointTracker::Target target = _world->World.Missions.Tracker.GpsTarget().Value();
    const Vector3 place = target ? target->GpsArrowTargetPosition() : Vector3::Zero;
    bike->GetTransform().SetPosition(place + Raised);
    RequestDebugWindowClose();
}

// The switch's own flag is ignored and the rider's present state is flipped instead. The two can
// differ, as the rider may also get on or off in other ways, or be replaced along with the world.
void DebugCheatsPage::SetOnBike(bool /*isOn*/)
{
    const Ref<PlayerCharacter> rider = _world ? _world->World.Riding.LocalPlayer->Character().Value() : nullptr;
    if (rider)
        rider->SetOnBike(!rider->IsOnBike().Value());
}

// Asks the server for a track room. The result is empty without a world, and also when the reply
// carries no "roomId".
Task<std::optional<std::string>> DebugCheatsPage::GetTrackRoomRequest()
{
    if (!_world)
        co_return std::nullopt;
    const RpcCall call = Client().UserDiffHandler->Rpc(Calls::GetTrackRoom, {});
    const RpcResult result = co_await call;
    const Json* room = result.CustomData.Find("roomId");
    co_return room ? std::optional(room->AsText()) : std::nullopt;
}

void DebugCheatsPage::LoadTrackScene()
{
    if (_world)
        JoinTrackRoom();
}

// Goes through three steps: get the room's id, reconnect to that room, then load the scene that
// the joined room names. Each wait may outlast the world, so _world is checked again before it is
// used. A missing id or a failed joining ends the attempt quietly and leaves the loaded world as
// it is.
Task<> DebugCheatsPage::JoinTrackRoom()
{
    const Task<std::optional<std::string>> request = GetTrackRoomRequest();
    const std::optional<std::string> roomId = co_await request;
    if (!roomId || !_world)
        co_return;
    ConnectInfo link = Client().RealtimeClient->GetConnectInfo();
    // Only the room is replaced; the rest of the connect info stays as the client had it. It has
    // to be set before Reconnect, which is given this link.
    link.LastJoinedRoomId = *roomId;
    const RealtimeClient::RoomResult joining = Client().RealtimeClient->Reconnect(link);
    const std::optional<RoomInfo> room = co_await joining;
    if (room && _world)
        LoadWorld(Client().ScenesLoader, _world->World.Params, room->SceneName);
}

// Accounts

Task<> DebugCheatsPage::SignInAndAct(Ref<AuthSystem> auth, std::function<TaskHandle(AuthSystem&)> act)
{
    const Task<bool> login = auth->Login(AuthCode::Platform, false);
    if (co_await login)
        act(*auth);
}

void DebugCheatsPage::WithSocialAccount(std::function<TaskHandle(AuthSystem&)> act)
{
    // Tying the task to _disposable keeps a pending login from outliving the world whose
    // AuthSystem it uses.
    if (_world)
        SignInAndAct(&*_world->World.Session.AuthSystem, std::move(act)).AddTo(_disposable);
}

// This action and the four after it differ only in the call they make once signed in. Their
// lambdas capture nothing, so they hold no reference to the page while the login is pending.
void DebugCheatsPage::CheckSocialLink()
{
    WithSocialAccount([](AuthSystem& auth) { return auth.CheckSocialLink(AuthCode::Platform); });
}

void DebugCheatsPage::CreateSocialLink()
{
    WithSocialAccount([](AuthSystem& auth) { return auth.CreateSocialLink(AuthCode::Platform, false); });
}

void DebugCheatsPage::RemoveSocialLink()
{
    WithSocialAccount([](AuthSystem& auth) { return auth.RemoveSocialLink(AuthCode::Platform); });
}

void DebugCheatsPage::RebindSocialLink()
{
    WithSocialAccount([](AuthSystem& auth) { return auth.RebindSocialLink(AuthCode::Platform); });
}

void DebugCheatsPage::RestoreSocialLink()
{
    WithSocialAccount([](AuthSystem& auth) { return auth.RestoreSocialLink(AuthCode::Platform); });
}

// The device

void DebugCheatsPage::ShowAdvertDebugger()
{
    // The advert system is what this needs, so its presence is checked and not that of a world.
    if (Client().AdvertSystem)
        Client().AdvertSystem->ShowDebugger();
}

void DebugCheatsPage::LoadAdvert()
{
    // The identifier of the rewarded video comes from the content, so nothing is loaded until that
    // is there.
    if (Client().Content)
        Device::Adverts().Load(std::string(Client().Content->VideoAdSettings->RewardVideoIdentifier));
}

void DebugCheatsPage::SetClientVersion(int version)
{
    // Only the stored value changes here; nothing in this method passes it on to the running
    // client.
    Preferences::SetInt("ClientVersion", version);
    Preferences::Save();
}

void DebugCheatsPage::SetServerEnvronment(std::string environment)
{
    Preferences::SetString("Environment", environment);
    Preferences::Save();
}

// Wipes all preferences, not just those of this page. That includes the inputs remembered by the
// int and string controls, the version and environment set above, and the choice to hide the
// corner info.
void DebugCheatsPage::ClearPlayerPrefs()
{
    Preferences::Clear();
    Preferences::Save();
}

bool DebugCheatsPage::IsDebugInfoVisible() const
{
    return Preferences::GetInt(DebugInfoHiddenKey) == 0;
}

void DebugCheatsPage::ShowHideDebugInfo()
{
    // The key stores the opposite of what is asked, which makes this a flip: while the info is
    // visible, true is written as 1 and it becomes hidden; while hidden, 0 is written and it shows
    // again. The last line reads the new value back, so the display follows what was stored.
    Preferences::SetInt(DebugInfoHiddenKey, IsDebugInfoVisible());
    Preferences::Save();
    _debugCornerInfo->SetVisible(IsDebugInfoVisible());
}

void DebugCheatsPage::ThrowTestException()
{
    const std::string error = "Test Exception!";
    // The report has to be started first, since nothing after the throw would run. It takes the
    // text by value, as the local string is destroyed when the exception leaves this method.
    ReportTestCrash(error);
    throw std::runtime_error(error);
}

// Logs how the sending went, in green or red. The reporter answers only with a bool, so the
// failure message carries a fixed text in place of a cause.
Task<> DebugCheatsPage::ReportTestCrash(std::string error)
{
    const Task<bool> sending = Device::CrashReporter().Report(error);
    if (co_await sending)
        Log::Info(Colorize(Format("TestCrash has been sent successfully! Report: {0}", error), "#00FF00"));
    else
        Log::Error(Colorize(Format("TestCrash sending failed! report: {0}, exception: {1}", error, "it was not sent"),
                            "#FF0000"));
}
}
