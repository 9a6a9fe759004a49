/*
 * Builds the table that says which window each menu entry opens. Plain entries show a window with
 * fixed parameters, while controls and quitting have functions of their own that also act on the
 * player's choice. The openers refer to the world or to parts of its session, so the table must
 * not outlive the world, and AuthSystem and NotificationSystem have to be made before it is built.
 */
#include "Client/World/Steps/Settings.h"

#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/BikeControls/TurnWidget.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Settings/Controls/ControlTypeSettingWindow.h"
#include "Client/UI/Settings/Notifications/NotificationSettingsWindow.h"
#include "Client/UI/Settings/Profile/UserProfileWindow.h"
#include "Client/UI/Settings/Rooms/SelectShardWindow.h"
#include "Client/UI/Settings/SettingsUIMainWindow.h"
#include "Client/UI/Windows/QuestionWindow.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/SessionServices.h"
#include "Client/World/Steps/Campaign.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Loop.h"
#include "MetaNetwork/NakamaClient.h"

namespace Game::Steps
{
namespace
{
// The parameters are copied into the opener, so each click shows the window with the same ones.
template <class T>
SettingsUIProviderParams::Opener Opening(typename T::Params params = {})
{
    return [params](SettingsShowingPlace) { return Window::Client().WindowManager->Show<T>(params); };
}

WindowLease<> OpenControls(WorldServices& world)
{
    SavableValue<ControlType>& stored = world.Client.LocalDataStorage->Settings.ControlsType;
    const auto window = world.Client.WindowManager->Show<ControlTypeSettingWindow>(stored.Value());
    // The subscription belongs to the window and ends with it. A choice reaches the turn widget
    // first and is then stored.
    window->OnSelectedControlType()
        .Subscribe([&stored, hud = world.Scene.Hud](ControlType type) {
            hud->BikeUiProvider().BikeInputUi().GetTurnWidget().SelectedControlType(type);
            stored.SetValue(type);
        })
        .AddTo(window->Disposables());
    return window;
}

// The lease is taken by value so that the coroutine keeps it while it waits. A question that ends
// without an answer gives no value, which counts as a no.
Task<> QuitOnceAgreed(WindowLease<QuestionWindow> question)
{
    const std::optional<bool> isAgreed = co_await QuestionWindow::AnswerTo(question);
    if (isAgreed.value_or(false))
        Loop::RequestQuit();
}

WindowLease<> AskToQuit(WorldServices& world)
{
    // Checked once, when the question opens; calls that finish while it is shown don't change the
    // text.
    const bool hasServerHeardAll = !world.Client.NakamaClient->HasCallsUnderWay();
    const auto question = world.Client.WindowManager->Show<QuestionWindow>(
        {.TitleKey = "hud_quit_title",
         .TextKey = hasServerHeardAll ? "hud_quit_text" : "hud_quit_unanswered",
         .YesKey = "hud_menu_quit",
         .NoKey = "common_cancel"});
    QuitOnceAgreed(question).AddTo(world.Disposables);
    return question;
}
}

std::map<MenuEntry, SettingsUIProviderParams::Opener> SettingsOpeners(WorldServices& world)
{
    std::map<MenuEntry, SettingsUIProviderParams::Opener> openers{
        {MenuEntry::SelectShard, Opening<SelectShardWindow>()},
        {MenuEntry::CommonSettings, Opening<SettingsUIMainWindow>()},
        {MenuEntry::Profile, Opening<UserProfileWindow>(&*world.Session.AuthSystem)},
        {MenuEntry::Notifications, Opening<NotificationSettingsWindow>(&*world.Session.NotificationSystem)},
        {MenuEntry::Controls, [&world](SettingsShowingPlace) { return OpenControls(world); }},
        {MenuEntry::Quit, [&world](SettingsShowingPlace) { return AskToQuit(world); }},
    };
    // Looked up while the table is built: campaigns that turn up later add no entry to it.
    if (!world.Missions.Campaign.Campaigns().empty())
        openers[MenuEntry::Campaign] = [&world](SettingsShowingPlace place) {
            return OpenCampaignWindow(world, place);
        };
    return openers;
}
}
