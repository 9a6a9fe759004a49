#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
/// Loads a template and copies it below `parent`. Fails with `AssetError` if there is no such template.
/// None if the parent is destroyed meanwhile. `instantiateInWorldSpace` takes the template's pose as a pose in the
/// world instead of one below the parent.
Task<Ref<SceneObject>> InstantiateAsync(std::string address, SceneObject* parent, bool instantiateInWorldSpace);

/// A field that names a template by its address, without loading it.
template <class T>
struct ComponentReference
{
    using Stored = std::string;
    static ComponentReference FromStored(const Stored& address) { return {address}; }
    Stored ToStored() const { return Address; }

    /// The `T` on the root of a new copy, or none if the root has no such component.
    Task<Ref<T>> InstantiateAsync(SceneObject* parent, bool instantiateInWorldSpace = false) const
    {
        const Task<Ref<SceneObject>> instantiation = Game::InstantiateAsync(Address, parent, instantiateInWorldSpace);
        const Ref<SceneObject> copy = co_await instantiation;
        co_return copy ? copy->template Find<T>() : nullptr;
    }

    std::string Address;
};
}
