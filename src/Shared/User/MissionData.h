#pragma once

// The missions that the client generates and the server keeps a copy of.

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"
#include "Shared/Missions/MissionPlaces.h"
#include "Shared/User/Sections/Missions.h"

namespace Game
{
struct DeliveryMissionPointData
{
    Vector3 Position;
    /// "Start" or "Finish".
    std::string StartPointType;

    bool operator==(const DeliveryMissionPointData&) const = default;
};

struct DeliveryMissionGeneratedData
{
    /// An empty id gives the empty value. Throws `std::invalid_argument` for a point that cannot be read.
    static DeliveryMissionGeneratedData FromDiff(const DeliveryMissionsDiff::Mission& mission);
    static DeliveryMissionsDiff::Mission ToDiff(const DeliveryMissionGeneratedData& data);
    /// The text of a point is "x|y|z|type".
    static DeliveryMissionPointData ParseStartPoint(std::string_view text);
    static std::string SerializeStartPoint(const DeliveryMissionPointData& point);

    bool operator==(const DeliveryMissionGeneratedData&) const = default;

    /// Empty when there is no delivery.
    std::string Id;
    /// Unix seconds.
    int64_t StartMissionTime = 0;
    /// Seconds that the mission stays valid.
    double LifeTime = 0;
    std::string PackageType;
    int MechanismId = 0;
    int MechanismProgress = 0;
    DeliveryMissionPointData StartPoint;
    /// Those not yet delivered to.
    std::vector<DeliveryMissionPointData> EndPointsData;
    std::string Flags;
    std::string Title;
    int RateTimeIndex = 0;
    /// Seconds allowed.
    double RequiredTime = 0;
    int Reward = 0;
    float RewardRate = 0;
    /// 0..100
    float CargoHealth = 0;
};

enum class FollowMissionTargetType
{
    Car,
    Pedestrian,
    Bike,
};
DESCRIBE_ENUM(FollowMissionTargetType, Car, Pedestrian, Bike)

struct FollowMissionGeneratedData
{
    /// Throws `std::invalid_argument` for a point or a target kind that cannot be read.
    static FollowMissionGeneratedData FromDiff(const FollowMissionsDiff::Mission& mission);
    static FollowMissionsDiff::Mission ToDiff(const FollowMissionGeneratedData& data);

    bool operator==(const FollowMissionGeneratedData&) const = default;

    std::string Id;
    FollowMissionPointData StartPoint;
    /// Seconds that the player must keep following.
    float Duration = 0;
    int BaseReward = 0;
    /// Metres; any closer, and the target notices the player.
    float DetectionDistance = 0;
    /// Metres; any farther, and the player loses the target.
    float FollowDistance = 0;
    bool IsCarefulTarget = false;
    FollowMissionTargetType TargetType = FollowMissionTargetType::Car;
    /// The game clock at generation.
    float GenerationTime = 0;
};
}
