#pragma once

#include "Engine/Geometry/Mesh.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Game.h"

// How the generator makes, loads and destroys what it puts into the scene.
namespace Game::CityGenerator
{
/// A static object at the world's origin, on the layer of its parent.
SceneObject& CreateObject(std::string name, SceneObject* parent);
/// Destroys it at once; none is no error.
void DestroyObject(Ref<SceneObject> object);

/// Loads it from the folder "ZeltResources". None if there is no such file, or one of another kind.
Ref<Material> LoadMaterial(const std::string& name);
Ref<SceneObject> LoadTemplate(const std::string& name);

struct SurfaceStyle
{
    Ref<Engine::Material> Material;
    /// Empty leaves the layer as it is.
    std::string Layer;
    bool IsSolid = false;
    bool IsVisible = true;
    bool CastsShadows = true;
};

/// Lets an object at the world's origin show a mesh, in place of the one it showed. The mesh ends with the object.
void SetSurface(SceneObject& object, MeshData mesh, const SurfaceStyle& style);
/// Makes an object at the world's origin that shows a mesh, as `SetSurface` does.
SceneObject& AddSurface(SceneObject* parent, std::string name, MeshData mesh, const SurfaceStyle& style);
void ClearSurface(SceneObject& object);
/// Null for an object that was given none.
const MeshData* SurfaceOf(const SceneObject& object);
}
