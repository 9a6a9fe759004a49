#pragma once

#include "Client/Scenes/ScenesLoader.h"

#include <limits>

namespace Game
{
/// Starts the client's scenes anew, as after a change of account. There is one for the whole run.
class GameRestarter final : public Object
{
public:
    static constexpr int64_t NoNetId = std::numeric_limits<int64_t>::min();

    GameRestarter(Ref<AuthStatusWindow> authStatusWindow, Ref<LoadingScreen> loadingScreen,
                  Ref<IDebugWindow> debugWindow = nullptr);

    /// Ends when the new initialisation sequence has begun. Nothing is unloaded before the next frame, nor before the
    /// server has answered the calls under way, for up to five seconds. The restart goes on when its caller is gone, so
    /// anything may ask for it. A later restart replaces one under way.
    /// Unless `isContinueLoading`, the log of load steps is emptied.
    Task<> RestartGame(bool isContinueLoading);

    Game::ScenesLoader& ScenesLoader() { return _scenesLoader; }
    bool HasSavedData() const { return LastNetId != NoNetId; }

    /// The id of the local player's last network object; it survives restarts.
    int64_t LastNetId = NoNetId;

private:
    Task<> Restart();
    void Report(const std::string& failure);

    Ref<AuthStatusWindow> _authStatusWindow;
    Ref<LoadingScreen> _loadingScreen;
    Ref<IDebugWindow> _debugWindow;
    Game::ScenesLoader _scenesLoader;
    DisposableSlot _restart;
    DisposableSlot _report;
};
}
