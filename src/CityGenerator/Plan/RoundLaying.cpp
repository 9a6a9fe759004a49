/*
 * Turns each round and race of a plan, given as a ring of node names, into a closed line of points
 * on the roads. A lane is looked up for each pair of neighbouring nodes, and a curve across the
 * node joins it to the next lane. Races take the same way but are finished in two steps: first the
 * line, then the places, which are read from spots that must have been entered by then.
 */
#include "CityGenerator/Plan/RoundLaying.h"

#include "Client/City/CitySpots.h"
#include "Engine/Base/Format.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

DESCRIBE(LaidRace, FIELD(Zone), FIELD(Line), FIELD(Grid), FIELD(Gates), FIELD(Finish));

namespace
{
/// The lane from one node to another; empty if no road leads that way.
Points LaneBetween(const std::string& from, const std::string& to, std::span<const LaidRoad> roads, bool isLeftHand)
{
    // The first road that joins the two nodes wins, so a second one between the same nodes is not
    // used.
    for (const auto& [plan, road] : roads)
    {
        const bool isOneWay = plan->Lanes == LaneType::OneLane;
        // This is the middle of the lane next to the centre: with a centre of 2 m and lanes of 3.6
        // m it lies 2.8 m to the right, or to the left in left-hand traffic. A one-way road is
        // followed along its centre line.
        const float offset = isOneWay ? 0 : (plan->CenterWidth() + plan->LaneWidth) / (isLeftHand ? -2 : 2);
        if (plan->From == from && plan->To == to)
            return OffsetPath(road->SnipPoints(), offset);
        // Once the points are reversed, the same offset falls on the other half of the road, where
        // the oncoming traffic drives.
        if (plan->From == to && plan->To == from && !isOneWay)
            return OffsetPath(Reversed(road->SnipPoints()), offset);
    }
    return {};
}

/// The way across a node, without its ends: it leaves and joins the lanes in their own directions.
Points Across(PointSpan before, PointSpan after)
{
    constexpr float Spacing = 3;
    /// The length of each of the curve's two handles, as a share of the gap. It makes a quarter circle of a right
    /// angle.
    constexpr float HandleShare = 0.39f;
    const float handle = HandleShare * Distance(before.back(), after.front());
    const Points curve =
        CreateBezier(Points{before.back(), before.back() + StepAt(before, before.size() - 1).Normalized() * handle,
                            after.front() - StepAt(after, 0).Normalized() * handle, after.front()},
                     Spacing);
    // Both ends are already in the lanes' own points, and keeping them would put each into the
    // line twice.
    return {curve.begin() + 1, curve.end() - 1};
}

Points LayRound(const CityPlan::Entry<RoundPlan>& round, std::span<const LaidRoad> roads, bool isLeftHand,
                std::vector<PlanFault>& faults)
{
    std::vector<Points> lanes;
    for (size_t i = 0; i < round.Nodes.size(); ++i)
    {
        const std::string& from = round.Nodes[i];
        // The remainder closes the ring: nodes A, B and C give the ways A to B, B to C and C to A.
        const std::string& to = round.Nodes[(i + 1) % round.Nodes.size()];
        if (Points lane = LaneBetween(from, to, roads, isLeftHand); !lane.empty())
            lanes.push_back(std::move(lane));
        else
            faults.push_back({round.Line, Format("no road leads from {0} to {1}", from, to)});
    }

    Points line;
    // A way that was not found is missing from `lanes`, so the curve then bridges the gap between
    // the lanes on either side of it. Without any lane the line stays empty.
    for (size_t i = 0; i < lanes.size(); ++i)
        for (const Points& piece : {GetOptimizedPoints(lanes[i]), Across(lanes[i], lanes[(i + 1) % lanes.size()])})
            line.insert(line.end(), piece.begin(), piece.end());
    return line;
}

Points PlacesOf(std::span<const std::string> names, const CitySpots& spots)
{
    // The order of the names is kept, because `Finish` is an index into the gates laid here.
    Points places;
    for (const std::string& name : names)
        places.push_back(spots.Spots.At(name).Position);
    return places;
}
}

std::vector<Points> LayRounds(const CityPlan& plan, std::span<const LaidRoad> roads, std::vector<PlanFault>& faults)
{
    std::vector<Points> rounds;
    for (const auto& round : plan.Rounds)
        rounds.push_back(LayRound(round, roads, plan.Traffic.LeftHandTraffic, faults));
    return rounds;
}

std::vector<LaidRace> LayRaces(const CityPlan& plan, std::span<const LaidRoad> roads, std::vector<PlanFault>& faults)
{
    std::vector<LaidRace> races;
    for (const auto& [zone, race] : plan.Races)
        races.push_back(
            {.Zone = zone, .Line = LayRound({race, race.Line}, roads, plan.Traffic.LeftHandTraffic, faults)});
    return races;
}

void PlaceRace(const RacePlan& plan, const CitySpots& spots, LaidRace& race)
{
    race.Grid = PlacesOf(plan.Grid, spots);
    race.Gates = PlacesOf(plan.Gates, spots);
    // With gates a, b and c, a finish at c gives 2. A finish that is not among the gates gives
    // their number, here 3.
    race.Finish = static_cast<int>(std::ranges::find(plan.Gates, plan.Finish) - plan.Gates.begin());
}
}
