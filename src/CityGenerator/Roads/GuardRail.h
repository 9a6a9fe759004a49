#pragma once

#include "CityGenerator/Geometry/Primitives.h"
#include "CityGenerator/Geometry/Surfaces.h"

namespace Game::CityGenerator::ZeltUtils
{
/// A post under each point of the line and a rail on their left, or on their right if `leftFacing`. Gives the object
/// of the posts; the rail is its child.
SceneObject& GenerateGuardRailandPost(SceneObject* parent, PointSpan line, bool leftFacing, Ref<Material> railMat,
                                      Ref<Material> postMat, bool addCollider);
}
