/*
 * Gives up the streamed mesh of an object, both in the cache that counts it and in the visual and
 * collider that use it.
 */
#include "Client/Sectors/TextureChanger.h"

#include "Client/Sectors/ResourceManager.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(TextureChanger, Component, FIELD(MeshNameFromDB), FIELD(IsAlwaysUnload));

void TextureChanger::ClearMesh()
{
    // Emptying the source first makes a second call, such as that on destruction, uncount nothing.
    if (const Ref<ResourceManager> source = std::exchange(_source, nullptr))
        source->UnloadMesh(MeshNameFromDB);
    if (auto* visual = GetSceneObject().Find<MeshVisual>())
        visual->Mesh = nullptr;
    if (auto* collider = GetSceneObject().Find<MeshCollider>())
        collider->SetMesh(nullptr);
}
}
