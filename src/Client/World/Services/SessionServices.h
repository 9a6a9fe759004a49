#pragma once

#include "Analytics/AnalyticsWorld.h"
#include "Client/AuthSystem/AuthSystem.h"
#include "Client/Notifications/NotificationSystem.h"
#include "Client/Trackers/MoneyAnalytics.h"
#include "Runtime/Made.h"

namespace Game
{
/// What ties a world to the services of the device.
struct SessionServices
{
    Made<AuthServerController> AuthServer;
    Made<Game::AuthSystem> AuthSystem;
    Made<Game::NotificationSystem> NotificationSystem;
    /// The step that builds an area fills in what reports say of it.
    Game::AnalyticsWorld AnalyticsWorld;
    Made<Game::MoneyAnalytics> MoneyAnalytics;
};
}
