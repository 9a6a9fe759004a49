/*
 * Keeps one process-wide pointer to the installed generator tools and routes resource loading and
 * undo calls through it. While it is null, asking for the tools throws, but the undo functions
 * return quietly, so shared components can call them in the game.
 */
#include "Client/City/GeneratorSupport.h"

#include <utility>

namespace Game
{
DESCRIBE(ZeltGenerationSettings, FIELD(RoadSideSpaceFactor));
DESCRIBE_TYPE(ZeltLightDataProvider, Asset, FIELD(LightMaps));

namespace
{
constinit IGeneratorTools* installed = nullptr;
}

Disposable IGeneratorTools::Install(IGeneratorTools& tools)
{
    // The exchange runs while the lambda is being made, so the new tools are in force on return.
    // Nested installations must be disposed in reverse order, as each puts back the pointer it
    // found.
    return Disposable::FromAction([previous = std::exchange(installed, &tools)] { installed = previous; });
}

bool Zelt::Resources::AreAvailable()
{
    return installed != nullptr;
}

IGeneratorTools& Zelt::Resources::Tools()
{
    if (!installed)
        throw std::logic_error("Loading the generator's resources is not implemented in the game");
    return *installed;
}

void UndoZelt::RegisterCreatedObjectUndo(SceneObject& object, std::string_view undoOperationName)
{
    if (installed)
        installed->RegisterCreated(object, undoOperationName);
}

void UndoZelt::RegisterCompleteObjectUndo(Object& object)
{
    if (installed)
        installed->RegisterChange(object);
}

void UndoZelt::SetTransformParent(Transform& transform, Transform* newParent)
{
    if (installed)
        installed->SetParent(transform.GetSceneObject(), newParent ? &newParent->GetSceneObject() : nullptr);
}

void UndoZelt::DestroyImmediate(SceneObject& object)
{
    if (installed)
        installed->Destroy(object);
}
}
