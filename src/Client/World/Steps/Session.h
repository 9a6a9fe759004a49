#pragma once

// Linked accounts, notifications and the trackers that feed analytics.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void InitSocialSystem(WorldServices& world);
void InitLocalNotifications(WorldServices& world);
void InitExitTracker(WorldServices& world);
void InitBikeMissionAnalyticsTracker(WorldServices& world);
void InitMoneyAnalytics(WorldServices& world);
}
