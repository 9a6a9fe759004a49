#pragma once

// Linked accounts, notifications and the trackers that feed analytics.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
/// Fires when what the player has gathered shall be stored: the world ends, or the game is minimised or closed.
Observable<> Leaving(const WorldServices& world);

void InitSocialSystem(WorldServices& world);
void InitLocalNotifications(WorldServices& world);
void InitExitTracker(WorldServices& world);
void InitBikeMissionAnalyticsTracker(WorldServices& world);
void InitMoneyAnalytics(WorldServices& world);
}
