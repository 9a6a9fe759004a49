#include "Client/Tools/SceneTools.h"

#include "Engine/Scene/Instantiate.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
DESCRIBE_TYPE(RoadHolderModifier, Component);

Task<> EffectsHelper::SpawnAndDespawn(Ref<const SceneObject> effect, Ref<SceneObject> anchor, int durationMs)
{
    const Transform& place = anchor->GetTransform();
    const Ref<SceneObject> copy = &Instantiate(*effect, {anchor.Get(), place.Position(), place.Rotation()});
    DisposableSlot despawn;
    despawn = Disposable::FromAction([copy] {
        if (copy)
            copy->Destroy();
    });
    co_await Delay(durationMs / 1000.0f);
}

void RoadHolderModifier::ClearObjects(std::initializer_list<std::string_view> names)
{
    for (const Ref<Transform>& below : GetSceneObject().FindAllBelow<Transform>(Inactive::Include))
    {
        if (!below || below.Get() == &GetTransform())
            continue;
        SceneObject& object = below->GetSceneObject();
        if (!object.IsActiveInScene() && std::ranges::find(names, object.Name()) != names.end())
            object.DestroyImmediate();
    }
}
}
