/*
 * Checks the outline of a block: the sidewalk's back edge, the corners where its sides meet, and
 * the lights and clutter along it. Most tests start from a cycle of roads through a few corner
 * points, alter single sides of it, and compare the outline with distances known beforehand.
 * Shapes are chosen for their corners, since that is where neighbouring sides have to be joined.
 */
#include "../AwkwardOutlines.h"
#include "../MadeUpCity.h"
#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Blocks/SideWalkObjects.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Roads/ParkingGenerator.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"
#include "Support/Matchers.h"

using namespace Engine;
using namespace Game::CityGenerator;
using namespace Testing;
using testing::ElementsAre;

namespace
{
using CellOutlines = EngineTest;

/// How near the back of the sidewalk comes to the road, and how far it strays from it.
std::pair<float, float> SideWalkWidths(const CellOutline& outline)
{
    // Samples the inner ring at steps of 1. A point outside the outer ring counts as negative, so
    // a sidewalk that crosses its own road shows up as a low minimum instead of passing as a
    // normal width.
    std::vector<float> widths;
    const Points outer = outline.OuterRing();
    for (const Vector3 point : InSteps(outline.InnerRing(), 1, true))
        widths.push_back(ZeltUtils::GroundDistance(point, NearestOnRing(outer, point)) *
                         (ZeltUtils::PointInsidePolygon(outer, point) ? 1 : -1));
    return {std::ranges::min(widths), std::ranges::max(widths)};
}

TEST_F(CellOutlines, KeepTheSideWalksWidthRoundEveryKindOfCorner)
{
    const Points shapes[] = {
        OnGround({{0, 0}, {100, 0}, {100, 80}, {0, 80}}),
        OnGround({{0, 0}, {70, 0}, {140, 0}, {140, 80}, {0, 80}}),                 // straight past a junction
        OnGround({{0, 0}, {140, 0}, {140, 60}, {60, 60}, {60, 140}, {0, 140}}),    // round a road's outside
        OnGround({{0, 0}, {160, 0}, {80, 130}}),                                   // sharp
        OnGround({{0, 0}, {90, -15}, {170, 10}, {190, 90}, {100, 130}, {-10, 90}}) // blunt
    };
    for (const Points& shape : shapes)
        for (const float width : {2.0f, 4.0f, 5.4f, 12.0f})
            for (const float turn : {0.0f, 37.0f})
            {
                SCOPED_TRACE(testing::Message() << shape.size() << " corners, " << width << " wide, turned " << turn);
                Points corners = shape;
                // The turned round is also lifted and moved away from the origin: at 37 degrees by
                // (740, 3.7, -555).
                for (Vector3& corner : corners)
                    corner = Quaternion::FromEuler(0, turn, 0) * corner + Vector3{20, 0.1f, -15} * turn;
                const auto [least, most] = SideWalkWidths(*CellOutline::Of(CycleThrough(corners), width));
                // The limits leave room for rounded corners. For a width of 2 they are 1 and 3.6,
                // for 12 they are 10 and 16.6.
                EXPECT_GT(least, 0.9f * width - 0.8f);
                EXPECT_LT(most, 1.3f * width + 1);
            }
    EXPECT_THAT(LoggedLines(), testing::IsEmpty());
}

TEST_F(CellOutlines, KeepTheirSidesInLineWhereOneHasNoCurveOrRunsBackwards)
{
    CellCycle cycle = CycleThrough(OnGround({{0, 0}, {100, 0}, {100, 80}, {0, 80}}));
    cycle.Sides[0].Corner.clear();
    CycleSide& backwards = cycle.Sides[1];
    // Run the other way, a road's left edge is its right one, so the edges are swapped as well as
    // reversed. The new value is complete before it is assigned, so reading the old edges here is
    // fine.
    backwards = {"", ZeltUtils::Reversed(backwards.RightEdge), ZeltUtils::Reversed(backwards.LeftEdge), false,
                 backwards.Corner};
    // Only the two ends remain, so this side has no points between them to go by.
    cycle.Sides[2].LeftEdge = {cycle.Sides[2].LeftEdge.front(), cycle.Sides[2].LeftEdge.back()};

    const CellOutline outline = *CellOutline::Of(cycle, 5.4f);
    // Entry k is the corner at the end of side k, where the road edges, 5 from the middle of the
    // road, would meet.
    const Points corners = OnGround({{95, 5}, {95, 75}, {5, 75}, {5, 5}});
    for (size_t k = 0; k < corners.size(); ++k)
        EXPECT_THAT(*outline.Sides[k].CornerPoint, IsNear(corners[k], 0.02f));
    // The road takes 5 and the sidewalk 5.4 on each side: 100 - 2 * 10.4 = 79.2 and 80 - 2 * 10.4
    // = 59.2.
    EXPECT_NEAR(AreaInside(outline.InnerRing()), 79.2f * 59.2f, 5);
    EXPECT_NEAR(AreaInside(PositionsOf(outline.LotAreasInsideSideWalk(5.4f).at(0))), 79.2f * 59.2f, 5);
    EXPECT_EQ(outline.LotAreasToTheEdge().at(0).size(), 4u);
}

TEST_F(CellOutlines, GoRoundADeadEnd)
{
    for (const bool hasTurningPlace : {true, false})
    {
        // The cycle goes up to (80, 70) and straight back down, so side 1 ends at the tip of the
        // dead end.
        CellCycle cycle = CycleThrough(OnGround({{0, 0}, {80, 0}, {80, 70}, {80, 0}, {160, 0}, {160, 140}, {0, 140}}));
        cycle.Sides[1].IsDeadEnd = true;
        cycle.Sides[1].Corner.clear();
        const Points circle = ZeltUtils::PlotCircle({80, 0, 69.66f}, 10, 36);
        // Takes 31 of the 36 points on the circle, wrapping round past its first. The 60 degrees
        // left out are where the road comes in. Without a turning place the loop does not run and
        // the corner stays empty.
        for (int i = 21; hasTurningPlace && i <= 36 + 15; ++i)
            cycle.Sides[1].Corner.push_back(circle[i % 36]);

        const auto [least, most] = SideWalkWidths(*CellOutline::Of(cycle, 4));
        EXPECT_GT(least, 3.2f) << hasTurningPlace;
        EXPECT_LT(most, 6) << hasTurningPlace;
    }
}

TEST_F(CellOutlines, PassAParkingBayAsIfItWereNotThere)
{
    // The first road climbs and bends.
    CellCycle plain = CycleThrough(OnGround({{0, 0}, {100, 0}, {100, 80}, {0, 80}}));
    Points edge = plain.Sides[0].LeftEdge;
    // Adds half a sine wave between X 9 and 91: nothing at those ends, and at X 50 a rise of 3 and
    // a bend of 14 away from the block.
    for (Vector3& point : edge)
        point += Vector3{0, 3, -14} * std::sin(Math::Pi * (point.X - 9) / 82);
    plain.Sides[0].LeftEdge = edge;
    const Points expected = CellOutline::Of(plain, 4.5f)->Sides[0].InsetLine;

    for (const ParkingType type : {ParkingType::LeftSided, ParkingType::RightSided})
    {
        CellCycle cycle = plain;
        CycleSide& side = cycle.Sides[0];
        side.RunsForward = type == ParkingType::LeftSided;
        // The assignment belongs to the last branch alone. A road that runs forward keeps the left
        // edge it has from plain; one that runs backwards gets the same edge reversed as its right
        // one. The bay is then cut into whichever was chosen.
        Points& withBay = side.RunsForward ? side.LeftEdge : side.RightEdge = ZeltUtils::Reversed(edge);
        ASSERT_TRUE(ParkingGenerator::CreateParking({type, 3, 50}, withBay));
        const Points line = CellOutline::Of(cycle, 4.5f)->Sides[0].InsetLine;
        // The lines are compared point by point, so the bay must not leave extra points behind
        // either.
        ASSERT_EQ(line.size(), expected.size());
        for (size_t i = 0; i < line.size(); ++i)
            EXPECT_LT(Distance(line[i], expected[i]), 0.3f) << side.RunsForward << ", point " << i;
    }

    // A sharp bend without a bay must not be taken for one.
    const Points hairpin = OnGround({{0, 0}, {9, 0}, {16, 5}, {18, 13}, {13, 20}, {5, 22}, {-4, 22}});
    EXPECT_EQ(WithoutParkingPoints(hairpin), hairpin);
}

TEST_F(CellOutlines, LeaveOutWhatCrossesACorner)
{
    // The segments that end at (8, 2) and (12, 2) both cross the square. Both end points go,
    // although (12, 2) itself lies outside it.
    const Points line = OnGround({{0, 0}, {4, 2}, {8, 2}, {12, 2}, {16, 0}});
    EXPECT_THAT(CutAtCorner(line, OnGround({{6, 1}, {10, 1}, {10, 5}, {6, 5}})),
                ElementsAre(line[0], line[1], line[4]));
    // This corner only touches the last point of the line, which is no crossing.
    EXPECT_EQ(CutAtCorner(line, OnGround({{16, 0}, {18, 1}, {19, 3}})), line);
}

TEST_F(CellOutlines, SpaceLightsAndClutterAndKeepTheCornerFree)
{
    const Ref<SceneObject> thing = &SceneObject::Create("Thing");
    // The same object serves as light and as clutter, so only IsLight tells the places apart.
    CellSettings settings{.PathLight = thing, .ClutterObjects = {thing}};
    std::vector<Vector3> lights, clutter;
    for (const SideWalkPlace& place : FindSideWalkPlaces(OnGround({{0, 0}, {100, 0}}), settings))
        (place.IsLight ? lights : clutter).push_back(place.Position);

    const auto at = [](float x, float z) { return IsNear(Vector3{x, 0.1618f, z}); };
    // Lights stand 20 apart from 15 on, and none at 95, close to the corner.
    EXPECT_THAT(lights, ElementsAre(at(15, 1.08f), at(35, 1.08f), at(55, 1.08f), at(75, 1.08f)));
    // Clutter lies twice as far from the kerb line as the lights. Halfway between 23 and 83 is 53,
    // just 2 from a light.
    EXPECT_THAT(clutter, ElementsAre(at(23, 2.16f), at(83, 2.16f))) << "none beside the light at 55";
    EXPECT_FLOAT_EQ(settings.OffsetLight, 1.08f);
}
}
