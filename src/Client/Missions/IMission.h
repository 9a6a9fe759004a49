#pragma once

#include "Client/Missions/MissionType.h"
#include "Shared/User/IMapActivity.h"
#include "Shared/User/IMissionAnalytics.h"

namespace Game
{
class IGpsArrowTarget
{
public:
    virtual ~IGpsArrowTarget() = default;

    /// Read in every frame, so it may move.
    virtual Vector3 GpsArrowTargetPosition() const = 0;
    /// Whether the player has to keep an eye on it. No sign covers it then while he sees it.
    virtual bool IsWatched() const { return false; }
};

/// One mission, as the map, the display and analytics see it. Its system disposes it, and whoever still shares it can
/// read it afterwards. A system may hand out another object at every read, so compare missions by `ID()`.
class IMission : public IMapActivity, public IGpsArrowTarget, public IMissionAnalytics
{
public:
    virtual MissionType Type() const = 0;
    virtual void Dispose() = 0;
};

/// The result of a delivery or a pursuit that was won. Each kind has its own texts for the other ends.
inline constexpr std::string_view MissionWon = "win";
}
