#pragma once

#include <span>
#include <vector>

namespace Engine
{
class SceneObject;

/// The children of an object or the roots of a scene, in their order. Either end leaves without moving the others:
/// an owner gives pooled copies back in the order they came, and a pool takes out what came last.
class SiblingList
{
public:
    std::span<SceneObject* const> Items() const { return std::span(_slots).subspan(_first); }
    auto begin() const { return Items().begin(); }
    auto end() const { return Items().end(); }
    bool IsEmpty() const { return Items().empty(); }

    void Reserve(size_t count) { _slots.reserve(_first + count); }
    void Append(SceneObject& object) { _slots.push_back(&object); }
    /// `index` is clamped.
    void Insert(int index, SceneObject& object);
    /// The object must be in the list.
    void Remove(const SceneObject& object);

private:
    std::vector<SceneObject*> _slots;
    /// The slots before it are unused; they are never more than half of all.
    size_t _first = 0;
};
}
