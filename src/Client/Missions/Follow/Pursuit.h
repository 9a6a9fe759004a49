#pragma once

// What the pursuits of the city and of a campaign share, besides their rules.

#include "Client/Missions/Follow/FollowMission.h"

namespace Game
{
class CurrentFollowMissionUi;
class IServerPlayer;
struct MissionFailureWindowParams;
struct MissionOffer;
struct MissionRewardLine;
}

namespace Game::Pursuit
{
/// The name of its side task in reports.
inline constexpr const char* AnalyticsTaskName = "bonus_timer";

/// While subscribed, it judges the mission in every frame and shows the display. Delivers once, when it is over.
Observable<> Run(std::shared_ptr<ActiveFollowMission> mission, Ref<IServerPlayer> player,
                 Ref<CurrentFollowMissionUi> ui);

/// The most that keeping the distance can earn in a campaign's pursuit, whose time is whole seconds: only full periods
/// count.
int CampaignBonusLimit(const WebContent::FollowMissonsSettings& settings, int seconds);

MissionOffer OfferOf(const FollowMission& mission, int bonusLimit, const std::string& moneyCode);
std::vector<MissionRewardLine> LinesOf(const ActiveFollowMission& mission, const std::string& moneyCode);
MissionFailureWindowParams FailureOf(FollowMissionFailureReason reason);
}
