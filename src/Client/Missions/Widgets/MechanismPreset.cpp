/*
 * Finds the picture and phrase of a side task by its type.
 */
#include "Client/Missions/Widgets/MechanismPreset.h"

#include "Engine/Canvas/Sprite.h"

namespace Game
{
DESCRIBE(MechanismPreset::MechanismData, FIELD(MechanismType), FIELD(MechanismIcon), FIELD(MechanismHint));
DESCRIBE_TYPE(MechanismPreset, Asset, FIELD(_mechanismDatas));

// Takes the first of equal types. The result points into the list, so it holds only while the list
// is unchanged.
const MechanismPreset::MechanismData* MechanismPreset::GetMechanismData(std::string_view mechanismType) const
{
    const auto found = std::ranges::find(_mechanismDatas, mechanismType, &MechanismData::MechanismType);
    return found == _mechanismDatas.end() ? nullptr : &*found;
}
}
