#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
/// A turntable: whoever owns it follows the angle, and windows and controllers write it.
struct LobbyBikeModel final : Object
{
    /// A drag to the right by one pixel turns the near side of the bike one degree that way.
    void Drag(float pixels) { YRotation.SetValue(YRotation.Value() - pixels); }

    /// Degrees about the vertical.
    ReactiveProperty<float> YRotation;
};
}
