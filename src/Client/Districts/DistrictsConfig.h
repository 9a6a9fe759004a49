#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Vector3.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
struct DistrictData
{
    RECORD(DistrictData)

    /// The outline in the world; heights play no part.
    std::vector<Vector3> Points;
};

/// Where the districts of a world lie. Where two overlap, the earlier one counts.
class DistrictsConfig final : public Asset
{
    OBJECT_TYPE(DistrictsConfig)

    /// Empty outside all districts.
    std::string GetTechTitleDistrictByPoint(Vector3 point) const;
    bool IsPointInDistrict(const std::string& districtTechName, Vector3 point) const;

    /// Keyed by their technical titles in the game data.
    OrderedMap<std::string, DistrictData> Districts;
};
}
