#pragma once

#include "Engine/Base/Json.h"
#include "Engine/Base/OrderedMap.h"
#include "Runtime/Game.h"

namespace Game
{
using AnalyticParameters = OrderedMap<std::string, Json>;

/// Both in order; a key of `later` replaces the same one of `earlier` where that stands.
AnalyticParameters operator|(AnalyticParameters earlier, const AnalyticParameters& later);

struct AnalyticEvent
{
    /// Every text among the values is brought into the form of `AnalyticsHelper::ConvertToAnalyticsFormats`.
    AnalyticEvent(std::string id, AnalyticParameters data);

    /// The event as a coloured text for developers.
    std::string ToString() const;

    std::string ID;
    AnalyticParameters Data;
};
}
