#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game
{
struct WorldServices;

/// One that fails is reported and skipped. The later ones go on, but for those that need what it should have made.
struct WorldStep
{
    const char* Label;
    void (*Function)(WorldServices&);
    /// With a trigger, the function runs at each of its values instead of once.
    Observable<> (*Trigger)(WorldServices&) = nullptr;
};
}
