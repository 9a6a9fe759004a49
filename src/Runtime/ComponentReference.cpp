/*
 * Loads a template, waits only if the load is still running, and then places a copy of it below
 * the parent.
 */
#include "Runtime/ComponentReference.h"

#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Tasks/CompletionSource.h"

namespace Game
{
Task<Ref<SceneObject>> InstantiateAsync(std::string address, SceneObject* parent, bool instantiateInWorldSpace)
{
    // The parent may be destroyed during the wait, which a bare pointer would not show. This Ref
    // turns null then, and the bare pointer serves only to tell a lost parent from one that was
    // never given.
    const Ref<SceneObject> heldParent = parent;
    const CompletionSource<> ended;
    const std::shared_ptr<AssetLoad> load = Catalogue::Load(address, [ended](AssetLoad&) { ended.SetResult(); });
    if (load->GetStatus() == AssetLoad::Status::Loading)
        co_await ended.GetTask();

    const Ref<SceneObject> original = load->Get<SceneObject>();
    if (!original)
        throw AssetError("Expected a template at the address '" + address + "'");
    if (parent && !heldParent)
        co_return nullptr;

    Placement placement{.Parent = heldParent.Get()};
    if (instantiateInWorldSpace)
    {
        placement.Position = original->GetTransform().Position();
        placement.Rotation = original->GetTransform().Rotation();
    }
    co_return &Instantiate(*original, placement);
}
}
