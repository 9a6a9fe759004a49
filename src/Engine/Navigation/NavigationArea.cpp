/*
 * Supplies a navigation mesh from a stored asset or, once and on first demand, from the scene's
 * colliders. Enabled areas stand in a shared list whose last entry answers `CurrentMesh`. Enabling
 * appends and disabling removes, so when the newest area goes, the one enabled before it takes
 * over again.
 */
#include "Engine/Navigation/NavigationArea.h"

#include "Engine/Physics/CharacterController.h"
#include "Engine/Scene/Scene.h"

namespace Engine
{
DESCRIBE_TYPE(NavigationArea, Component, FIELD(_stored), FIELD(_layers), FIELD(_settings));

namespace
{
std::vector<NavigationArea*> running;

bool IsScenery(const Ref<Collider>& collider)
{
    return collider->IsEnabled() && !collider->IsTrigger() && !collider->Body() && !collider.As<CharacterController>();
}
}

const NavigationMesh* NavigationArea::CurrentMesh()
{
    return running.empty() ? nullptr : &running.back()->GetMesh();
}

const NavigationMesh& NavigationArea::GetMesh()
{
    if (_stored)
        return *_stored;
    // The result is kept, so colliders that change later do not alter it.
    if (!_built)
        _built = Build();
    return *_built;
}

std::unique_ptr<NavigationMesh> NavigationArea::Build() const
{
    const Scene* scene = GetSceneObject().GetScene();
    if (!scene)
        throw std::logic_error("Expected the navigation area " + GetSceneObject().Path() + " in a scene");

    std::vector<Vector3> corners;
    for (const SceneObject* root : scene->Roots())
        for (const Ref<Collider>& collider : root->FindAllBelow<Collider>())
            if (root->IsActive() && IsScenery(collider) && _layers.Contains(collider->GetSceneObject().Layer()))
                collider->AppendTriangles(corners);
    return NavigationMesh::Build(corners, _settings);
}

void NavigationArea::OnEnabled()
{
    running.push_back(this);
}

void NavigationArea::OnDisabled()
{
    std::erase(running, this);
}

void NavigationArea::OnStarted()
{
    // Building now puts the cost at the start instead of at the first search for a path.
    GetMesh();
}
}
