#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace Game
{
class IMissionAnalytics;

/// The local player.
struct AnalyticsPlayer
{
    Vector3 Position;
    /// The id of the bike that is ridden, which may be a lent one; none without a bike.
    std::optional<int> BikeId;
};

/// The current mission.
struct AnalyticsStage
{
    /// Null while there is none.
    std::shared_ptr<const IMissionAnalytics> Mission;
    /// Where the map shows it.
    Vector3 Position;
    /// Its side task; empty for none.
    std::string Task;
    int TaskProgress = 0;
    /// A figure of its own kind, such as the cargo's health.
    int Progress = 0;
};

/// What events say about the world. Each area fills in its question when it is built; one that nobody answers reads as
/// "there is none".
struct AnalyticsWorld
{
    std::function<AnalyticsPlayer()> Player = [] { return AnalyticsPlayer(); };
    std::function<AnalyticsStage()> Stage = [] { return AnalyticsStage(); };
    /// The mission that keeps the player from starting another. Unlike the stage, it may be an event's.
    std::function<std::shared_ptr<const IMissionAnalytics>()> ActiveMission = [] { return nullptr; };
    /// The code of the district that the player is in.
    std::function<std::string()> DistrictCode = [] { return std::string(); };
    /// The type of the topmost modal window, by its name.
    std::function<std::string()> TopModalWindow = [] { return std::string(); };
};

/// What `TopModalWindow` says of the window with the big map.
constexpr std::string_view MapWindowName = "MapWindow";
}
