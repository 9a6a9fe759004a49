#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
class ResourceManager;

/// Has the visual and the mesh collider of its object filled with a streamed mesh while its sub-sector is loaded.
class TextureChanger final : public Component
{
    OBJECT_TYPE(TextureChanger)

    /// Whether it is a user of its mesh, which may still be on its way.
    bool IsCounted() const { return static_cast<bool>(_source); }
    void ClearMesh();

    /// The mesh's address below "MeshDB/".
    std::string MeshNameFromDB;
    /// Its sub-sector never loads it.
    bool IsAlwaysUnload = false;

private:
    friend class ResourceManager;

    void OnDestroyed() override { ClearMesh(); }

    /// The cache that counts it.
    Ref<ResourceManager> _source;
};
}
