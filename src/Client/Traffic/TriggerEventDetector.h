#pragma once

#include "Engine/Reactive/Observable.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class Collider;
}

namespace Game
{
/// Beside a trigger: tells in every physics step what is in it, also in the step in which it came.
class TriggerEventDetector final : public Component
{
    OBJECT_TYPE(TriggerEventDetector)

    Observable<Ref<Collider>> TriggerStay() const;
};
}
