/*
 * Grows roads inside a block breadth first: the start roads seed `_queue`, and each node taken
 * from it is tried in several evenly turned directions, one frame apart. An attempt makes a
 * marker, hands it to `PlaceSegment`, and queues its position only on success. Lengths and degrees
 * are drawn from one generator that is seeded by the block. The free functions at the end work on
 * plain point lists and share no state with the class.
 */
#include "CityGenerator/Blocks/SecondaryRoads.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/Surfaces.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Layers.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
constexpr float WidthsPerSegment = 3.5f;
/// Degrees by which a road may miss being opposite, and still ends the search.
constexpr float OppositeEnough = 10;
/// A node that is no further beside an edge's line lies on it.
constexpr float OnTheLine = 0.1f;

// The box is parallel to the world's axes and grows by `lengthening` at both ends, because the
// doubled length is spread around the middle. An edge 10 long along X, lengthened by 6 and with a
// least side of 6, gives a box of 22 by 6 by 6.
Bounds BoxAround(const SubEdge& edge, float lengthening, float leastSide)
{
    const Vector3 along = edge.B - edge.A;
    return {(edge.A + edge.B) / 2, Max(Abs(along + along.Normalized() * (2 * lengthening)), Vector3::One * leastSide)};
}

// Of eight vertices, a lowest place of 2 picks 2, 4 and 6 and returns them as 6, 4, 2. A list no
// longer than `lowest` gives an empty result.
Points EverySecondDownTo(PointSpan vertices, size_t lowest)
{
    Points picked;
    for (size_t i = lowest; i < vertices.size(); i += 2)
        picked.push_back(vertices[i]);
    return Reversed(picked);
}
}

bool SubEdge::operator==(const SubEdge& other) const
{
    return (A == other.A && B == other.B) || (A == other.B && B == other.A);
}

SecondaryRoads::SecondaryRoads(ZeltCell& cell, SubRoadSettings settings) : _cell(&cell), _settings(settings)
{
    _settings.RoadWidth = settings.RoadWidth > 0 ? settings.RoadWidth : 1;
    // The order matters, since each limit rests on the one before. A road width of 3 lifts a least
    // segment of 10 to 10.5, and a greatest of 10 then follows to 10.5, so the range is not upside
    // down.
    _settings.MinSegmentSize = std::max(settings.MinSegmentSize, WidthsPerSegment * _settings.RoadWidth);
    _settings.MaxSegmentSize = std::max(settings.MaxSegmentSize, _settings.MinSegmentSize);
}

// The roads are taken by value because the task is suspended between frames, when references to a
// caller's arguments could dangle.
Task<> SecondaryRoads::CreateSecondaryRoads(std::optional<GrowthRoad> longestRoad,
                                            std::vector<GrowthRoad> boundaryRoads)
{
    // Lives in the task's frame, so the flag is lowered at the normal end, on an exception and
    // when a suspended task is destroyed. The cell may be gone by then, hence the test.
    struct Processing
    {
        explicit Processing(Ref<ZeltCell> cell) : Cell(cell) { Cell->_isProcessing = true; }
        ~Processing()
        {
            if (Cell)
                Cell->_isProcessing = false;
        }

        Ref<ZeltCell> Cell;
    };

    Log::Info("Creating Sub Roads in Cell: " + _cell->GetSceneObject().Name());
    const Processing processing(_cell);
    const double start = Time::RealNow();
    _random.Seed(_cell->Settings.SeedValue);
    ClearSubRoads();
    std::ranges::for_each(std::exchange(_roadObjects, {}), DestroyObject);

    FindSecondaryRdStartPoints(longestRoad, boundaryRoads);
    for (; _secondaryEdges.size() < _settings.MaxSubRoads && !_queue.empty(); _queue.pop_front())
    {
        const Shoot node = _queue.front();
        const int degree = _random.Range(_settings.MinDegree, _settings.MaxDegree + 1);
        // With a degree of 4 the turns are 0, 90, 180 and 270 degrees, so the first attempt goes
        // on in the node's own direction.
        for (int i = 0; i < degree; ++i)
        {
            co_await NextFrame();
            Grow({node.Position, Quaternion::FromEuler(0, i * 360.0f / degree, 0) * node.Direction});
        }
    }
    if (_secondaryEdges.size() >= _settings.MaxSubRoads)
        LogSink::Warning("Cell Hit MAX ROAD Amount");
    Log::Info("Ended Creation");
    _visualBounds.clear();
    _duration = Time::RealNow() - start;
}

void SecondaryRoads::FindSecondaryRdStartPoints(const std::optional<GrowthRoad>& longestRoad,
                                                std::span<const GrowthRoad> boundaryRoads)
{
    _queue.clear();
    if (!longestRoad)
        return Log::Error("No longest road");
    for (const GrowthRoad* road : {&*longestRoad, FindOppositeRoad(*longestRoad, boundaryRoads)})
        if (road)
            Grow({road->GrowthPoint, road->GrowthDir.Normalized()});
}

// The order of a road's ends counts here: two that run exactly against each other have an angle of
// 180 and a miss of 0. Misses of 25, 8 and 2, in that order, give the road with 8, since the
// search is over below 10. The result points into `boundaryRoads`, and is null if that holds no
// road but `road` itself.
const GrowthRoad* SecondaryRoads::FindOppositeRoad(const GrowthRoad& road, std::span<const GrowthRoad> boundaryRoads)
{
    const GrowthRoad* best = nullptr;
    float leastMiss = Math::Infinity;
    for (const GrowthRoad& other : boundaryRoads)
    {
        const float miss = 180 - Angle(road.Ends.B - road.Ends.A, other.Ends.B - other.Ends.A);
        if (other.Ends == road.Ends || miss >= leastMiss || leastMiss < OppositeEnough)
            continue;
        best = &other;
        leastMiss = miss;
    }
    return best;
}

void SecondaryRoads::Grow(Shoot from)
{
    // A failed attempt has destroyed the marker, so `node` must not be touched unless
    // `PlaceSegment` returned true.
    SubNode& node = NewNode(Format("S{0}", _subNodes.size()), {});
    if (PlaceSegment(from.Position, from.Direction, node))
        _queue.push_back({node.Position(), from.Direction});
}

bool SecondaryRoads::PlaceSegment(Vector3 source, Vector3 direction, SubNode& newNode)
{
    _paramLength = RoundToTenths(_random.Range(_settings.MinSegmentSize, _settings.MaxSegmentSize));
    newNode.GetTransform().SetPosition(source + direction * _paramLength);
    SnapTest(_settings.SnapSize, source, newNode, _random.Value());
    Log::Info("Can't Place");
    RemoveSubNode(newNode);
    return false;
}

SubNode& SecondaryRoads::NewNode(std::string name, Vector3 position)
{
    SceneObject& marker =
        Instantiate(*LoadTemplate("Node"), {_cell->_nodeHolder.Get(), position, Quaternion::Identity});
    marker.SetName(std::move(name));
    return *_subNodes.emplace_back(&marker.AddComponent<SubNode>());
}

void SecondaryRoads::RemoveSubNode(SubNode& node)
{
    std::erase(_subNodes, Ref(&node));
    for (const Ref<SubNode>& neighbour : node.AdjacentNodes)
        std::erase(neighbour->AdjacentNodes, Ref(&node));
    DestroyObject(&node.GetSceneObject());
}

void SecondaryRoads::ClearSubRoads()
{
    // Removal erases from `_subNodes` itself, so this takes the last node until none is left
    // instead of walking the list.
    while (!_subNodes.empty())
        RemoveSubNode(*_subNodes.back());
}

bool SecondaryRoads::DuplicateEdge(const SubEdge& edge) const
{
    return std::ranges::count(_secondaryEdges, edge) > 0;
}

bool SecondaryRoads::DuplicateCloseNode(const SubNode& node, std::span<const Ref<SubNode>> nodes)
{
    return std::ranges::any_of(nodes, [&](const Ref<SubNode>& other) { return other.Get() == &node; });
}

void SecondaryRoads::AddSubRoad(const SubEdge& edge)
{
    if (!DuplicateEdge(edge))
        _secondaryEdges.push_back(edge);
}

void SecondaryRoads::CreateSubRoad(SubNode& a, SubNode& b)
{
    _secondaryEdges.push_back({a.Position(), b.Position()});
    a.AdjacentNodes.emplace_back(&b);
    b.AdjacentNodes.emplace_back(&a);
    SceneObject& road =
        CreateObject(a.GetSceneObject().Name() + b.GetSceneObject().Name(), _cell->_subRoadHolder.Get());
    road.SetLayer(Layers::Named("Road"));
    road.SetTag("Road");
    _roadObjects.emplace_back(&road);
}

bool SecondaryRoads::SegmentProximity(Vector3 target, std::span<const SubEdge> boxExclusions) const
{
    // With a road width of 3 the spacing is 6: where R is positive, a node 4 beside an edge fails,
    // while one 0.05 beside it counts as lying on it and passes.
    return std::ranges::none_of(boxExclusions, [&](const SubEdge& edge) {
        const LineOffset at = DistanceToLineRounded(target, edge.A, edge.B);
        return at.R > 0 && std::abs(at.S) > OnTheLine && at.Distance < _settings.NodeSpacing();
    });
}

std::vector<SubEdge> SecondaryRoads::BoundingBoxTest(const SubEdge& proposed, std::span<const SubEdge> testEdges)
{
    const float width = _settings.RoadWidth;
    // A copy, because the loop appends to `_visualBounds` and may move its elements. The boxes are
    // aligned to the axes, so a slanting edge can count as near without being close.
    const Bounds box =
        _visualBounds.emplace_back(BoxAround(proposed, _settings.NodeSpacing(), width + _settings.SnapSize));
    std::vector<SubEdge> near;
    for (const SubEdge& edge : testEdges)
        if (box.Intersects(_visualBounds.emplace_back(BoxAround(edge, width, width))))
            near.push_back(edge);
    return near;
}

Points SecondaryRoads::CreateBezier(PointSpan controlPoints) const
{
    return ZeltUtils::CreateBezier(controlPoints, _settings.RoadSegmentLength);
}

Points SortTargetsByDistance(Points targets, Vector3 position)
{
    std::ranges::stable_sort(targets, {}, [&](Vector3 target) { return Distance(target, position); });
    return targets;
}

Points MatchLine(PointSpan lineA, PointSpan lineB, float sideWalkWidth)
{
    if (lineA.empty() || lineB.empty())
        return {};
    Points matched{lineA.front().WithY(lineB.front().Y)};
    // An inner point of `lineB` gives one point for each segment of `lineA` that its crosswise
    // line meets, perhaps none, so the result need not have as many points as `lineB`.
    for (size_t i = 1; i + 1 < lineB.size(); ++i)
    {
        const Vector3 across = lineB[i] - RightOf(lineB[i + 1] - lineB[i]) * (2 * sideWalkWidth);
        for (size_t k = 0; k + 1 < lineA.size(); ++k)
            if (const std::optional<Vector3> crossing = LineIntersection(lineB[i], across, lineA[k], lineA[k + 1]))
                matched.push_back(crossing->WithY(lineB[i].Y));
    }
    matched.push_back(lineA.back().WithY(lineB.back().Y));
    return matched;
}

Points GrabEven2Vs(PointSpan vertices)
{
    return EverySecondDownTo(vertices, 2);
}

Points GrabOdd2Vs(PointSpan vertices)
{
    return EverySecondDownTo(vertices, 1);
}

Color RandomColor(Random& random)
{
    constexpr Color Yellow = Color::FromBytes(255, 235, 4);
    constexpr Color Colors[] = {Color::Black, Yellow,         Color::Cyan, Color::Gray,
                                Color::Green, Color::Magenta, Color::Red,  Color::White};
    return random.Pick(Colors);
}
}
