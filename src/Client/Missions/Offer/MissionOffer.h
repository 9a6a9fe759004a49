#pragma once

#include "Client/Missions/MissionType.h"
#include "Client/Missions/Widgets/MissionWidgetParams.h"
#include "Client/Missions/Windows/MissionName.h"
#include "Client/UI/Map/SimpleMapMarker.h"

namespace Game
{
/// All that a player is told of a mission before taking it. The mission's system makes it; `AcceptMissionWindow` only
/// draws it.
struct MissionOffer
{
    MissionType Type = MissionType::Delivery;
    MissionName Name;
    /// A phrase key.
    std::string DescriptionCode;

    std::optional<RewardMoney> BaseReward;
    /// Paid for the first time only. One of 0 is not shown.
    std::optional<RewardMoney> BonusReward;
    /// Seconds for which the offer still stands; none if the player need not know.
    std::optional<int> LifeSeconds;
    /// In the order in which they are shown.
    std::vector<MissionWindowWidget> Widgets;

    Vector3 MapCenter;
    /// The map comes as close as shows them all. The last lies uppermost.
    std::vector<SimpleMapMarker> Markers;
};
}
