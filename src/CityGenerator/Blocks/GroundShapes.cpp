/*
 * Answers questions about shapes as seen from above: X and Z decide where something lies, while Y
 * is carried along or read off as the result. The overlap test builds on the edge test, and the
 * height on a mesh on that of its triangles. Nothing is kept between calls.
 */
#include "CityGenerator/Blocks/GroundShapes.h"

#include "CityGenerator/Geometry/Footprints.h"
#include "Engine/Geometry/Mesh.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Scene/SceneObject.h"

namespace Game::CityGenerator
{
std::vector<Footprint> ColliderRectangles(const SceneObject& building)
{
    std::vector<Footprint> rectangles;
    for (const Ref<Collider>& collider : building.FindAllBelow<Collider>())
    {
        const Ref<BoxCollider> box = collider.As<BoxCollider>();
        Footprint& corners = rectangles.emplace_back(box ? ZeltUtils::FootprintOf({box->Center(), box->Size()})
                                                         : ZeltUtils::BoundFootPrintCollider(*collider));
        // Only a box was measured in its own space, so only its corners still have to be taken to
        // the world.
        for (Vector3& corner : corners)
            corner = box ? box->GetTransform().PointToWorld(corner) : corner;
    }
    return rectangles;
}

bool EdgesMeet(PointSpan a, PointSpan b)
{
    for (size_t i = 0; i < a.size(); ++i)
        if (ZeltUtils::IntersectsList(a[i], a[(i + 1) % a.size()], b, true))
            return true;
    return false;
}

bool PolygonsOverlap(PointSpan a, PointSpan b)
{
    // If no edges meet, one polygon holds the other whole or they are apart, so one corner of each
    // settles it.
    return !a.empty() && !b.empty() &&
           (EdgesMeet(a, b) || ZeltUtils::PointInsidePolygon(a, b[0]) || ZeltUtils::PointInsidePolygon(b, a[0]));
}

std::optional<float> HeightOnTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 place)
{
    // Lets a place on the edge between two triangles fall on one of them for sure.
    constexpr float Slack = 1e-4f;
    const float bx = b.X - a.X, bz = b.Z - a.Z, cx = c.X - a.X, cz = c.Z - a.Z, px = place.X - a.X, pz = place.Z - a.Z;
    const float area = bx * cz - bz * cx;
    // An upright triangle is a mere line from above, and would divide by zero below.
    if (area == 0)
        return std::nullopt;
    // For a (0, 0, 0), b (4, 2, 0), c (0, 0, 4) and place (1, 0, 1) the area is 16 and both shares
    // are 0.25, so the height is 0.5. The area's sign cancels out, so either winding works.
    const float towardsB = (px * cz - pz * cx) / area, towardsC = (bx * pz - bz * px) / area;
    if (towardsB < -Slack || towardsC < -Slack || towardsB + towardsC > 1 + Slack)
        return std::nullopt;
    return a.Y + (b.Y - a.Y) * towardsB + (c.Y - a.Y) * towardsC;
}

std::optional<float> HeightOnMesh(const MeshData& mesh, Vector3 place)
{
    for (size_t i = 0; i < mesh.Indices.size(); i += 3)
        if (const auto height = HeightOnTriangle(mesh.Positions[mesh.Indices[i]], mesh.Positions[mesh.Indices[i + 1]],
                                                 mesh.Positions[mesh.Indices[i + 2]], place))
            return height;
    return std::nullopt;
}

Vector3 NearestOnRing(PointSpan ring, Vector3 place)
{
    // An empty ring gives the place itself back.
    Vector3 nearest = place;
    float least = Math::Infinity;
    for (size_t i = 0; i < ring.size(); ++i)
    {
        const Vector3 from = ring[i], to = ring[(i + 1) % ring.size()];
        const Vector3 point = Lerp(from, to, ZeltUtils::DistanceToLineR(place, from, to).R);
        if (const float distance = ZeltUtils::GroundDistance(point, place); distance < least)
        {
            least = distance;
            nearest = point;
        }
    }
    return nearest;
}

Points InSteps(PointSpan line, float step, bool isRing)
{
    Points points;
    for (size_t i = 0; i < line.size(); ++i)
    {
        const Vector3 from = line[i], to = isRing || i + 1 < line.size() ? line[(i + 1) % line.size()] : from;
        // An edge of 10 with a step of 4 gets 3 points, at 0, 1/3 and 2/3; its end is the next
        // edge's first. The minimum of 1 keeps the last point of an open line, whose edge has no
        // length.
        const int count = std::max(Math::CeilToInt(ZeltUtils::GroundDistance(from, to) / step), 1);
        for (int k = 0; k < count; ++k)
            points.push_back(Lerp(from, to, static_cast<float>(k) / count));
    }
    return points;
}
}
