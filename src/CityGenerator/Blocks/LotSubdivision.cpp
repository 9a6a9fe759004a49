#include "CityGenerator/Blocks/LotSubdivision.h"

#include "CityGenerator/Geometry/ZeltTriangulator.h"
#include "Runtime/Log.h"

#include <deque>
#include <optional>

namespace Game::CityGenerator
{
namespace
{
constexpr float MinDeviance = 0.1f;
constexpr float MaxDeviance = 0.9f;
/// How much narrower than its longest edge the lots of a small area are made, so that it is cut once.
constexpr float Narrowing = 0.1f;
/// In square metres. What is smaller is a splinter of a cut along an edge.
constexpr float SmallestPiece = 0.01f;
/// Far more than any block needs.
constexpr int MaxCuts = 5000;

float Hundredths(float value)
{
    return Math::Round(value * 100) / 100;
}

std::optional<LotEdge> LongestEdge(const LotRegion& region, bool onRoad)
{
    std::optional<LotEdge> longest;
    float best = 0;
    for (size_t i = 0; i < region.size(); ++i)
    {
        const Vector3 start = region[i].Position, end = region[(i + 1) % region.size()].Position;
        if (region[i].HasRoadAccess != onRoad || Distance(start, end) <= best)
            continue;
        best = Distance(start, end);
        longest = {start, end, Hundredths(best)};
    }
    return longest;
}

/// A run leads from one corner to the next, and is on a road if its first edge is.
std::optional<LotEdge> LongestRun(const LotRegion& region, bool onRoad)
{
    std::optional<LotEdge> longest;
    for (size_t first = 0; first < region.size(); ++first)
    {
        if (!region[first].IsCorner || region[first].HasRoadAccess != onRoad)
            continue;
        float length = 0;
        size_t last = first;
        do
        {
            const size_t next = (last + 1) % region.size();
            length += Distance(region[last].Position, region[next].Position);
            last = next;
        } while (!region[last].IsCorner);
        if (last != first && (!longest || Hundredths(length) > longest->Length))
            longest = {region[first].Position, region[last].Position, Hundredths(length)};
    }
    return longest;
}

/// What the two ways of subdividing differ in.
struct Measure
{
    std::optional<LotEdge> (*Longest)(const LotRegion& region, bool onRoad);
    bool GoesByCorners;
};

/// The pieces of a region that is too wide or too deep; nothing for one that is a lot.
std::vector<LotRegion> Cut(const LotRegion& region, const LotSize& size, Measure measure)
{
    std::optional<LotEdge> edge = measure.Longest(region, true);
    float splitSize = size.Width;
    if (!edge || edge->Length <= size.Width)
    {
        if (const std::optional<LotEdge> behind = measure.Longest(region, false))
            edge = behind;
        splitSize = size.Depth;
    }
    if (!edge)
        Log::Error("Longest Edge is Null");
    if (!edge || edge->Length <= splitSize)
        return {};

    const Vector3 point = CalcSplitPoint(*edge, splitSize, size.Deviance);
    std::vector<LotRegion> pieces =
        SplitRegion(region, point, point + Cross(Vector3::Up, edge->End - edge->Start), measure.GoesByCorners);
    if (pieces.size() >= 2)
        return pieces;
    Log::Info("A cut does not part its lot, which stays as it is");
    return {};
}

Subdivision Subdivide(std::span<const MarkedPoint> area, LotSize size, Measure measure)
{
    LotRegion whole;
    for (const MarkedPoint& point : area)
        whole.push_back({point.Position, true, point.IsCorner});
    size.Deviance = Math::Clamp(size.Deviance, MinDeviance, MaxDeviance);
    if (const std::optional<LotEdge> edge = LongestEdge(whole, true); edge && !measure.GoesByCorners)
        size.Width = size.Width < edge->Length ? size.Width : std::max(edge->Length - Narrowing, Narrowing);

    Subdivision result;
    int cuts = 0;
    for (std::deque queue{whole}; !queue.empty(); queue.pop_front())
    {
        std::vector<LotRegion> pieces = cuts < MaxCuts ? Cut(queue.front(), size, measure) : std::vector<LotRegion>();
        if (pieces.empty() && queue.front().size() > 2)
            result.Lots.push_back(queue.front());
        if (!pieces.empty() && ++cuts == MaxCuts)
            Log::Error("An area needs too many cuts; what is left of it stays in large lots");
        for (LotRegion& piece : pieces)
            if (std::ranges::any_of(piece, &LotVertex::HasRoadAccess))
                queue.push_back(std::move(piece));
            else
                result.GreenSpace.push_back(std::move(piece));
    }
    return result;
}

/// A region while it is being cut: its vertices, and for each the one that follows it.
class LinkedRings
{
public:
    size_t Add(const LotVertex& vertex)
    {
        _links.push_back({vertex, _links.size() + 1});
        return _links.size() - 1;
    }
    void Close() { _links.back().Next = 0; }

    /// Lays an edge in each direction between two vertices.
    void Join(size_t a, size_t b)
    {
        const Link twinOfA = _links[a], twinOfB = _links[b];
        for (const auto& [from, twin] : {std::pair(a, twinOfB), std::pair(b, twinOfA)})
        {
            _links[from].Vertex.HasRoadAccess = false;
            _links[from].Next = _links.size();
            _links.push_back(twin);
        }
    }

    /// The ring that ends with this vertex; empty if it was taken before.
    LotRegion Take(size_t last)
    {
        LotRegion ring;
        for (size_t i = _links[last].Next; !std::exchange(_links[i].IsTaken, true); i = _links[i].Next)
            if (_links[i].Vertex.Position != _links[_links[i].Next].Vertex.Position)
                ring.push_back(_links[i].Vertex);
        return ring;
    }

private:
    struct Link
    {
        LotVertex Vertex;
        size_t Next;
        bool IsTaken = false;
    };
    std::vector<Link> _links;
};

float AreaOf(const LotRegion& region)
{
    std::vector<Vector2> points;
    for (const LotVertex& vertex : region)
        points.push_back(vertex.Position.XZ());
    return std::abs(ZeltTriangulator(points).Area());
}
}

Subdivision SubdivideLots2(std::span<const MarkedPoint> area, LotSize size)
{
    return Subdivide(area, size, {LongestEdge, false});
}

Subdivision SubdivideLots(std::span<const MarkedPoint> area, LotSize size)
{
    return Subdivide(area, size, {LongestRun, true});
}

Vector3 CalcSplitPoint(const LotEdge& edge, float splitSize, float deviance)
{
    const float lots = std::max(Math::Round(edge.Length / splitSize), 1.0f);
    return edge.Start + (edge.End - edge.Start) * (Math::Round(lots / 2) + deviance) / lots;
}

std::vector<LotRegion> SplitRegion(const LotRegion& region, Vector3 a, Vector3 b, bool cutsAreCorners)
{
    const Vector2 line = (b - a).XZ().Normalized();
    if (region.empty() || line == Vector2::Zero)
        return {};
    const auto sideOf = [&](Vector3 point) { return -Dot(Perpendicular(line), (point - a).XZ()); };

    struct Crossing
    {
        size_t Vertex;
        float Along;
        bool Enters;
    };
    LinkedRings rings;
    std::vector<Crossing> crossings;
    for (size_t i = 0; i < region.size(); ++i)
    {
        const Vector3 from = region[i].Position, to = region[(i + 1) % region.size()].Position;
        const float fromSide = Hundredths(sideOf(from)), toSide = Hundredths(sideOf(to));
        rings.Add(region[i]);
        if ((fromSide > 0) == (toSide > 0))
            continue;
        // A vertex that is all but on the line is the crossing itself.
        const float share = sideOf(from) / (sideOf(from) - sideOf(to));
        const Vector3 place = fromSide == 0 ? from : toSide == 0 ? to : Lerp(from, to, share);
        const bool isCorner = cutsAreCorners || (fromSide == 0 && region[i].IsCorner) ||
                              (toSide == 0 && region[(i + 1) % region.size()].IsCorner);
        crossings.push_back(
            {rings.Add({place, region[i].HasRoadAccess, isCorner}), Dot((place - a).XZ(), line), toSide > 0});
    }
    rings.Close();
    std::ranges::stable_sort(crossings, {}, &Crossing::Along);

    // A ring comes back over the line as often as it crosses it. Pairing the two kinds keeps apart crossings that
    // fall on one place.
    std::vector<size_t> entering, leaving;
    for (const Crossing& crossing : crossings)
        (crossing.Enters ? entering : leaving).push_back(crossing.Vertex);
    for (size_t i = 0; i < entering.size(); ++i)
        rings.Join(entering[i], leaving[i]);

    std::vector<LotRegion> pieces;
    for (const Crossing& crossing : crossings)
        if (LotRegion piece = rings.Take(crossing.Vertex); AreaOf(piece) >= SmallestPiece)
            pieces.push_back(std::move(piece));
    return pieces;
}

std::vector<Vector3> PositionsOf(const LotRegion& region)
{
    std::vector<Vector3> positions;
    for (const LotVertex& vertex : region)
        positions.push_back(vertex.Position);
    return positions;
}
}
