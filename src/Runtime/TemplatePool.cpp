#include "Runtime/TemplatePool.h"

#include "Engine/Scene/Instantiate.h"

#include <algorithm>

namespace Game
{
DESCRIBE_TYPE(TemplatePool, Component);

void TemplatePool::Prewarm(const Component& original, int initialCount)
{
    Stack& idle = _pools[&original];
    for (int missing = initialCount - IdleCount(original); missing > 0; --missing)
        idle.push_back(&InstantiateTemplate(original));
}

int TemplatePool::IdleCount(const Component& original) const
{
    const auto found = _pools.find(&original);
    if (found == _pools.end())
        return 0;
    const Stack& idle = found->second;
    return static_cast<int>(idle.size() - std::count(idle.begin(), idle.end(), nullptr));
}

InitializableComponentBase& TemplatePool::Take(const InitializableComponentBase& original, SceneObject* parent)
{
    const Copy taken = GetOrCreate(original);
    auto& copy = static_cast<InitializableComponentBase&>(taken.Instance);
    copy.SetOnDispose([pool = Ref(this), taken] {
        if (pool)
            pool->OnObjectDispose(taken.Instance, taken.Home);
        else
            taken.Instance.GetSceneObject().SetActive(false);
    });
    copy.GetSceneObject().SetActive(true);
    copy.GetSceneObject().SetParent(parent, Keep::LocalPlacement);
    return copy;
}

TemplatePool::Copy TemplatePool::GetOrCreate(const Component& original)
{
    Stack& idle = _pools[&original];
    while (!idle.empty())
    {
        Component* const copy = idle.back().Get();
        idle.pop_back();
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
        home.push_back(&copy);
}

Component& TemplatePool::InstantiateTemplate(const Component& original)
{
    Component& copy = Instantiate(original, {.Parent = &GetSceneObject()});
    copy.GetSceneObject().SetActive(false);
    return copy;
}
}
