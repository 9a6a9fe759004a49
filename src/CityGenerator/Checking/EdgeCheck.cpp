#include "CityGenerator/Checking/EdgeCheck.h"

#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/GroundRays.h"
#include "Engine/Base/Format.h"
#include "Engine/Physics/Physics.h"

namespace Game::CityGenerator
{
namespace
{
/// Metres.
constexpr float RiderSpacing = 5;
constexpr float Reach = 70;
constexpr float Step = 3;
constexpr float BikeRadius = 0.7f;
/// An edge is told of once within so many metres.
constexpr float EdgeSpacing = 40;
/// How much steeper than behind it the land may rise to an edge, as rise over run.
constexpr float SharpestEdge = 0.2f;
/// Degrees from the way that the course leads.
constexpr std::array Turns{-12.0f, 0.0f, 12.0f};

/// The first edge on the way straight on from a place, up to the water or to something solid.
std::optional<Vector3> EdgeAhead(Vector3 place, Vector3 way)
{
    const CastFilter end{.Layers = LayerMask::FromStored({"Default", "Building", "Boundary", "Ramp", "Water"}),
                         .HitsTriggers = true};
    std::optional<float> lastRise;
    bool wasOnLand = false;
    for (float metres = 0; metres < Reach; metres += Step)
    {
        const Vector3 head = place + way * Step + Vector3::Up * HeadHeight;
        const std::optional<float> land = HeightBelow(head, GroundLayers()), road = HeightBelow(head, RoadLayers());
        if (!land || Physics::CastSphere({place + Vector3::Up, way}, BikeRadius, Step, end))
            return std::nullopt;
        const Vector3 next = head.WithY(std::max(*land, road.value_or(*land)));
        const bool isOnLand = next.Y == *land;
        const std::optional<float> rise =
            isOnLand && wasOnLand ? std::optional((next.Y - place.Y) / Step) : std::nullopt;
        if (rise && lastRise && *lastRise - std::max(*rise, 0.0f) > SharpestEdge)
            return place;
        lastRise = rise;
        wasOnLand = isOnLand;
        place = next;
    }
    return std::nullopt;
}
}

std::vector<Finding> CheckEdges(PointSpan course)
{
    Points round(course.begin(), course.end());
    round.push_back(course.front());
    std::vector<Finding> findings;
    ZeltUtils::WalkPath(round, RiderSpacing, 0, [&](Vector3 place, Vector3 direction) {
        for (const float turn : Turns)
        {
            const Vector3 way = Quaternion::FromEuler(0, turn, 0) * direction.WithY(0).Normalized();
            const std::optional<Vector3> edge = EdgeAhead(place, way);
            const auto isNear = [&](const Finding& other) { return Distance(other.Place, *edge) < EdgeSpacing; };
            if (edge && std::ranges::none_of(findings, isNear))
                findings.push_back(
                    {*edge, Format("an edge in the land throws up who leaves the course at ({0:F0}, {1:F0})", place.X,
                                   place.Z)});
        }
    });
    return findings;
}
}
