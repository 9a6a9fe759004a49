#pragma once

#include "Analytics/AnalyticsWorld.h"
#include "Client/AuthSystem/AuthSystem.h"
#include "Client/Notifications/NotificationSystem.h"
#include "Client/Trackers/MoneyAnalytics.h"

namespace Game
{
/// What ties a world to the services of the device.
struct SessionServices
{
    std::optional<AuthServerController> AuthServer;
    std::optional<Game::AuthSystem> AuthSystem;
    std::optional<Game::NotificationSystem> NotificationSystem;
    /// The step that builds an area fills in what reports say of it.
    Game::AnalyticsWorld AnalyticsWorld;
    std::optional<Game::MoneyAnalytics> MoneyAnalytics;
};
}
