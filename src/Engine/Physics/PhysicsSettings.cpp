/*
 * Describes the settings and works out which layers may meet.
 */
#include "Engine/Physics/PhysicsSettings.h"

namespace Engine
{
DESCRIBE(PhysicsSettings::LayerSets, FIELD(These), FIELD(Those));
DESCRIBE_TYPE(PhysicsSettings, Asset, FIELD(Gravity), FIELD(Apart));

LayerMask PhysicsSettings::MetBy(int layer) const
{
    LayerMask met = LayerMask::All();
    for (const LayerSets& sets : Apart)
    {
        // Both sides are tested to keep the rule mutual: with layers {1} and {2}, 1 loses 2 and 2
        // loses 1.
        if (sets.These.Contains(layer))
            met = met & ~sets.Those;
        if (sets.Those.Contains(layer))
            met = met & ~sets.These;
    }
    return met;
}
}
