/*
 * Copies the points of a ring into contours, after marking each point with the first predefined
 * lot whose widened outline holds it. Where the marked lot has points away from the road, the walk
 * passes along those; where it has none, the walk crosses the block along the lot and follows the
 * ring back to its start. A crossing also queues the first open point beyond the lot, so one ring
 * can give several contours. The queue, the used indices and the contour in progress are shared by
 * the walking methods.
 */
#include "CityGenerator/Blocks/ObstacleLines.h"

#include "Client/Zones/ZeltGeometryUtils.h"
#include "Runtime/Log.h"

#include <deque>
#include <set>

namespace Game::CityGenerator
{
using ZeltGeometryUtils::GetNearestPointToPoint;

namespace
{
/// Metres by which the corners of a predefined lot are moved outwards.
constexpr float Widening = 1.1f;

size_t IndexOf(PointSpan points, Vector3 point)
{
    // Compares exactly and gives `points.size()` for a point that is not in the list, so it suits
    // only unchanged copies of list points.
    return std::ranges::find(points, point) - points.begin();
}

// `_lots` points into the span given to the constructor, which must outlive the walk. `_ring` and
// `_lots` share their indices, and index 0 of a ring that is not empty lies in the open.
class ContourWalk
{
public:
    ContourWalk(PointSpan ring, std::span<const ZeltLot> lots) : _ring(ring.begin(), ring.end())
    {
        const std::vector<Points> extended = LotGenerator::GenerateExtendedLots(lots);
        for (const Vector3 point : ring)
        {
            const auto print = std::ranges::find_if(
                extended, [&](const Points& outline) { return ZeltUtils::PointInsidePolygon(outline, point); });
            _lots.push_back(print == extended.end() ? nullptr : &lots[print - extended.begin()]);
        }
        // The walk begins in the open, so that no lot is cut in two by the end of the ring.
        const auto open = std::ranges::find(_lots, nullptr);
        // With no point in the open the ring is emptied, and `Run` gives a single empty contour.
        // `_lots` is turned last, because `open` marks the offset for both lists.
        if (open == _lots.end())
            _ring.clear();
        else
            std::rotate(_ring.begin(), _ring.begin() + (open - _lots.begin()), _ring.end());
        std::rotate(_lots.begin(), open, _lots.end());
    }

    std::vector<Points> Run()
    {
        std::vector<Points> contours;
        for (_starts = {0}; !_starts.empty(); _starts.pop_front())
        {
            WalkFrom(_starts.front());
            contours.push_back(std::exchange(_contour, {}));
        }
        return contours;
    }

private:
    Vector3 At(size_t index) const { return _ring[index % _ring.size()]; }
    const ZeltLot* LotAt(size_t index) const { return _lots[index % _ring.size()]; }
    size_t Before(size_t index) const { return (index + _ring.size() - 1) % _ring.size(); }
    // Ends only because index 0 is in the open. The result may pass the end: with points 8 and 9
    // of 10 in a lot it is 10, which means point 0.
    size_t NextInTheOpen(size_t index) const
    {
        while (LotAt(index))
            ++index;
        return index;
    }
    void Add(PointSpan points) { _contour.insert(_contour.end(), points.begin(), points.end()); }

    void WalkFrom(size_t start)
    {
        for (size_t i = start; i < _ring.size(); ++i)
        {
            if (!LotAt(i))
                _contour.push_back(At(i));
            else if (LotAt(i)->GetLotPointsNotNearRoad(At(i)).empty())
                return CutAcross(start, i);
            else
                i = GoAround(i);
        }
    }

    /// Gives the first index behind the lots.
    size_t GoAround(size_t first)
    {
        // Lots that touch are passed as one run: only the first and the last add their points, and
        // a single lot adds its points once.
        const size_t behind = NextInTheOpen(first);
        const ZeltLot &entered = *LotAt(first), &left = *LotAt(Before(behind));
        _contour.push_back(GetNearestPointToPoint(entered.LotPrint, At(Before(first))));
        Add(entered.GetLotPointsNotNearRoad(At(first)));
        if (&left != &entered)
            Add(left.GetLotPointsNotNearRoad(At(Before(behind))));
        _contour.push_back(GetNearestPointToPoint(left.LotPrint, At(behind)));
        return behind;
    }

    /// Follows the ring back to `start`, and crosses the block along each lot in the way.
    void CutAcross(size_t start, size_t i)
    {
        // The limit, 160 steps for a ring of 40 points, stops a walk that never meets its start.
        // The contour gathered until then is still handed on by `Run`.
        for (size_t stepsLeft = 4 * _ring.size(); stepsLeft > 0; --stepsLeft)
        {
            if (const ZeltLot* lot = LotAt(i))
            {
                // Say a lot holds points 5 to 7 and 14 to 16 of 20. The walk from 0 queues 8,
                // crosses to 17 and returns to 0. The walk from 8 finds 17 used, so it queues
                // nothing, and crosses back to 8.
                if (const size_t beyond = NextInTheOpen(i) % _ring.size(); beyond != 0 && _used.insert(beyond).second)
                    _starts.push_back(beyond);
                i = DivisionCellIntoContours(lot->LotPrint, Before(i));
                if (_used.insert(i).second)
                    _contour.push_back(At(i));
            }
            else
            {
                i = (i + 1) % _ring.size();
                _contour.push_back(At(i));
            }
            if (i == start)
                return;
        }
        Log::Error("The houses beside a hand-placed building form no closed row");
    }

    /// Adds the two corners at which the contour crosses the block, and gives the index at which it goes on.
    size_t DivisionCellIntoContours(PointSpan print, size_t lastBefore)
    {
        constexpr float Across = 0.5f;
        // Points against the walk. On the far side of the block, where the ring runs the other
        // way, this is the direction in which the contour goes on.
        const Vector3 back = (At(Before(lastBefore)) - At(lastBefore)).Normalized();
        const Vector3 first = GetNearestPointToPoint(print, At(lastBefore));
        const size_t corner = IndexOf(print, first);
        const Vector3 following = print[(corner + 1) % print.size()];
        // For a walk along +z, `back` is (0, 0, -1) and the vector here (-1, 0, 0). The next
        // corner is taken if its edge lies within 60 degrees of that, since cos 60° is 0.5;
        // otherwise the previous one.
        const Vector3 second = Dot((following - first).Normalized(), {back.Z, 0, -back.X}) > Across
                                   ? following
                                   : print[(corner + print.size() - 1) % print.size()];
        Add(std::array{first, second});

        const Vector3 nearest = GetNearestPointToPoint(_ring, second);
        // A ring point that already lies onward from the second corner is kept; one that lies
        // behind it would turn the contour back, so the next is taken.
        const size_t index = IndexOf(_ring, nearest) + (Dot(back, nearest - second) > 0 ? 0 : 1);
        return NextInTheOpen(index) % _ring.size();
    }

    Points _ring;
    /// For each point of the ring, the predefined lot that it lies in.
    std::vector<const ZeltLot*> _lots;
    Points _contour;
    std::deque<size_t> _starts;
    /// The indices at which a contour has begun, or gone on after a crossing.
    std::set<size_t> _used;
};
}

std::vector<Points> FindObstacleLines(PointSpan holeSideWalks, std::span<const ZeltLot> predefinedLots)
{
    return ContourWalk(holeSideWalks, predefinedLots).Run();
}

std::vector<Points> LotGenerator::GenerateExtendedLots(std::span<const ZeltLot> lots)
{
    // One outline per lot, in the same order, even for an empty print: `ContourWalk` finds the lot
    // by the index of its outline.
    std::vector<Points> extended;
    for (const ZeltLot& lot : lots)
    {
        const Points& print = lot.LotPrint;
        Points& outline = extended.emplace_back();
        for (size_t k = 0; k < print.size(); ++k)
            outline.push_back(print[k] -
                              Widening * ZeltUtils::AngleBisector(print[(k + print.size() - 1) % print.size()],
                                                                  print[k], print[(k + 1) % print.size()]));
    }
    return extended;
}
}
