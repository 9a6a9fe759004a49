/*
 * Reports what happens in the game as events to the device's analytics service. Events tied to the
 * world pass through `SendStageEvent`, which puts stage, bike and position before their own
 * parameters; `SendEvent` then has `CreateEvent` convert the texts and add the account's
 * parameters, and reports the result. `SetUser` has to come before events that need the player's
 * state, whereas without `Watch` the world merely reads as empty. The calls for rides and missions
 * also start and stop the frame rate measurement whose figures the finishing events carry.
 */
#include "Analytics/AppMetricaAnalytics.h"

#include "Analytics/AnalyticsHelper.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/DeviceServices.h"
#include "Engine/Device/Preferences.h"
#include "Runtime/Build/BuildInfo.h"
#include "Shared/User/IMissionAnalytics.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/Parts/UserSpeedChecks.h"
#include "Shared/User/Parts/UserStuntChecks.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(AppMetricaAnalytics, Component);

using namespace AnalyticsHelper;

namespace
{
using Parameters = AnalyticParameters;
using Section = AnalyticsFPSTracker::MeasurementSectionTypes;

/// Reports know the whole city by this name, but for the end of a stage: that has the scene of the world in its place.
constexpr const char* DistrictName = "marina";
// 1 << 20 is 1,048,576, so 536,870,912 bytes are reported as 512.
constexpr float BytesPerMebibyte = 1 << 20;

// "gold" and 50 give "gold_50".
std::string RewardId(std::string_view moneyCode, int amount)
{
    return Format("{0}_{1}", moneyCode, amount);
}

Parameters MoneyParams(const std::string& category, const std::string& itemId, int diff)
{
    return {{"category", category}, {"item_id", itemId}, {"value", diff}};
}

Parameters SettingsChange(const std::string& names, const std::string& from, const std::string& to,
                          const std::string& placement)
{
    return {
        {"settings_parameter", names}, {"start_mode", from}, {"finish_mode", to}, {"settings_placement", placement}};
}

/// By the device's clock: "01/09/2027 09:00:00".
std::string LocalTimeText(int64_t unixSeconds)
{
    const std::tm time = ToLocalTime(unixSeconds);
    // The month comes first, so the example above is the 9th of January. `tm_mon` counts from 0
    // and `tm_year` from 1900, hence the corrections. In an event the slashes and the blank become
    // underscores: "01_09_2027_09:00:00".
    return Format("{0:00}/{1:00}/{2:0000} {3:00}:{4:00}:{5:00}", time.tm_mon + 1, time.tm_mday, time.tm_year + 1900,
                  time.tm_hour, time.tm_min, time.tm_sec);
}

// From 1 to 31 and by UTC, so around midnight it can differ from the day that the player's device
// shows.
int UtcDayOfMonth()
{
    const std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(UtcNow()));
    return static_cast<int>(static_cast<unsigned>(date.day()));
}
}

void AppMetricaAnalytics::Init()
{
    // The frame subscription calls into the tracker, a part of this component, so it has to end
    // with the component.
    AtDispose([this] { _fpsTracker.StopLevelMeasurementSection(); });
    if (Preferences::GetInt(TermsOfUseAcceptedEventSentKey) == 1)
        return;
    // This works before `SetUser`, since a pop-up needs nothing of the player. The mark is saved
    // after the sending: if the game ends between the two, the event is sent again at the next
    // start instead of being lost.
    SendPopup("terms_of_use", "first_launch", "accept");
    Preferences::SetInt(TermsOfUseAcceptedEventSentKey, 1);
    Preferences::Save();
}

void AppMetricaAnalytics::SetUser(const User& user, const Content& content)
{
    // Neither object is owned; both must live as long as events may be sent. They are set
    // together, which is why `GameData` can test the user alone.
    _user = &user;
    _content = &content;
}

Disposable AppMetricaAnalytics::Watch(const AnalyticsWorld& world)
{
    // The world is kept by address, so it must stay alive until the returned handle is released or
    // another world is watched.
    _world = &world;
    return Disposable::FromAction([self = Ref(this), &world] {
        // The handle may outlive this component or its own turn. If B was watched after A,
        // releasing A's handle leaves B in place.
        if (self && self->_world == &world)
            self->_world = nullptr;
    });
}

// Rides and missions

void AppMetricaAnalytics::SendLevelStart(const std::string& startType)
{
    // The slots are those of the equipped bike, not of a ridden one as in the other events.
    SendEvent("level_start",
              Parameters{{"district_name", DistrictName}, {"start_type", startType}} | EquippedBikeName() |
                  CreateWorldPositionParams(World().Player()) |
                  CreateSlotsParam(_user->Bikes().EquippedBikeId().Value(), *_user),
              Delivery::AtOnce);
    // City time and the ride's frame rates start from nothing here, which discards the figures of
    // the ride before.
    _timeTracker.ResetCityTime();
    _fpsTracker.StartLevelMeasurementSection();
}

void AppMetricaAnalytics::SendLevelFinish(const std::string& finishType)
{
    const AnalyticsPlayer player = World().Player();
    // Without a bike no finish is reported, and the tracker is left as it is.
    if (!player.BikeId)
        return;
    // Stopping keeps the collected samples, so the two rates below can still be read.
    _fpsTracker.StopLevelMeasurementSection();
    SendEvent("level_finish",
              Parameters{{"district_name", DistrictName}, {"finish_type", finishType}} | EquippedBikeName() |
                  Parameters{{"time", _timeTracker.CityTime()}} |
                  CreateMeasuredParam("avg_fps", _fpsTracker.GetAverageFPSForMeasurementSection(Section::Level)) |
                  CreateMeasuredParam("median_fps", _fpsTracker.GetMedianFPSForMeasurementSection(Section::Level)) |
                  CreateWorldPositionParams(player) | RiddenBikeSlots(),
              Delivery::AtOnce);
}

void AppMetricaAnalytics::SendStageStart()
{
    const AnalyticsStage stage = World().Stage();
    // Clears the samples and the minimum of the mission before, so the finish reports this
    // mission's frames.
    _fpsTracker.StartMissionMeasurementSection();
    SendStageEvent("stage_start",
                   CreateCampaignParams(stage.Mission.get()) | CreateAdditionalMissionParams(stage) | RiddenBikeSlots(),
                   Delivery::AtOnce);
}

// The campaign is taken from `mission`, but limit, task, time and progress come from the stage
// that the world shows now. If that stage has already gone, they are sent as zeros or as not
// available.
void AppMetricaAnalytics::SendStageFinish(const IMissionAnalytics& mission, const std::string& result)
{
    const AnalyticsStage stage = World().Stage();
    const VarnholtBuildInfo* build = VarnholtBuildInfo::Instance();
    // This name takes the place of the usual district, because `SendStageEvent` joins the caller's
    // parameters last. Without build info or a scene name it is "n/a".
    const std::string worldScene = build ? build->StartupWorldSceneName() : "";
    // Later frames count for the ride again; the mission's figures stay readable for the event
    // below.
    _fpsTracker.StopMissionMeasurementSection();
    SendStageEvent(
        "stage_finish",
        Parameters{{"district_name", worldScene.empty() ? "n/a" : worldScene}} | CreateCampaignParams(&mission) |
            CreateAdditionalMissionParams(stage) |
            Parameters{{"additional_tasks_progress", stage.Task.empty() ? 0 : stage.TaskProgress},
                       {"result", result},
                       {"time", stage.Mission ? stage.Mission->AnalyticsActiveTime() : 0},
                       {"progress", stage.Progress}} |
            CreateMeasuredParam("min_fps", _fpsTracker.MinimalFPS()) |
            CreateMeasuredParam("median_fps", _fpsTracker.GetMedianFPSForMeasurementSection(Section::Mission)),
        Delivery::AtOnce);
}

void AppMetricaAnalytics::SendSpeedCheck(const std::string& code, int speed)
{
    const int record = _user->SpeedChecks().GetSpeedCheckBestSpeed(code);
    SendStageEvent("speed_check", {{"speed_check_id", code}, {"speed", speed}, {"speed_record", record}});
}

void AppMetricaAnalytics::SendRespawn(const std::string& reason)
{
    SendStageEvent("respawn", Parameters{{"reason", reason}} | RiddenBikeSlots());
}

void AppMetricaAnalytics::SendScenePerformance()
{
    // The rate is that of the present frame alone, not an average, and is missing if the frame
    // took no time.
    SendStageEvent(
        "scene_performance",
        CreateMeasuredParam("frame_rate", AnalyticsFPSTracker::CurrentFPS()) |
            Parameters{{"time", _timeTracker.CityTime()},
                       {"map_opened", World().TopModalWindow() == MapWindowName},
                       {"is_unmounted", 0},
                       {"ram_memory_used", static_cast<float>(Device::UsedMemoryBytes()) / BytesPerMebibyte}});
}

void AppMetricaAnalytics::SendDismount(AnalyticsDismountReason reason)
{
    SendStageEvent("dismount", Parameters{{"reason", EnumText(reason)}} | RiddenBikeSlots());
}

void AppMetricaAnalytics::SendCollectableTake(const std::string& collectableCode)
{
    Parameters data{{"item_id", collectableCode}};
    // An item that the content does not know is still reported, by its code alone.
    if (const WebContent::Collectables* item = GameData().Collectables.Find(collectableCode))
    {
        const auto [taken, total] =
            _user->Collectables().GetProgress(item->CollectableTypeCode, World().DistrictCode());
        data.Set("collection_id", std::string(item->CollectableTypeCode));
        // The item just taken is added by hand, so the event has to go out before the player's
        // collection includes it. With 4 of 10 taken this gives "5/10", which the conversion turns
        // into "5_10".
        data.Set("progress", Format("{0}/{1}", taken + 1, total));
    }
    SendStageEvent("collect_item", data);
}

void AppMetricaAnalytics::SendJumpCheckAreaTake(const std::string& jumpCheckCode, int order)
{
    Parameters data{{"check_id", jumpCheckCode}, {"check_number", order}, {"result", "success"}};
    // An area is known by its check and its order together; without a match the event has no
    // reward.
    for (const WebContent::JumpCheckAreas& area : GameData().JumpCheckAreas)
        if (area.JumpCheckCode == jumpCheckCode && area.Order == order)
            data.Add("reward_id", RewardId(area.RewardMoneyCode, area.RewardMoneyAmount));
    SendStageEvent("jump_check", data);
}

void AppMetricaAnalytics::SendStuntPerformed(AnalyticsStuntPerformedResultType resultType)
{
    // The tricks listed are those equipped, not the ones just performed.
    SendStageEvent("trick", CreateStuntParams(*_user, GameData()) | Parameters{{"result", EnumText(resultType)}});
}

void AppMetricaAnalytics::SendStuntCheckCompleted(const std::string& stuntCheckCode, bool isSuccess)
{
    const char* result = isSuccess ? "success" : "failure";
    const auto& checks = _user->StuntChecks().StuntChecks();
    // The list holds pointers, and the projection reads the code through them.
    const auto found = std::ranges::find(checks, stuntCheckCode, &UserStuntChecks::StuntCheck::Code);
    // A check that the player's state does not hold is reported with its id and result alone.
    if (found == checks.end())
        return SendStageEvent("trick_check", {{"check_id", stuntCheckCode}, {"result", result}});

    // A success has moved the check on already.
    const UserStuntChecks::StuntCheck& check = **found;
    // After a success with targets left, the index already points at the next one: 3 now means
    // that 2 was done. A failure does not move it, and on a completed check it is used as it
    // stands.
    const int index = check.TargetIndex() - (isSuccess && !check.IsCompleted() ? 1 : 0);
    const RewardMoney reward = check.RewardOf(index);
    SendStageEvent("trick_check", {{"check_id", stuntCheckCode},
                                   {"check_number", check.OrderOf(index - 1)},
                                   {"result", result},
                                   {"tricks", Text::Join(check.StuntsOf(index), "/")},
                                   {"reward_id", RewardId(reward.Code, reward.Amount)}});
}

void AppMetricaAnalytics::SendStuntSequenceAction(int points)
{
    SendStageEvent("trick_series",
                   CreateStuntParams(*_user, GameData()) | Parameters{{"points", points}} | RiddenBikeSlots());
}

// Money

void AppMetricaAnalytics::SendSoftChange(const std::string& category, const std::string& itemId, int diff,
                                         const IMissionAnalytics* activeMission)
{
    // Not a stage event: the keys of the stage describe the mission passed in, which may be null,
    // and not the one that the world shows. A null mission reads as the open world.
    SendEvent("soft_currency", MoneyParams(category, itemId, diff) | CreateLevelNameParam(activeMission) |
                                   CreateMoneySourceParams(activeMission) |
                                   Parameters{{"district_name", DistrictName}});
}

void AppMetricaAnalytics::SendHardChange(const std::string& category, const std::string& itemId, int diff)
{
    // Unlike the soft currency, this carries neither mission nor district.
    SendEvent("hard_currency", MoneyParams(category, itemId, diff));
}

void AppMetricaAnalytics::SendLikeChange(const std::string& category, const std::string& itemId, int diff,
                                         const IMissionAnalytics* activeMission)
{
    // As for the soft currency, but without the level's name.
    SendEvent("like_currency", MoneyParams(category, itemId, diff) | CreateMoneySourceParams(activeMission) |
                                   Parameters{{"district_name", DistrictName}});
}

// Windows

void AppMetricaAnalytics::SendPopup(const std::string& popUpID, const std::string& showReason,
                                    const std::string& result)
{
    SendEvent("pop_up", {{"pop_up_id", popUpID}, {"show_reason", showReason}, {"result", result}}, Delivery::AtOnce);
}

void AppMetricaAnalytics::SendTutorial(const std::string& step, int index, const std::string& result)
{
    // "is_skipped" carries the result as a text, not a truth value.
    SendEvent("tutorial", {{"step", step}, {"stepNumber", index}, {"is_skipped", result}}, Delivery::AtOnce);
}

void AppMetricaAnalytics::SendControlChange(const std::string& startMode, const std::string& finishMode,
                                            const std::string& settingsPlacement)
{
    // Shares its id with `SendSettingsChanged`, but names a fixed parameter and does not flush.
    SendEvent("settings_change", SettingsChange("left_controls", startMode, finishMode, settingsPlacement));
}

void AppMetricaAnalytics::SendSettingsChanged(const std::string& parameters, const std::string& startMode,
                                              const std::string& finishMode, const std::string& placement)
{
    SendEvent("settings_change", SettingsChange(parameters, startMode, finishMode, placement), Delivery::AtOnce);
}

void AppMetricaAnalytics::SendChatStateChange(bool isOpened)
{
    SendStageEvent("chat", {{"chat_type", "global"}, {"action", isOpened ? "open" : "close"}});
}

void AppMetricaAnalytics::SendMapAction()
{
    // The list is empty because the stage, bike and position that `SendStageEvent` adds already
    // say everything.
    SendStageEvent("map", {});
}

void AppMetricaAnalytics::SendGarageInteraction(GarageInteractionType interactionType, GarageContextType contextType,
                                                const Json& contextId, const Json& contextParameter)
{
    Parameters data{{"action", EnumText(interactionType)}};
    // What `contextId` holds depends on the type: for a bike it is a numeric id, otherwise it is
    // passed on unchanged. The bike's name replaces that of the equipped bike, which
    // `SendStageEvent` sets first under the same key.
    if (contextType == GarageContextType::Bike)
        data = data | CreateMotoNameParam(GameData(), static_cast<int>(contextId.AsInteger()));
    else
        data.Set("item_id", contextId);
    // The parameter is used for slots and ignored for the other types.
    if (contextType == GarageContextType::Slot)
        data.Set("level", contextParameter);
    SendStageEvent("garage", data);
}

void AppMetricaAnalytics::SendRewardsWindowInteraction(bool isAdvertShown, const std::string& moneyCode, int moneyDiff)
{
    SendStageEvent(
        "result_window",
        {{"result", isAdvertShown ? "get_x2" : "leave"}, {"reward_type", moneyCode}, {"reward_value", moneyDiff}},
        Delivery::AtOnce);
}

void AppMetricaAnalytics::SendDailyTaskRewarded(const std::string& rewardType, int rewardAmount, int rewardNumber)
{
    SendEvent("daily_reward", {{"reward_id", rewardType},
                               {"value", rewardAmount},
                               {"reward_number", rewardNumber},
                               {"day", UtcDayOfMonth()}});
}

void AppMetricaAnalytics::SendDailyTaskAction(int taskId, int contextAmount, AnalyticsDailyTaskActionType actionType)
{
    const UserDailyTasks& daily = _user->DailyTasks();
    Parameters data{{"quest_id", std::to_string(taskId)}};
    // A task missing from the content leaves out the difficulty, not the event.
    if (const WebContent::DailyTasks* kind = GameData().DailyTasks.Find(taskId))
        data.Set("quest_diff", std::string(kind->Difficulty));
    data.Set("action", EnumText(actionType));
    // Progress is paid in points. For other actions the type is the currency of the task's skip
    // price, and it is left out if the player no longer has the task.
    if (actionType == AnalyticsDailyTaskActionType::Progress)
        data.Set("reward_type", "points");
    else if (const std::shared_ptr<DailyTask>* task = daily.Tasks().Find(taskId))
        data.Set("reward_type", (*task)->SkipPrice().Code);
    SendEvent("daily_quest",
              data | Parameters{{"value", contextAmount}, {"total_points", daily.Progress().TotalPoints}});
}

// The device's services

void AppMetricaAnalytics::SendVideoAdEvent(const std::string& eventId, const std::string& customData)
{
    SendEvent(eventId, {{"ad_type", "rewarded"},
                        {"placement", "mission_reward"},
                        {"result", customData},
                        {"connection", true},
                        {"y", World().Player().Position.Y}});
}

void AppMetricaAnalytics::SendLoginAction(AuthCode authCode, bool isSuccess)
{
    const std::string service = EnumText(authCode);
    // On success the error is an empty text. On failure the sentence is converted like any other
    // text, so it arrives in lower case with underscores.
    SendEvent("login", {{"service", service},
                        {"result", isSuccess},
                        {"error", isSuccess ? "" : Format("Unable to create link for {0} platform", service)}});
}

void AppMetricaAnalytics::SendNotificationAction(int notificationId, int64_t scheduledTime,
                                                 AnalyticsNotificationState notificationState)
{
    SendEvent("push", {{"push_id", notificationId},
                       {"action", EnumText(notificationState)},
                       {"scheduled_datetime", LocalTimeText(scheduledTime)}});
}

// The start-up and its mishaps

void AppMetricaAnalytics::SendTechnical(const std::string& stepName)
{
    // Nothing here needs the player, so steps before `SetUser` can be reported too, though without
    // the account's parameters.
    SendEvent("technical",
              {{"step_name", stepName},
               {"first_start", InputParams().IsFirstStart},
               {"time_since_application_start", static_cast<float>(Time::RealNow())}},
              Delivery::AtOnce);
}

void AppMetricaAnalytics::SendTechData()
{
    const MachineFacts& machine = Device::Machine();
    const DisplayFacts& display = Device::Display();
    SendEvent("tech_data",
              {{"ram", machine.MemoryMegabytes},
               {"gpu_mem", display.GraphicsMemoryMegabytes},
               {"gpu_name", display.GraphicsName},
               {"cpu_name", machine.ProcessorType},
               {"cpu_cores", machine.ProcessorCount},
               {"cpu_freq", machine.ProcessorMegahertz}},
              Delivery::AtOnce);
}

void AppMetricaAnalytics::SendError(const std::string& errorName, const std::string& place,
                                    const std::string& stackTrace)
{
    // Goes to the service's error report and not through `SendEvent`. The stack trace is appended
    // to the printed event, so it escapes the conversion and keeps its lines.
    const AnalyticEvent event = CreateEvent("errors", {{"place", place}, {"error_name", errorName}});
    Device::Analytics().ReportError(event.ID, event.ToString() + " \n" + stackTrace);
}

void AppMetricaAnalytics::SendErrorEvent(const std::string& type, const std::string& place,
                                         const std::string& errorName)
{
    // The same id as in `SendError`, but sent as an ordinary event, with a type and without a
    // stack trace.
    SendEvent("errors", {{"type", type}, {"place", place}, {"error_name", errorName}}, Delivery::AtOnce);
}

void AppMetricaAnalytics::SendSessionRecovery(const std::string& status)
{
    SendEvent("session_recovery", {{"action", status}});
}

// What all events share

AnalyticEvent AppMetricaAnalytics::CreateEvent(const std::string& id, const Parameters& data) const
{
    AnalyticEvent event(id, data);
    // After the texts were converted: the server's id keeps its capitals.
    if (_user)
        event.Data = event.Data | CreateCommonParams(*_user, GameData());
    return event;
}

void AppMetricaAnalytics::SendEvent(const std::string& id, const Parameters& data, Delivery delivery)
{
    Json parameters = Json::Object();
    // Declaring the event in the loop's head keeps it alive while its data is walked. Keys in the
    // ordered map are unique, so `Add` meets none twice.
    for (const AnalyticEvent event = CreateEvent(id, data); const auto& [key, value] : event.Data)
        parameters.Add(key, value);
    Device::Analytics().ReportEvent(id, parameters);
    // Flushing right after the report keeps the event from waiting in the service's queue.
    if (delivery == Delivery::AtOnce)
        Device::Analytics().Flush();
}

void AppMetricaAnalytics::SendStageEvent(const std::string& id, const Parameters& data, Delivery delivery)
{
    // The order decides who wins: `data` comes last, so a caller can replace a shared value, as
    // the stage's finish does with the district. The name of the equipped bike makes the player's
    // state a precondition of every stage event.
    SendEvent(id,
              CreateStageParams(World().Stage()) | Parameters{{"district_name", DistrictName}} | EquippedBikeName() |
                  CreateWorldPositionParams(World().Player()) | data,
              delivery);
}

const AnalyticsWorld& AppMetricaAnalytics::World() const
{
    // Its default answers mean "there is none": a position at the origin, no bike and no mission.
    // It is static because a reference to it is returned.
    static const AnalyticsWorld nowhere;
    return _world ? *_world : nowhere;
}

const Content& AppMetricaAnalytics::GameData() const
{
    // Turns an event sent too early into a clear exception instead of a read through a null
    // pointer below.
    if (!_user)
        throw std::logic_error("This event needs the player's state, which is not loaded");
    return *_content;
}

Parameters AppMetricaAnalytics::EquippedBikeName() const
{
    return CreateMotoNameParam(GameData(), _user->Bikes().EquippedBikeId().Value());
}

Parameters AppMetricaAnalytics::RiddenBikeSlots() const
{
    // A ridden bike, which may be lent, goes before the equipped one, which stands in while the
    // player has none in the world.
    return CreateSlotsParam(World().Player().BikeId.value_or(_user->Bikes().EquippedBikeId().Value()), *_user);
}
}
