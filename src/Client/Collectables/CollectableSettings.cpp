/*
 * Finds the view template for a visual type by searching the variants in order: the first match
 * wins, and without one the result is null, which callers must check.
 */
#include "Client/Collectables/CollectableSettings.h"

#include "Client/Collectables/CollectableViews.h"

namespace Game
{
DESCRIBE(CollectableSettings::VisualPair, FIELD(VisualType), FIELD(VisualTemplate));
DESCRIBE_TYPE(CollectableSettings, Asset, FIELD(_visualVariants));

Ref<CollectableVisualView> CollectableSettings::VisualTemplateOf(CollectableVisualType type) const
{
    const auto found = std::ranges::find(_visualVariants, type, &VisualPair::VisualType);
    return found != _visualVariants.end() ? found->VisualTemplate : nullptr;
}
}
