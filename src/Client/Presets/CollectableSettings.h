#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Engine
{
class SceneObject;
}

namespace Game
{
enum class CollectableVisualType
{
    Air,
    Ground,
};
DESCRIBE_ENUM(CollectableVisualType, Air, Ground)

/// How collectables look in the city.
class CollectableSettings final : public Asset
{
    OBJECT_TYPE(CollectableSettings)

    struct VisualPair
    {
        RECORD(VisualPair)

        CollectableVisualType VisualType = CollectableVisualType::Air;
        Ref<SceneObject> VisualTemplate;
    };

    const std::vector<VisualPair>& VisualVariants() const { return _visualVariants; }
    /// Of the first variant of that type, or none.
    Ref<SceneObject> VisualTemplateOf(CollectableVisualType type) const;

private:
    std::vector<VisualPair> _visualVariants;
};
}
