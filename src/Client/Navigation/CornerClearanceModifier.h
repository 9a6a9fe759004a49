#pragma once

#include "Client/Navigation/PathModifier.h"
#include "Engine/Base/Vector3.h"

namespace Engine
{
class NavigationMesh;
}

namespace Game
{
/// The shortest way grazes every corner. This is where a bike rather passes it, as far as the mesh has room.
Vector3 AwayFromCorner(const NavigationMesh& mesh, Vector3 before, Vector3 corner, Vector3 after);

/// Keeps a route off the kerbs that it turns round.
class CornerClearanceModifier final : public PathModifier
{
    OBJECT_TYPE(CornerClearanceModifier)

    void Process(NavigationPath& path) override;
};
}
