#pragma once

// The sections of the player's state as they travel in a diff and lie in a stored document. Fields are spelled like
// their JSON members. Times are Unix seconds of the server clock. An optional list that is absent means "unchanged".

#include "Engine/Base/RecordDesc.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Game
{
template <class Entry>
using OptionalList = std::optional<std::vector<Entry>>;

template <class Entry>
std::span<const Entry> EntriesOrNone(const OptionalList<Entry>& entries)
{
    return entries ? *entries : std::span<const Entry>();
}

struct IdEntry
{
    RECORD(IdEntry)
    int id = 0;
};

struct CodeEntry
{
    RECORD(CodeEntry)
    std::string code;
};

struct ContextDiff
{
    RECORD(ContextDiff)
    /// The server's count of the calls it has answered.
    int rpcId = 0;
};

struct MoneyDiff
{
    RECORD(MoneyDiff)
    struct Money
    {
        RECORD(Money)
        std::string code;
        /// The new balance, not the change.
        int amount = 0;
    };
    OptionalList<Money> money;
};

struct BankDiff
{
    RECORD(BankDiff)
    bool isPayer = false;
};

struct BikesDiff
{
    RECORD(BikesDiff)
    struct Slot
    {
        RECORD(Slot)
        int bikeId = 0;
        std::string slotCode;
        int level = 0;
    };
    int equippedBikeId = 0;
    OptionalList<IdEntry> availableBikes;
    OptionalList<Slot> slots;
};

struct GaragesDiff
{
    RECORD(GaragesDiff)
    OptionalList<CodeEntry> availableGarages;
};

struct NitroDiff
{
    RECORD(NitroDiff)
    struct Amount
    {
        RECORD(Amount)
        int bikeId = 0;
        int amount = 0;
        int levelNumber = 0;
    };
    OptionalList<Amount> nitroAmounts;
};

struct NitroCustomizationDTO
{
    RECORD(NitroCustomizationDTO)
    struct Used
    {
        RECORD(Used)
        int bikeId = 0;
        int fireColor = 0;
        int traceShape = 0;
        int traceColor = 0;
    };
    OptionalList<Used> usedNitro;
    OptionalList<IdEntry> availableNitro;
};

struct CustomizationDiff
{
    RECORD(CustomizationDiff)
    struct SlotsColors
    {
        RECORD(SlotsColors)
        int slot1 = 0;
        int slot2 = 0;
        int slot3 = 0;
    };
    struct Bike
    {
        RECORD(Bike)
        int id = 0;
        /// Required, like `slotsColors`.
        OptionalList<IdEntry> colors;
        std::optional<SlotsColors> slotsColors;
        int flagId = 0;
        bool flagDisabled = false;
    };
    OptionalList<Bike> bikes;
    OptionalList<IdEntry> flags;
    std::optional<NitroCustomizationDTO> nitro;
};

struct TutorialDiff
{
    RECORD(TutorialDiff)
    struct HardStep
    {
        RECORD(HardStep)
        std::string step;
        int progress = 0;
    };
    struct SoftStep
    {
        RECORD(SoftStep)
        std::string step;
        bool complete = false;
    };
    OptionalList<HardStep> hardSteps;
    OptionalList<SoftStep> softSteps;
};

struct VideoAdsDiff
{
    RECORD(VideoAdsDiff)
    int64_t adSeenTime = 0;
    /// When the two daily sums were last reset.
    int64_t adCheckTime = 0;
    int adSoftCurrencyReward = 0;
    int adStyleCurrencyReward = 0;
};

struct CollectablesDiff
{
    RECORD(CollectablesDiff)
    struct Repeatable
    {
        RECORD(Repeatable)
        int id = 0;
        int64_t collectedTimestamp = 0;
    };
    /// The unique collectables already taken.
    OptionalList<CodeEntry> availableCollectables;
    OptionalList<Repeatable> repeatableCollectables;
};

struct SettingsKeyValuePair
{
    RECORD(SettingsKeyValuePair)
    std::string key;
    std::string value;

    bool operator==(const SettingsKeyValuePair&) const = default;
};
using SettingsDiff = std::vector<SettingsKeyValuePair>;

struct ProfileDiff
{
    RECORD(ProfileDiff)
    int64_t nickModificationTime = 0;
    bool hasNickBeenChanged = false;
    std::string gender;
};

struct SocialDiff
{
    RECORD(SocialDiff)
    struct LinkedAuth
    {
        RECORD(LinkedAuth)
        std::string type;
    };
    OptionalList<LinkedAuth> linkedAuth;
};

struct AllowanceDiff
{
    RECORD(AllowanceDiff)
    int contentId = 0;
    bool isAllowed = false;
};

struct NotificationsDiff
{
    RECORD(NotificationsDiff)
    bool isAllowed = false;
    /// The allowed hours, in seconds after the start of the day.
    int from = 0;
    int to = 0;
    OptionalList<AllowanceDiff> allowanceMap;
};

struct DailyProgressDTO
{
    RECORD(DailyProgressDTO)
    /// The first tier whose reward was not taken.
    int nextRewardIndex = 0;
    int dailyPoints = 0;
};

struct TaskProgressDTO
{
    RECORD(TaskProgressDTO)
    int contentId = 0;
    int targetCount = 0;
    int currentCount = 0;
    bool rewarded = false;
};

struct DailyTasksDiff
{
    RECORD(DailyTasksDiff)
    int64_t nextGenerationTime = 0;
    std::optional<DailyProgressDTO> dailyProgress;
    /// Absent means none.
    OptionalList<TaskProgressDTO> tasksProgress;
};

struct DistrictsDiff
{
    RECORD(DistrictsDiff)
    struct Goal
    {
        RECORD(Goal)
        int id = 0;
        bool completed = false;
        int x = 0;
        int y = 0;
    };
    struct District
    {
        RECORD(District)
        int id = 0;
        std::vector<Goal> goals;
    };
    OptionalList<District> progress;
    OptionalList<IdEntry> receivedRewards;
};

struct StuntDiff
{
    RECORD(StuntDiff)
    struct EquippedStunt
    {
        RECORD(EquippedStunt)
        std::string code;
        int button = 0;
    };
    OptionalList<EquippedStunt> equippedStunts;
    OptionalList<CodeEntry> availableStunts;
};

struct StuntCheckDTO
{
    RECORD(StuntCheckDTO)
    std::string code;
    int completedSequenceOrder = 0;
};

struct StuntChecksDiff
{
    RECORD(StuntChecksDiff)
    OptionalList<StuntCheckDTO> inProgressStuntChecks;
};

enum class StuntMissionState
{
    STATE_AVAILABLE,
    STATE_INPROGRESS,
    STATE_COMPLETED,
    STATE_CANCELED,
    STATE_EXPIRED,
};
DESCRIBE_ENUM(StuntMissionState, STATE_AVAILABLE, STATE_INPROGRESS, STATE_COMPLETED, STATE_CANCELED, STATE_EXPIRED)

struct StuntMissionLikePointDTO
{
    RECORD(StuntMissionLikePointDTO)
    int pointsCount = 0;
    int likesCount = 0;
};

struct StuntMissionDTO
{
    RECORD(StuntMissionDTO)
    std::string missionId;
    /// The name of a `StuntMissionState`.
    std::string state;
    /// Seconds that the mission lasts.
    float timer = 0;
    int basePoints = 0;
    int baseRewardSoft = 0;
    int baseRewardLike = 0;
    std::string bikeType;
    std::string stuntCategory;
    std::vector<StuntMissionLikePointDTO> additionalLikes;
};

struct StuntMissionDiff
{
    RECORD(StuntMissionDiff)
    int64_t lastGenerationTime = 0;
    /// Absent means none.
    OptionalList<StuntMissionDTO> availableMissions;
};

struct SpeedChecksDiff
{
    RECORD(SpeedChecksDiff)
    struct SpeedCheck
    {
        RECORD(SpeedCheck)
        std::string code;
        /// The last threshold reached.
        int thresholdIndex = 0;
        /// The best speed, km/h.
        int speed = 0;
    };
    OptionalList<SpeedCheck> availableSpeedChecks;
};

struct JumpChecksDiff
{
    RECORD(JumpChecksDiff)
    struct JumpCheckArea
    {
        RECORD(JumpCheckArea)
        int order = 0;
    };
    struct JumpCheck
    {
        RECORD(JumpCheck)
        std::string code;
        std::vector<JumpCheckArea> areaOrders;
    };
    /// Absent means none.
    OptionalList<JumpCheck> inProgressJumpChecks;
};

struct DeliveryMissionsDiff
{
    RECORD(DeliveryMissionsDiff)
    /// The wire form of `DeliveryMissionGeneratedData`.
    struct Mission
    {
        RECORD(Mission)
        std::string id;
        int64_t startMissionTime = 0;
        double lifeTime = 0;
        std::string packageType;
        int mechanismId = 0;
        int mechanismProgress = 0;
        std::string startPoint;
        std::vector<std::string> endPointsData;
        std::string flags;
        std::string title;
        int rateTimeIndex = 0;
        double requiredTime = 0;
        int reward = 0;
        float rewardRate = 0;
        float cargoHealth = 0;
    };
    int64_t nextGenerationTime = 0;
    /// The last one is the running delivery; one with an empty id says that there is none.
    OptionalList<Mission> generatedMissions;
};

struct FollowMissionsDiff
{
    RECORD(FollowMissionsDiff)
    /// The wire form of `FollowMissionGeneratedData`.
    struct Mission
    {
        RECORD(Mission)
        std::string id;
        std::string startPoint;
        float duration = 0;
        int baseReward = 0;
        float detectionDistance = 0;
        float followDistance = 0;
        bool isCarefulTarget = false;
        std::string targetType;
        float generationTime = 0;
    };
    int64_t nextGenerationTime = 0;
    /// Absent means none.
    OptionalList<Mission> generatedMissions;
};

struct FastTrackMissionsDiff
{
    RECORD(FastTrackMissionsDiff)
    struct Mission
    {
        RECORD(Mission)
        std::string code;
        /// The best result.
        int pointsReachedCount = 0;
    };
    int64_t regenerationTime = 0;
    /// Absent means none.
    OptionalList<Mission> missions;
};

struct BikeDeliveryMissionsDiff
{
    RECORD(BikeDeliveryMissionsDiff)
    /// Empty when none is on offer.
    std::string missionCode;
    bool isPlayed = false;
    int64_t nextRegenerationTime = 0;
    int64_t nextExpirationTime = 0;
};

struct CampaignChain
{
    RECORD(CampaignChain)
    int chainId = 0;
    /// The codes of the completed missions, as one text.
    std::string missions;
};

struct CampaignDiff
{
    RECORD(CampaignDiff)
    /// Chains whose `AccessNum` is at most this are open.
    int num = 0;
    OptionalList<CampaignChain> chains;
};

struct EventsDiff
{
    RECORD(EventsDiff)
    struct ChangedEvent
    {
        RECORD(ChangedEvent)
        int id = 0;
        std::string state;
    };
    int64_t startCycleTime = 0;
    int64_t cycleDurationSeconds = 0;
    OptionalList<ChangedEvent> changedEvents;
};

/// The player's runs of one kind of event whose reward is still to be claimed.
struct FinishedEventsDiff
{
    RECORD(FinishedEventsDiff)
    struct Run
    {
        RECORD(Run)
        int id = 0;
        std::string uuid;
    };
    OptionalList<Run> notRewarded;
};
using MasteryEventDiff = FinishedEventsDiff;
using DeliveryEventDiff = FinishedEventsDiff;
using TournamentEventDiff = FinishedEventsDiff;
}
