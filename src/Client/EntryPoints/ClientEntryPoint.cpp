/*
 * Boots the client: makes the restarter, then hands the loading screen's scheduler three labelled
 * steps, which prepare what lasts for the run, check the network and start the client's scenes.
 * The restarter has to be made first, since the last step and the handler at the exit reach it
 * through Restarter(). Subscriptions are kept in _disposables and so are tied to this component.
 */
#include "Client/EntryPoints/ClientEntryPoint.h"

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/DebugWindow/DebugWindow.h"
#include "Client/Loading/CachedLocalization.h"
#include "Client/Loading/LoadingScreen.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Net/Endpoint.h"
#include "Engine/Net/Url.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"

#include <algorithm>

namespace Game
{
DESCRIBE_TYPE(ClientEntryPoint, Component, FIELD(_loadingScreen), FIELD(_authStatusWindow));

namespace
{
/// How old a changed setting can be that a crash takes with it.
constexpr float SecondsBetweenSaves = 2;

// False if every address is a loopback one or cannot be parsed, and also for an empty list, where
// any_of finds nothing; such a game starts without a network.
bool NeedsInternet()
{
    return std::ranges::any_of(BuildInfoSettings::LoadInstance()->AuthUrls, [](const std::string& address) {
        const std::optional<Url> url = Url::Parse(address);
        return url && !Dns::IsLoopback(url->Host);
    });
}

Ref<DebugWindow> MakeDebugWindow()
{
    if (!BuildInfoSettings::LoadInstance()->HasDebugWindow)
        return nullptr;
    return &Instantiate(*Catalogue::Get<DebugWindow>("templates/debug/DebugWindow"));
}
}

void ClientEntryPoint::OnStarted()
{
    _gameRestarter.emplace(_authStatusWindow, _loadingScreen, MakeDebugWindow());
    LoadScheduler& scheduler = _loadingScreen->LoadScheduler();
    scheduler.Run("!!! 1.1. Main Thread Dispatcher Initialize.", [this] { InitBase(); });
    scheduler.Run("!!! 1.4. Check Internet Availability.", [this] { CheckInternetAvailability(); });
    scheduler.RunAsync("!!! 1.6. Start Client Initialization Scene.", [this] { return Restarter().RestartGame(true); });
}

void ClientEntryPoint::InitBase()
{
    _authStatusWindow->GetSceneObject().SetActive(false);
    _authStatusWindow->SetLocalizer(CachedLocalization::Localize);
    Streams::Interval(SecondsBetweenSaves, Clock::Real).Subscribe(Preferences::SaveInBackground).AddTo(_disposables);
    // Left to itself, the engine would destroy the scenes at the exit with nothing disposed.
    Loop::Subscribe(Phase::EndTasks, [this] { Restarter().ScenesLoader().UnloadClient(); }).AddTo(_disposables);
}

// Returns without waiting for the player. The window's callback runs the same check again, so the
// error comes back for as long as the network is out of reach.
void ClientEntryPoint::CheckInternetAvailability()
{
    if (!NeedsInternet() || Device::IsNetworkReachable())
        return;
    const ClientError error(ClientErrorType::NoInternet);
    _authStatusWindow->Show(error, [this] { CheckInternetAvailability(); }).AddTo(_disposables);
}
}
