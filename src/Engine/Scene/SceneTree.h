#pragma once

#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Scene.h"

namespace Engine
{
/// Private to this folder: the beginning and the end of scene objects, and the lists that span all scenes.
class SceneTree
{
public:
    /// Frees a tree that was never in a scene, so without any callback.
    struct Discard
    {
        void operator()(SceneObject* root) const;
    };
    using Detached = std::unique_ptr<SceneObject, Discard>;

    static Detached NewRoot(std::string name);
    static SceneObject& NewChild(std::string name, SceneObject& parent);
    /// Puts a tree into a scene. If that makes it active, its components are created inside the call.
    static SceneObject& Insert(Detached root, const Placement& placement);
    static void InsertRoot(Detached root, Scene& scene);

    /// All fields are filled and all `OnLoaded` hooks have run. `counterpart` is moved from the original to the copy.
    static Detached Copy(const SceneObject& original, const Component** counterpart = nullptr);

    static std::vector<std::unique_ptr<Scene>>& Scenes();
    static Scene& NewScene(std::string address);
    static void Activate(Scene& scene);
    static void Announce(void (Component::*callback)());

    static void QueueStart(Component& component);
    static void QueueDestruction(Object& objectOrComponent);
    static void Destroy(Component& component);
    static void Destroy(SceneObject& object);
    static void Destroy(Scene& scene);
    /// Throws for an object that is destroyed but not freed yet: what joined it would never hear of its own end.
    static void RequireAlive(const SceneObject* object);

    static void StartNewComponents();
    static void FinishDestruction();
    static void DestroyAllScenes();

private:
    class Copier;

    static bool RunLastCallbacks(std::span<SceneObject* const> roots);
    static void MarkDying(SceneObject& object, std::vector<Component*>& components);
    static void Bury(SceneObject& root);
    static void ExpireAll(SceneObject& object);
};
}
