#pragma once

#include "Engine/Scene/SiblingList.h"
#include "Engine/Scene/Transform.h"

#include <span>

namespace Engine
{
class Scene;

/// What an object keeps when it gets another parent.
enum class Keep
{
    WorldPlacement,
    LocalPlacement,
};

/// Whether a search looks into children whose own flag is off.
enum class Inactive
{
    Skip,
    Include,
};

/// A node of a scene or a template: a transform, ordered components and ordered children.
/// Searches take any class or interface as `T` and give null when they find nothing.
class SceneObject final : public Object
{
public:
    /// An active object at the origin of `parent`, or a root of the default scene.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }
    /// 0..31; see Layers.h.
    int Layer() const { return _layer; }
    void SetLayer(int layer);
    /// A promise that the object never moves.
    bool IsStatic() const { return _isStatic; }
    void SetStatic(bool isStatic) { _isStatic = isStatic; }

    /// Whether the object itself is switched on, whatever its parents are.
    bool IsActive() const { return _isActive; }
    /// Whether the object and all its parents are switched on, in an activated scene. Never true in a template.
    bool IsActiveInScene() const { return _isActiveInScene; }
    /// Runs the created, enabled and disabled callbacks inside the call.
    void SetActive(bool isActive);

    Transform& GetTransform() const { return const_cast<Transform&>(_transform); }
    /// Null in a template.
    Scene* GetScene() const { return _scene; }

    SceneObject* Parent() const { return _parent; }
    /// Becomes the last child of `parent`, or a root of its present scene.
    void SetParent(SceneObject* parent, Keep keep = Keep::WorldPlacement);
    /// Becomes the last root of `scene` and keeps its world placement.
    void MoveToScene(Scene& scene);
    /// Valid until the children change; copy it before running code that may change them.
    std::span<SceneObject* const> Children() const { return _children.Items(); }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    /// True for the object itself too.
    bool IsBelow(const SceneObject& ancestor) const;
    /// A child by name, or by a path such as "Body/Wheel".
    SceneObject* FindChild(std::string_view path) const;
    /// The names from the root down, for messages.
    std::string Path() const;

    /// On an active object the component is created and enabled inside the call.
    template <class T, class... Arguments>
    T& AddComponent(Arguments&&... arguments)
    {
        return static_cast<T&>(Attach(std::make_unique<T>(std::forward<Arguments>(arguments)...)));
    }
    Component& Attach(std::unique_ptr<Component> component);
    /// All but the transform. Valid until components are added or destroyed.
    std::span<const std::unique_ptr<Component>> Components() const { return _components; }

    template <class T>
    T* Find() const
    {
        return dynamic_cast<T*>(FindHere(Is<T>));
    }
    /// Searches this object first, then its parents up to the root.
    template <class T>
    T* FindAbove() const
    {
        for (const SceneObject* object = this; object; object = object->_parent)
            if (T* found = object->Find<T>())
                return found;
        return nullptr;
    }
    /// Searches this object first, then its children depth first.
    template <class T>
    T* FindBelow(Inactive inactive = Inactive::Skip) const
    {
        return dynamic_cast<T*>(FindBelow(Is<T>, inactive));
    }
    template <class T>
    std::vector<Ref<T>> FindAll() const
    {
        std::vector<Ref<T>> found;
        FindHere(CollectInto(found));
        return found;
    }
    template <class T>
    std::vector<Ref<T>> FindAllBelow(Inactive inactive = Inactive::Skip) const
    {
        std::vector<Ref<T>> found;
        FindBelow(CollectInto(found), inactive);
        return found;
    }

    /// Searches stop at the first component for which it is true.
    using Matcher = std::function<bool(Component&)>;
    Component* FindHere(const Matcher& matches) const;
    Component* FindBelow(const Matcher& matches, Inactive inactive) const;

    template <class T>
    static bool Is(Component& component)
    {
        return dynamic_cast<T*>(&component) != nullptr;
    }
    /// A matcher that notes every `T` and never stops the search.
    template <class T>
    static Matcher CollectInto(std::vector<Ref<T>>& found)
    {
        return [&found](Component& component) {
            if (T* match = dynamic_cast<T*>(&component))
                found.emplace_back(match);
            return false;
        };
    }

    /// Destroys the object with its components and children at the end of the frame.
    void Destroy();
    /// Destroys the object with its components and children at once. The memory stays until the end of the frame, so
    /// the caller may be one of the components.
    void DestroyImmediate();

private:
    friend class Component;
    friend class Scene;
    friend class SceneTree;
    friend class Transform;

    explicit SceneObject(std::string name);
    ~SceneObject() override;

    SiblingList* Siblings() const;
    void Link(SceneObject* parent, Scene* scene);
    void Unlink();
    void Move(SceneObject* parent, Scene* scene, Keep keep);
    void AnnounceNewParent();
    void Tell(void (Component::*callback)());
    void RefreshActivity();
    void SpreadActivity(bool isParentActive, std::vector<Component*>& affected);

    Transform _transform;
    SiblingList _children; ///< Owned. Next to the flags of the transform: marking many as stale reads both.
    std::vector<std::unique_ptr<Component>> _components;
    std::string _name;
    std::string _tag;
    SceneObject* _parent = nullptr;
    Scene* _scene = nullptr;
    int _layer = 0;
    bool _isStatic = false;
    bool _isActive = true;
    bool _isActiveInScene = false;
    bool _isDying = false;
};
}
