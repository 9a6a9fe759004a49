/*
 * Bundles the client's services that a world's root is initialised with. One record can serve
 * several worlds in turn, as RaceTravel does with its own.
 */
#pragma once

#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"

namespace Game
{
class AuthStatusWindow;
class GameRestarter;
class GarageRoom;
class IDebugWindow;
class IServerTimeSystem;
class LoadingScreen;
class WebContentUpdater;

struct WorldEntryPointParams
{
    /// Filled in by the scenes loader.
    Ref<Game::GarageRoom> GarageRoom;
    Ref<IServerTimeSystem> ServerTimeSystem;
    Ref<Game::WebContentUpdater> WebContentUpdater;
    Ref<Game::GameRestarter> GameRestarter;
    Ref<Game::LoadingScreen> LoadingScreen;
    Ref<Game::AuthStatusWindow> AuthStatusWindow;
    // None unless debug tools were asked for.
    Ref<IDebugWindow> DebugWindow;
};
}
