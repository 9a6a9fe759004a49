#include "Client/Districts/DistrictsConfig.h"

#include "Client/Zones/ZeltGeometryUtils.h"

namespace Game
{
DESCRIBE(DistrictData, FIELD(Points));
DESCRIBE_TYPE(DistrictsConfig, Asset, FIELD(Districts));

std::string DistrictsConfig::GetTechTitleDistrictByPoint(Vector3 point) const
{
    for (const auto& [title, district] : Districts)
        if (ZeltGeometryUtils::ContainsPointByHorizontal(district.Points, point))
            return title;
    return {};
}

bool DistrictsConfig::IsPointInDistrict(const std::string& districtTechName, Vector3 point) const
{
    const DistrictData* district = Districts.Find(districtTechName);
    return district && ZeltGeometryUtils::ContainsPointByHorizontal(district->Points, point);
}
}
