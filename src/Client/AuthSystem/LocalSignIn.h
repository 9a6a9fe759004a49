#pragma once

#include "Engine/Base/Disposable.h"
#include "Runtime/Game.h"

namespace Game::LocalSignIn
{
/// Gives the desktop's account services what a real one would bring: a page that asks before anyone is signed in. It
/// says what it is.
[[nodiscard]] Disposable Connect();
}
