#pragma once

#include "Engine/Rendering/PropertyBlock.h"
#include "Runtime/Game.h"

namespace Engine
{
class Visual;
}

namespace Game
{
/// Paints the three groups of a bike's parts. Which surface belongs to which is said by the model (shaders/Finishes).
class BikeMaterials
{
public:
    /// Keeps those that can be painted.
    void UpdateMaterials(std::vector<Ref<Visual>> renderers);
    void SetFrontPartsColor(Color color) { SetColor("_front_part", color); }
    void SetMiddlePartsColor(Color color) { SetColor("_middle_part", color); }
    void SetRearPartsColor(Color color) { SetColor("_rear_part", color); }
    void Dispose() { _renderers.clear(); }

private:
    void SetColor(PropertyId property, Color color);

    std::vector<Ref<Visual>> _renderers;
};
}
