#pragma once

#include "Engine/Base/Disposable.h"
#include "Runtime/Game.h"

namespace Game
{
class IWindowManager;
class UserDiffHandler;
}

namespace Game::LocalAdvertProvider
{
/// Gives the desktop's advert service what a provider would bring: something to show, and a word to the server when
/// it was watched.
[[nodiscard]] Disposable Connect(Ref<IWindowManager> windows, Ref<UserDiffHandler> server);
}
