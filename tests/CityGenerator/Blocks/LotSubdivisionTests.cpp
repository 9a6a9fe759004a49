/*
 * Checks how a block's area is cut into lots and green space, from single cuts with known results
 * up to whole outlines. For the awkward outlines the result is judged by its area and road access,
 * since the exact cuts do not matter there.
 */
#include "../AwkwardOutlines.h"
#include "CityGenerator/Blocks/LotSubdivision.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Engine;
using namespace Game::CityGenerator;
using namespace Testing;

namespace
{
using LotSubdivision = EngineTest;

MarkedRing Rectangle(float width, float depth)
{
    return AwkwardOutline{.Points = OnGround({{0, 0}, {width, 0}, {width, depth}, {0, depth}})}.Corners();
}

TEST_F(LotSubdivision, CutsASmallAreaOnceAtTheDeviance)
{
    // The deviance is the share of the edge at which it is cut, held between 0.1 and 0.9: 0.95 of
    // 30 is cut at 27 and 0 at 3.
    for (const auto& [deviance, width] : {std::pair(0.5f, 15.0f), {0.95f, 27.0f}, {0.0f, 3.0f}})
    {
        const Subdivision cut = SubdivideLots2(Rectangle(30, 20), {50, 50, deviance});
        std::vector<float> widths;
        // Depth is 20 throughout, so area / 20 is the width.
        for (const LotRegion& lot : cut.Lots)
            widths.push_back(Math::Round(AreaInside(PositionsOf(lot)) / 20));
        EXPECT_THAT(widths, testing::UnorderedElementsAre(width, 30 - width));
    }
    EXPECT_EQ(SubdivideLots(Rectangle(30, 20), {}).Lots.size(), 1u);
}

TEST_F(LotSubdivision, CutsAnEdgeAfterAWholeNumberOfLots)
{
    EXPECT_THAT(CalcSplitPoint({{}, {100, 0, 0}, 100}, 20, 0.5f), IsNear(Vector3{50, 0, 0}));
    EXPECT_THAT(CalcSplitPoint({{}, {50, 0, 0}, 50}, 20, 0.5f), IsNear(Vector3{37.5f, 0, 0}));
}

TEST_F(LotSubdivision, CutsThroughVerticesOnTheLineWithoutMakingNewOnes)
{
    LotRegion notched;
    for (const Vector3 point : OnGround({{0, 0}, {10, 0}, {10, 10}, {5, 4}, {0, 10}}))
        notched.push_back({point, true});
    std::vector<size_t> corners;
    for (const LotRegion& piece : SplitRegion(notched, {0, 0, 4}, {-10, 0, 4}))
        corners.push_back(piece.size());
    // The line at Z 4 runs through the tip of the notch at (5, 4). That leaves two triangles above
    // it and five corners below, where the tip counts once.
    EXPECT_THAT(corners, testing::UnorderedElementsAre(3, 3, 5));
}

TEST_F(LotSubdivision, SharesOutAwkwardOutlinesWithoutOverlapOrRest)
{
    for (const auto subdivide : {SubdivideLots2, SubdivideLots})
        for (const AwkwardOutline& outline : AwkwardOutlines())
        {
            SCOPED_TRACE(outline.Name);
            const Subdivision cut = subdivide(outline.Corners(), {25, 20});
            EXPECT_GT(cut.Lots.size(), 3u);
            // Pieces that all run the right way and add up to the whole cannot overlap.
            float area = 0;
            for (const auto& [pieces, areLots] : {std::pair(cut.Lots, true), std::pair(cut.GreenSpace, false)})
                for (const LotRegion& piece : pieces)
                {
                    EXPECT_GT(AreaInside(PositionsOf(piece)), 0);
                    // A lot needs at least one vertex with road access; a piece without any is
                    // green space.
                    EXPECT_EQ(std::ranges::any_of(piece, &LotVertex::HasRoadAccess), areLots);
                    area += AreaInside(PositionsOf(piece));
                }
            EXPECT_NEAR(area, outline.Area, 0.2f);
        }
}

TEST_F(LotSubdivision, EndsAndSaysSoWhereItCannotGoOn)
{
    EXPECT_TRUE(SubdivideLots2({}, {}).Lots.empty());
    // Lots this small would need about 4500 * 4500 pieces. The subdivision gives up with an error
    // but still returns what it has cut.
    EXPECT_FALSE(SubdivideLots2(Rectangle(900, 900), {0.2f, 0.2f}).Lots.empty());
    EXPECT_THAT(TakeErrors(),
                testing::ElementsAre(testing::HasSubstr("Longest Edge is Null"), testing::HasSubstr("too many cuts")));
}
}
