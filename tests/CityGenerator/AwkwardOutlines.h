#pragma once

#include "CityGenerator/Geometry/PolygonInset.h"

#include <string>

namespace Testing
{
struct AwkwardOutline
{
    std::string Name;
    /// Anticlockwise from above.
    std::vector<Engine::Vector3> Points;
    float Area;

    Game::CityGenerator::MarkedRing Corners() const;
};

/// Outlines that trip geometry code, each as drawn and also turned and shifted far from the origin.
std::vector<AwkwardOutline> AwkwardOutlines();

/// Points (x, z) at height 0.
std::vector<Engine::Vector3> OnGround(std::vector<Engine::Vector2> points);
/// Positive for an outline that runs anticlockwise from above.
float AreaInside(std::span<const Engine::Vector3> outline);
}
