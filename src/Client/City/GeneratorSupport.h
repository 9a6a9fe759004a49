#pragma once

// What the city generator shares with components that also run in the game.

#include "Client/City/LightMap.h"
#include "Engine/Base/Disposable.h"
#include "Engine/Scene/Asset.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
struct ZeltGenerationSettings
{
    RECORD(ZeltGenerationSettings)

    float RoadSideSpaceFactor = 3;
};

class ZeltLightDataProvider final : public Asset
{
    OBJECT_TYPE(ZeltLightDataProvider)

    std::vector<LightMap> LightMaps;
};

/// What only the generator may do. The game has none.
class IGeneratorTools
{
public:
    /// Takes effect until the handle is disposed.
    [[nodiscard]] static Disposable Install(IGeneratorTools& tools);

    /// Loads by a path below the generator's own assets; none if there is no such asset.
    virtual Ref<Object> Load(const std::string& pathInResources) = 0;
    /// Loads all assets of a folder.
    virtual std::vector<Ref<Object>> LoadAll(const std::string& pathInResources) = 0;

    virtual void RegisterCreated(SceneObject& object, std::string_view operationName) = 0;
    /// The object is about to be changed.
    virtual void RegisterChange(Object& object) = 0;
    virtual void SetParent(SceneObject& object, SceneObject* newParent) = 0;
    virtual void Destroy(SceneObject& object) = 0;

protected:
    ~IGeneratorTools() = default;
};

/// The generator's own assets.
namespace Zelt::Resources
{
bool AreAvailable();
/// The generator's tools. This, `Load` and `LoadAll` throw `std::logic_error` in the game.
IGeneratorTools& Tools();

template <class T>
Ref<T> Load(const std::string& pathInResources)
{
    return Tools().Load(pathInResources).As<T>();
}

template <class T>
std::vector<Ref<T>> LoadAll(const std::string& pathInResources)
{
    std::vector<Ref<T>> fitting;
    for (const Ref<Object>& asset : Tools().LoadAll(pathInResources))
        if (const Ref<T> typed = asset.As<T>())
            fitting.push_back(typed);
    return fitting;
}
}

/// The generator's changes to the scene. In the game all but `AddComponent` do nothing.
namespace UndoZelt
{
template <class T>
T& AddComponent(SceneObject& object)
{
    return object.AddComponent<T>();
}
void RegisterCreatedObjectUndo(SceneObject& object, std::string_view undoOperationName);
void RegisterCompleteObjectUndo(Object& object);
void SetTransformParent(Transform& transform, Transform* newParent);
void DestroyImmediate(SceneObject& object);
}
}
