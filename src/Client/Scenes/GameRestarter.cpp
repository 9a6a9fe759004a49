#include "Client/Scenes/GameRestarter.h"

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/ClientDependenciesAsset.h"
#include "Client/Loading/LoadingScreen.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/NakamaClient.h"
#include "Runtime/Log.h"

namespace Game
{
namespace
{
/// Real seconds.
constexpr float LongestWaitForServer = 5;

/// What the player has just bought or earned may still be queued, and the link ends with its client. One that is down
/// is not waited for, as the restart may be what mends it.
Task<> LetServerAnswer()
{
    const Ref<NakamaClient> link = ClientDependenciesAsset::Instance().NakamaClient;
    const Task<> answered = WaitUntil([link] { return !link || !link->IsReady() || !link->HasCallsUnderWay(); });
    co_await FirstOf(answered, RealDelay(LongestWaitForServer));
    answered.Cancel();
}
}

GameRestarter::GameRestarter(Ref<AuthStatusWindow> authStatusWindow, Ref<LoadingScreen> loadingScreen,
                             Ref<IDebugWindow> debugWindow)
    : _authStatusWindow(authStatusWindow), _loadingScreen(loadingScreen), _debugWindow(debugWindow),
      _scenesLoader(loadingScreen)
{
}

Task<> GameRestarter::RestartGame(bool isContinueLoading)
{
    if (!isContinueLoading)
        _loadingScreen->LoadScheduler().Clear();
    _loadingScreen->SetCurrentStep(LoadingStep::LoadingMetaScene);
    const Task<> restart = Restart();
    _restart = restart;
    return restart;
}

Task<> GameRestarter::Restart()
{
    co_await NextFrame();
    co_await LetServerAnswer();
    const ClientInitializationSceneParams params{.LoadingScreen = _loadingScreen,
                                                 .ScenesLoader = &_scenesLoader,
                                                 .GameRestarter = this,
                                                 .AuthStatusWindow = _authStatusWindow,
                                                 .DebugWindow = _debugWindow};
    try
    {
        co_await _scenesLoader.LoadClient(params);
    }
    catch (const std::exception& error)
    {
        Report(error.what());
    }
}

/// Without its scenes, the game has nobody else who could.
void GameRestarter::Report(const std::string& failure)
{
    Log::Error(failure);
    const ClientError error(ClientErrorType::CantLoadContent, failure);
    _report = _authStatusWindow->Show(error, [this] { RestartGame(false); });
}
}
