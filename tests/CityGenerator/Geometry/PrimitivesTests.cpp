/*
 * Pins the plane geometry that works on x and z: crossings of segments, overlap of rectangles,
 * centroids, circles, and the sampling, thinning and offsetting of paths. Inputs are small enough
 * to check by hand, and many come in pairs just on either side of a limit. Heights differ on
 * purpose, to show which functions ignore them and which carry them over.
 */
#include "CityGenerator/Geometry/Curves.h"
#include "Support/Matchers.h"

using namespace Game;
using namespace Game::CityGenerator;
using namespace Game::CityGenerator::ZeltUtils;
using testing::ElementsAre;
using Testing::IsNear;
using testing::Optional;

namespace
{
const Points Square{{0, -1, 0}, {1, -2, 0}, {1, -3, 1}, {0, -6, 1}};

TEST(Primitives, SegmentsMeetWhereTheyCrossOrTouch)
{
    const Vector3 from{0, 5, 0};
    const Vector3 to{2, 5, 0};
    EXPECT_EQ(LineIntersectionUnRounded(from, to, {1, 0, -1}, {1, 9, 1}), (Vector3{1, 0, 0}));
    EXPECT_EQ(LineIntersectionUnRounded(from, to, {2, 0, 1}, {2, 0, 0}), (Vector3{2, 0, 0}));
    EXPECT_FALSE(LineIntersectionUnRounded(from, to, {1, 0, 0}, {3, 0, 0})) << "in line";
    // At z = 0 this line is at x = 3, beyond the end at 2.
    EXPECT_FALSE(LineIntersectionUnRounded(from, to, {1, 0, -2}, {4, 0, 1})) << "passes the end";
    EXPECT_FALSE(LineIntersectionUnRounded(from, to, {2.004f, 0, -1}, {2.004f, 0, 1}));
    // A miss by 0.004 counts as a hit here, but not in the unrounded call before it.
    EXPECT_TRUE(LineIntersection(from, to, {2.004f, 0, -1}, {2.004f, 0, 1}));

    // The way crosses only the side from the last point back to the first, which exists only when
    // the list is taken as closed.
    EXPECT_FALSE(IntersectsList({-1, 0, 0.5f}, {0.5f, 0, 0.5f}, Square, false));
    EXPECT_TRUE(IntersectsList({-1, 0, 0.5f}, {0.5f, 0, 0.5f}, Square, true));
    EXPECT_THAT(FindInterpolatedPointInList({2, 0, 0.5f}, {0.5f, 0, 0.5f}, Square),
                Optional(IsNear(Vector3{1, -2.354f, 0.354f})));
    // At x = 4 the circle is at the root of 100 - 16, which is 9.165.
    EXPECT_THAT(CircleIntersectsLine({}, 10, 360, {4, 0, 0}, {4, 0, 20}), Optional(IsNear(Vector3{4, 0, 9.165f})));
}

TEST(Primitives, TurnedRectanglesOverlapOnlyIfNoSideSeparatesThem)
{
    const Footprint box{{{1, 0, 1}, {-1, 0, 1}, {-1, 0, -1}, {1, 0, -1}}};
    const auto diamondAt = [](float c) {
        return Footprint{{{c + 1, 0, c}, {c, 0, c + 1}, {c - 1, 0, c}, {c, 0, c - 1}}};
    };
    EXPECT_TRUE(SATRectangleRectangle(box, diamondAt(1.4f)));
    // The sides touch at c = 1.5. Up to c = 2 the two still overlap along x and z, so only the
    // slanted sides of the diamond can tell them apart at 1.6.
    EXPECT_FALSE(SATRectangleRectangle(box, diamondAt(1.6f)));
}

TEST(Primitives, MeasurePolygonsAndLines)
{
    // Products of these coordinates are near 9 million, where neighbouring floats are 1 apart, as
    // much as the whole area of the square. Sums of them in plain floats would lose the shape.
    EXPECT_THAT(FindCentroid(Moved(Reversed(Square), {3000, 0, 3000})), IsNear(Vector3{3000.5f, 0, 3000.5f}));
    EXPECT_EQ(FindCentroid(Square, CentroidHeight::Mean).Y, -3);
    EXPECT_EQ(FindCentroid(Square, CentroidHeight::Lowest).Y, -3);
    EXPECT_EQ(FindCentroid(Square, CentroidHeight::Highest).Y, 0);

    EXPECT_TRUE(PointInsidePolygon(Square, {0, 0, 0.5f}) && !PointInsideOrOnLinePolygon(Square, {0, 0, 0.5f}));
    EXPECT_TRUE(!PointInsidePolygon(Square, {0.5f, 0, 1}) && PointInsideOrOnLinePolygon(Square, {0.5f, 0, 1}));

    EXPECT_EQ(AngleDir(Vector3::Forward, Vector3::Right), 1);
    EXPECT_EQ(AngleDir(Vector3::Forward, {-0.004f, 0, 1}), 0);
    const LineOffset offset = DistanceToLineR({3, 7, 15}, {}, {0, 0, 10});
    EXPECT_EQ(std::tuple(offset.R, offset.S, offset.SegPoint), std::tuple(1.5f, 3.0f, Vector3{0, 7, 10}));

    EXPECT_NEAR(FindCircumCircle({5, 0, 0}, {0, 0, 5}, {-5, 0, 0}).value().Radius, 5, 0.01f);
    EXPECT_FALSE(FindCircumCircle({0, 0, 0}, {1, 0, 0}, {2, 0, 0}));
}

TEST(Curves, ABezierIsSampledByItsLengthAndKeepsItsEnds)
{
    const Points corner{{0, 0, 0}, {0, 0, 4}, {4, 0, 4}};
    // The middle point is the curve at one half: a quarter of each end and half of the corner give
    // 1, 0, 3.
    EXPECT_THAT(CreateBezier(corner, 4), ElementsAre(corner[0], Vector3{1, 0, 3}, corner[2]));
    EXPECT_THAT(CreateBezier(corner, 100), ElementsAre(corner[0], corner[2]));
    EXPECT_EQ(CreateBezier(corner).size(), 5u);
}

TEST(Curves, AWalkStopsAtTheEndOnlyIfThatIsFarEnough)
{
    const auto at = [](float x) { return IsNear(Vector3{x, 0, 0}, 0.01f); };
    const auto line = [](float length) { return Points{{}, {length, 0, 0}}; };
    // The points come 3.1 apart, and the end at 10 is left out because it is only 0.7 past the
    // last.
    EXPECT_THAT(CalculatePointsAlongPath(line(10), 3), ElementsAre(at(0), at(3.1f), at(6.2f), at(9.3f)));
    EXPECT_THAT(CreateTrafficWaypoints(line(24), 10, false, true), ElementsAre(at(0), at(10), at(20)));
    // The 6 left over after 20 bring in the end, twice, whereas the 4 left over in the line of 24
    // add nothing.
    EXPECT_THAT(CreateTrafficWaypoints(line(26), 10, true, false), ElementsAre(at(10), at(20), at(26), at(26)));
    EXPECT_THROW(CalculatePointsAlongPath({}, 3), std::invalid_argument);
}

TEST(Curves, OffsetsFollowTheCutsOfTheEndsAndThinningKeepsTurns)
{
    const Points path{{0, 0, 0}, {0, 0, 1}, {0, 0, 2}, {1, 0, 3}};
    EXPECT_THAT(GetOptimizedPoints(path), ElementsAre(path[0], path[2], path[3]));
    const Points right = OffsetPath(path, 2, {.End = Vector3::Left});
    EXPECT_EQ(right.front(), (Vector3{2, 0, 0}));
    // The offset of 2 is measured along the cut, not square to the path: the end at x = 1 moves to
    // x = 3 and keeps its z.
    EXPECT_EQ(right.back(), (Vector3{3, 0, 3}));
}
}
