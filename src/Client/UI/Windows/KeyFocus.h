#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

/// While something on the screen has the keys and the pad, the bike gets none of them.
namespace Game::KeyFocus
{
/// Has them until it is disposed.
[[nodiscard]] Disposable Take();
/// Whether anything has.
const ReadOnlyProperty<bool>& IsTaken();
}
