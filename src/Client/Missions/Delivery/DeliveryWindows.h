#pragma once

// What the windows of missions say about a delivery. A campaign adds its own to each.

#include "Client/Missions/Offer/MissionOffer.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/MissionRewardLine.h"

namespace Game
{
class CargoTemplate;
class Content;
class DeliveryMission;
enum class MissionFailureReasons;
struct DeliveryReward;
}

namespace Game::DeliveryWindows
{
MissionName NameOf(const DeliveryMission& mission);
MissionOffer OfferOf(const DeliveryMission& mission, const CargoTemplate& cargo, const Content& content);
MissionFailureWindowParams FailureOf(const DeliveryMission& mission, MissionFailureReasons reason);
/// A time bonus of 0 has no line.
std::vector<MissionRewardLine> LinesOf(const DeliveryReward& reward, bool hasSideTaskLine,
                                       const std::string& moneyCode);
}
