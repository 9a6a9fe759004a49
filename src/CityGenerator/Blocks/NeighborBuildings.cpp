#include "CityGenerator/Blocks/NeighborBuildings.h"

#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Geometry/Curves.h"
#include "Engine/Scene/SceneObject.h"

#include <utility>

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Metres between two looks into the block, and how far each goes.
constexpr float RaycastStep = 0.1f;
constexpr float SightRange = 10;
/// A look begins this far outside the contour, on which the fronts stand.
constexpr float SightLead = 0.1f;
/// Metres by which a gap may cut a corner of the ring, so that a curve makes few pieces.
constexpr float CornerSlack = 0.25f;
/// Metres by which a gap is drawn out in search of the ring, since a front stands right on it or a little beyond.
constexpr float GapLead = 3;

struct WallHit
{
    Vector3 Point;
    /// Level and out of the wall.
    Vector3 Normal;
};

/// The wall that a segment meets first.
std::optional<WallHit> PointIntersectWithBuilding(std::span<const Footprint> rectangles, Vector3 from, Vector3 to)
{
    std::optional<WallHit> first;
    for (const Footprint& corners : rectangles)
        for (size_t k = 0; k < corners.size(); ++k)
        {
            const Vector3 start = corners[k], end = corners[(k + 1) % corners.size()];
            const std::optional<Vector3> point = LineIntersectionUnRounded(from, to, start, end);
            if (point && (!first || GroundDistance(from, *point) < GroundDistance(from, first->Point)))
                first = {*point, RightOf(end - start)};
        }
    return first;
}

struct Candidate
{
    Ref<SceneObject> Building;
    std::vector<Footprint> Rectangles;
    bool IsListed = false;
    /// The stretch of the contour's present segment that it stands beside, in metres from the start.
    float From = 0;
    float To = 0;
};

/// Those that can be seen from a segment.
std::vector<Candidate*> CandidatesBeside(Vector3 start, Vector3 along, std::vector<Candidate>& candidates)
{
    const Vector3 inwards = -RightOf(along);
    std::vector<Candidate*> beside;
    for (Candidate& candidate : candidates)
    {
        Vector2 min = Vector2::One * Math::Infinity, max = -min;
        for (const Footprint& corners : candidate.Rectangles)
            for (const Vector3 corner : corners)
            {
                const Vector2 place{DotProduct(corner - start, along), DotProduct(corner - start, inwards)};
                min = Min(min, place);
                max = Max(max, place);
            }
        candidate.From = min.X;
        candidate.To = max.X;
        if (min.Y <= SightRange && max.Y >= 0)
            beside.push_back(&candidate);
    }
    return beside;
}

/// The one that is seen first from a place, unless all that could be seen there are listed.
Candidate* LookFrom(Vector3 place, Vector3 inwards, float walked, std::span<Candidate* const> beside)
{
    const auto isAbreast = [&](const Candidate* one) { return one->From <= walked && walked <= one->To; };
    if (std::ranges::none_of(beside, [&](const Candidate* one) { return !one->IsListed && isAbreast(one); }))
        return nullptr;

    Candidate* seen = nullptr;
    Vector3 end = place + inwards * SightRange;
    for (Candidate* candidate : beside)
        if (const auto hit = PointIntersectWithBuilding(candidate->Rectangles, place - inwards * SightLead, end))
        {
            seen = candidate;
            end = hit->Point;
        }
    return seen;
}

/// The points of a ring between two of its edges, the shorter way round.
Points StretchBetween(PointSpan ring, size_t fromEdge, size_t toEdge)
{
    const auto onwards = [&](size_t from, size_t to) {
        Points points;
        for (size_t i = from; i != to; i = (i + 1) % ring.size())
            points.push_back(ring[(i + 1) % ring.size()]);
        return points;
    };
    const Points one = onwards(fromEdge, toEdge), other = Reversed(onwards(toEdge, fromEdge));
    return FindTotalDistOfPoints(one) <= FindTotalDistOfPoints(other) ? one : other;
}

/// The points of the ring between each place where a gap leaves it and that where it comes back.
Points CutOff(const Gap& gap, PointSpan ring)
{
    const Vector3 along = (gap.End - gap.Start).WithY(0).Normalized();
    const Vector3 from = gap.Start - along * GapLead, to = gap.End + along * GapLead;
    std::vector<std::pair<float, size_t>> crossings;
    for (size_t i = 0; i < ring.size(); ++i)
        if (const auto point = LineIntersectionUnRounded(from, to, ring[i], ring[(i + 1) % ring.size()]))
            crossings.emplace_back(GroundDistance(from, *point), i);
    std::ranges::sort(crossings);

    Points points;
    for (size_t k = 0; k + 1 < crossings.size(); ++k)
        if (!PointInsidePolygon(ring, from + along * ((crossings[k].first + crossings[k + 1].first) / 2)))
            std::ranges::copy(StretchBetween(ring, crossings[k].second, crossings[k + 1].second),
                              std::back_inserter(points));
    return points;
}

/// Bends a gap at the point that is furthest to one side of it, and then each half. `side` is 1 for the right.
void PullTaut(const Gap& gap, PointSpan around, float side, std::vector<Gap>& pieces)
{
    const auto beside = [&](Vector3 point) { return side * DistanceToLineR(point, gap.Start, gap.End).S; };
    const auto furthest = std::ranges::max_element(around, {}, beside);
    if (furthest == around.end() || beside(*furthest) <= CornerSlack)
        return pieces.push_back(gap);
    PullTaut({gap.Start, *furthest}, {around.begin(), furthest}, side, pieces);
    PullTaut({*furthest, gap.End}, {furthest + 1, around.end()}, side, pieces);
}
}

Gap NeighborBuildings::FindPointsBetweenHouses(const GroundHeight& groundAt) const
{
    Gap gap{FirstBuilding->GetTransform().Position(), SecondBuilding->GetTransform().Position()};
    if (const auto wall = PointIntersectWithBuilding(ColliderRectangles(*FirstBuilding), gap.Start, gap.End))
    {
        gap.Start = wall->Point;
        const Vector3 beyond = gap.Start + wall->Normal * GroundDistance(gap.Start, gap.End);
        const std::vector<Footprint> second = ColliderRectangles(*SecondBuilding);
        // Round a corner the second house may lie beside that line; then the gap heads for its centre.
        if (const auto opposite = PointIntersectWithBuilding(second, gap.Start - wall->Normal * SightLead, beyond))
            gap.End = opposite->Point;
        else if (const auto slanting = PointIntersectWithBuilding(second, gap.Start, gap.End))
            gap.End = slanting->Point;
    }
    return {gap.Start.WithY(groundAt(gap.Start)), gap.End.WithY(groundAt(gap.End))};
}

bool NeighborBuildings::operator==(const NeighborBuildings& other) const
{
    return (FirstBuilding == other.FirstBuilding && SecondBuilding == other.SecondBuilding) ||
           (FirstBuilding == other.SecondBuilding && SecondBuilding == other.FirstBuilding);
}

std::vector<Gap> KeptInside(const Gap& gap, PointSpan ring, const GroundHeight& groundAt)
{
    Points around = CutOff(gap, ring);
    float bulge = 0;
    for (Vector3& point : around)
    {
        point.Y = groundAt(point);
        bulge += DistanceToLineR(point, gap.Start, gap.End).S;
    }
    std::vector<Gap> pieces;
    PullTaut(gap, around, bulge > 0 ? 1 : -1, pieces);
    return pieces;
}

Objects GetSortedBuildings(PointSpan contour, std::span<const ZeltLot> lots)
{
    std::vector<Candidate> candidates;
    for (const ZeltLot& lot : lots)
        for (const Ref<SceneObject>& building : lot.Buildings)
            if (building)
                candidates.push_back({building, ColliderRectangles(*building)});

    Objects sorted;
    float walked = 0;
    for (size_t i = 0; i < contour.size(); ++i)
    {
        const Vector3 start = contour[i].WithY(0), step = contour[(i + 1) % contour.size()].WithY(0) - start;
        const Vector3 along = step.Normalized(), inwards = -RightOf(step);
        const std::vector<Candidate*> beside = CandidatesBeside(start, along, candidates);
        const float length = step.Length();
        for (; walked < length; walked += RaycastStep)
            if (Candidate* seen = LookFrom(start + along * walked, inwards, walked, beside))
                if (!std::exchange(seen->IsListed, true))
                    sorted.push_back(seen->Building);
        walked -= length;
    }
    return sorted;
}

std::vector<NeighborBuildings> GetSortedNeighborBuildings(PointSpan contour, std::span<const ZeltLot> lots)
{
    const Objects buildings = GetSortedBuildings(contour, lots);
    std::vector<NeighborBuildings> pairs;
    for (size_t k = 0; k < buildings.size(); ++k)
        pairs.push_back({buildings[k], buildings[(k + 1) % buildings.size()]});
    return pairs;
}
}
