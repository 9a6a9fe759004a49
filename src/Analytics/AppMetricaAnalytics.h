/*
 * Turns what the game reports through `IAnalytics` into named events for the device's analytics
 * service. It draws on sources that arrive at different times: the start parameters, the world
 * lent through `Watch`, and the player and content given to `SetUser`. World and content are plain
 * pointers that start null and own nothing, so both objects must outlive their use here. Private
 * helpers build and send the events.
 */
#pragma once

#include "Analytics/AnalyticEvent.h"
#include "Analytics/AnalyticsFPSTracker.h"
#include "Analytics/IAnalytics.h"
#include "Analytics/TimeTracker.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class Content;
class User;

struct AppMetricaAnalyticsParams
{
    bool IsFirstStart = false;
};

/// Gives the game's events their names and parameters, and hands them to the device's analytics service.
class AppMetricaAnalytics final : public InitializableComponent<AppMetricaAnalyticsParams>, public IAnalytics
{
    GAME_COMPONENT(AppMetricaAnalytics, AppMetricaAnalyticsParams)

    static constexpr std::string_view TermsOfUseAcceptedEventSentKey = "TermsOfUseAcceptedEventSent";

    /// From now on every event carries the balances. Only those of the start-up can be sent before.
    /// `content` must last as long as `user`.
    void SetUser(const User& user, const Content& content);

    // The world is borrowed through `_world`, so the caller keeps ownership and must dispose of
    // the handle before the world goes away.
    Disposable Watch(const AnalyticsWorld& world) override;
    void SendLevelStart(const std::string& startType) override;
    void SendLevelFinish(const std::string& finishType) override;
    void SendStageStart() override;
    // Takes the mission from the caller, whereas `SendStageStart` has only the watched world to go
    // by.
    void SendStageFinish(const IMissionAnalytics& mission, const std::string& result) override;
    void SendSpeedCheck(const std::string& code, int speed) override;
    void SendRespawn(const std::string& reason) override;
    void SendScenePerformance() override;
    void SendDismount(AnalyticsDismountReason reason) override;
    void SendCollectableTake(const std::string& collectableCode) override;
    void SendJumpCheckAreaTake(const std::string& jumpCheckCode, int order) override;
    void SendStuntPerformed(AnalyticsStuntPerformedResultType resultType) override;
    void SendStuntCheckCompleted(const std::string& stuntCheckCode, bool isSuccess) override;
    void SendStuntSequenceAction(int points) override;
    void SendSoftChange(const std::string& category, const std::string& itemId, int diff,
                        const IMissionAnalytics* activeMission) override;
    void SendHardChange(const std::string& category, const std::string& itemId, int diff) override;
    void SendLikeChange(const std::string& category, const std::string& itemId, int diff,
                        const IMissionAnalytics* activeMission) override;
    void SendPopup(const std::string& popUpID, const std::string& showReason, const std::string& result) override;
    void SendTutorial(const std::string& step, int index, const std::string& result) override;
    void SendControlChange(const std::string& startMode, const std::string& finishMode,
                           const std::string& settingsPlacement) override;
    void SendSettingsChanged(const std::string& parameters, const std::string& startMode, const std::string& finishMode,
                             const std::string& placement) override;
    void SendChatStateChange(bool isOpened) override;
    void SendMapAction() override;
    // The default for `contextParameter` is declared in `IAnalytics` alone, so a call through this
    // class must pass all four arguments.
    void SendGarageInteraction(GarageInteractionType interactionType, GarageContextType contextType,
                               const Json& contextId, const Json& contextParameter) override;
    void SendRewardsWindowInteraction(bool isAdvertShown, const std::string& moneyCode, int moneyDiff) override;
    void SendDailyTaskRewarded(const std::string& rewardType, int rewardAmount, int rewardNumber) override;
    void SendDailyTaskAction(int taskId, int contextAmount, AnalyticsDailyTaskActionType actionType) override;
    void SendVideoAdEvent(const std::string& eventId, const std::string& customData) override;
    void SendLoginAction(AuthCode authCode, bool isSuccess) override;
    void SendNotificationAction(int notificationId, int64_t scheduledTime,
                                AnalyticsNotificationState notificationState) override;
    void SendTechnical(const std::string& stepName) override;
    void SendError(const std::string& errorName, const std::string& place, const std::string& stackTrace) override;

    /// What this machine is made of.
    void SendTechData();
    /// A mishap that is only counted.
    void SendErrorEvent(const std::string& type, const std::string& place, const std::string& errorName);
    // Like the two above, not part of `IAnalytics`: a caller needs this class itself to send it.
    void SendSessionRecovery(const std::string& status);

private:
    // Both sending helpers default to `Buffered`, so `AtOnce` has to be asked for at the call.
    enum class Delivery
    {
        Buffered,
        AtOnce,
    };

    void Init() override;

    AnalyticEvent CreateEvent(const std::string& id, const AnalyticParameters& data) const;
    void SendEvent(const std::string& id, const AnalyticParameters& data, Delivery delivery = Delivery::Buffered);
    /// Sends an event whose own parameters follow those of the stage.
    void SendStageEvent(const std::string& id, const AnalyticParameters& data, Delivery delivery = Delivery::Buffered);

    // Returns a reference, so it needs `_world` to be set: call it only between `Watch` and the
    // disposal of its handle.
    const AnalyticsWorld& World() const;
    /// Throws before `SetUser`.
    const Content& GameData() const;
    AnalyticParameters EquippedBikeName() const;
    AnalyticParameters RiddenBikeSlots() const;

    Ref<const User> _user;
    // Null until `SetUser`. Read it through `GameData`, which throws instead of following a null
    // pointer.
    const Content* _content = nullptr;
    const AnalyticsWorld* _world = nullptr;
    // Counts from the construction of this object. If that is at second 100 and the ride is reset
    // at 160, then at 200 the run has lasted 100 seconds and the ride 40.
    TimeTracker _timeTracker;
    AnalyticsFPSTracker _fpsTracker;
};
}
