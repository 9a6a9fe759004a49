#include "Client/Districts/DistrictTexts.h"

#include "Client/Districts/DistrictsConfig.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/User.h"
#include "WebContent/Records/DistrictRecords.h"

namespace Game
{
std::string DistrictPhraseAt(Vector3 place, Ref<DistrictsConfig> districts, const User& user)
{
    const std::string techTitle = districts ? districts->GetTechTitleDistrictByPoint(place) : "";
    if (techTitle.empty())
        return {};
    const WebContent::Districts* district = user.DistrictGoals().GetCurrentDistrictByTechTitle(techTitle);
    return district ? std::string(district->TitlePhrase) : "";
}
}
