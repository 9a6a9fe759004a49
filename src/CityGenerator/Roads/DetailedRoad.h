#pragma once

#include "CityGenerator/Geometry/Surfaces.h"
#include "CityGenerator/Roads/ParkingGenerator.h"

namespace Game::CityGenerator
{
enum class LaneType
{
    OneLane, ///< one way, from the road's start to its end
    TwoLane,
    FourLane,
    SixLane,
};
DESCRIBE_ENUM(LaneType, OneLane, TwoLane, FourLane, SixLane)

/// A road cut across. Metres.
struct RoadSection
{
    RECORD(RoadSection)

    int LaneCount() const { return std::max(1, 2 * static_cast<int>(Lanes)); }
    float CenterWidth() const { return Lanes == LaneType::OneLane ? 0 : CenterSpacing; }
    float Width() const;

    LaneType Lanes = LaneType::TwoLane;
    float LaneWidth = 3.6576f;
    /// Metres between the two directions.
    float CenterSpacing = 0;
    float LeftShoulderWidth = 1.8288f;
    float RightShoulderWidth = 1.8288f;

    bool CreateMarkings = true;
    /// How far the markings lie above the surface.
    float OffsetYMarkings = 0.08f;
    /// None for the generator's own.
    Ref<Material> RoadMaterial;
    /// None for the road's.
    Ref<Material> DividerLaneMaterial;
    Ref<Material> ShoulderMaterial;
};

/// One piece of road to be built.
struct RoadCourse
{
    PointSpan Center;
    EndDirections Ends;
    /// Metres without markings, where crosswalks lie.
    float UnmarkedAtStart = 0;
    float UnmarkedAtEnd = 0;
    /// A lane that grows out of the side, to its full width at the end.
    bool LeftOffRamp = false;
    bool RightOffRamp = false;
    ParkingSettings Parking;
    /// The edge on the side of the parking bay, which is led round it. Without one there is no bay.
    Points* ParkingEdge = nullptr;
};

namespace ZeltUtils
{
/// Makes `road` the surface of lanes, shoulders and parking bay, and adds markings, divider, merger lanes and shoulders
/// of another material as its children. All parts keep the heights of the centre line. Gives the road's width.
float GenerateDetailedRoad(SceneObject& road, const RoadSection& section, const RoadCourse& course);
}
}
