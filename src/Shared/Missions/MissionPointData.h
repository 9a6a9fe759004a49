#pragma once

#include "Engine/Base/EnumDesc.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

namespace Game
{
enum class MissionPointType
{
    Start,
    Finish,
};
DESCRIBE_ENUM(MissionPointType, Start, Finish)

enum class MapMissionPointMarkStates
{
    NotDelivered,
    Delivered,
};

/// Where a delivery begins, or one of the places where it ends.
struct MissionPointData
{
    bool IsDelivered() const { return State == MapMissionPointMarkStates::Delivered; }
    void SetDelivered() { State = MapMissionPointMarkStates::Delivered; }

    /// Exactly the same place in the same role, delivered or not.
    bool operator==(const MissionPointData& other) const
    {
        return Type == other.Type && Point.X == other.Point.X && Point.Y == other.Point.Y && Point.Z == other.Point.Z;
    }

    MissionPointType Type = MissionPointType::Start;
    Vector3 Point;
    MapMissionPointMarkStates State = MapMissionPointMarkStates::NotDelivered;
};

/// What makes a delivery harder, as a set of flags.
enum class MissionFlags
{
    None = 0,
    Time = 1,
    Fragile = 2,
    FragileHard = 4,
};
DESCRIBE_ENUM(MissionFlags, None, Time, Fragile, FragileHard)

constexpr MissionFlags operator|(MissionFlags a, MissionFlags b)
{
    return static_cast<MissionFlags>(static_cast<int>(a) | static_cast<int>(b));
}
}
