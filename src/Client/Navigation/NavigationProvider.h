#pragma once

#include "Client/Navigation/NavigationPath.h"
#include "Engine/Scene/Component.h"

namespace Game
{
class NavigatorSettings;

class INavigationProvider
{
public:
    /// Null if there is no way. The path is the provider's own, and holds until its next call.
    virtual NavigationPath* CalculatePath(Vector3 startPosition, Vector3 endPosition) = 0;

protected:
    ~INavigationProvider() = default;
};

/// Finds the routes of the `Navigator` on its object, over the world's navigation mesh.
class NavigationMeshProvider final : public Component, public INavigationProvider
{
    OBJECT_TYPE(NavigationMeshProvider)

    NavigationPath* CalculatePath(Vector3 startPosition, Vector3 endPosition) override;

private:
    void OnCreated() override;

    Ref<NavigatorSettings> _navigationSettings;
    /// Metres that each end may lie off the mesh.
    float _samplePositionMaxDistance = 55;

    NavigationPath _navigationPath;
};
}
