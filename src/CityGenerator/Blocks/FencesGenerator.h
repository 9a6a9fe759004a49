#pragma once

#include "CityGenerator/Blocks/NeighborBuildings.h"
#include "Engine/Scene/Component.h"

namespace Game::CityGenerator
{
/// Stands on each fence and remembers its ends, so that it alone can be built again of other blocks.
class FenceConfigurator final : public Component
{
public:
    explicit FenceConfigurator(const Gap& ends) : _ends(ends) {}

    /// Replaces this fence by a new one at its place among its siblings. It stays if none can be made.
    void RegenerateMesh(int fenceBlockTemplateIndex);

    /// The index of the block template that it was built of.
    int TemplateIndex = 0;

private:
    Gap _ends;
};

/// A block template reaches from its origin along +z, and has one mesh.
namespace FencesGenerator
{
/// None if the folder "ZeltResources/Fences" has no such template.
Ref<SceneObject> LoadFenceByIndex(int index);
/// One fence for each gap of a metre or more; none, with an error, if there is no such template.
Objects CreateFences(std::span<const Gap> gaps, int fenceBlockTemplateIndex, SceneObject& fencesAnchor);
/// Makes one mesh of as many blocks as cover the gap. What is too much is shared between both ends.
SceneObject& CreateFence(const Gap& gap, const SceneObject& blockTemplate, SceneObject& fencesAnchor);
}
}
