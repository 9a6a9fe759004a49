#pragma once

#include "Engine/Base/Ref.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
class DistrictsConfig;
class User;

/// The phrase key of the district that the place lies in; empty outside all districts.
std::string DistrictPhraseAt(Vector3 place, Ref<DistrictsConfig> districts, const User& user);
}
