#pragma once

#include "Runtime/InitializableComponent.h"

#include <unordered_map>

namespace Game
{
/// Keeps idle copies of templates as its inactive children. A copy comes back when it is disposed.
class TemplatePool : public Component
{
    OBJECT_TYPE(TemplatePool)

    /// The copy that came back last, or a new one: active, below `parent` (or a root) and initialised. It keeps the
    /// local placement its last user left. `pool.Get(_markTemplate, {.Id = 7}, &parent).AddTo(Disposables())`
    template <std::derived_from<InitializableComponentBase> T>
    T& Get(const T& original, typename T::Params args = {}, SceneObject* parent = nullptr)
    {
        T& copy = static_cast<T&>(Take(original, parent));
        copy.Init(std::move(args));
        return copy;
    }

    template <class T>
    T& Get(const Ref<T>& original, typename T::Params args = {}, SceneObject* parent = nullptr)
    {
        return Get(*original, std::move(args), parent);
    }

    /// Makes copies until `initialCount` are idle.
    void Prewarm(const Component& original, int initialCount);
    int IdleCount(const Component& original) const;

protected:
    /// The idle copies of one template.
    struct Stack final : Object
    {
        explicit Stack(TemplatePool& pool) : Pool(pool) {}

        TemplatePool& Pool;
        /// Held weakly: other code may destroy an idle copy.
        std::vector<Ref<Component>> Copies;
    };

    struct Copy
    {
        Component& Instance;
        Stack& Home; ///< lasts as long as the pool
    };

    /// An inactive copy below the pool.
    Copy GetOrCreate(const Component& original);
    void OnObjectDispose(Component& copy, Stack& home);

private:
    InitializableComponentBase& Take(const InitializableComponentBase& original, SceneObject* parent);
    Stack& StackOf(const Component& original);
    void DropCopiesOfReleasedTemplates();
    Component& InstantiateTemplate(const Component& original);

    std::unordered_map<Ref<const Component>, Stack> _pools;
};
}
