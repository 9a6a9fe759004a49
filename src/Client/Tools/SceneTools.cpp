/*
 * Two helpers for scene objects: one shows a copy for a limited time, the other removes inactive
 * descendants by name.
 */
#include "Client/Tools/SceneTools.h"

#include "Engine/Tasks/Waits.h"

namespace Game
{
DESCRIBE_TYPE(RoadHolderModifier, Component);

Task<Unit> EffectsHelper::SpawnAndDespawn(Ref<const SceneObject> effect, Placement place, int durationMs)
{
    const Ref<SceneObject> copy = &Instantiate(*effect, place);
    // Lives in the coroutine's frame, so the copy is destroyed both after the delay and on
    // cancellation.
    DisposableSlot despawn;
    despawn = Disposable::FromAction([copy] {
        if (copy)
            copy->Destroy();
    });
    co_await Delay(durationMs / 1000.0f);
    co_return Unit();
}

void RoadHolderModifier::ClearObjects(std::initializer_list<std::string_view> names)
{
    for (const Ref<Transform>& below : GetSceneObject().FindAllBelow<Transform>(Inactive::Include))
    {
        // Destroying an object takes its children along, so later entries may be empty by now.
        if (!below || below.Get() == &GetTransform())
            continue;
        SceneObject& object = below->GetSceneObject();
        if (!object.IsActiveInScene() && std::ranges::find(names, object.Name()) != names.end())
            object.DestroyImmediate();
    }
}
}
