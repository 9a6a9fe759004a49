/*
 * Streams meshes by name and hands each to the holders that ask for it. MeshLoader counts the
 * holder, waits for the shared load that Request starts on first use, and then fills the visual
 * and the collider. Entries of _meshDB are not erased, so a count can fall to zero while its mesh
 * stays loaded.
 */
#include "Client/Sectors/ResourceManager.h"

#include "Client/Sectors/TextureChanger.h"
#include "Engine/Physics/CollisionTrees.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Log.h"

namespace Game
{
Task<> ResourceManager::MeshLoader(Ref<TextureChanger> holder)
{
    if (!holder || holder->MeshNameFromDB.empty() || holder->IsCounted())
        co_return;
    // The reference outlasts the waits below, as a std::map does not move its entries when others
    // are added.
    MeshResource& resource = Request(holder->MeshNameFromDB);
    ++resource.CountReferences;
    holder->_source = this;

    const Task<> ended = resource.Ended.GetTask();
    co_await ended;
    const Ref<Mesh> mesh = resource.Load->Get<Mesh>();
    // During the wait the holder may have been destroyed or cleared, and a failed load gives no
    // mesh.
    if (!holder || !holder->IsCounted() || !mesh)
        co_return;
    if (auto* visual = holder->GetSceneObject().Find<MeshVisual>())
    {
        visual->Mesh = mesh;
        visual->SetEnabled(true);
        visual->Refile();
    }

    // Off until its search tree is there, which the next physics step would otherwise have to build.
    const Ref<MeshCollider> collider = holder->GetSceneObject().Find<MeshCollider>();
    if (!collider)
        co_return;
    collider->SetEnabled(false);
    collider->SetMesh(mesh);
    const Task<> prepared = Physics::PrepareInBackground({collider});
    co_await prepared;
    if (collider)
        collider->SetEnabled(true);
}

void ResourceManager::UnloadMesh(const std::string& meshName)
{
    if (const auto entry = _meshDB.find(meshName); entry != _meshDB.end())
        --entry->second.CountReferences;
}

int ResourceManager::CountReferences(const std::string& meshName) const
{
    const auto entry = _meshDB.find(meshName);
    return entry != _meshDB.end() ? entry->second.CountReferences : 0;
}

ResourceManager::MeshResource& ResourceManager::Request(const std::string& meshName)
{
    MeshResource& resource = _meshDB[meshName];
    // Also true of a load that failed, so it is not tried again.
    if (resource.Load)
        return resource;
    const std::string address = std::string(MeshPath) + meshName;
    const auto end = [address, ended = resource.Ended](AssetLoad& load) {
        if (load.GetStatus() != AssetLoad::Status::Failed && !load.Get<Mesh>()) // a failure has been logged
            Log::Error("Expected a mesh at assets/" + address);
        // Set on failure too, or the waiting holders would never go on.
        ended.SetResult();
    };
    resource.Load = Catalogue::LoadInBackground(address, end);
    return resource;
}
}
