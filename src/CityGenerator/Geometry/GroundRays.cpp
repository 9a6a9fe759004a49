/*
 * Chooses the layers that count as ground or as road, and finds a surface's height by a downward
 * ray of unlimited length, with no value if it hits nothing.
 */
#include "CityGenerator/Geometry/GroundRays.h"

#include "Engine/Physics/Physics.h"

namespace Game::CityGenerator
{
LayerMask GroundLayers()
{
    return LayerMask::Of(Layers::Named("Terrain")) | LayerMask::Of(Layers::Named("ZeltAuxiliaryPlane"));
}

LayerMask RoadLayers()
{
    return LayerMask::Of(Layers::Named("Road"));
}

std::optional<float> HeightBelow(Vector3 from, LayerMask layers)
{
    const std::optional<CastHit> hit = Physics::CastRay({from, Vector3::Down}, Math::Infinity, {.Layers = layers});
    return hit ? std::optional(hit->Point.Y) : std::nullopt;
}
}
