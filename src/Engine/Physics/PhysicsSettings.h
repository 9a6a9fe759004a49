#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Asset.h"
#include "Engine/Scene/Layers.h"

namespace Engine
{
/// The asset "settings/Physics". It is read when the first collider or body starts to run.
class PhysicsSettings final : public Asset
{
    OBJECT_TYPE(PhysicsSettings)

    /// No layer of one set meets any layer of the other.
    struct LayerSets
    {
        RECORD(LayerSets)

        LayerMask These;
        LayerMask Those;
    };

    /// The layers that meet `layer`.
    LayerMask MetBy(int layer) const;

    /// Metres per second squared.
    Vector3 Gravity{0, -9.81f, 0};
    std::vector<LayerSets> Apart;
};
}
