#pragma once

#include "Engine/Scene/SceneObject.h"

namespace Engine
{
/// Where a copy is put before its components are created. What is not given is as in the original.
struct Placement
{
    /// Null for a root of the default scene.
    SceneObject* Parent = nullptr;
    /// In the world.
    std::optional<Vector3> Position;
    std::optional<Quaternion> Rotation; ///< In the world.
    std::optional<bool> IsActive;
};

/// Copies a template, or any object, with everything below it. Described fields are copied: references inside the tree
/// point into the copy, all others are shared. Throws if a component's class has no `OBJECT_TYPE` of its own.
SceneObject& Instantiate(const SceneObject& original, const Placement& placement = {});

/// Copies the component's object and gives the component's counterpart.
Component& InstantiateObjectOf(const Component& original, const Placement& placement);

template <std::derived_from<Component> T>
T& Instantiate(const T& original, const Placement& placement = {})
{
    return static_cast<T&>(InstantiateObjectOf(original, placement));
}
}
