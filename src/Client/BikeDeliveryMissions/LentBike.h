#pragma once

#include "Engine/Base/Disposable.h"
#include "Runtime/Game.h"

namespace Game
{
class Content;
class UserBikes;

/// Until the handle is disposed that bike counts as the equipped one, with every slot at its top level and a full tank.
/// Only the client knows of it, and neither end of it places a bike.
[[nodiscard]] Disposable LendBike(UserBikes& bikes, const Content& content, int bikeId);
}
