#pragma once

#include "Client/City/CityMarkers.h"

namespace Game
{
class CollectableVisualView;

/// How collectables look in the city.
class CollectableSettings final : public Asset
{
    OBJECT_TYPE(CollectableSettings)

    struct VisualPair
    {
        RECORD(VisualPair)

        CollectableVisualType VisualType = CollectableVisualType::Air;
        Ref<CollectableVisualView> VisualTemplate;
    };

    const std::vector<VisualPair>& VisualVariants() const { return _visualVariants; }
    /// The template of the first variant of that type, or none.
    Ref<CollectableVisualView> VisualTemplateOf(CollectableVisualType type) const;

private:
    std::vector<VisualPair> _visualVariants;
};
}
