/*
 * Turns the player's state, the game content and the current mission into short parameter lists,
 * which callers join with `|`. The functions keep no state and do not depend on an order of calls.
 * What is missing is still reported under its key, as a fixed text, a zero or a null;
 * `CreateMeasuredParam` is the exception and leaves its key out.
 */
#include "Analytics/AnalyticsHelper.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Shared/User/IMissionAnalytics.h"
#include "Shared/User/Parts/UserBank.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game::AnalyticsHelper
{
namespace
{
// Inside an event this arrives as "n_a", because the event's constructor replaces the slash.
constexpr const char* NotAvailable = "n/a";
constexpr const char* OpenWorld = "open_world";
constexpr size_t ReportedStuntCount = 3;

using MissionText = std::string (IMissionAnalytics::*)() const;

// A null mission and an empty answer both end in the fallback, so callers need not tell them
// apart.
std::string TextOf(const IMissionAnalytics* mission, MissionText text, const char* fallback)
{
    const std::string value = mission ? (mission->*text)() : "";
    return value.empty() ? fallback : value;
}
}

std::string ConvertToAnalyticsFormats(std::string_view text)
{
    // Trimming comes first, so that blanks at the ends do not become underscores: " Big Air/Race "
    // gives "big_air_race", while two blanks inside give two underscores.
    return Text::ToLower(Text::Replace(Text::Replace(Text::Trim(text), " ", "_"), "/", "_"));
}

AnalyticParameters CreateMeasuredParam(std::string_view key, std::optional<float> value)
{
    // Leaving the key out keeps an unmeasured rate apart from a rate of 0.
    return value ? AnalyticParameters{{std::string(key), *value}} : AnalyticParameters();
}

AnalyticParameters CreateCommonParams(const User& user, const Content& content)
{
    return {{"soft_balance", user.Money().GetAmount(content.UiSettings->SoftMoneyCode)},
            {"hard_balance", user.Money().GetAmount(content.UiSettings->HardMoneyCode)},
            {"server_id", user.Settings().GetShardLanguageFilter()},
            {"payer", user.Bank().IsPayer().Value()}};
}

AnalyticParameters CreateMotoNameParam(const Content& content, int bikeId)
{
    // An id that the content does not know yields no bike, and the event still goes out.
    const WebContent::Bikes* bike = content.Bikes.Find(bikeId);
    return {{"moto_name", bike ? std::string(bike->Title) : NotAvailable}};
}

AnalyticParameters CreateWorldPositionParams(const AnalyticsPlayer& player)
{
    // The ground plane is X and Z, so the map's "y" is the world's Z; the height is not reported.
    return {{"x", player.Position.X}, {"y", player.Position.Z}};
}

AnalyticParameters CreateSlotsParam(int bikeId, const User& user)
{
    std::string lines;
    for (const auto& slot : user.Bikes().Slots())
        lines += Format("{0}:{1}\n", slot->SlotCode(), user.Bikes().GetBikeSlotLevelNumber(bikeId, slot->SlotCode()));
    return {{"slots", lines}};
}

AnalyticParameters CreateStuntParams(const User& user, const Content& content)
{
    const auto& equipped = user.Stunts().EquippedStunts();
    AnalyticParameters parameters;
    // All three keys are set whatever is equipped: a free place or an unknown code gives a null
    // value.
    for (size_t index = 0; index < ReportedStuntCount; ++index)
    {
        const WebContent::Stunts* stunt = index < equipped.size() ? content.Stunts.Find(equipped[index].Code) : nullptr;
        parameters.Set(Format("trick_{0:00}", index + 1), stunt ? Json(std::string(stunt->Title)) : Json());
    }
    return parameters;
}

AnalyticParameters CreateStageParams(const AnalyticsStage& stage)
{
    const IMissionAnalytics* mission = stage.Mission.get();
    // A position at the origin counts as not set, which is also what a default stage holds.
    const bool hasPlace = mission && !Approximately(stage.Position, Vector3());
    return {{"stage_name", hasPlace ? Format("{0}_{1}", stage.Position.X, stage.Position.Z) : NotAvailable},
            {"stage_type", TextOf(mission, &IMissionAnalytics::AnalyticsStageType, OpenWorld)},
            {"stage_mode", TextOf(mission, &IMissionAnalytics::AnalyticsMode, NotAvailable)}};
}

AnalyticParameters CreateAdditionalMissionParams(const AnalyticsStage& stage)
{
    const IMissionAnalytics* mission = stage.Mission.get();
    return {{"time_limit", mission ? mission->AnalyticsBaseTime() : 0},
            {"difficulty", TextOf(mission, &IMissionAnalytics::AnalyticsDifficulty, NotAvailable)},
            {"additional_tasks", stage.Task.empty() ? NotAvailable : stage.Task}};
}

AnalyticParameters CreateLevelNameParam(const IMissionAnalytics* mission)
{
    return {{"level_name", TextOf(mission, &IMissionAnalytics::AnalyticsLevelName, OpenWorld)}};
}

AnalyticParameters CreateCampaignParams(const IMissionAnalytics* mission)
{
    return AnalyticParameters{{"stage_number", mission ? mission->AnalyticsStageNumber() : 0}} |
           CreateLevelNameParam(mission);
}

AnalyticParameters CreateMoneySourceParams(const IMissionAnalytics* mission)
{
    // These are the keys of `CreateStageParams`, but name and mode come from other questions to
    // the mission and fall back to an empty text. When both lists are joined, the later one wins.
    return {{"stage_name", TextOf(mission, &IMissionAnalytics::AnalyticsStageCoords, "")},
            {"stage_type", TextOf(mission, &IMissionAnalytics::AnalyticsStageType, OpenWorld)},
            {"stage_mode", TextOf(mission, &IMissionAnalytics::AnalyticsStageMode, "")}};
}
}
