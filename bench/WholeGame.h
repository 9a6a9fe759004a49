#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Rendering/DrawList.h"
#include "LocalRealm/Realm.h"
#include "Runtime/Game.h"

namespace Game
{
struct WorldServices;
}

namespace Bench
{
/// What the measured game meets.
struct Surroundings
{
    /// A client that says nothing for so long loses its place; with 0 none does, however long a measure holds the game
    /// up.
    double SilenceSeconds = 0;
    bool HasEvents = true;
};

/// The game in this process, started on an empty data folder and with the player's bike in the world.
class WholeGame
{
public:
    static constexpr float FrameSeconds = 1 / 60.0f;

    /// With scripted `riders` in its room; in the usual world unless one is named.
    explicit WholeGame(int riders, const std::optional<std::string>& world = std::nullopt,
                       const Surroundings& surroundings = {});
    ~WholeGame();

    /// All that a frame does before the graphics driver is called.
    void RunFrame();
    /// Throws after a minute.
    static void RunUntil(const std::function<bool()>& isSo);

    const Game::WorldServices& World() const { return *_world; }
    LocalRealm::Realm& Realm() { return _realm; }

private:
    Engine::DisposableSlot _quietLog;
    const std::string _folder;
    LocalRealm::Realm _realm;
    const Game::WorldServices* _world = nullptr;
    Engine::DrawList _drawList;
};
}
