#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Runtime/Game.h"

namespace Game
{
/// Visits the children in order; with `recursive`, each child is followed by everything below it. The children are read
/// as the walk goes, so `visit` may add some.
void ForEachChild(const SceneObject& parent, const std::function<void(SceneObject&)>& visit, bool recursive = false);
/// Lists the children in order; with `recursive`, each is followed by everything below it.
std::vector<Ref<SceneObject>> EnumerateChildren(const SceneObject& parent, bool recursive = false);

/// Destroys the children at the end of the frame.
void DestroyAllChildren(SceneObject& parent);
/// Destroys the children at once, the last one first.
void DestroyAllChildrenImmediate(SceneObject& parent);

/// Switches the object on now, and off when the handle is disposed.
[[nodiscard]] Disposable ActivateUntilDisposed(SceneObject& sceneObject);

template <class T>
T& GetOrAddComponent(SceneObject& sceneObject)
{
    T* present = sceneObject.Find<T>();
    return present ? *present : sceneObject.AddComponent<T>();
}
}
