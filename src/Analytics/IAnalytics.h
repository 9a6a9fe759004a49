#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Base/Json.h"
#include "Runtime/Game.h"
#include "Shared/User/AuthCode.h"

namespace Game
{
class IMissionAnalytics;
struct AnalyticsWorld;

enum class AnalyticsNotificationState
{
    Scheduled,
    Executed,
    Cancelled,
};
DESCRIBE_ENUM(AnalyticsNotificationState, Scheduled, Executed, Cancelled)

enum class AnalyticsDailyTaskActionType
{
    Skip,
    Progress,
};
DESCRIBE_ENUM(AnalyticsDailyTaskActionType, Skip, Progress)

enum class AnalyticsStuntPerformedResultType
{
    Success,
    Failure,
    Cancelled,
};
DESCRIBE_ENUM(AnalyticsStuntPerformedResultType, Success, Failure, Cancelled)

enum class AnalyticsDismountReason
{
    Jump, ///< neither wheel was on the ground
    Car,
    Building, ///< or anything else
};
DESCRIBE_ENUM(AnalyticsDismountReason, Jump, Car, Building)

enum class GarageInteractionType
{
    Equip,
    Upgrade,
    Purchase,
};
DESCRIBE_ENUM(GarageInteractionType, Equip, Upgrade, Purchase)

enum class GarageContextType
{
    Bike,
    Stunt,
    Color,
    Flag,
    Nitro,
    Slot,
};

/// Where every area reports what the player does: `Client().Analytics->SendMapAction()`. A caller says only what
/// happened. Where the player is, on which bike and in which mission is read from the `AnalyticsWorld`, balances and
/// progress from the player's state. docs/services.md lists the events.
class IAnalytics
{
public:
    virtual ~IAnalytics() = default;

    /// Reports on `world` until the handle is disposed. It must last as long, and may be filled later.
    [[nodiscard]] virtual Disposable Watch(const AnalyticsWorld& world) = 0;

    // A level is a ride, from one garage visit to the next. Both take a garage's code.
    virtual void SendLevelStart(const std::string& startType) = 0;
    virtual void SendLevelFinish(const std::string& finishType) = 0;

    // A stage is a mission. Both are sent while it is the world's current one.
    virtual void SendStageStart() = 0;
    virtual void SendStageFinish(const IMissionAnalytics& mission, const std::string& result) = 0;

    // On a ride.
    virtual void SendSpeedCheck(const std::string& code, int speed) = 0;
    virtual void SendRespawn(const std::string& reason) = 0;
    virtual void SendScenePerformance() = 0;
    virtual void SendDismount(AnalyticsDismountReason reason) = 0;
    /// Call it before the player's state counts the collectable.
    virtual void SendCollectableTake(const std::string& collectableCode) = 0;
    virtual void SendJumpCheckAreaTake(const std::string& jumpCheckCode, int order) = 0;
    virtual void SendStuntPerformed(AnalyticsStuntPerformedResultType resultType) = 0;
    virtual void SendStuntCheckCompleted(const std::string& stuntCheckCode, bool isSuccess) = 0;
    virtual void SendStuntSequenceAction(int points) = 0;

    // `MoneyAnalytics` sends these for each call that carries `RpcAnalyticsData`. The mission may be null.
    virtual void SendSoftChange(const std::string& category, const std::string& itemId, int diff,
                                const IMissionAnalytics* activeMission) = 0;
    virtual void SendHardChange(const std::string& category, const std::string& itemId, int diff) = 0;
    virtual void SendLikeChange(const std::string& category, const std::string& itemId, int diff,
                                const IMissionAnalytics* activeMission) = 0;

    // In windows.
    virtual void SendPopup(const std::string& popUpID, const std::string& showReason, const std::string& result) = 0;
    virtual void SendTutorial(const std::string& step, int index, const std::string& result) = 0;
    virtual void SendControlChange(const std::string& startMode, const std::string& finishMode,
                                   const std::string& settingsPlacement) = 0;
    virtual void SendSettingsChanged(const std::string& parameters, const std::string& startMode,
                                     const std::string& finishMode, const std::string& placement) = 0;
    virtual void SendChatStateChange(bool isOpened) = 0;
    virtual void SendMapAction() = 0;
    /// `contextId` is the id or code of the thing; a slot has its level as `contextParameter`.
    virtual void SendGarageInteraction(GarageInteractionType interactionType, GarageContextType contextType,
                                       const Json& contextId, const Json& contextParameter = {}) = 0;
    virtual void SendRewardsWindowInteraction(bool isAdvertShown, const std::string& moneyCode, int moneyDiff) = 0;
    virtual void SendDailyTaskRewarded(const std::string& rewardType, int rewardAmount, int rewardNumber) = 0;
    virtual void SendDailyTaskAction(int taskId, int contextAmount, AnalyticsDailyTaskActionType actionType) = 0;

    // What the device's services report.
    virtual void SendVideoAdEvent(const std::string& eventId, const std::string& customData) = 0;
    virtual void SendLoginAction(AuthCode authCode, bool isSuccess) = 0;
    /// `scheduledTime` is in Unix seconds.
    virtual void SendNotificationAction(int notificationId, int64_t scheduledTime,
                                        AnalyticsNotificationState notificationState) = 0;

    /// A milestone of the start-up.
    virtual void SendTechnical(const std::string& stepName) = 0;
    /// A fault of the program, for its developers.
    virtual void SendError(const std::string& errorName, const std::string& place, const std::string& stackTrace) = 0;
};
}
