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
    if (!_built)
    {
        std::vector<Vector3> corners;
        for (const SceneObject* root : GetSceneObject().GetScene()->Roots())
            for (const Ref<Collider>& collider : root->FindAllBelow<Collider>())
                if (root->IsActive() && IsScenery(collider) && _layers.Contains(collider->GetSceneObject().Layer()))
                    collider->AppendTriangles(corners);
        _built = NavigationMesh::Build(corners, _settings);
    }
    return *_built;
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
    GetMesh();
}
}
