#pragma once

#include "Client/Garages/Garage.h"

namespace Game
{
class DistrictsConfig;
class User;

/// The phrase key of the district that the garage lies in; empty outside all districts.
std::string DistrictPhraseOf(IGarage& garage, Ref<DistrictsConfig> districts, const User& user);
}
