#include "CityGenerator/Geometry/PolygonInset.h"

#include "CityGenerator/Geometry/GeometryError.h"

#include <deque>
#include <optional>

namespace Game::CityGenerator
{
namespace
{
/// How far a vertex is followed in search of an event, in metres.
constexpr float Reach = 1000;
/// Distances closer together than this count as one, in metres.
constexpr float Slack = 0.002f;
/// Edges whose directions have a sine below this run side by side.
constexpr float ParallelSine = 1e-4f;

/// The line of an edge of the given polygon. The inside is to its left.
struct EdgeLine
{
    Vector2 Point;
    Vector2 Direction;

    Vector2 Inward() const { return Perpendicular(Direction); }
    float DepthOf(Vector2 place) const { return Dot(place - Point, Inward()); }
};

/// Where two edges of the wavefront meet.
struct WavefrontVertex
{
    WavefrontVertex(Vector2 position, float distance, EdgeLine in, EdgeLine out, const MarkedPoint& marks)
        : Position(position), Distance(distance), In(in), Out(out), Marks(marks)
    {
        const float turn = Dot(In.Inward(), Out.Direction);
        IsTip = std::abs(turn) < ParallelSine && Dot(In.Direction, Out.Direction) < 0;
        IsReflex = turn < -ParallelSine;
        Bisector = IsTip ? Out.Direction : (In.Inward() + Out.Inward()).Normalized();
    }

    /// How much deeper the wavefront gets for each metre that the vertex moves.
    float Sine() const { return Dot(Bisector, Out.Inward()); }
    Vector2 At(float distance) const
    {
        return IsTip ? Position : Position + Bisector * ((distance - Distance) / Sine());
    }

    /// Where it came to be, and how far the wavefront had moved by then.
    Vector2 Position;
    float Distance;
    EdgeLine In;
    EdgeLine Out;
    MarkedPoint Marks;
    Vector2 Bisector;
    bool IsReflex;
    /// Its edges lie on each other: it is the end of a part that has just lost all its width.
    bool IsTip;
};
using Wavefront = std::vector<WavefrontVertex>;

/// The edge that leaves vertex `Edge` vanishes, or is split by a reflex vertex.
struct Event
{
    float Distance;
    Vector2 Position;
    size_t Edge;
    std::optional<size_t> Splitter;
};

Wavefront CreateLav(std::span<const MarkedPoint> polygon, Vector2 origin)
{
    MarkedRing points;
    for (size_t i = 0; i < polygon.size(); ++i)
        if (!Approximately(polygon[i].Position.XZ(), polygon[(i + 1) % polygon.size()].Position.XZ()))
            points.push_back(polygon[i]);

    const auto edgeFrom = [&](size_t i) -> EdgeLine {
        const Vector2 from = points[i % points.size()].Position.XZ(),
                      to = points[(i + 1) % points.size()].Position.XZ();
        return {from - origin, (to - from).Normalized()};
    };
    Wavefront ring;
    for (size_t i = 0; i < points.size(); ++i)
        ring.emplace_back(edgeFrom(i).Point, 0, edgeFrom(i + points.size() - 1), edgeFrom(i), points[i]);
    return ring;
}

std::optional<Event> FindEdgeEvent(const Wavefront& ring, size_t edge)
{
    const WavefrontVertex &from = ring[edge], &to = ring[(edge + 1) % ring.size()];
    const float now = std::max(from.Distance, to.Distance);
    const float length = Dot(to.At(now) - from.At(now), from.Out.Direction);
    if (from.IsTip || to.IsTip)
    {
        // A tip runs back at once, as far as the nearer of its neighbours.
        const size_t beyond = from.IsTip ? (edge + ring.size() - 1) % ring.size() : (edge + 2) % ring.size();
        if (length > Distance((from.IsTip ? from : to).Position, ring[beyond].At(now)) + Slack)
            return std::nullopt;
        return Event{now, (from.IsTip ? to : from).At(now), edge};
    }

    const float shrinking = Dot(from.Bisector / from.Sine() - to.Bisector / to.Sine(), from.Out.Direction);
    if (shrinking <= 0)
        return std::nullopt;
    const float distance = now + std::max(length, 0.0f) / shrinking;
    const Vector2 position = (from.Sine() > to.Sine() ? from : to).At(distance);
    if (Distance(position, from.Position) > Reach || Distance(position, to.Position) > Reach)
        return std::nullopt;
    return Event{distance, position, edge};
}

std::optional<Event> FindSplitEvent(const Wavefront& ring, size_t splitter, size_t edge)
{
    const size_t end = (edge + 1) % ring.size();
    if (edge == splitter || end == splitter)
        return std::nullopt;
    const WavefrontVertex &vertex = ring[splitter], &from = ring[edge], &to = ring[end];
    const float gap = from.Out.DepthOf(vertex.Position) - vertex.Distance;
    const float closing = vertex.Sine() - Dot(vertex.Bisector, from.Out.Inward());
    if (gap < -Slack || closing < ParallelSine || gap / closing > Reach)
        return std::nullopt;

    const float distance = vertex.Distance + gap / closing * vertex.Sine();
    const Vector2 position = vertex.Position + vertex.Bisector * (gap / closing);
    const bool isOnEdge = distance > std::max(from.Distance, to.Distance) - Slack &&
                          Dot(position - from.At(distance), from.Out.Direction) > -Slack &&
                          Dot(to.At(distance) - position, from.Out.Direction) > -Slack;
    return isOnEdge ? std::optional(Event{distance, position, edge, splitter}) : std::nullopt;
}

/// Of events at one distance, edges vanish before any is split.
std::optional<Event> FindNextEvent(const Wavefront& ring)
{
    std::optional<Event> next;
    const auto consider = [&](const std::optional<Event>& event, float lead) {
        if (event && (!next || event->Distance < next->Distance - lead))
            next = event;
    };
    for (size_t edge = 0; edge < ring.size(); ++edge)
        consider(FindEdgeEvent(ring, edge), 0);
    for (size_t splitter = 0; splitter < ring.size(); ++splitter)
        for (size_t edge = 0; ring[splitter].IsReflex && edge < ring.size(); ++edge)
            consider(FindSplitEvent(ring, splitter, edge), Slack);
    return next;
}

/// The vertices from `first` round to `last`, closed by one that the event makes.
Wavefront Close(const Wavefront& ring, size_t first, size_t last, const Event& event)
{
    const size_t count = ring.size();
    Wavefront closed;
    for (size_t i = 0; i < (last + count + 1 - first) % count; ++i)
        closed.push_back(ring[(first + i) % count]);
    const bool isCorner = ring[event.Edge].Marks.IsCorner || ring[(event.Edge + 1) % count].Marks.IsCorner;
    closed.emplace_back(event.Position, event.Distance, ring[last % count].Out, ring[first % count].In,
                        MarkedPoint{.IsCorner = isCorner});
    return closed;
}

/// Every ring that comes out has fewer vertices than the one that went in, so the inset ends.
std::vector<Wavefront> Apply(const Event& event, const Wavefront& ring)
{
    const size_t count = ring.size();
    const auto before = [&](size_t i) { return (i + count - 1) % count; };
    const auto after = [&](size_t i) { return (i + 1) % count; };
    if (!event.Splitter)
        return {Close(ring, after(after(event.Edge)), before(event.Edge), event)};
    return {Close(ring, after(event.Edge), before(*event.Splitter), event),
            Close(ring, after(*event.Splitter), event.Edge, event)};
}

MarkedRing UpdateVertexPos(const Wavefront& ring, float inset, Vector2 origin)
{
    MarkedRing moved;
    for (const WavefrontVertex& vertex : ring)
    {
        const float way = Math::Round(Dot(vertex.At(inset) - vertex.Position, vertex.Bisector) * 100) / 100;
        moved.emplace_back(vertex.Marks).Position = Vector3::FromXZ(origin + vertex.Position + vertex.Bisector * way);
    }
    return moved;
}

float Tenths(float value)
{
    return Math::Round(value * 10);
}
}

std::vector<Vector3> PositionsOf(std::span<const MarkedPoint> ring)
{
    std::vector<Vector3> positions;
    for (const MarkedPoint& point : ring)
        positions.push_back(point.Position);
    return positions;
}

std::vector<MarkedRing> ZeltUtils::InsetPolygon(std::span<const MarkedPoint> polygon, float inset)
{
    if (polygon.size() == 1)
        throw GeometryError("An outline of one point cannot be inset");
    // Measured from a point of the polygon, so that one far from the origin loses no digits.
    const Vector2 origin = polygon.empty() ? Vector2() : polygon[0].Position.XZ();

    std::vector<MarkedRing> rings;
    for (std::deque queue{CreateLav(polygon, origin)}; !queue.empty(); queue.pop_front())
    {
        const Wavefront& ring = queue.front();
        const std::optional<Event> event = ring.size() > 2 ? FindNextEvent(ring) : std::nullopt;
        if (!event)
            continue;
        if (inset < Tenths(event->Distance) / 10 && inset < event->Distance)
            rings.push_back(UpdateVertexPos(ring, inset, origin));
        else
            std::ranges::move(Apply(*event, ring), std::back_inserter(queue));
    }
    return rings;
}

bool ZeltUtils::SameVector3s(Vector3 a, Vector3 b)
{
    return std::ranges::all_of(std::array{0, 1, 2},
                               [&](int axis) { return std::abs(Tenths(a[axis]) - Tenths(b[axis])) <= 10; });
}
}
