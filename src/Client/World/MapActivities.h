#pragma once

#include "Client/UI/MapWindow/MapWindow.h"

namespace Game
{
struct WorldServices;

/// What the map's window lists: all that can be begun now.
std::vector<MapActivityEntry> MapActivities(const WorldServices& world);
Observable<> MapActivitiesChanged(const WorldServices& world);

/// What it tells of the mission that is running; none between two, and for an event.
std::optional<MissionPanelParams> RunningMissionPanel(const WorldServices& world);
/// The event that the player takes part in; null between two, and for one that lets missions run.
std::shared_ptr<const EventModel> RunningEvent(const WorldServices& world);
}
