#include "Client/Scenes/GameRestarter.h"

#include "Client/Loading/LoadingScreen.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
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
    const ClientInitializationSceneParams params{.LoadingScreen = _loadingScreen,
                                                 .ScenesLoader = &_scenesLoader,
                                                 .GameRestarter = this,
                                                 .AuthStatusWindow = _authStatusWindow,
                                                 .DebugWindow = _debugWindow};
    co_await _scenesLoader.LoadClient(params);
}
}
