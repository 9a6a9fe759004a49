#pragma once

#include "CityGenerator/Geometry/Strips.h"

namespace Game::CityGenerator
{
enum class ParkingType
{
    None,
    LeftSided,
    RightSided,
};
DESCRIBE_ENUM(ParkingType, None, LeftSided, RightSided)

/// A bay beside a road, from the road's start on. Metres.
struct ParkingSettings
{
    RECORD(ParkingSettings)

    ParkingType Type = ParkingType::None;
    float Width = 0;
    float DesiredLength = 0;
};

namespace ParkingGenerator
{
/// The first point of the edge that is the bay's length or more from its start; 0 if the edge is shorter.
size_t FindVertexEnd(const ParkingSettings& settings, PointSpan edge);

/// Leads a road's edge line round the bay and gives the bay's surface. A bay without a size, or longer than the edge,
/// is logged as an error and changes nothing.
std::optional<MeshData> CreateParking(const ParkingSettings& settings, Points& edge);
}
}
