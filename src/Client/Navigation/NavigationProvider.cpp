#include "Client/Navigation/NavigationProvider.h"

#include "Client/Navigation/Navigator.h"
#include "Client/Navigation/NavigatorSettings.h"
#include "Engine/Navigation/NavigationArea.h"

namespace Game
{
DESCRIBE_TYPE(NavigationMeshProvider, Component, FIELD(_navigationSettings), FIELD(_samplePositionMaxDistance));

void NavigationMeshProvider::OnCreated()
{
    _navigationPath = NavigationPath(_navigationSettings->PreAllocatedPointsLength);
    if (Navigator* navigator = GetSceneObject().Find<Navigator>())
        navigator->SetNavigationProvider(this);
}

NavigationPath* NavigationMeshProvider::CalculatePath(Vector3 startPosition, Vector3 endPosition)
{
    const NavigationMesh* mesh = NavigationArea::CurrentMesh();
    if (!mesh || Approximately(startPosition, Vector3::Zero) || Approximately(endPosition, Vector3::Zero))
        return nullptr;
    const std::optional<Vector3> start = mesh->NearestPoint(startPosition, _samplePositionMaxDistance);
    const std::optional<Vector3> end = mesh->NearestPoint(endPosition, _samplePositionMaxDistance);
    if (!start || !end)
        return nullptr;

    const auto [status, count] = mesh->FindPath(*start, *end, _navigationPath.Storage());
    _navigationPath.UpdatePath(count, status);
    return _navigationPath.IsValid() && count > 0 ? &_navigationPath : nullptr;
}
}
