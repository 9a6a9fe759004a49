/*
 * Keeps the visuals whose material has the tint property and writes colours to the property block
 * of each, not to its material.
 */
#include "Client/Player/Bike/Skin/BikeMaterials.h"

#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Game
{
namespace
{
/// Tints the whole bike.
constexpr PropertyId Constant = "_Constant";
}

void BikeMaterials::UpdateMaterials(std::vector<Ref<Visual>> renderers)
{
    _renderers = std::move(renderers);
    std::erase_if(_renderers,
                  [](Ref<Visual> part) { return !part->Material || !part->Material->HasProperty(Constant); });
    SetColor(Constant, Color::White);
}

void BikeMaterials::SetColor(PropertyId property, Color color)
{
    // The filter kept no empty entries; this check is for visuals that have gone since.
    for (const Ref<Visual>& renderer : _renderers)
        if (renderer)
            renderer->Properties.SetColor(property, color);
}
}
