#pragma once

#include "Client/AuthSystem/AuthClient.h"
#include "Runtime/Game.h"

namespace Game::RegionChoice
{
using Region = RealtimeConfigResponse::Region;
using Regions = OrderedMap<std::string, Region>;

/// Pings all regions at once and gives the `Fastest`.
Task<std::optional<Region>> GetBestRegion(Regions regions);
/// The first of equals, so the first of all if none answered. None without regions.
std::optional<Region> Fastest(const Regions& regions, const AuthClient::PingMap& pings);
}
