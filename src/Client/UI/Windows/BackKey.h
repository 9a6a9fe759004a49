#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

/// The button "Cancel". One press is for one thing, so only the uppermost level that is listened to hears it.
namespace Game::BackKey
{
/// Who can take a press, from the bottom up.
enum class Level
{
    Windows,
    GarageMenu,
    StatusWindow,
    DebugWindow,
};

Observable<> Pressed(Level level);
}
