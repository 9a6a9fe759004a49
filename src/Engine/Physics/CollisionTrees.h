#pragma once

#include "Engine/Physics/Collider.h"
#include "Engine/Tasks/Task.h"

namespace Engine::Physics
{
/// Builds on a worker the search trees that these colliders will need, so that switching them on costs no frame.
/// A collider keeps its tree while it is switched off.
Task<> PrepareInBackground(std::vector<Ref<MeshCollider>> colliders);
}
