/*
 * Pairs the name of a call with the type of its parameter record, so that the match is made at
 * compile time. A caller takes a constant from `Calls`, fills the record type that the constant
 * carries and sends it under the constant's `Name`; the sending itself is not done here. Some
 * constants share a record where their parameters agree, as the four social link calls do, and one
 * name serves two constants, for setting and for removing a bike's flag. The defaults in the
 * records are starting values, so the caller has to fill in the ids, codes and amounts.
 */
#pragma once

// The remote calls on the player's state: each name with the record of its parameters. The client sends through these
// constants and the local realm hangs its rules on them, so the two cannot disagree. Fields are spelled like their JSON
// members.

#include "Engine/Base/Json.h"
#include "Shared/User/Sections.h"

#include <string_view>

namespace Game
{
// `Parameters` is used by no member and lives in the type alone. A function that takes a
// `RemoteCall<Parameters>` can deduce the record from the constant, and the compiler then refuses
// a record that belongs to another call.
template <class Parameters>
struct RemoteCall
{
    // A view owns no text. The constants below point at string literals, which last as long as the
    // program; a name put together at run time would have to be kept alive by its maker.
    std::string_view Name;
};

// Gives a call without parameters a record type like the rest, so code written for
// `RemoteCall<Parameters>` needs no special case for it.
struct EmptyRpcParameters
{
    RECORD(EmptyRpcParameters)
};

// The amount is counted in the target money. What it costs in the source money is not carried, so
// the receiver has to work that out.
struct MoneyExchangeRpcParameters
{
    RECORD(MoneyExchangeRpcParameters)
    std::string sourceMoneyCode;
    std::string targetMoneyCode;
    int targetAmount = 0;
};

// Carries no price. With `force` left at its default the record asks for an ordinary purchase.
struct BuyBikeRpcParameters
{
    RECORD(BuyBikeRpcParameters)
    int bikeId = 0;
    /// Without paying: a cheat, for servers that allow it.
    bool force = false;
};

struct EquipBikeRpcParameters
{
    RECORD(EquipBikeRpcParameters)
    int bikeId = 0;
};

// Names the bike and the slot but not the level wanted. By the parameters alone, the same record
// sent twice looks like a request for two upgrades.
struct UpgradeBikeSlotRpcParameters
{
    RECORD(UpgradeBikeSlotRpcParameters)
    int bikeId = 0;
    std::string slotCode;
};

// The price is given by the id of a price set, not as an amount, so both sides need the same price
// sets.
struct BuyGarageRpcParameters
{
    RECORD(BuyGarageRpcParameters)
    std::string garageCode;
    int garagePriceSetId = 0;
};

struct SetNitroRpcParameters
{
    RECORD(SetNitroRpcParameters)
    int bikeId = 0;
    int nitroAmount = 0;
};

struct UpgradeNitroRpcParameters
{
    RECORD(UpgradeNitroRpcParameters)
    int bikeId = 0;
};

// A colour is bought for a named bike, unlike a flag or a nitro look, whose purchase records hold
// no bike.
struct BuyBikeCustomizationColorRpcParameters
{
    RECORD(BuyBikeCustomizationColorRpcParameters)
    int bikeId = 0;
    int colorId = 0;
};

// The default slot 0 lies outside the range 1 to 3, so a record whose slot was not filled in names
// no paint slot.
struct SetBikeCustomizationColorRpcParameters
{
    RECORD(SetBikeCustomizationColorRpcParameters)
    int bikeId = 0;
    int colorId = 0;
    /// The paint slot, 1 to 3.
    int slot = 0;
};

struct BuyBikeCustomizationFlagRpcParameters
{
    RECORD(BuyBikeCustomizationFlagRpcParameters)
    int flagId = 0;
};

// Absence and zero differ here: an empty `flagId` removes the flag, while a `flagId` that holds 0
// names the flag with id 0.
struct SetBikeCustomizationFlagRpcParameters
{
    RECORD(SetBikeCustomizationFlagRpcParameters)
    int bikeId = 0;
    /// Absent takes the flag off.
    std::optional<int> flagId;
};

// Has no `flagId` member at all, which amounts to the absent `flagId` of
// `SetBikeCustomizationFlagRpcParameters`.
struct DisableBikeCustomizationFlagRpcParameters
{
    RECORD(DisableBikeCustomizationFlagRpcParameters)
    int bikeId = 0;
};

struct BuyNitroCustomizationRpcParameters
{
    RECORD(BuyNitroCustomizationRpcParameters)
    int nitroCustomId = 0;
};

// The purchase names the look alone; this record ties it to a bike.
struct SetNitroCustomizationRpcParameters
{
    RECORD(SetNitroCustomizationRpcParameters)
    int bikeId = 0;
    int nitroCustomId = 0;
};

struct TutorialProgressRpcParameters
{
    RECORD(TutorialProgressRpcParameters)
    std::string step;
    int progress = 0;
};

// Unlike `TutorialProgressRpcParameters`, it holds no progress number, just the step.
struct TutorialSoftCompleteRpcParameters
{
    RECORD(TutorialSoftCompleteRpcParameters)
    std::string step;
};

struct AdvertCustomData
{
    RECORD(AdvertCustomData)
    std::string currency;
    /// What the advert adds to the reward.
    int baseAmount = 0;
};

struct TakeCollectableRpcParameters
{
    RECORD(TakeCollectableRpcParameters)
    std::string collectableCode;
};

struct TakeRepeatableCollectableRpcParameters
{
    RECORD(TakeRepeatableCollectableRpcParameters)
    int id = 0;
    std::string code;
};

// A list of pairs, not a map: the type keeps the order and does not stop the same key from
// appearing twice.
struct UpdateSettingsRpcParameters
{
    RECORD(UpdateSettingsRpcParameters)
    std::vector<SettingsKeyValuePair> settings;
};

struct ProfileNickChangeRpcParameters
{
    RECORD(ProfileNickChangeRpcParameters)
    std::string nick;
};

struct ProfileGenderChangeRpcParameters
{
    RECORD(ProfileGenderChangeRpcParameters)
    std::string gender;
};

/// The identity proof of a platform's game service.
struct AuthToken
{
    RECORD(AuthToken)
    std::string publicKeyUrl;
    // 64 bits leave room for a time in milliseconds: 1700000000000 would not fit in an `int`,
    // which usually ends at 2147483647.
    int64_t timestamp = 0;
    // Held as text, like the salt. Raw bytes need a text encoding before they can go into JSON,
    // and both sides must agree on it.
    std::string signature;
    std::string salt;
    std::string playerID;
    std::string bundleID;
};

// One record for the four social link calls. It does not say which action is meant; the name of
// the call does.
struct SocialLinkParameters
{
    RECORD(SocialLinkParameters)
    std::string authCode;
    /// The network's token as a text, or an `AuthToken`.
    Engine::Json authToken;
    bool silently = false;
};

// `isAllowed` starts as false, so a caller that forgets to set it reports that notifications are
// not allowed.
struct UpdateNotificationsRpcParameters
{
    RECORD(UpdateNotificationsRpcParameters)
    bool isAllowed = false;
    // A vector in spite of its name, so entries keep their order and duplicates are not ruled out
    // by the type.
    std::vector<AllowanceDiff> allowanceMap;
    int from = 0;
    int to = 0;
};

struct ReportDailyTaskRpcParameters
{
    RECORD(ReportDailyTaskRpcParameters)
    int contentId = 0;
    int increment = 0;
};

struct SkipDailyTaskRpcParameters
{
    RECORD(SkipDailyTaskRpcParameters)
    int contentId = 0;
};

struct DistrictSetGoalProgressRpcParameters
{
    RECORD(DistrictSetGoalProgressRpcParameters)
    int districtId = 0;
    int goalId = 0;
    bool completed = false;
    int x = 0;
    int y = 0;
};

// An empty `rewardId` and a `rewardId` of 0 are different requests: the first asks for all that is
// ready, the second for the reward with id 0.
struct DistrictGetGoalRewardRpcParameters
{
    RECORD(DistrictGetGoalRewardRpcParameters)
    int districtId = 0;
    /// None asks for every reward that is ready.
    std::optional<int> rewardId;
};

struct EquipStuntRpcParameters
{
    RECORD(EquipStuntRpcParameters)
    int buttonCode = 0;
    std::string stuntCode;
};

struct BuyStuntRpcParameters
{
    RECORD(BuyStuntRpcParameters)
    std::string stuntCode;
};

struct StuntCheckCompleteRpcParameters
{
    RECORD(StuntCheckCompleteRpcParameters)
    std::string stuntCheckCode;
};

// Carries whole missions, not ids, so the receiver can store them without looking them up.
struct AddStuntMissionsRpcParameters
{
    RECORD(AddStuntMissionsRpcParameters)
    std::vector<StuntMissionDTO> availableMissions;
};

// Holds the points but no mission id. Which mission ended has to be known from elsewhere, such as
// an earlier `StartStuntMission`.
struct CompleteStuntMissionRpcParameters
{
    RECORD(CompleteStuntMissionRpcParameters)
    int points = 0;
};

struct StuntRespectReport
{
    RECORD(StuntRespectReport)
    int points = 0;
};

// The speed is a `float` here but an `int` in `TakeSpeedCheckRpcParameters`, so the two reports
// can differ by a fraction for the same ride.
struct DangerousSpeedReport
{
    RECORD(DangerousSpeedReport)
    /// km/h
    float speed = 0;
};

// A measured speed loses its fraction when converted to the `int`: 87.9 km/h becomes 87.
struct TakeSpeedCheckRpcParameters
{
    RECORD(TakeSpeedCheckRpcParameters)
    std::string speedCheckCode;
    /// km/h
    int speedCheckSpeed = 0;
};

struct JumpCheckAreaCompleteRpcParameters
{
    RECORD(JumpCheckAreaCompleteRpcParameters)
    std::string jumpCheckCode;
    int jumpAreaOrder = 0;
};

struct MissionIdRpcParameters
{
    RECORD(MissionIdRpcParameters)
    std::string missionId;
};

// Reuses the mission type of the section's diff, so a change to that type changes the parameters
// of this call too.
struct AddDeliveryMissionRpcParameters
{
    RECORD(AddDeliveryMissionRpcParameters)
    DeliveryMissionsDiff::Mission mission;
};

// Names no mission, just the reward and a mechanism with its progress, so the receiver cannot tell
// from the parameters which mission was completed.
struct RewardMissionRpcParameters
{
    RECORD(RewardMissionRpcParameters)
    int missionReward = 0;
    int mechanismId = 0;
    int mechanismProgress = 0;
};

struct AddFollowMissionRpcParameters
{
    RECORD(AddFollowMissionRpcParameters)
    FollowMissionsDiff::Mission mission;
};

// The unit of the time is not expressed in the type; sender and receiver must use the same one.
struct SetFollowTimeRpcParameters
{
    RECORD(SetFollowTimeRpcParameters)
    int64_t nextGenerationTime = 0;
};

struct AddFollowRewardRpcParameters
{
    RECORD(AddFollowRewardRpcParameters)
    int reward = 0;
};

struct FastTrackMissionFinishRpcParameters
{
    RECORD(FastTrackMissionFinishRpcParameters)
    std::string missionCode;
    int pointsReachedCount = 0;
};

// The checkpoint count is a separate member, so it can be reported for a lost run as well as for a
// won one.
struct FinishBikeDeliveryMissionRpcParameters
{
    RECORD(FinishBikeDeliveryMissionRpcParameters)
    bool isVictory = false;
    int checkpointsCount = 0;
};

struct CampaignMoney
{
    RECORD(CampaignMoney)
    int moneyAmount = 0;
    std::string moneyCode;
};

// `reward` holds one amount and code per entry, so a mission can pay in several moneys at once,
// and an empty list stands for no money.
struct CompleteCampaignMissionRpcParameters
{
    // Spelled with an underscore, unlike `missionCode` elsewhere, because the member name is also
    // the JSON name.
    RECORD(CompleteCampaignMissionRpcParameters)
    std::string mission_code;
    std::vector<CampaignMoney> reward;
    // Travels as "double" in JSON. That word is a C++ keyword and cannot name a member.
    bool doubled = false;
};

namespace Calls
{
inline constexpr RemoteCall<EmptyRpcParameters> GetTime{"get_time"};
inline constexpr RemoteCall<EmptyRpcParameters> GetEventCycleData{"get_event_cycle_data"};

inline constexpr RemoteCall<MoneyExchangeRpcParameters> MoneyExchange{"money_exchange"};
inline constexpr RemoteCall<BuyBikeRpcParameters> BikeBuy{"bike_buy"};
inline constexpr RemoteCall<EquipBikeRpcParameters> BikeEquip{"bike_equip"};
inline constexpr RemoteCall<UpgradeBikeSlotRpcParameters> BikeUpgrade{"bike_upgrade"};
inline constexpr RemoteCall<BuyGarageRpcParameters> GarageBuy{"garage_buy"};

inline constexpr RemoteCall<SetNitroRpcParameters> NitroSetAmount{"nitro_set_amount"};
inline constexpr RemoteCall<UpgradeNitroRpcParameters> NitroUpgradeLevel{"nitro_upgrade_level"};
inline constexpr RemoteCall<BuyBikeCustomizationColorRpcParameters> CustomColorBuy{"custom_color_buy"};
inline constexpr RemoteCall<SetBikeCustomizationColorRpcParameters> CustomColorSet{"custom_color_set"};
inline constexpr RemoteCall<BuyBikeCustomizationFlagRpcParameters> CustomFlagBuy{"custom_flag_buy"};
inline constexpr RemoteCall<SetBikeCustomizationFlagRpcParameters> CustomFlagSet{"custom_flag_set"};
// Uses the same call name as `CustomFlagSet`. Whatever finds its rule by name gets both calls in
// one place, where a missing `flagId` means removal; a second rule under this constant would claim
// a name already taken.
inline constexpr RemoteCall<DisableBikeCustomizationFlagRpcParameters> CustomFlagDisable{"custom_flag_set"};
inline constexpr RemoteCall<BuyNitroCustomizationRpcParameters> NitroBuyCustomization{"nitro_buy_customization"};
inline constexpr RemoteCall<SetNitroCustomizationRpcParameters> NitroSetCustomization{"nitro_set_customization"};

inline constexpr RemoteCall<TutorialProgressRpcParameters> TutorialProgress{"tutorial_progress"};
inline constexpr RemoteCall<TutorialSoftCompleteRpcParameters> TutorialComplete{"tutorial_complete"};
inline constexpr RemoteCall<EmptyRpcParameters> VideoAdRefresh{"video_ad_refresh"};
inline constexpr RemoteCall<AdvertCustomData> VideoAdReward{"video_ad_reward"};
inline constexpr RemoteCall<TakeCollectableRpcParameters> CollectableTake{"collectable_take"};
inline constexpr RemoteCall<TakeRepeatableCollectableRpcParameters> CollectableRepeatableTake{
    "collectable_repeatable_take"};

inline constexpr RemoteCall<UpdateSettingsRpcParameters> SettingsUpdate{"settings_update"};
inline constexpr RemoteCall<ProfileNickChangeRpcParameters> NickChange{"nick_change"};
inline constexpr RemoteCall<ProfileGenderChangeRpcParameters> GenderChange{"gender_change"};
// The social link names and some others are in camel case while most use underscores. The text is
// what the two sides match on, so it must not be tidied up to one style.
inline constexpr RemoteCall<SocialLinkParameters> CreateSocialLink{"createSocialLink"};
inline constexpr RemoteCall<SocialLinkParameters> RemoveSocialLink{"removeSocialLink"};
inline constexpr RemoteCall<SocialLinkParameters> RebindSocialLink{"rebindSocialLink"};
inline constexpr RemoteCall<SocialLinkParameters> RestoreSocialLink{"restoreSocialLink"};
inline constexpr RemoteCall<UpdateNotificationsRpcParameters> UpdateBatch{"updateBatch"};

inline constexpr RemoteCall<EmptyRpcParameters> DailyGenerateTasks{"daily_generate_tasks"};
inline constexpr RemoteCall<ReportDailyTaskRpcParameters> DailyReportTask{"daily_report_task"};
inline constexpr RemoteCall<SkipDailyTaskRpcParameters> DailySkipTask{"daily_skip_task"};
inline constexpr RemoteCall<EmptyRpcParameters> DailyTakeReward{"daily_take_reward"};
inline constexpr RemoteCall<DistrictSetGoalProgressRpcParameters> DistrictSetGoalProgress{"district_set_goal_progress"};
inline constexpr RemoteCall<DistrictGetGoalRewardRpcParameters> DistrictGetGoalReward{"district_get_goal_reward"};

inline constexpr RemoteCall<BuyStuntRpcParameters> BuyStunt{"buyStunt"};
inline constexpr RemoteCall<EquipStuntRpcParameters> EquipStunt{"equipStunt"};
inline constexpr RemoteCall<StuntRespectReport> StuntPerformed{"stunt_performed"};
inline constexpr RemoteCall<DangerousSpeedReport> DrivingPerformed{"driving_performed"};
inline constexpr RemoteCall<StuntCheckCompleteRpcParameters> StuntCheckSequenceComplete{
    "stunt_check_sequence_complete"};
inline constexpr RemoteCall<AddStuntMissionsRpcParameters> AddStuntMissions{"addStuntMissions"};
// Shares its record with the two calls that remove a delivery and a follow mission; the name alone
// tells which kind of mission the id belongs to.
inline constexpr RemoteCall<MissionIdRpcParameters> StartStuntMission{"startStuntMission"};
inline constexpr RemoteCall<CompleteStuntMissionRpcParameters> CompleteStuntMission{"completeStuntMission"};
// Takes no id, so like `CompleteStuntMission` it relies on the receiver knowing which mission is
// running.
inline constexpr RemoteCall<EmptyRpcParameters> CancelStuntMission{"cancelStuntMission"};
inline constexpr RemoteCall<TakeSpeedCheckRpcParameters> SpeedCheckTake{"speed_check_take"};
inline constexpr RemoteCall<JumpCheckAreaCompleteRpcParameters> JumpCheckAreaComplete{"jump_check_area_complete"};

inline constexpr RemoteCall<AddDeliveryMissionRpcParameters> DeliveryMissionAdd{"delivery_mission_add"};
inline constexpr RemoteCall<MissionIdRpcParameters> DeliveryMissionRemove{"delivery_mission_remove"};
inline constexpr RemoteCall<RewardMissionRpcParameters> MissionComplete{"mission_complete"};
inline constexpr RemoteCall<AddFollowMissionRpcParameters> FollowMissionAdd{"follow_mission_add"};
inline constexpr RemoteCall<SetFollowTimeRpcParameters> FollowMissionSetTime{"follow_mission_set_time"};
inline constexpr RemoteCall<AddFollowRewardRpcParameters> FollowMissionAddReward{"follow_mission_add_reward"};
inline constexpr RemoteCall<MissionIdRpcParameters> FollowMissionRemove{"follow_mission_remove"};
inline constexpr RemoteCall<FastTrackMissionFinishRpcParameters> FastTrackMissionFinish{"fast_track_mission_finish"};
inline constexpr RemoteCall<EmptyRpcParameters> FastTrackMissionRefresh{"fast_track_mission_refresh"};
inline constexpr RemoteCall<EmptyRpcParameters> BikeDeliveryMissionStart{"bike_delivery_mission_start"};
inline constexpr RemoteCall<FinishBikeDeliveryMissionRpcParameters> BikeDeliveryMissionFinish{
    "bike_delivery_mission_finish"};
inline constexpr RemoteCall<EmptyRpcParameters> BikeDeliveryMissionRegenerate{"bike_delivery_mission_regenerate"};
inline constexpr RemoteCall<CompleteCampaignMissionRpcParameters> CampaignMissionComplete{"campaign_mission_complete"};
}
}
