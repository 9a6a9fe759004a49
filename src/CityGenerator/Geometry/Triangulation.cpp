/*
 * Fills outlines with triangles by means of GEOS, working on x and z and putting the heights back
 * afterwards. Each outline becomes a valid area, the holes are subtracted one after another, and
 * what is left is split into triangles. Library holds the GEOS context and the shapes made in it,
 * so the pointers it hands out end with it. The corners come back as bare places, which are then
 * merged into shared vertices and given heights from the input points.
 */
#include "CityGenerator/Geometry/Triangulation.h"

#include "CityGenerator/Geometry/GeometryError.h"

#include <geos_c.h>
#include <map>

namespace Game::CityGenerator
{
namespace
{
/// The library's state for one triangulation, with every shape that was made in it.
class Library
{
public:
    Library() : _context(GEOS_init_r())
    {
        // The handler keeps the address of _error, and the destructor frees the shapes, so a
        // Library must be neither copied nor moved.
        GEOSContext_setErrorMessageHandler_r(
            _context, [](const char* message, void* error) { *static_cast<std::string*>(error) = message; }, &_error);
    }
    Library(const Library&) = delete;
    ~Library()
    {
        // Shapes are destroyed through the context, so they must go before it is finished.
        for (GEOSGeometry* shape : _shapes)
            GEOSGeom_destroy_r(_context, shape);
        GEOS_finish_r(_context);
    }

    /// What the outline encloses, as polygons that do not cross themselves.
    const GEOSGeometry* AreaOf(std::span<const Vector3> outline)
    {
        if (outline.size() < 3)
            return Own(GEOSGeom_createEmptyPolygon_r(_context));
        std::vector<double> coordinates;
        // Runs one step past the end to repeat the first point, because GEOS wants a closed ring:
        // 4 points give 5 coordinates.
        for (size_t i = 0; i <= outline.size(); ++i)
        {
            const Vector3 point = outline[i % outline.size()];
            if (!point.IsFinite())
                throw GeometryError("An outline has a point that is not a number");
            coordinates.insert(coordinates.end(), {point.X, point.Z});
        }
        GEOSCoordSequence* ring =
            GEOSCoordSeq_copyFromBuffer_r(_context, coordinates.data(), outline.size() + 1, false, false);
        // The ring takes over the coordinates and the polygon takes over the ring, so only the
        // polygon is owned here.
        const GEOSGeometry* polygon =
            Own(GEOSGeom_createPolygon_r(_context, GEOSGeom_createLinearRing_r(_context, ring), nullptr, 0));

        GEOSMakeValidParams* rules = GEOSMakeValidParams_create_r(_context);
        GEOSMakeValidParams_setMethod_r(_context, rules, GEOS_MAKE_VALID_STRUCTURE);
        // Parts that shrink to a line or a point are dropped, as they have no area to fill.
        GEOSMakeValidParams_setKeepCollapsed_r(_context, rules, false);
        GEOSGeometry* valid = GEOSMakeValidWithParams_r(_context, polygon, rules);
        // Freed before Own, which throws if no valid shape came back.
        GEOSMakeValidParams_destroy_r(_context, rules);
        return Own(valid);
    }

    const GEOSGeometry* Without(const GEOSGeometry* area, const GEOSGeometry* hole)
    {
        return Own(GEOSDifference_r(_context, area, hole));
    }

    /// Adds three corners for each triangle of the area.
    void Fill(const GEOSGeometry* area, std::vector<Vector2>& corners, int cutsLeft = MaxCuts)
    {
        // The polygons are parts of owned shapes, so they stay valid while the recursion makes new
        // ones.
        for (const GEOSGeometry* polygon : PolygonsOf(area))
        {
            // Null means that the library refused the polygon. One with a hole is then cut and
            // both halves are tried again, at most MaxCuts deep; one without a hole cannot be
            // helped and throws.
            if (GEOSGeometry* triangles = GEOSConstrainedDelaunayTriangulation_r(_context, polygon))
                for (const GEOSGeometry* triangle : PolygonsOf(Own(triangles)))
                    AddCorners(triangle, corners);
            else if (cutsLeft > 0 && GEOSGetNumInteriorRings_r(_context, polygon) > 0)
                for (const GEOSGeometry* half : CutThroughHole(polygon))
                    Fill(half, corners, cutsLeft - 1);
            else
                Fail();
        }
    }

private:
    static constexpr int MaxCuts = 16;

    [[noreturn]] void Fail() const { throw GeometryError("An outline cannot be filled with triangles: " + _error); }

    const GEOSGeometry* Own(GEOSGeometry* shape)
    {
        // Checks for null in one place, so that callers can pass on a result of GEOS without a
        // test of their own.
        if (!shape)
            Fail();
        return _shapes.emplace_back(shape);
    }

    std::vector<const GEOSGeometry*> PolygonsOf(const GEOSGeometry* shape) const
    {
        std::vector<const GEOSGeometry*> polygons;
        // A single polygon counts as a collection of one, so both kinds of result pass through
        // here. Lines and points, which a difference or a repair may leave, are skipped.
        for (int i = 0; i < GEOSGetNumGeometries_r(_context, shape); ++i)
        {
            const GEOSGeometry* part = GEOSGetGeometryN_r(_context, shape, i);
            if (GEOSGeomTypeId_r(_context, part) == GEOS_POLYGON && !GEOSisEmpty_r(_context, part))
                polygons.push_back(part);
        }
        return polygons;
    }

    /// The library refuses some holes, such as one that touches the outline. Cut in two, it is a hole no more.
    std::array<const GEOSGeometry*, 2> CutThroughHole(const GEOSGeometry* polygon)
    {
        double left = 0, right = 0, bottom = 0, top = 0;
        GEOSGeom_getExtent_r(_context, GEOSGetInteriorRingN_r(_context, polygon, 0), &left, &bottom, &right, &top);
        const double middle = (left + right) / 2;
        // Overwrites the hole's extent with that of the whole polygon; only the middle of the hole
        // is kept.
        GEOSGeom_getExtent_r(_context, polygon, &left, &bottom, &right, &top);
        const auto outside = [&](double from, double to) {
            return Without(polygon, Own(GEOSGeom_createRectangle_r(_context, from, bottom - 1, to, top + 1)));
        };
        // Each half is what remains when a rectangle over the other is taken away. With a polygon
        // from 0 to 10 and a hole from 4 to 6, removing 5 to 11 leaves the left half and removing
        // -1 to 5 the right one. The margin of 1 lets the rectangles reach past the border.
        return {outside(middle, right + 1), outside(left - 1, middle)};
    }

    void AddCorners(const GEOSGeometry* triangle, std::vector<Vector2>& corners) const
    {
        const GEOSCoordSequence* ring = GEOSGeom_getCoordSeq_r(_context, GEOSGetExteriorRing_r(_context, triangle));
        std::array<Vector2, 3> three;
        // The ring of a triangle has four points, the last equal to the first, so three are
        // enough.
        for (unsigned i = 0; i < three.size(); ++i)
        {
            double x = 0, z = 0;
            GEOSCoordSeq_getXY_r(_context, ring, i, &x, &z);
            three[i] = {static_cast<float>(x), static_cast<float>(z)};
        }
        char isAnticlockwise = false;
        GEOSCoordSeq_isCCW_r(_context, ring, &isAnticlockwise);
        // Exchanging the two ends reverses the direction, which makes the triangles clockwise
        // whatever GEOS returned.
        if (isAnticlockwise)
            std::swap(three[0], three[2]);
        corners.insert(corners.end(), three.begin(), three.end());
    }

    GEOSContextHandle_t _context;
    std::vector<GEOSGeometry*> _shapes;
    std::string _error;
};

using Place = std::pair<float, float>;

float HeightAt(Vector2 place, const std::map<Place, float>& heights)
{
    // An exact comparison works for corners left in place, since a float survives the way to
    // double and back unchanged.
    if (const auto given = heights.find({place.X, place.Y}); given != heights.end())
        return given->second;
    // New corners, from crossings or cuts, take the nearest height without blending: between
    // heights 1 at x = 0 and 3 at x = 10, a corner at x = 4 gets 1. The map must not be empty, and
    // it is not once there is a corner.
    return std::ranges::min_element(
               heights, {}, [&](const auto& given) { return Distance(place, {given.first.first, given.first.second}); })
        ->second;
}
}

Triangulated Triangulation::TriangulatePolygon(std::span<const Vector3> points,
                                               std::span<const std::vector<Vector3>> holes)
{
    Library library;
    std::map<Place, float> heights;
    const auto areaOf = [&](std::span<const Vector3> outline) {
        const GEOSGeometry* area = library.AreaOf(outline);
        // Where outlines share a place, the later one sets the height, so a hole wins over the
        // outer line.
        for (const Vector3 point : outline)
            heights[{point.X, point.Z}] = point.Y;
        return area;
    };
    const GEOSGeometry* area = areaOf(points);
    for (const std::vector<Vector3>& hole : holes)
        area = library.Without(area, areaOf(hole));
    std::vector<Vector2> corners;
    library.Fill(area, corners);

    Triangulated result;
    std::map<Place, uint32_t> indices;
    for (const Vector2 corner : corners)
    {
        // Corners at the same place share a vertex: a square gives 6 corners, but 4 vertices and 6
        // indices.
        const auto [entry, isNew] = indices.try_emplace({corner.X, corner.Y}, result.Vertices.size());
        if (isNew)
            result.Vertices.push_back(Vector3::FromXZ(corner, HeightAt(corner, heights)));
        result.Indices.push_back(entry->second);
    }
    return result;
}
}
