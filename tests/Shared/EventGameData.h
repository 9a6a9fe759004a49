#pragma once

#include <string_view>

namespace Testing
{
/// A cycle of 5,000 s with one row of each kind, numbered as `EventKind::All`, and a second tournament.
constexpr std::string_view EventGameData = R"({
  "eventSettings": {"SecondsToRestartCycleFromLastEvent": 1000, "DelaySecondsToStart": 60},
  "eventEntries": [
    {"Id": 1, "EventTypeCode": "tournament", "Tournament": 1, "Enabled": true, "StartTimeSeconds": 3600,
     "SecondsToNotifyBoard": 1800, "SecondsToNotifyHUD": 300},
    {"Id": 2, "EventTypeCode": "mastery", "Mastery": 1, "Enabled": true, "StartTimeSeconds": 3800,
     "SecondsToNotifyBoard": 1800, "SecondsToNotifyHUD": 300},
    {"Id": 3, "EventTypeCode": "delivery", "Delivery": 1, "Enabled": true, "StartTimeSeconds": 100, "SecondsToNotifyHUD": 60},
    {"Id": 4, "EventTypeCode": "raceCity", "Race": 1, "Enabled": true, "StartTimeSeconds": 300, "SecondsToNotifyHUD": 60},
    {"Id": 5, "EventTypeCode": "raceTrack", "Race": 1, "Enabled": true, "StartTimeSeconds": 600},
    {"Id": 6, "EventTypeCode": "tournament", "Tournament": 2, "Enabled": true, "StartTimeSeconds": 4000,
     "SecondsToNotifyBoard": 1800, "SecondsToNotifyHUD": 400, "MinPlayers": 2},
    {"Id": 7, "EventTypeCode": "mastery", "Mastery": 1, "StartTimeSeconds": 3600}],
  "settingsTournamentEvent": [
    {"Id": 1, "TournamentMechanic": "distanceTime", "Duration": 600, "RewardMoneyCode": "soft", "MinScorePermit": 100,
     "RewardValues": [{"Place": 1, "Reward": 500}, {"Place": 2, "Reward": 300}, {"Place": 3, "Reward": 100}]},
    {"Id": 2, "TournamentMechanic": "distanceSpeed", "Duration": 600, "RewardMoneyCode": "soft"}],
  "settingsMasteryEvent": [{"Id": 1, "Duration": 100, "StuntSecondCategoryBonusChanse": 100,
    "BikeTypes": [{"BikeType": "cross", "Chance": 1}, {"BikeType": "sport"}],
    "StuntCategories": [{"Category": "hands", "Chance": 1}, {"Category": "legs", "Chance": 1}]}],
  "settingsDeliveryEvent": [{"Id": 1, "Duration": 100, "BaseRewardScore": 100, "CoopBonus": [{"Amount": 200, "Rate": 1.5}],
    "PlayerNumberBonus": [{"N": 2, "Bonus": 10}], "BaseRewardResolve": [{"MoneyCode": "soft", "MoneyAmount": 600}]}],
  "races": [{"Id": 1, "AreaPreset": "yard_race", "Laps": 1, "PreparingTime": 20, "DurationTime": 200, "MaxPlayers": 8, "RaceRewardResolve": [
    {"Place": 1, "RewardType": "money", "MoneyCode": "soft", "MoneyAmount": 800},
    {"Place": 1, "RewardType": "custom", "CustomType": "nitro", "CustomNitro": 9},
    {"Place": 2, "RewardType": "money", "MoneyCode": "soft", "MoneyAmount": 400}]}]
})";
}
