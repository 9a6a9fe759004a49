/*
 * Supplies ground outlines for geometry tests, each in five poses and with the area it encloses. A
 * drawing in (x, z) is laid at height 0, measured, then turned about the vertical axis and
 * shifted.
 */
#include "AwkwardOutlines.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Quaternion.h"

using namespace Engine;

namespace Testing
{
Game::CityGenerator::MarkedRing AwkwardOutline::Corners() const
{
    Game::CityGenerator::MarkedRing corners;
    // All corners get the same mark, so no edge stands out from the others.
    for (const Vector3 point : Points)
        corners.push_back({point, true});
    return corners;
}

std::vector<AwkwardOutline> AwkwardOutlines()
{
    // clang-format off
    const std::pair<std::string, std::vector<Vector2>> drawn[] = {
        {"concave", {{0, 0}, {120, 0}, {120, 40}, {40, 40}, {40, 100}, {0, 100}}},
        {"needle", {{0, 0}, {200, 0}, {0, 1.5f}}},
        {"points in line", {{0, 0}, {30, 0}, {60, 0}, {90, 0}, {90, 35}, {90, 70}, {45, 70}, {0, 70}}},
        {"a point twice", {{0, 0}, {80, 0}, {80, 0}, {80, 60}, {0, 60}}},
        {"dumbbell", {{0, 0}, {50, 0}, {50, 22}, {90, 22}, {90, 0}, {140, 0}, {140, 50}, {90, 50}, {90, 28}, {50, 28},
                      {50, 50}, {0, 50}}},
        {"notch on the first cut", {{0, 0}, {100, 0}, {100, 60}, {80, 60}, {75, 8}, {60, 60}, {0, 60}}},
        {"comb", {{0, 0}, {150, 0}, {150, 80}, {120, 80}, {120, 25}, {90, 25}, {90, 80}, {83, 80}, {83, 25}, {30, 25},
                  {30, 80}, {0, 80}}},
        {"star", {{0, -70}, {18, -20}, {70, -15}, {25, 15}, {45, 65}, {0, 30}, {-45, 60}, {-28, 12}, {-70, -20},
                  {-15, -22}}},
    };
    // clang-format on
    std::vector<AwkwardOutline> outlines;
    for (const auto& [name, points] : drawn)
        for (const float degrees : {0.0f, 17.0f, 90.0f, 133.0f, 251.0f})
        {
            std::vector<Vector3> moved = OnGround(points);
            // Measured before the move, while the coordinates are small, so rounding far from the
            // origin does not get into the expected area.
            const float area = AreaInside(moved);
            // The shift grows with the angle: 0 degrees stays as drawn, 251 degrees is moved by
            // (1004, 0, -753).
            for (Vector3& point : moved)
                point = Quaternion::FromEuler(0, degrees, 0) * point + Vector3{4, 0, -3} * degrees;
            outlines.push_back({Format("{0}, turned by {1}", name, degrees), moved, area});
        }
    return outlines;
}

std::vector<Vector3> OnGround(std::vector<Vector2> points)
{
    std::vector<Vector3> placed;
    for (const Vector2 point : points)
        placed.push_back(Vector3::FromXZ(point));
    return placed;
}

float AreaInside(std::span<const Vector3> outline)
{
    float area = 0;
    // Sums a fan of triangles from the first point. Anticlockwise triangles have a negative Y in
    // the cross product, hence the subtraction; triangles outside a concave outline cancel out.
    // Fewer than three points give 0.
    for (size_t i = 2; i < outline.size(); ++i)
        area -= Cross(outline[i - 1] - outline[0], outline[i] - outline[0]).Y / 2;
    return area;
}
}
