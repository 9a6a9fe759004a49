#pragma once

#include "Engine/Base/Vector3.h"

#include <string>

namespace Game
{
/// How a mission describes itself in reports. An empty text means that it has no such value.
class IMissionAnalytics
{
public:
    virtual ~IMissionAnalytics() = default;

    /// Usually `AnalyticConsts::ToAnalyticsCoords` of its start.
    virtual std::string AnalyticsStageCoords() const = 0;
    /// Such as "delivery".
    virtual std::string AnalyticsStageType() const = 0;
    virtual std::string AnalyticsStageMode() const = 0;
    virtual std::string AnalyticsMode() const = 0;
    virtual std::string AnalyticsDifficulty() const = 0;
    /// Whole seconds that it allows.
    virtual int AnalyticsBaseTime() const = 0;
    /// Whole seconds since it began.
    virtual int AnalyticsActiveTime() const = 0;

    /// A campaign's delivery, pursuit or stunt mission gives its `Order`.
    virtual int AnalyticsStageNumber() const { return 0; }
    /// Those of a campaign give its `TitleKey`, a race in the city "race_" and its id.
    virtual std::string AnalyticsLevelName() const { return {}; }
};

namespace AnalyticConsts
{
/// The place on the map in whole metres: "13_-40".
std::string ToAnalyticsCoords(Engine::Vector3 position);
}
}
