#pragma once

#include "Client/World/AssetPreloader.h"

namespace Game
{
/// Where things are, and what is loaded for them.
struct CityServices
{
    AssetPreloader Preloader;
};
}
