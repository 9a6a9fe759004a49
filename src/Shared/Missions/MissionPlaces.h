#pragma once

// What the generators of missions know of a city.

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"
#include "Shared/DeliveryMissionPackageTypes.h"

#include <string>
#include <vector>

namespace Game
{
struct DeliveryMissionBuildingData
{
    /// The names of the start package types: "Food, Box".
    std::string Name;
    std::vector<Vector3> StartPoints;
    std::vector<Vector3> EndPoints;
    DeliveryMissionPackageTypes StartPackageTypes = DeliveryMissionPackageTypes::Unknown;
    DeliveryMissionPackageTypes EndPackageTypes = DeliveryMissionPackageTypes::Unknown;
    int AllowedAmount = 1;
};

struct FollowMissionPointData
{
    bool operator==(const FollowMissionPointData&) const = default;

    Vector3 Position;
    float Radius = 0;
};
}
