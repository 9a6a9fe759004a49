#pragma once

#include "Engine/Reactive/Unit.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
namespace EffectsHelper
{
/// Shows a copy of the template for a while. The copy also goes if the task is cancelled.
Task<Unit> SpawnAndDespawn(Ref<const SceneObject> effect, Placement place, int durationMs);
}

/// On the object that holds a city's roads: tidies up after the generator.
class RoadHolderModifier final : public Component
{
    OBJECT_TYPE(RoadHolderModifier)

    void DestroyUnusedObjects() { ClearObjects({"ZeltSpawnerSpline", "DecalA", "DecalB"}); }
    /// Destroys the objects below that have one of the names and are not active in the scene.
    void ClearObjects(std::initializer_list<std::string_view> names);
};
}
