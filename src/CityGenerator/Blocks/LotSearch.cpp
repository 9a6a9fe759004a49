#include "CityGenerator/Blocks/LotSearch.h"

#include "CityGenerator/Blocks/CellOutline.h"
#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Geometry/Curves.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// How far a lot looks for the road in front of it, in metres.
constexpr float ProbeLength = 1000;
/// Lots that are no further apart than this are neighbours, in metres.
constexpr float TouchingDistance = 0.02f;
/// Degrees. A row of houses goes on round a corner that turns less, such as each point of a wide curve.
constexpr float GentleTurn = 15;
/// Degrees. A row ends at a turn beyond this even if it is no corner of the block, such as one of a parking bay.
constexpr float SharpTurn = 45;

/// A stretch ends at a corner of the block, or where the lot leaves the road.
std::vector<Points> FindRoadSides(const LotRegion& piece)
{
    const auto at = [&](size_t i) -> const LotVertex& { return piece[i % piece.size()]; };
    const auto isCorner = [&](size_t i) {
        const Vector3 here = at(i).Position;
        return Angle(here - at(i + piece.size() - 1).Position, at(i + 1).Position - here) >
               (at(i).IsCorner ? GentleTurn : SharpTurn);
    };
    const auto beginsSide = [&](size_t i) {
        return at(i).HasRoadAccess && (isCorner(i) || !at(i + piece.size() - 1).HasRoadAccess);
    };
    std::vector<Points> sides;
    for (size_t first = 0; first < piece.size(); ++first)
    {
        if (!beginsSide(first))
            continue;
        Points& side = sides.emplace_back(Points{at(first).Position});
        size_t i = first;
        do
            side.push_back(at(++i).Position);
        while (at(i).HasRoadAccess && !isCorner(i));
    }
    return sides;
}

/// The lowest of the road's heights before both ends of the front, if it is lower than that before its middle.
float FindLotHeight(Vector3 a, Vector3 b, Vector3 front, PointSpan outline, float lotDepth)
{
    const auto probe = [&](Vector3 point) {
        const Vector3 start = point - front * lotDepth / 2;
        const std::optional<Vector3> hit = FindInterpolatedPointInList(start, start + front * ProbeLength, outline);
        // The probe of a shallow lot may begin beyond the block, and meet the road behind it first.
        return hit && Dot(*hit - point, front) > -TouchingDistance ? hit->Y : NearestOnRing(outline, point).Y;
    };
    const float middle = probe((a + b) / 2), first = probe(a), second = probe(b);
    return first == second ? middle : std::min({first, second, middle});
}

bool TouchesBuilding(PointSpan print, const Objects& buildings)
{
    return std::ranges::any_of(buildings, [&](const Ref<SceneObject>& building) {
        return building && std::ranges::any_of(ColliderRectangles(*building),
                                               [&](const Footprint& ground) { return PolygonsOverlap(print, ground); });
    });
}

float GapBetween(Vector3 point, PointSpan ring)
{
    return GroundDistance(point, NearestOnRing(ring, point));
}

bool Touch(PointSpan a, PointSpan b)
{
    const auto hasCornerAt = [](PointSpan corners, PointSpan ring) {
        return std::ranges::any_of(corners,
                                   [&](Vector3 corner) { return GapBetween(corner, ring) < TouchingDistance; });
    };
    return PolygonsOverlap(a, b) || hasCornerAt(a, b) || hasCornerAt(b, a);
}

Points SortGreenLotPointsByDistance(Points greenLot, PointSpan predefined)
{
    std::ranges::stable_sort(greenLot, {}, [&](Vector3 point) {
        float least = Math::Infinity;
        for (const Vector3 corner : predefined)
            least = std::min(least, GroundDistance(point, corner));
        return least;
    });
    return greenLot;
}
}

CellLots FindLots(std::span<const MarkedRing> areas, PointSpan outline, const CellSettings& settings, float lotDeviance)
{
    CellLots found;
    if (areas.empty())
        Log::Info("No lots to Find");
    for (const MarkedRing& area : areas)
    {
        const Subdivision pieces = SubdivideLots2(area, {settings.LotWidth, settings.LotDepth, lotDeviance});
        for (const LotRegion& piece : pieces.Lots)
        {
            found.CrossLines.emplace_back(PositionsOf(piece)).push_back(piece[0].Position);
            if (const std::optional<ZeltLot> lot = MakeLot(piece, outline, settings))
                (TouchesBuilding(lot->LotPrint, settings.PredefinedBuildings) ? found.PredefinedLots : found.Lots)
                    .push_back(*lot);
        }
        for (const LotRegion& piece : pieces.GreenSpace)
            if (settings.UseGreenSpace)
                found.GreenLots.push_back(PositionsOf(piece));
    }
    CreateIntersectLotsWithPredefinedBuildings(found);
    return found;
}

std::optional<ZeltLot> MakeLot(LotRegion piece, PointSpan outline, const CellSettings& settings)
{
    RemoveStraightPoints(piece, [](const LotVertex& before, const LotVertex& vertex) {
        return before.HasRoadAccess != vertex.HasRoadAccess;
    });
    ZeltLot lot{.LotPrint = PositionsOf(piece), .RoadSides = FindRoadSides(piece)};
    if (lot.RoadSides.empty())
        return std::nullopt;
    const auto longest = std::ranges::max_element(lot.RoadSides, {}, FindTotalDistOfPoints);
    std::rotate(lot.RoadSides.begin(), longest, longest + 1);
    const Vector3 a = lot.RoadSides[0].front(), b = lot.RoadSides[0].back();
    lot.Fwd = RightOf(b - a);

    if (settings.LotInset > 0)
    {
        const std::vector<Points> shrunk = PolygonOffset(lot.LotPrint, -settings.LotInset);
        if (shrunk.empty())
            return std::nullopt;
        lot.LotPrint = shrunk[0];
    }
    const float height = FindLotHeight(a, b, lot.Fwd, outline, settings.LotDepth);
    for (Vector3& corner : lot.LotPrint)
        corner.Y = height;
    return lot;
}

void CreateIntersectLotsWithPredefinedBuildings(CellLots& lots)
{
    for (Points print : lots.GreenLots)
    {
        const auto faced =
            std::ranges::find_if(lots.PredefinedLots, [&](const ZeltLot& lot) { return Touch(lot.LotPrint, print); });
        if (faced == lots.PredefinedLots.end())
            continue;
        for (Vector3& corner : print)
            corner.Y = faced->LotPrint[0].Y;
        const Points nearest = SortGreenLotPointsByDistance(print, faced->LotPrint);
        const Vector3 middle = (nearest[0] + nearest[1]) / 2;
        const Vector3 front = (middle - FindCentroid(print)).WithY(0).Normalized();
        const bool isReversed = Dot(RightOf(front), middle - nearest[0]) > 0;
        lots.Lots.push_back({print, {{nearest[isReversed ? 1 : 0], nearest[isReversed ? 0 : 1]}}, front});
    }
}
}
