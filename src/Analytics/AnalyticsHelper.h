#pragma once

#include "Analytics/AnalyticEvent.h"
#include "Analytics/AnalyticsWorld.h"

namespace Game
{
class Content;
class User;
}

/// The groups of parameters that several events share.
namespace Game::AnalyticsHelper
{
/// Trimmed and in lower case, with "_" for each blank and slash.
std::string ConvertToAnalyticsFormats(std::string_view text);

/// A figure that may not have been measured; no parameter if it was not.
AnalyticParameters CreateMeasuredParam(std::string_view key, std::optional<float> value);

/// Both balances, the server and whether the player has ever paid.
AnalyticParameters CreateCommonParams(const User& user, const Content& content);
/// "moto_name": the bike's title.
AnalyticParameters CreateMotoNameParam(const Content& content, int bikeId);
/// "x" and "y", as on the map.
AnalyticParameters CreateWorldPositionParams(const AnalyticsPlayer& player);
/// "slots": a line for each upgraded slot of any bike, with the level that this bike has in it.
AnalyticParameters CreateSlotsParam(int bikeId, const User& user);
/// "trick_01" to "trick_03": the titles of the equipped stunts.
AnalyticParameters CreateStuntParams(const User& user, const Content& content);

/// The place, kind and mode of the current mission.
AnalyticParameters CreateStageParams(const AnalyticsStage& stage);
/// The time limit, difficulty and side task of the current mission.
AnalyticParameters CreateAdditionalMissionParams(const AnalyticsStage& stage);

// The mission may be null.

/// "level_name": the campaign or the race of a mission.
AnalyticParameters CreateLevelNameParam(const IMissionAnalytics* mission);
/// "stage_number" and "level_name": which mission of which campaign it is.
AnalyticParameters CreateCampaignParams(const IMissionAnalytics* mission);
/// The place, kind and mode of the mission that money was earned or spent in.
AnalyticParameters CreateMoneySourceParams(const IMissionAnalytics* mission);
}
