/*
 * Counts those who hold the keys, so the flag falls only when the last of them has disposed its
 * handle.
 */
#include "Client/UI/Windows/KeyFocus.h"

#include "Engine/Input/Input.h"

namespace Game::KeyFocus
{
namespace
{
int takers = 0;
ReactiveProperty<bool> isTaken;
}

Disposable Take()
{
    ++takers;
    isTaken.SetValue(true);
    return Disposable::FromAction([menu = Input::BeginMenu()]() mutable {
        menu.Dispose();
        isTaken.SetValue(--takers > 0);
    });
}

const ReadOnlyProperty<bool>& IsTaken()
{
    return isTaken;
}
}
