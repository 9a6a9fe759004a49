/*
 * Describes the material's fields, which it inherits from `SurfaceFeel`.
 */
#include "Engine/Physics/PhysicsMaterial.h"

namespace Engine
{
DESCRIBE_TYPE(PhysicsMaterial, Asset, FIELD(Friction), FIELD(Bounciness), FIELD(FrictionMix), FIELD(BouncinessMix));
}
