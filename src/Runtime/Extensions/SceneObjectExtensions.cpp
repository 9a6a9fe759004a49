#include "Runtime/Extensions/SceneObjectExtensions.h"

namespace Game
{
void ForEachChild(const SceneObject& parent, const std::function<void(SceneObject&)>& visit, bool recursive)
{
    for (size_t i = 0; i < parent.Children().size(); ++i)
    {
        SceneObject& child = *parent.Children()[i];
        visit(child);
        if (recursive && child.IsAlive())
            ForEachChild(child, visit, true);
    }
}

std::vector<Ref<SceneObject>> EnumerateChildren(const SceneObject& parent, bool recursive)
{
    std::vector<Ref<SceneObject>> children;
    ForEachChild(parent, [&](SceneObject& child) { children.push_back(&child); }, recursive);
    return children;
}

void DestroyAllChildren(SceneObject& parent)
{
    ForEachChild(parent, &SceneObject::Destroy, true);
}

void DestroyAllChildrenImmediate(SceneObject& parent)
{
    const std::vector<Ref<SceneObject>> children = EnumerateChildren(parent);
    for (auto child = children.rbegin(); child != children.rend(); ++child)
    {
        if (*child && (*child)->Parent() == &parent)
            (*child)->DestroyImmediate();
    }
}

Disposable ActivateUntilDisposed(SceneObject& sceneObject)
{
    sceneObject.SetActive(true);
    return Disposable::FromAction([object = Ref(&sceneObject)] {
        if (object)
            object->SetActive(false);
    });
}
}
