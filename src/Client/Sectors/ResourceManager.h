#pragma once

#include "Engine/Tasks/CompletionSource.h"
#include "Runtime/Game.h"

#include <map>

namespace Engine
{
class AssetLoad;
}

namespace Game
{
class TextureChanger;

/// The streamed meshes. Each is loaded once, in the background, and then kept. One that cannot be loaded is logged
/// once, and its holders stay empty.
class ResourceManager final : public Object
{
public:
    static constexpr std::string_view MeshPath = "MeshDB/";

    /// Counts the holder at once, and fills it when the mesh is there, unless it was cleared meanwhile.
    Task<> MeshLoader(Ref<TextureChanger> holder);
    void UnloadMesh(const std::string& meshName);
    /// How many holders use a mesh.
    int CountReferences(const std::string& meshName) const;

private:
    struct MeshResource
    {
        std::shared_ptr<AssetLoad> Load;
        CompletionSource<> Ended;
        int CountReferences = 0;
    };

    MeshResource& Request(const std::string& meshName);

    std::map<std::string, MeshResource> _meshDB;
};
}
