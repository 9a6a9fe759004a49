/*
 * Each call of `Take` opens an input menu and raises the count; `AreTaken` turns false when the
 * count returns to zero.
 */
#include "Client/UI/Windows/MenuKeys.h"

#include "Engine/Input/Input.h"

namespace Game::MenuKeys
{
namespace
{
int takers = 0;
ReactiveProperty<bool> areTaken;
}

Disposable Take()
{
    ++takers;
    areTaken.SetValue(true);
    return Disposable::FromAction([menu = Input::BeginMenu()]() mutable {
        menu.Dispose();
        areTaken.SetValue(--takers > 0);
    });
}

const ReadOnlyProperty<bool>& AreTaken()
{
    return areTaken;
}
}
