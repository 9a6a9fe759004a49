#pragma once

#include "Client/Rewards/RewardModel.h"

#include <vector>

namespace Game
{
class Content;
class EventModel;
}

/// What the game data offers for an event as a whole, to be shown; not what one player wins. Settings that are missing
/// list nothing.
namespace Game::EventRewardUtils
{
using Rewards = std::vector<RewardModelBase>;

/// The likes of all places together.
Rewards GetMasteryEventRewards(const Content& content, const RewardModelFactory& models, int settingsId);
/// The rewards of a race on the track or in the city. A colour is shown on the bike `bikeId`.
Rewards GetRaceEventRewards(const Content& content, const RewardModelFactory& models, int raceId, int bikeId);
Rewards GetDeliveryEventRewards(const Content& content, const RewardModelFactory& models, int settingsId);
/// The rewards by the event's kind; a tournament lists none.
Rewards GetEventRewards(const Content& content, const RewardModelFactory& models, const EventModel& event, int bikeId);
}
