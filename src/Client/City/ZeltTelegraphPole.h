#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
/// Tells the city generator where a pole carries its cables. Each runs to the same point of the next pole.
class ZeltTelegraphPole final : public Component
{
    OBJECT_TYPE(ZeltTelegraphPole)

    /// In the pole's own space.
    std::vector<Vector3> CablePoints;
};
}
