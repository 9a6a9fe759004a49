// The two operations of PolygonInset.h that the clipping library does.

#include "CityGenerator/Geometry/GeometryError.h"
#include "CityGenerator/Geometry/PolygonInset.h"
#include "Runtime/Log.h"

#include <clipper.hpp>

namespace Game::CityGenerator
{
namespace
{
/// The library counts in whole numbers.
constexpr double MillimetresPerMetre = 1000;

// How the library fills the gap at a corner whose edges move apart. The limit is handed over for
// both kinds but bears on mitred joins alone.
struct Joins
{
    ClipperLib::JoinType Type;
    /// How many times the distance a corner may move before its tip is cut off.
    double MiterLimit;
};
constexpr Joins Round{ClipperLib::jtRound, 2};
// A corner of angle t needs 1 / sin(t / 2) times the distance: 1.41 for a right angle, and 20 for
// about 5.7 degrees.
constexpr Joins Mitred{ClipperLib::jtMiter, 20};
/// How far a round join may stray from the circle, in the library's units.
constexpr double ArcTolerance = 0.25;

// Lays x and z onto the library's x and y in units of `unitsPerMetre`, and divides by the same
// number on the way back. Heights are lost.
std::vector<std::vector<Vector3>> Offset(std::span<const Vector3> polygon, float distance, Joins joins,
                                         double unitsPerMetre)
{
    ClipperLib::Path path;
    for (const Vector3 point : polygon)
    {
        // Has to come before the conversion, as infinity and NaN have no whole number to become.
        if (!point.IsFinite())
            throw GeometryError("An outline has a point that is not a number");
        // The fraction of a unit is lost here: at 1000 units, 12.3456 metres become 12345.
        path.emplace_back(Math::TruncateToLong(point.X * unitsPerMetre), Math::TruncateToLong(point.Z * unitsPerMetre));
    }

    ClipperLib::Paths paths;
    try
    {
        ClipperLib::ClipperOffset offset(joins.MiterLimit, ArcTolerance);
        offset.AddPath(path, joins.Type, ClipperLib::etClosedPolygon);
        // An outline that shrinks to nothing leaves `paths` empty, which gives an empty result and
        // no error.
        offset.Execute(paths, distance * unitsPerMetre);
    }
    catch (const ClipperLib::clipperException& error)
    {
        throw GeometryError(std::string("An outline cannot be offset: ") + error.what());
    }

    std::vector<std::vector<Vector3>> outlines;
    for (const ClipperLib::Path& moved : paths)
    {
        std::vector<Vector3>& outline = outlines.emplace_back();
        for (const ClipperLib::IntPoint point : moved)
            outline.push_back(
                {static_cast<float>(point.X / unitsPerMetre), 0, static_cast<float>(point.Y / unitsPerMetre)});
    }
    return outlines;
}
}

std::vector<std::vector<Vector3>> ZeltUtils::PolygonOffset(std::span<const Vector3> polygon, float distance)
{
    // One unit per metre gives the whole metres, and makes the arc tolerance a quarter of a metre.
    return Offset(polygon, distance, Round, 1);
}

std::vector<MarkedRing> ZeltUtils::CreateSkeletonInset(std::span<const MarkedPoint> polygon, float inset)
{
    if (polygon.empty())
    {
        Log::Error("There is no polygon to Create a Skeleton Inset From!!!!");
        return {};
    }
    std::vector<MarkedRing> rings;
    // The sign is turned because the library grows an outline by a positive distance.
    for (const std::vector<Vector3>& outline : Offset(PositionsOf(polygon), -inset, Mitred, MillimetresPerMetre))
    {
        MarkedRing& ring = rings.emplace_back();
        for (const Vector3 position : outline)
        {
            // The library returns bare positions, so the marks are looked up by distance on the
            // ground. On a tie the earlier given point wins, and several new points may take their
            // marks from the same one.
            const MarkedPoint& nearest = *std::ranges::min_element(polygon, {}, [&](const MarkedPoint& given) {
                return (given.Position.XZ() - position.XZ()).LengthSquared();
            });
            ring.push_back({position, nearest.IsCorner, nearest.IsCuldesac});
        }
    }
    return rings;
}
}
