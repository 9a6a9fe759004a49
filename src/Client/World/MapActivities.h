#pragma once

#include "Client/UI/MapWindow/MapWindow.h"

namespace Game
{
struct WorldServices;

/// What the map's window lists: all that can be begun now.
std::vector<MapActivityEntry> MapActivities(const WorldServices& world);
Observable<> MapActivitiesChanged(const WorldServices& world);

/// What it tells of the mission that is running; none between two, and for events that let others run.
std::optional<MissionPanelParams> RunningMissionPanel(const WorldServices& world);
}
