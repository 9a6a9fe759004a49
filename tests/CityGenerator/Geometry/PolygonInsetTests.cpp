/*
 * Holds two ways of shrinking a polygon, InsetPolygon and CreateSkeletonInset, to the same
 * results, and pins how each answers input that has no inset. Rings are compared by number and
 * total area, since the two may place their points differently. The last test covers
 * PolygonOffset, which works on a coarser grid.
 */
#include "../AwkwardOutlines.h"
#include "CityGenerator/Geometry/GeometryError.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Engine;
using namespace Game::CityGenerator;
using namespace Testing;
using testing::ElementsAre;

namespace
{
using PolygonInset = EngineTest;

MarkedRing Square(float side)
{
    return {{{0, 0, 0}, true}, {{side, 0, 0}}, {{side, 0, side}}, {{0, 0, side}}};
}

float AreaOfAll(const std::vector<MarkedRing>& rings)
{
    float area = 0;
    for (const MarkedRing& ring : rings)
        area += AreaInside(PositionsOf(ring));
    return area;
}

TEST_F(PolygonInset, ShrinksASquareAndKeepsItsMarks)
{
    // The list only compiles while both functions have the same signature.
    for (const auto inset : {ZeltUtils::InsetPolygon, ZeltUtils::CreateSkeletonInset})
    {
        const std::vector<MarkedRing> rings = inset(Square(10), 1);
        ASSERT_EQ(rings.size(), 1u);
        EXPECT_NEAR(AreaOfAll(rings), 64, 0.11f);
        // Only the first corner is marked, and the mark has to move with it from 0, 0 to 1, 1.
        for (const MarkedPoint& point : rings[0])
            EXPECT_EQ(point.IsCorner, Distance(point.Position, {1, 0, 1}) < 0.01f);
        // Half the side leaves a single point, which counts as no ring.
        EXPECT_TRUE(inset(Square(10), 5).empty());
    }
}

TEST_F(PolygonInset, GivesTheSameShapeByEventsAsByTheLibrary)
{
    for (const AwkwardOutline& outline : AwkwardOutlines())
        for (const float inset : {0.0f, 2.0f, 5.4f, 11.0f})
        {
            SCOPED_TRACE(outline.Name + ", inset " + std::to_string(inset));
            const std::vector<MarkedRing> byEvents = ZeltUtils::InsetPolygon(outline.Corners(), inset);
            const std::vector<MarkedRing> byLibrary = ZeltUtils::CreateSkeletonInset(outline.Corners(), inset);
            EXPECT_EQ(byEvents.size(), byLibrary.size());
            EXPECT_NEAR(AreaOfAll(byEvents), AreaOfAll(byLibrary), 3);
        }
}

TEST_F(PolygonInset, HasAnAnswerForWhatIsNoBlock)
{
    EXPECT_TRUE(ZeltUtils::InsetPolygon(Square(2000), 1).empty());
    // The span points into a temporary vector that lives until the end of this expression, so the
    // call cannot be split from it.
    EXPECT_TRUE(ZeltUtils::InsetPolygon(std::span(Square(10).data(), 2), 1).empty());
    EXPECT_THROW(ZeltUtils::InsetPolygon(MarkedRing(1), 1), GeometryError);
    EXPECT_THROW(ZeltUtils::CreateSkeletonInset(Square(1e30f), 1), GeometryError);
    EXPECT_TRUE(ZeltUtils::CreateSkeletonInset({}, 1).empty());
    // All the calls above log just this one error between them.
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("There is no polygon")));
}

TEST_F(PolygonInset, OffsetsInWholeMetres)
{
    const auto square = OnGround({{0.9f, 0.9f}, {20.9f, 0.9f}, {20.9f, 20.9f}, {0.9f, 20.9f}});
    // Fractions are cut off: 0.9 and 20.9 end up at 2 and 18, where rounding would give 3 and 19.
    EXPECT_THAT(ZeltUtils::PolygonOffset(square, -2),
                ElementsAre(testing::UnorderedElementsAreArray(OnGround({{2, 2}, {18, 2}, {18, 18}, {2, 18}}))));
    EXPECT_TRUE(ZeltUtils::PolygonOffset(square, -10).empty());
    EXPECT_TRUE(ZeltUtils::SameVector3s({}, {1.04f, 0, 0}));
    EXPECT_FALSE(ZeltUtils::SameVector3s({}, {1.06f, 0, 0}));
}
}
