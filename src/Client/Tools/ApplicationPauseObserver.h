#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game::ApplicationPauseObserver
{
/// True when the application goes to the background, false when it is back. Unlike a component's callbacks, it also
/// reaches what is switched off.
Observable<bool> Paused();
}
