#pragma once

#include <string_view>

namespace Testing
{
/// Round numbers for the tests of the player's state, so that the shipped game data can be balanced freely.
constexpr std::string_view SmallGameData = R"({
  "money": [
    {"Code": "soft", "Exchanges": [{"SourceMoneyCode": "hard", "SourceAmount": 10, "TargetAmount": 100}]},
    {"Code": "hard"}, {"Code": "like"}, {"Code": "credit", "CanBeNegative": true}],
  "bikes": [
    {"Id": 1, "Order": 1, "Type": "street", "DefaultColorId": 1, "BikeAvailableColors": [{"CustomColorId": 1}, {"CustomColorId": 2}]},
    {"Id": 2, "Order": 2, "Type": "cross", "DefaultColorId": 1, "IsNitroActive": true, "NitroMaxAmountBase": 100,
     "NitroMaxSpeedBasePercent": 110, "BikePrices": [{"MoneyCode": "soft", "MoneyAmount": 600}],
     "BikeAvailableColors": [{"CustomColorId": 3}]},
    {"Id": 3, "Order": 3, "DefaultColorId": 1, "BikePrices": [{"MoneyCode": "soft", "MoneyAmount": 600}]},
    {"Id": 4, "Order": 0, "DefaultColorId": 1, "IsHidden": true}],
  "BikeSlotLevels": [
    {"Id": 1, "Bike": 1, "Slot": "engine", "Level": 2, "Prices": [{"Money": "soft", "Value": 100}]},
    {"Id": 2, "Bike": 1, "Slot": "nitro", "Level": 2},
    {"Id": 3, "Bike": 1, "Slot": "brakes", "Level": 2, "Prices": [{"Money": "like", "Value": 1}]}],
  "nitroSettings": {"NitroConsumptionAmount": 1, "NitroConsumptionPeriodMs": 4, "NitroMinActivationMs": 10,
                    "DefaultFireColorId": 1, "DefaultTraceShapeId": 2, "DefaultTraceColorId": 3},
  "nitroProgressionSettings": [{"Id": 1, "BikeId": 2, "LevelNumber": 2, "NitroMaxAmount": 50, "NitroMaxSpeedPercent": 10,
                                "PricesResolve": [{"MoneyCode": "hard", "MoneyAmount": 5}]}],
  "customNitro": [{"Id": 1}, {"Id": 2}, {"Id": 3}, {"Id": 5},
                  {"Id": 4, "Type": "traceShape", "PricesResolve": [{"MoneyCode": "soft", "MoneyAmount": 40}]}],
  "customColors": [{"Id": 1}, {"Id": 2, "PricesResolve": [{"MoneyCode": "soft", "MoneyAmount": 20}]}, {"Id": 3}],
  "customFlags": [{"Id": 1}, {"Id": 2, "PricesResolve": [{"MoneyCode": "soft", "MoneyAmount": 30}]},
                  {"Id": 3, "Unavailable": true}],
  "garages": [{"Code": "home"},
              {"Code": "cheap", "GaragePriceSets": [{"Id": 1, "GaragePrices": [{"MoneyCode": "soft", "MoneyAmount": 50}]}]},
              {"Code": "dear"}],
  "videoAdSettings": {"AvailabilityCooldownSec": 60, "SoftCurrencyRewardDailyLimit": 100,
                      "StyleCurrencyRewardDailyLimit": 10, "RewardMultiplier": 1.5},
  "realmSettings": {"LastPlayedRealmCountToSave": 3},
  "profileSettings": {"NickModificationCooldownSec": 100, "NickMinimalLength": 3, "NickMaximalLength": 8},
  "socialNetworks": [{"Type": "Facebook", "Reward": 10}, {"Type": "GameCenter"}],
  "notifications": [{"Id": 1}, {"Id": 2}],
  "collectables": [
    {"Code": "a", "CollectableTypeCode": "badge", "DistrictSecondaryKey": "town", "RewardMoneyCode": "soft", "RewardMoneyAmount": 7},
    {"Code": "b", "CollectableTypeCode": "badge", "DistrictSecondaryKey": "town", "RewardMoneyCode": "soft"}],
  "collectableRepeatableTypes": [{"Code": "coin", "MoneyCode": "soft", "MoneyAmount": 5, "Cooldown": 60000}],
  "dailySettings": {
    "Settings": [{"Difficulty": "easy", "GenerateCount": 2, "RewardPoints": 10, "SkipPrice": 10},
                 {"Difficulty": "hard", "GenerateCount": 1, "RewardPoints": 20, "SkipPrice": 100}],
    "Progress": [{"Order": 2, "PointsRequired": 25, "MoneyType": "like", "MoneyAmount": 2},
                 {"Order": 1, "PointsRequired": 10, "MoneyType": "soft", "MoneyAmount": 300},
                 {"Order": 3, "PointsRequired": 50, "MoneyType": "hard", "MoneyAmount": 1}]},
  "dailyTasks": [
    {"Id": 1, "Difficulty": "easy", "MinCount": 4, "MaxCount": 4, "GenerateWeight": 1, "GenerateGroup": "a"},
    {"Id": 2, "Difficulty": "hard", "MinCount": 5, "MaxCount": 5, "GenerateWeight": 1},
    {"Id": 3, "Difficulty": "easy", "MinCount": 1, "MaxCount": 1, "GenerateWeight": 1, "VariantType": "VideoTask"},
    {"Id": 4, "Difficulty": "hard", "MinCount": 1, "MaxCount": 1, "GenerateWeight": 1000, "GenerateGroup": "a"}],
  "Districts": [{"Id": 1, "DistrictCode": "town", "ProgressShortage": 20, "FastTrackMissionsCount": 1,
    "BaseReward": 100, "RewardForDistanceSegment": 10, "RewardDistanceSegmentLength": 100, "MaxPoints": 2,
    "DistrictGoalsResolve": [{"Id": 1, "X": 2}, {"Id": 2, "X": 2}, {"Id": 3, "X": 2}, {"Id": 4, "X": 2, "Kind": "buyBike", "Bike": 2}],
    "DistrictGoalRewardsResolve": [{"Id": 1, "Progress": 20, "MoneyCode": "soft", "MoneyAmount": 90},
      {"Id": 2, "Progress": 40, "RewardType": "color", "Color": 3}, {"Id": 3, "Progress": 40, "RewardType": "flag", "Flag": 3},
      {"Id": 4, "Progress": 40, "RewardType": "stunt", "Stunt": "prize"}, {"Id": 5, "Progress": 80, "MoneyCode": "hard", "MoneyAmount": 9}]}],
  "stunts": [{"Code": "secret", "Hidden": true}, {"Code": "first"}, {"Code": "second"}, {"Code": "third"},
             {"Code": "wave", "StuntPrices": [{"MoneyCode": "soft", "MoneyAmount": 60}]}, {"Code": "prize"}],
  "styleRanks": [{"Id": 1, "Threshold": 200, "MoneyWeight2": 1, "MoneyCode2": "like", "MoneyAmount2": 1},
                 {"Id": 2, "Threshold": 50, "MoneyWeight1": 1, "MoneyCode1": "soft", "MoneyAmount1": 3}],
  "dangerousDrivingRewards": [{"Id": 1, "Threshold": 50, "MoneyWeight1": 1, "MoneyCode1": "soft", "MoneyAmount1": 2}],
  "stuntChecks": [{"Code": "square"}],
  "stuntCheckSequences": [
    {"Id": 1, "StuntCheckCode": "square", "Order": 20, "RewardMoneyCode": "like", "RewardMoneyAmount": 6},
    {"Id": 2, "StuntCheckCode": "square", "Order": 10, "RewardMoneyCode": "like", "RewardMoneyAmount": 3, "StuntsResolve": [{"StuntCode": "wave"}]}],
  "stuntMissionSettings": {"GenerationCooldown": 300, "MissionTTL": 300, "GenerationMissionCount": 2, "MissionTimerMax": 100,
    "RespectBaseCountMin": 100, "RewardSoftMax": 200, "RewardLikeMax": 10, "AdditionalLikes": [{"PointsCount": 500, "LikesCount": 6}]},
  "speedChecks": [{"Code": "avenue", "Thresholds": [
    {"Order": 0, "Speed": 60, "MoneyCode": "soft", "MoneyAmount": 10}, {"Order": 1, "Speed": 80, "MoneyCode": "soft", "MoneyAmount": 20},
    {"Order": 2, "Speed": 100, "MoneyCode": "hard", "MoneyAmount": 2}]}],
  "jumpChecks": [{"Code": "steps", "AreasResolve": [{"Order": 0, "RewardMoneyCode": "soft", "RewardMoneyAmount": 15}]}],
  "stuntSettings": {"DangerousDrivingCooldownMs": 5000},
  "anticheatSettings": {"FollowMissionRewardCooldown": 20, "DeliveryMissionRewardCooldown": 10,
                        "FollowMissionMaxRewardValue": 500, "DeliveryMissionMaxRewardValue": 1000},
  "missionGeneratorSettings": [{"Id": 1}],
  "mechanisms": [{"Id": 1, "Intervals": [{"Border": 10, "Reward": 25}]}],
  "followMissonsSettings": {"MinCooldown": 60, "MaxCooldown": 120, "MaxMissionsCount": 1},
  "fastTrackMissions": [{"Code": "alleys", "DistrictSecondaryKey": "town", "DurationSec": 60, "BaseRewardAmount": 200,
                         "PointRewardAmount": 10, "RequiredBikeTypesResolve": [{"BikeType": "street"}]}],
  "bikeDeliveryMissions": [{"Code": "dealer", "BikeId": 3, "DurationSec": 60, "GenerationWeight": 1, "BaseRewardMoneyCode": "soft",
                            "BaseRewardMoneyAmount": 350, "BonusRewardMoneyCode": "like", "BonusRewardMoneyAmount": 2}],
  "newTutorialSettings": {"Id": 1, "TutorialBikeDeliveryCode": "dealer"},
  "bikeDeliveryMissionSettings": [{"Id": 1, "BikesCountGenerationLimit": 1, "MissionLifeDurationSec": 600,
                                   "CooldownSettings": [{"CooldownSec": 100}]}],
  "campaignMissionChains": [{"Id": 1, "Num": 1}, {"Id": 2, "Num": 2, "AccessNum": 2}],
  "campaignMissions": [{"Code": "m10", "Chain": 1, "Order": 1, "RewardResolve": [{"MoneyCode": "hard", "MoneyAmount": 3}]},
                       {"Code": "m1", "Chain": 1, "Order": 2}, {"Code": "m2", "Chain": 2, "Order": 1}],
  "eventSettings": {"SecondsToRestartCycleFromLastEvent": 400},
  "eventEntries": [{"Id": 1, "EventTypeCode": "tournament", "Tournament": 1, "Enabled": true, "StartTimeSeconds": 300},
                   {"Id": 2, "StartTimeSeconds": 900}]
})";
}
