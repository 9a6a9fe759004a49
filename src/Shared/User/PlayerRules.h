#pragma once

#include "Shared/User/RewardMoney.h"
#include "Shared/User/Sections/Garage.h"
#include "Shared/User/Sections/Goals.h"
#include "Shared/User/Sections/Missions.h"
#include "Shared/User/Sections/Money.h"
#include "WebContent/Content.h"

#include <functional>

/// The rules on which client and server must agree. They read only the game data, so any thread may ask.
namespace Game::PlayerRules
{
/// The level at which upgrade slots and nitro begin.
constexpr int FirstLevel = 1;
constexpr std::string_view NitroSlotCode = "nitro";
constexpr std::string_view MaleGender = "male";
constexpr std::string_view FemaleGender = "female";
constexpr std::string_view BuyBikeGoalKind = "buyBike";
/// From the end of one cycle of timed events to the start of the next.
constexpr int SecondsBetweenEventCycles = 2;

/// Rounds up, but takes a value within a millionth of a whole number for that number: 100 * (1 - 2/5.0f) is 60.
int RoundUp(double value);

// Money

bool CanModify(const Content& content, std::string_view moneyCode, int balance, int64_t change);
/// Amounts of the same currency count together.
bool CanSpend(const Content& content, const Price& price, const std::function<int(std::string_view)>& balanceOf);
/// Null if there is no such rate.
const WebContent::MoneyExchanges* FindExchange(const Content& content, std::string_view targetCode,
                                               std::string_view sourceCode);
/// The cooldown is over, and the day's limit not reached.
bool IsAdvertAllowed(const Content& content, const VideoAdsDiff& counts, int64_t now);
/// What an advert adds to a reward.
int AdvertBonus(const Content& content, int baseAmount);

// Bikes

/// Null if the bike's slot has no such level.
const WebContent::BikeSlotLevels* FindSlotLevel(const Content& content, int bikeId, std::string_view slotCode,
                                                int level);
Price SlotLevelPrice(const WebContent::BikeSlotLevels& level);
/// Only a bike with nitro has the nitro slot.
bool HasSlot(const WebContent::Bikes& bike, std::string_view slotCode);
const WebContent::NitroProgressionSettings* FindNitroLevel(const Content& content, int bikeId, int level);
/// What a nitro level adds to its bike's base values; null at the first level, and for a level that does not exist.
const WebContent::NitroProgressionSettings* NitroBonus(const Content& content, int bikeId, int level);
int NitroCapacity(const Content& content, int bikeId, int level);
/// What every player owns and every bike wears from the start.
NitroCustomizationDTO::Used DefaultNitroLooks(const Content& content);
/// A bike has three, counted from 1.
bool IsPaintSlot(int slot);
/// None if the colour is not for sale for this bike; its default colour never is.
std::optional<Price> ColorPrice(const Content& content, int bikeId, int colorId);
/// Where a colour goes that was won: to the first bike that wears it, maybe as a record of its own with the same
/// technical name. Null if no bike does.
const WebContent::BikeColorsAvailable* FindWonColor(const Content& content, int colorId);

// Daily tasks

/// Null if the task or its difficulty is unknown.
const WebContent::DailySettings::SettingsStruct* DailyTaskSettings(const Content& content, int taskId);
RewardMoney SkipPrice(const Content& content, const TaskProgressDTO& task);
/// Leaves the price aside.
bool IsSkippable(const Content& content, const TaskProgressDTO& task);
/// In the order in which their rewards are taken.
std::vector<const WebContent::DailySettings::ProgressStruct*> DailyTiers(const Content& content);

// Districts, checks and missions

/// A whole number from 0 to 100.
int DistrictPercent(const WebContent::Districts& district, std::span<const DistrictsDiff::Goal> progress);
bool IsStuntButton(int button);
/// The stunt exists and is not hidden.
bool IsValidStunt(const Content& content, std::string_view stuntCode);
/// In the order in which they are performed.
std::vector<const WebContent::StuntCheckSequences*> StuntSequences(const Content& content, std::string_view checkCode);
/// Null if the check has no such area.
const WebContent::JumpCheckAreas* FindJumpArea(const Content& content, std::string_view checkCode, int order);
int64_t StuntMissionExpiry(const Content& content, int64_t generationTime);
bool IsFastTrackBike(const Content& content, std::string_view missionCode, int bikeId);

/// The server time after which another bike delivery may be offered.
int64_t BikeDeliveryRegenerationTime(const BikeDeliveryMissionsDiff& offer, int64_t now);
/// The bike deliveries whose bike the player could still want; none if they are for too few bikes.
std::vector<const WebContent::BikeDeliveryMissions*> OfferableBikeDeliveries(const Content& content,
                                                                             const std::function<bool(int)>& ownsBike);

/// Matches whole codes: "m1" is not found in "m10".
bool IsCampaignMissionCompleted(const CampaignDiff& campaign, int chainId, std::string_view missionCode);
}
