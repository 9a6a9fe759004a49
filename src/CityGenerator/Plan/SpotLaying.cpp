/*
 * Turns the spots of a plan into poses, either straight from coordinates or measured along a named
 * street. The streets are entered before the spots, because a pose on a street is looked up by the
 * street's name. The walls on areas to be kept clear are built from the finished poses, so
 * `LaySpots` has to come before `ObstaclesOnSpots`.
 */
#include "CityGenerator/Plan/SpotLaying.h"

#include "CityGenerator/Roads/GroundSampling.h"
#include "Engine/Base/Format.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
// Metres. No route fits between two walls.
constexpr float WallSpacing = 1.5f;
// The walls reach this far above the spot and as far below it, so 6 m in all.
constexpr float WallHeight = 3;

std::optional<CityPose> PoseOnStreet(const SpotPlan& spot, std::span<const LaidRoad> roads, const CitySpots& spots)
{
    const auto laid = std::ranges::find_if(roads, [&](const LaidRoad& road) { return road.Plan->Name == spot.Street; });
    if (laid == roads.end())
        return std::nullopt;
    // A spot without a distance goes to the middle of its street, at 40 m on one of 80 m.
    const float halfway = FindTotalDistOfPoints(laid->Road->SnipPoints()) / 2;
    std::optional<CityPose> pose = spots.OnStreet(spot.Street, spot.Along.value_or(halfway));
    if (!pose)
        return std::nullopt;

    // Turning round makes the pose's right point to the street's left edge, so the shift below
    // serves both sides. On a road 11 m wide, an `Out` of 2 puts the spot 7.5 m from the centre
    // line.
    if (spot.Side == StreetSide::Left)
        pose->Heading += 180;
    const float toEdge = spot.Side == StreetSide::Middle ? 0 : laid->Road->Width() / 2;
    pose->Position += pose->Rotation() * Vector3::Right * (toEdge + spot.Out);
    // The spot's own heading is added after the shift, so it turns the spot without moving it. A
    // street heading of 200 on the left side with 30 of its own makes 410, which becomes 50.
    pose->Heading = Math::Repeat(pose->Heading + spot.Heading, 360);
    return pose;
}
}

void LaySpots(const CityPlan& plan, std::span<const LaidRoad> roads, CitySpots& spots, std::vector<PlanFault>& faults)
{
    for (const auto& [entry, road] : roads)
        if (!entry->Name.empty())
            spots.Streets.Add(entry->Name, GetOptimizedPoints(road->SnipPoints()));

    // A road that is left out would be a fault of every spot on it.
    const bool isWhole = faults.empty();
    // `isWhole` is settled before this loop, so a fault of one spot does not silence that of the
    // next. If earlier steps left faults, a spot whose street is not found is dropped without a
    // word.
    for (const auto& [name, spot] : plan.Spots)
    {
        const std::optional<CityPose> pose =
            spot.Street.empty() ? CityPose{Vector3::FromXZ(spot.At), spot.Heading} : PoseOnStreet(spot, roads, spots);
        if (!pose && isWhole)
            faults.push_back({spot.Line, Format("there is no street \"{0}\" of {1} m or more", spot.Street,
                                                std::abs(spot.Along.value_or(0)))});
        else if (pose && plan.Ground && !TerrainHeightAt(pose->Position))
            faults.push_back({spot.Line, Format("the spot {0} is outside the ground", name)});
        else if (pose)
            spots.Spots.Add(name, *pose);
    }
}

Points ObstaclesOnSpots(const CityPlan& plan, const CitySpots& spots)
{
    Points corners;
    for (const auto& [name, spot] : plan.Spots)
    {
        if (!spot.KeptClear)
            continue;
        // The spot must have been entered by `LaySpots`, which leaves out those with a fault.
        const CityPose& pose = spots.Spots.At(name);
        const Rect& area = *spot.KeptClear;
        // Rounding up keeps the walls at most `WallSpacing` apart, with one on each end of the
        // area: a depth of 4 m gives 3 gaps of 1.33 m and 4 walls.
        const int gaps = Math::CeilToInt(area.Size().Y / WallSpacing);
        for (int wall = 0; wall <= gaps; ++wall)
        {
            const float ahead = area.Min().Y + area.Size().Y * static_cast<float>(wall) / static_cast<float>(gaps);
            const Vector3 left = pose.Position + pose.Rotation() * Vector3{area.Min().X, 0, ahead};
            const Vector3 right = pose.Position + pose.Rotation() * Vector3{area.Max().X, 0, ahead};
            const Vector3 up = Vector3::Up * WallHeight;
            corners.insert(corners.end(), {left - up, left + up, right + up, left - up, right + up, right - up});
        }
    }
    return corners;
}
}
