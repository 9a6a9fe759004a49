/*
 * Puts generated meshes into the scene and takes them out again. SetSurface stores the mesh in a
 * MeshOwner component on the object, and the visual and the collider only point to it. The owner
 * must therefore be added before them and removed after them. Creation, parenting and destruction
 * of objects go through UndoZelt.
 */
#include "CityGenerator/Geometry/Surfaces.h"

#include "Client/City/GeneratorSupport.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Layers.h"

namespace Game::CityGenerator
{
namespace
{
/// Not an `OBJECT_TYPE`, so it is never written: in a stored scene the mesh is a file.
class MeshOwner final : public Component
{
public:
    explicit MeshOwner(MeshData data) : Owned(std::move(data)) {}

    Mesh Owned;
};

template <class T>
void Remove(SceneObject& object)
{
    // One removal is enough for a surface, since SetSurface clears the old parts before it adds at
    // most one of each kind.
    if (T* component = object.Find<T>())
        component->DestroyImmediate();
}
}

SceneObject& CreateObject(std::string name, SceneObject* parent)
{
    SceneObject& object = SceneObject::Create(std::move(name));
    UndoZelt::RegisterCreatedObjectUndo(object, "RegisterObject");
    object.SetStatic(true);
    if (parent)
    {
        UndoZelt::SetTransformParent(object.GetTransform(), &parent->GetTransform());
        // AddSurface applies its style after this, so a layer named there wins over the parent's.
        object.SetLayer(parent->Layer());
    }
    return object;
}

void DestroyObject(Ref<SceneObject> object)
{
    if (object)
        UndoZelt::DestroyImmediate(*object);
}

Ref<Material> LoadMaterial(const std::string& name)
{
    return Zelt::Resources::Load<Material>(name);
}

Ref<SceneObject> LoadTemplate(const std::string& name)
{
    return Zelt::Resources::Load<SceneObject>(name);
}

void SetSurface(SceneObject& object, MeshData mesh, const SurfaceStyle& style)
{
    // The mesh came by value, so clearing cannot destroy the data that is about to be shown.
    ClearSurface(object);
    if (!style.Layer.empty())
        object.SetLayer(Layers::Named(style.Layer));
    Mesh* owned = &object.AddComponent<MeshOwner>(std::move(mesh)).Owned;
    if (style.IsVisible)
    {
        auto visual = std::make_unique<MeshVisual>();
        visual->Mesh = owned;
        visual->Material = style.Material;
        visual->CastsShadows = style.CastsShadows;
        object.Attach(std::move(visual));
    }
    // Independent of visibility: a solid, invisible style gives a collider without a visual.
    if (style.IsSolid)
        object.AddComponent<MeshCollider>(owned);
}

SceneObject& AddSurface(SceneObject* parent, std::string name, MeshData mesh, const SurfaceStyle& style)
{
    SceneObject& object = CreateObject(std::move(name), parent);
    SetSurface(object, std::move(mesh), style);
    return object;
}

void ClearSurface(SceneObject& object)
{
    // The owner goes last, because the collider and the visual hold pointers to its mesh.
    Remove<MeshCollider>(object);
    Remove<MeshVisual>(object);
    Remove<MeshOwner>(object);
}

const MeshData* SurfaceOf(const SceneObject& object)
{
    const MeshOwner* owner = object.Find<MeshOwner>();
    // The pointer leads into the owner, so it ends with the next SetSurface or ClearSurface on
    // this object.
    return owner ? &owner->Owned.Data() : nullptr;
}
}
