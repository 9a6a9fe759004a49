/*
 * Builds trees of scene objects, copies them, puts them into scenes and takes them down again. A
 * new tree is owned by a `Detached` until `Insert`, `InsertRoot` or a parent takes it over. Its
 * end has two stages: `Destroy` runs the last callbacks, expires the tree and moves it to a list
 * of the dead, and `FinishDestruction` frees it later. Between the two, pointers held further up
 * the call stack stay valid. The lists are shared by all scenes, and queued work waits there for
 * its phase of the loop.
 */
#include "Engine/Scene/SceneTree.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Records.h"
#include "Engine/Scene/AssetStore.h"

namespace Engine
{
namespace
{
struct Lists
{
    std::vector<std::unique_ptr<Scene>> Scenes;
    // The two queues hold a `Ref` and not a pointer, because what waits in them may be destroyed
    // before its turn.
    std::vector<Ref<Component>> ToStart;
    std::vector<Ref<Object>> ToDestroy;

    // Destroyed, but their memory stays until the end of the frame.
    std::vector<std::unique_ptr<Component>> DeadComponents;
    std::vector<SceneTree::Detached> DeadObjects;
    std::vector<std::unique_ptr<Scene>> DeadScenes;
};

Lists& AllLists()
{
    static Lists& lists = *new Lists; // scenes end with Loop::Reset, not with the static objects
    return lists;
}

// The item must be among the owners, as the search result is used unchecked. It is moved out
// first, so erasing its place destroys only an empty pointer.
template <class T>
std::unique_ptr<T> TakeOut(std::vector<std::unique_ptr<T>>& owners, const T& item)
{
    const auto place =
        std::find_if(owners.begin(), owners.end(), [&](const auto& owner) { return owner.get() == &item; });
    std::unique_ptr<T> taken = std::move(*place);
    owners.erase(place);
    return taken;
}

LoopHook startHook(Phase::Start, SceneTree::StartNewComponents);
LoopHook destructionHook(Phase::Destruction, SceneTree::FinishDestruction);
// The assets go last, so the final callbacks of all components run before the store is emptied.
LoopHook endHook(Phase::EndScenes, [] {
    SceneTree::DestroyAllScenes();
    AssetStore::Get().Clear();
});
}

/// Copies a tree in three passes, so that fields can refer to any part of it and hooks see all of it filled.
class SceneTree::Copier
{
public:
    Detached Copy(const SceneObject& original)
    {
        Detached root = NewRoot(original._name);
        CopyStructure(original, *root);
        const std::function<Object*(Object*)> replace = [this](Object* target) { return CounterpartOf(target); };
        // Fields are copied only now, when each object of the tree has its counterpart; a field
        // may point to something that comes later in the tree.
        for (const Pair& pair : _components)
            Records::CopyFields(pair.Type->Desc, pair.OriginalFields, pair.CopiedFields, replace);
        return root;
    }

    void RunHooks() const
    {
        for (const Pair& pair : _components)
            if (pair.Type->Desc.OnLoaded)
                pair.Type->Desc.OnLoaded(pair.CopiedFields);
    }

    /// The object itself if it lies outside the tree.
    Object* CounterpartOf(Object* original) const
    {
        // A slot may still hold the note of an earlier copy. If this copy is number 7 and the note
        // says 6, the object is not part of this tree and is returned as it is. Serials start at
        // 1, so an untouched note with 0 never matches.
        const uint32_t slot = original->GetObjectId().Slot;
        return slot < _notes.size() && _notes[slot].Copy == _serial ? _notes[slot].Counterpart : original;
    }

private:
    struct Pair
    {
        const ObjectType* Type;
        const void* OriginalFields;
        void* CopiedFields;
    };

    struct Note
    {
        uint64_t Copy = 0;
        Object* Counterpart = nullptr;
    };

    // Walks parents before children and notes each original with its copy. The transform is noted
    // separately, since it is a member of the object and not one of its `_components`.
    void CopyStructure(const SceneObject& original, SceneObject& copy)
    {
        copy._tag = original._tag;
        copy._layer = original._layer;
        copy._isStatic = original._isStatic;
        copy._isActive = original._isActive;
        copy._transform.SetLocalPose(original._transform.LocalPosition(), original._transform.LocalRotation());
        copy._transform.SetLocalScale(original._transform.LocalScale());
        Remember(original, copy);
        Remember(original._transform, copy._transform);

        copy._components.reserve(original._components.size());
        for (const auto& component : original._components)
            AddBlank(*component, copy);
        copy._children.Reserve(original.Children().size());
        for (const SceneObject* child : original._children)
            CopyStructure(*child, NewChild(child->_name, copy));
    }

    void AddBlank(Component& original, SceneObject& object)
    {
        const ObjectType* type = original.GetType();
        // The type must describe the exact class of the component. With the description of a base
        // class, `Create` would make an object that lacks the derived part.
        if (!type || type->Info != typeid(original) || !type->Create)
            throw std::logic_error("Cannot copy " + original.GetSceneObject().Path() + ": its " +
                                   ObjectType::NameOf(typeid(original)) +
                                   " needs an OBJECT_TYPE and a default constructor");
        Component& copy = object.Attach(std::unique_ptr<Component>(static_cast<Component*>(type->Create())));
        Remember(original, copy);
        _components.push_back({type, type->FieldsOf(original), type->FieldsOf(copy)});
    }

    void Remember(const Object& original, Object& copy) const
    {
        const uint32_t slot = original.GetObjectId().Slot;
        // Grows to the highest slot seen: slot 9 with 4 notes makes it 10 notes long. The new ones
        // in between have serial 0 and so count as empty.
        if (slot >= _notes.size())
            _notes.resize(slot + 1);
        _notes[slot] = {_serial, &copy};
    }

    // Indexed by the original's slot and shared by all copies, which spares each a hash table.
    static inline std::vector<Note> _notes;
    static inline uint64_t _lastSerial = 0;

    // A fresh number for each copier makes all older notes invalid at once, so they need no
    // clearing.
    uint64_t _serial = ++_lastSerial;
    std::vector<Pair> _components;
};

void SceneTree::Discard::operator()(SceneObject* root) const
{
    delete root;
}

SceneTree::Detached SceneTree::NewRoot(std::string name)
{
    return Detached(new SceneObject(std::move(name)));
}

// The parent's tree takes over ownership. The child gets the scene of its parent, which is null
// while the parent itself is in none.
SceneObject& SceneTree::NewChild(std::string name, SceneObject& parent)
{
    SceneObject& child = *NewRoot(std::move(name)).release();
    child.Link(&parent, parent._scene);
    return child;
}

SceneObject& SceneTree::Insert(Detached root, const Placement& placement)
{
    // Checked before the release: if this throws, `root` still owns the tree and frees it. A null
    // parent passes.
    RequireAlive(placement.Parent);
    SceneObject& object = *root.release();
    object._isActive = placement.IsActive.value_or(object._isActive);
    object.Link(placement.Parent, placement.Parent ? placement.Parent->_scene : &Scene::Default());
    // Position and rotation are world values, so they can be converted only once the parent is
    // linked. Activity is refreshed last, so components created by it already find the object in
    // its final place.
    if (placement.Position)
        object._transform.SetPosition(*placement.Position);
    if (placement.Rotation)
        object._transform.SetRotation(*placement.Rotation);
    object.RefreshActivity();
    return object;
}

// Does not refresh the activity; `Activate` does that for all roots of the scene together.
void SceneTree::InsertRoot(Detached root, Scene& scene)
{
    root.release()->Link(nullptr, &scene);
}

SceneTree::Detached SceneTree::Copy(const SceneObject& original, const Component** counterpart)
{
    Copier copier;
    Detached copy = copier.Copy(original);
    // Must come before the hooks. A hook may copy the same original again, and that copy would
    // overwrite the shared notes this lookup relies on.
    if (counterpart)
        *counterpart = static_cast<Component*>(copier.CounterpartOf(const_cast<Component*>(*counterpart)));
    copier.RunHooks();
    return copy;
}

SceneObject& Instantiate(const SceneObject& original, const Placement& placement)
{
    return SceneTree::Insert(SceneTree::Copy(original), placement);
}

Component& InstantiateObjectOf(const Component& original, const Placement& placement)
{
    // Goes in as the original and comes back as its copy, so the cast below removes `const` from
    // the new component and not from the caller's.
    const Component* counterpart = &original;
    SceneTree::Insert(SceneTree::Copy(original.GetSceneObject(), &counterpart), placement);
    return const_cast<Component&>(*counterpart);
}

std::vector<std::unique_ptr<Scene>>& SceneTree::Scenes()
{
    return AllLists().Scenes;
}

Scene& SceneTree::NewScene(std::string address)
{
    return *Scenes().emplace_back(new Scene(std::move(address)));
}

void SceneTree::Activate(Scene& scene)
{
    // A second call does nothing.
    if (std::exchange(scene._isActivated, true))
        return;
    std::vector<Component*> affected;
    for (SceneObject* root : scene._roots)
        root->SpreadActivity(true, affected);
    // All components catch up before the first one starts, so none starts beside one that is still
    // behind. The plain pointers survive a callback that destroys a component, because its memory
    // is kept.
    for (Component* component : affected)
        component->CatchUp();
    for (Component* component : affected)
        component->StartIfDue();
}

void SceneTree::Announce(void (Component::*callback)())
{
    // Each is checked when its turn comes, as an earlier callback may have destroyed or
    // deactivated it.
    for (const Ref<Component>& component : Scene::FindAllAnywhere<Component>())
        if (component && component->_isCreated && component->GetSceneObject()._isActiveInScene)
            component->Call(callback);
}

void SceneTree::QueueStart(Component& component)
{
    AllLists().ToStart.emplace_back(&component);
}

void SceneTree::StartNewComponents()
{
    // Takes the whole queue and leaves an empty one, so a starting component can queue others
    // without disturbing the walk. Those are started by the next round of the same call.
    while (!AllLists().ToStart.empty())
        for (const Ref<Component>& component : std::exchange(AllLists().ToStart, {}))
            if (component)
                component->StartIfDue();
}

void SceneTree::QueueDestruction(Object& objectOrComponent)
{
    AllLists().ToDestroy.emplace_back(&objectOrComponent);
}

void SceneTree::Destroy(Component& component)
{
    SceneObject& object = component.GetSceneObject();
    // The transform is part of the object itself, so `TakeOut` would not find it among the
    // components.
    if (&component == &object._transform)
        throw std::logic_error("The transform of " + object.Path() + " cannot be destroyed without its object");
    // Also stops a component that destroys itself again from its own `OnDestroyed`.
    if (std::exchange(component._isDying, true))
        return;
    component.CatchUp();
    component.Call(&Component::OnDestroyed);
    // Expires only after the callback, so the component still counts as alive while it hears of
    // its end.
    component.Expire();
    AllLists().DeadComponents.push_back(TakeOut(object._components, component));
}

void SceneTree::Destroy(SceneObject& object)
{
    if (object._isDying)
        return;
    if (!object._scene)
        throw std::logic_error(object.Path() + " belongs to a template; only its copies can be destroyed");
    SceneObject* const root = &object;
    // With three components, the first pass tells them and returns true. If one of them adds a
    // fourth, the second pass tells just that one, and the third finds nobody and ends the loop.
    while (RunLastCallbacks({&root, 1}))
        ;
    Bury(object);
}

void SceneTree::Destroy(Scene& scene)
{
    if (std::exchange(scene._isUnloading, true))
        return;
    // The roots are read anew for each pass, so a root that a callback adds is told as well.
    while (RunLastCallbacks(scene.Roots()))
        ;
    while (!scene._roots.IsEmpty())
        Bury(*scene.Roots().back());
    scene.Expire();
    AllLists().DeadScenes.push_back(TakeOut(Scenes(), scene));
}

// A dying object still passes until `Bury` expires it, which is why its last callbacks may add to
// it. Null stands for no parent and passes too.
void SceneTree::RequireAlive(const SceneObject* object)
{
    if (object && !object->IsAlive())
        throw std::logic_error("Nothing can be added to " + object->Path() + ", which has been destroyed");
}

/// False if there was nobody left to tell. Callbacks may add to a dying tree, so the caller repeats until then.
bool SceneTree::RunLastCallbacks(std::span<SceneObject* const> roots)
{
    std::vector<Component*> components;
    // Everything is marked before the first callback. `Destroy` returns at once for a marked
    // component, so no callback can take one of those collected here out of its object.
    for (SceneObject* root : roots)
        MarkDying(*root, components);
    for (Component* component : components)
        component->CatchUp();
    for (Component* component : components)
        component->Call(&Component::OnDestroyed);
    return !components.empty();
}

// Objects marked earlier are walked again, since something new may hang below them; components
// marked earlier are skipped and so are told once. Clearing `_isActiveInScene` keeps `Announce`
// away from them.
void SceneTree::MarkDying(SceneObject& object, std::vector<Component*>& components)
{
    object._isDying = true;
    object._isActiveInScene = false;
    for (const auto& component : object._components)
        if (!std::exchange(component->_isDying, true))
            components.push_back(component.get());
    for (SceneObject* child : object._children)
        MarkDying(*child, components);
}

void SceneTree::Bury(SceneObject& root)
{
    if (!root.IsAlive())
        return; // one of its last callbacks destroyed something above it
    root.Unlink();
    ExpireAll(root);
    // Only the root is listed; what is below stays attached to it.
    AllLists().DeadObjects.emplace_back(&root);
}

void SceneTree::ExpireAll(SceneObject& object)
{
    object.Expire();
    object._transform.Expire();
    for (const auto& component : object._components)
        component->Expire();
    for (SceneObject* child : object._children)
        ExpireAll(*child);
}

void SceneTree::FinishDestruction()
{
    // Callbacks and destructors may destroy more.
    Lists& lists = AllLists();
    // The three local lists are freed at the end of each round. Whatever destructors add by then
    // lands in the emptied shared lists and is seen by this condition.
    while (!lists.ToDestroy.empty() || !lists.DeadComponents.empty() || !lists.DeadObjects.empty() ||
           !lists.DeadScenes.empty())
    {
        for (const Ref<Object>& doomed : std::exchange(lists.ToDestroy, {}))
        {
            // Each has a guard of its own, so an exception from one does not keep the others from
            // being destroyed.
            if (const auto object = doomed.As<SceneObject>())
                LogSink::Guard([&] { Destroy(*object); });
            else if (const auto component = doomed.As<Component>())
                LogSink::Guard([&] { Destroy(*component); });
        }
        // Freed in the reverse order: each may still look at the one before it.
        const auto scenes = std::exchange(lists.DeadScenes, {});
        const auto objects = std::exchange(lists.DeadObjects, {});
        const auto components = std::exchange(lists.DeadComponents, {});
    }
}

void SceneTree::DestroyAllScenes()
{
    // Runs at least once, because dead objects may be waiting even if no scene is left. It repeats
    // if callbacks or destructors have made a new scene.
    do
    {
        while (!Scenes().empty())
            Destroy(*Scenes().back());
        FinishDestruction();
    } while (!Scenes().empty());
    AllLists().ToStart.clear();
}
}
