#include "Runtime/TemplatePool.h"

#include "Engine/Scene/Instantiate.h"

#include <algorithm>

namespace Game
{
DESCRIBE_TYPE(TemplatePool, Component);

void TemplatePool::Prewarm(const Component& original, int initialCount)
{
    Stack& idle = StackOf(original);
    for (int missing = initialCount - IdleCount(original); missing > 0; --missing)
        idle.Copies.push_back(&InstantiateTemplate(original));
}

int TemplatePool::IdleCount(const Component& original) const
{
    const auto found = _pools.find(&original);
    if (found == _pools.end())
        return 0;
    const std::vector<Ref<Component>>& idle = found->second.Copies;
    return static_cast<int>(idle.size() - std::count(idle.begin(), idle.end(), nullptr));
}

InitializableComponentBase& TemplatePool::Take(const InitializableComponentBase& original, SceneObject* parent)
{
    const Copy taken = GetOrCreate(original);
    auto& copy = static_cast<InitializableComponentBase&>(taken.Instance);
    // An id and not a `Ref`: with no more than this captured, the callback needs no allocation.
    copy.SetOnDispose([&copy, homeId = taken.Home.GetObjectId()] {
        auto* const home = static_cast<Stack*>(WithId(homeId));
        if (home && home->Pool.IsAlive())
            home->Pool.OnObjectDispose(copy, *home);
        else
            copy.GetSceneObject().SetActive(false);
    });
    copy.GetSceneObject().SetActive(true);
    copy.GetSceneObject().SetParent(parent, Keep::LocalPlacement);
    return copy;
}

TemplatePool::Copy TemplatePool::GetOrCreate(const Component& original)
{
    Stack& idle = StackOf(original);
    while (!idle.Copies.empty())
    {
        Component* const copy = idle.Copies.back().Get();
        idle.Copies.pop_back();
        if (copy)
            return {*copy, idle};
    }
    return {InstantiateTemplate(original), idle};
}

void TemplatePool::OnObjectDispose(Component& copy, Stack& home)
{
    // Stacked last: a callback of these two steps may ask for a copy, and must not get one that is half put away.
    copy.GetSceneObject().SetActive(false);
    copy.GetSceneObject().SetParent(&GetSceneObject(), Keep::LocalPlacement);
    if (copy.GetSceneObject().Parent() == &GetSceneObject()) // what is being destroyed stays where it is
        home.Copies.push_back(&copy);
}

TemplatePool::Stack& TemplatePool::StackOf(const Component& original)
{
    const auto [entry, isNew] = _pools.try_emplace(&original, *this);
    if (isNew)
        DropCopiesOfReleasedTemplates();
    return entry->second;
}

// A template that was released and is loaded again is another object, so nobody can ask for the old copies any more.
void TemplatePool::DropCopiesOfReleasedTemplates()
{
    for (auto& [original, idle] : _pools)
    {
        if (original)
            continue;
        for (const Ref<Component>& copy : std::exchange(idle.Copies, {}))
            if (copy)
                copy->GetSceneObject().Destroy();
    }
}

Component& TemplatePool::InstantiateTemplate(const Component& original)
{
    Component& copy = Instantiate(original, {.Parent = &GetSceneObject()});
    copy.GetSceneObject().SetActive(false);
    return copy;
}
}
