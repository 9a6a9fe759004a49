#pragma once

#include "Client/UI/Map/MapMarkSource.h"

namespace Game
{
struct WorldServices;

/// All that the maps of a world mark. The rows read its systems, which must all be there.
std::vector<MapMarkSource> MapMarkSources(const WorldServices& world);
/// The sources of the marks that missions bring.
std::vector<MapMarkSource> MissionMarkSources(const WorldServices& world);
}
