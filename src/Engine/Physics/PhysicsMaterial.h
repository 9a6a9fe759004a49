#pragma once

#include "Engine/Scene/Asset.h"

namespace Engine
{
/// How the values of two surfaces become one. Where their rules differ, the later one in this list holds.
enum class SurfaceMix
{
    Average,
    Minimum,
    Multiply,
    Maximum,
};
DESCRIBE_ENUM(SurfaceMix, Average, Minimum, Multiply, Maximum)

/// A collider without a material has these defaults.
struct SurfaceFeel
{
    /// The largest sideways force as a share of the pressing one.
    float Friction = 0.6f;
    /// The share of the approaching speed that is given back, 0..1.
    float Bounciness = 0;
    SurfaceMix FrictionMix = SurfaceMix::Average;
    SurfaceMix BouncinessMix = SurfaceMix::Average;
};

class PhysicsMaterial final : public Asset, public SurfaceFeel
{
    OBJECT_TYPE(PhysicsMaterial)
};
}
