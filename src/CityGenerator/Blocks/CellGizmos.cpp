/*
 * Draws a block's lots, its pedestrian loop and its entry as debug lines. The shapes are put
 * together from two helpers, one for closed rings and one for upright poles, which share one
 * display time. Nothing here changes the block or the traffic; the functions read finished results
 * and may be called in any order.
 */
#include "CityGenerator/Blocks/CellGizmos.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "Client/City/TrafficCity.h"
#include "Engine/Rendering/DebugLines.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
constexpr float Seconds = 20;
// Metres.
constexpr float PoleHeight = 20;
constexpr float SmallestBall = 0.2f;
constexpr float LargestBall = 2;

void DrawRing(PointSpan ring, Color color)
{
    // The modulo joins the last point to the first, so callers pass rings without a repeated end
    // point.
    for (size_t i = 0; i < ring.size(); ++i)
        DebugLines::Line(ring[i], ring[(i + 1) % ring.size()], color, Seconds);
}

void DrawPoles(PointSpan feet, float height, Color color)
{
    for (const Vector3 foot : feet)
        DebugLines::Line(foot, foot + Vector3::Up * height, color, Seconds);
}

/// A baked loop does not name its block, so it is known by where it lies.
bool LiesOnSideWalk(const TrafficSidewalk& loop, const ZeltCell& cell)
{
    // Only the loop's first waypoint is tested: it must lie within the outer ring but not within
    // the hole that the sidewalk surrounds.
    return !loop.Waypoints.empty() && PointInsidePolygon(cell.Outline().OuterRing(), loop.Waypoints[0].Position) &&
           !PointInsidePolygon(cell.HoleSideWalks(), loop.Waypoints[0].Position);
}
}

void LotsDrawGizmo(const CellLots& lots)
{
    for (const ZeltLot& lot : lots.Lots)
    {
        DrawRing(lot.LotPrint, Color::Red);
        for (const Points& side : lot.RoadSides)
            DrawPoles(side, PoleHeight, Color::Red);
    }
    for (const ZeltLot& lot : lots.PredefinedLots)
        DrawRing(lot.LotPrint, Color::Blue);
}

void OnDrawPedestrianWalk(const ZeltCell& cell, const TrafficCity& traffic)
{
    const auto loop =
        std::ranges::find_if(traffic.Sidewalks, [&](const TrafficSidewalk& one) { return LiesOnSideWalk(one, cell); });
    // The search may find no loop, so this has to come before loop is dereferenced.
    if (!cell.Graph().ShowWaypoints || loop == traffic.Sidewalks.end())
        return;
    const size_t count = loop->Waypoints.size();
    for (size_t k = 0; k < count; ++k)
    {
        const Vector3 place = loop->Waypoints[k].Position;
        // Half the width to either side makes the line as long as the sidewalk is wide. The last
        // waypoint takes its direction from the first, as the loop is closed.
        const Vector3 across = RightOf(loop->Waypoints[(k + 1) % count].Position - place) * (loop->Width / 2);
        // With 4 waypoints the first ball gets 0.2 + 1.8 * 0.25 = 0.65 and the last gets 2, so
        // size shows the direction of the loop.
        DebugLines::Sphere(place, Math::Lerp(SmallestBall, LargestBall, (k + 1.0f) / count), Color::Green, Seconds);
        DebugLines::Line(place + across, place - across, Color::Green, Seconds);
    }
}

void OnDrawRoadSide(const ZeltCell& cell, std::span<const Points> roadSides)
{
    // CellInt picks this block's entry, so a value outside the list, such as a negative one, draws
    // nothing.
    if (!cell.Graph().ShowWaypoints || cell.CellInt() < 0 || cell.CellInt() >= std::ssize(roadSides))
        return;
    for (const Vector3 point : roadSides[cell.CellInt()])
    {
        const Footprint bottom = FootprintOf({point, Vector3::One});
        DrawRing(bottom, Color::Gray);
        DrawPoles(bottom, 1, Color::Gray);
        DrawRing(Moved(bottom, Vector3::Up), Color::Gray);
    }
}
}
