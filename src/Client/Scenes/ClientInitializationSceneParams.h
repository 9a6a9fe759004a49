#pragma once

#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"

namespace Game
{
class AuthStatusWindow;
class GameRestarter;
class IDebugWindow;
class LoadingScreen;
class ScenesLoader;

/// What lasts from one start of the client to the next.
struct ClientInitializationSceneParams
{
    Ref<Game::LoadingScreen> LoadingScreen;
    Ref<Game::ScenesLoader> ScenesLoader;
    Ref<Game::GameRestarter> GameRestarter;
    Ref<Game::AuthStatusWindow> AuthStatusWindow;
    /// None unless debug tools were asked for.
    Ref<IDebugWindow> DebugWindow;
};
}
