/*
 * Keeps the tree of objects consistent: who owns whom, which scene each object is in and whether
 * it is active. Structural changes go through Link and Unlink, which update the lists and tell the
 * components that mirror the tree. RefreshActivity then works out the activity of the subtree and
 * lets each affected component catch up. An object without a parent is a root of its scene, or of
 * a template if it has no scene either.
 */
#include "Engine/Scene/SceneObject.h"

#include "Engine/Scene/Layers.h"
#include "Engine/Scene/SceneTree.h"

namespace Engine
{
namespace
{
/// The local scale that gives `world` below a parent of scale `parent`; an axis that cannot be solved stays.
Vector3 ScaleBelow(Vector3 parent, Vector3 world, Vector3 local)
{
    // Each axis is world divided by parent: a world scale of 6 below a parent of 2 gives 3. A
    // parent scale of 0 would divide by zero, so the local value is kept.
    return {parent.X == 0 ? local.X : world.X / parent.X, parent.Y == 0 ? local.Y : world.Y / parent.Y,
            parent.Z == 0 ? local.Z : world.Z / parent.Z};
}
}

SceneObject::SceneObject(std::string name) : _name(std::move(name))
{
    // The transform is a member and not in _components, so Attach never sets these pointers for
    // it.
    _transform._sceneObject = this;
    _transform.Component::_transform = &_transform;
}

SceneObject::~SceneObject()
{
    // One by one, so that a destructor finds the lists in order.
    while (!_children.IsEmpty())
    {
        // Takes ownership of the last child, which is deleted at the end of this pass, after it
        // has left the list.
        const SceneTree::Detached child(Children().back());
        _children.Remove(*child);
    }
    while (!_components.empty())
    {
        // Moved out and popped before it is deleted, so its destructor no longer finds an entry
        // for it.
        const std::unique_ptr<Component> component = std::move(_components.back());
        _components.pop_back();
    }
}

SceneObject& SceneObject::Create(std::string name, SceneObject* parent)
{
    SceneTree::Detached object = SceneTree::NewRoot(std::move(name));
    // Set before the insertion, so that callbacks that run inside it already see the right layer.
    object->_layer = parent ? parent->_layer : 0;
    return SceneTree::Insert(std::move(object), {.Parent = parent});
}

void SceneObject::SetLayer(int layer)
{
    if (layer < 0 || layer >= Layers::Count)
        throw std::out_of_range("Expected a layer of 0..31 for " + Path() + ", got " + std::to_string(layer));
    if (std::exchange(_layer, layer) != layer)
        Tell(&Component::OnLayerChanged);
}

void SceneObject::SetActive(bool isActive)
{
    if (std::exchange(_isActive, isActive) == isActive)
        return;
    // Told even if the parent is inactive, and before any callback that RefreshActivity causes.
    if (_parent)
        _parent->Tell(&Component::OnChildrenChanged);
    RefreshActivity();
}

void SceneObject::SetParent(SceneObject* parent, Keep keep)
{
    // IsBelow is true for the object itself, so this also refuses an object as its own parent. A
    // cycle would make Path and IsBelow recurse without end.
    if (parent && parent->IsBelow(*this))
        throw std::logic_error(Path() + " cannot become a child of " + parent->Path());
    Move(parent, parent ? parent->_scene : _scene, keep);
}

void SceneObject::MoveToScene(Scene& scene)
{
    Move(nullptr, &scene, Keep::WorldPlacement);
}

int SceneObject::SiblingIndex() const
{
    const auto* siblings = Siblings();
    // An object in no list, such as the root of a template, gives 0.
    return siblings ? static_cast<int>(std::find(siblings->begin(), siblings->end(), this) - siblings->begin()) : 0;
}

void SceneObject::SetSiblingIndex(int index)
{
    auto* siblings = Siblings();
    if (!siblings || _isDying)
        return;
    // The index counts the siblings without this object: in A, B, C, moving A to 1 gives B, A, C.
    siblings->Remove(*this);
    siblings->Insert(index, *this);
    if (_parent)
        _parent->Tell(&Component::OnChildrenChanged);
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const
{
    return this == &ancestor || (_parent && _parent->IsBelow(ancestor));
}

SceneObject* SceneObject::FindChild(std::string_view path) const
{
    const size_t slash = path.find('/');
    // For "Body/Wheel" the slash is at 4, so "Body" is matched here and "Wheel" is searched below
    // it. The first child of that name decides; a later one of the same name is not tried.
    for (SceneObject* child : _children)
        if (child->_name == path.substr(0, slash))
            return slash == path.npos ? child : child->FindChild(path.substr(slash + 1));
    return nullptr;
}

std::string SceneObject::Path() const
{
    return _parent ? _parent->Path() + "/" + _name : _name;
}

Component& SceneObject::Attach(std::unique_ptr<Component> owned)
{
    SceneTree::RequireAlive(this);
    // Refers to the component and not to the vector's slot, so it still holds if a callback adds
    // components and the vector grows.
    Component& component = *_components.emplace_back(std::move(owned));
    component._sceneObject = this;
    component._transform = &_transform;
    // Runs after both pointers are set, because OnCreated may already use the object and its
    // transform.
    component.CatchUp();
    return component;
}

Component* SceneObject::FindHere(const Matcher& matches) const
{
    // The transform is not in the list, so it is tested separately, ahead of the other components.
    if (matches(GetTransform()))
        return &GetTransform();
    for (const auto& component : _components)
        if (matches(*component))
            return component.get();
    return nullptr;
}

Component* SceneObject::FindBelow(const Matcher& matches, Inactive inactive) const
{
    if (Component* found = FindHere(matches))
        return found;
    // Only the children's flags are tested; the object the search starts from is searched even if
    // it is switched off.
    for (const SceneObject* child : _children)
        if (child->_isActive || inactive == Inactive::Include)
            if (Component* found = child->FindBelow(matches, inactive))
                return found;
    return nullptr;
}

void SceneObject::Destroy()
{
    SceneTree::QueueDestruction(*this);
}

void SceneObject::DestroyImmediate()
{
    SceneTree::Destroy(*this);
}

SiblingList* SceneObject::Siblings() const
{
    // The parent's children, the scene's roots, or null for the root of a template.
    return _parent ? &_parent->_children : _scene ? &_scene->_roots : nullptr;
}

void SceneObject::Link(SceneObject* parent, Scene* scene)
{
    _parent = parent;
    _transform._parent = parent ? &parent->_transform : nullptr;
    _scene = scene;
    // Siblings reads _parent and _scene, so both must be set before this.
    Siblings()->Append(*this);
    _transform.MarkStale();
    AnnounceNewParent();
    if (parent)
        parent->Tell(&Component::OnChildrenChanged);
}

void SceneObject::Unlink()
{
    // Must come before the parent and scene are cleared, or the list could no longer be found.
    Siblings()->Remove(*this);
    _transform._parent = nullptr;
    _scene = nullptr;
    if (SceneObject* parent = std::exchange(_parent, nullptr))
        parent->Tell(&Component::OnChildrenChanged);
}

void SceneObject::Move(SceneObject* parent, Scene* scene, Keep keep)
{
    // What is being destroyed cannot be rescued, as a pool would try with a copy that comes back.
    if (_isDying || (parent == _parent && scene == _scene))
        return;
    SceneTree::RequireAlive(parent);
    // Objects in a template have no scene, so a null on either side means that one is involved.
    if (!_scene || !scene)
        throw std::logic_error(Path() + " cannot be moved into, out of or inside a template");

    const bool keepsWorld = keep == Keep::WorldPlacement;
    // Read while the old parent is still linked, since the world pose depends on it.
    const Transform::WorldPose world = keepsWorld ? _transform.World() : Transform::WorldPose();
    Unlink();
    Link(parent, scene);
    if (keepsWorld)
    {
        // The scale is solved against the new parent; a root has none, so its local scale becomes
        // the world scale.
        const Vector3 parentScale = parent ? parent->_transform.Scale() : Vector3::One;
        _transform.SetLocalScale(ScaleBelow(parentScale, world.Scale, _transform.LocalScale()));
        _transform.SetPose(world.Position, world.Rotation);
    }
    // Comes last, so that created, enabled and disabled callbacks find the object in its final
    // place.
    RefreshActivity();
}

void SceneObject::AnnounceNewParent()
{
    Tell(&Component::OnParentChanged);
    for (SceneObject* child : _children)
    {
        // Link sets the scene only on the moved object; the rest of the subtree gets it here, each
        // child before its own components are told.
        child->_scene = _scene;
        child->AnnounceNewParent();
    }
}

void SceneObject::Tell(void (Component::*callback)())
{
    // Walks the live list, so a callback must not add or remove components of this object.
    for (const auto& component : _components)
        (component.get()->*callback)();
}

void SceneObject::RefreshActivity()
{
    // All flags change before the first callback, which may itself switch objects: so this list is used as a stack.
    static std::vector<Component*>& affected = *new std::vector<Component*>;
    // A nested call appends behind the entries of the outer one and cuts back to its own start. If
    // the outer call listed 3 components, the nested one begins at 3 and leaves 3 behind.
    const size_t first = affected.size();
    // A root depends on its scene being activated; without a scene the result is false, so
    // templates stay inactive.
    SpreadActivity(_parent ? _parent->_isActiveInScene : _scene && _scene->_isActivated, affected);
    // Goes by index, because a nested call may grow the vector and move its storage. CatchUp reads
    // the present state, so a component that a callback has switched meanwhile is not told
    // something outdated.
    for (size_t i = first; i < affected.size(); ++i)
        affected[i]->CatchUp();
    affected.resize(first);
}

void SceneObject::SpreadActivity(bool isParentActive, std::vector<Component*>& affected)
{
    const bool isActive = isParentActive && _isActive && !_isDying;
    // Children depend on this object only through this flag, so if it is unchanged, nothing below
    // needs a visit.
    if (std::exchange(_isActiveInScene, isActive) == isActive)
        return;
    // Listed ahead of the children's, so a parent's components catch up before those below it.
    for (const auto& component : _components)
        affected.push_back(component.get());
    for (SceneObject* child : _children)
        child->SpreadActivity(isActive, affected);
}
}
