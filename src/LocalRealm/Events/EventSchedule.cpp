/*
 * Computes the runs of the timed events from the game data and a given time. FindEventRun adds a
 * row's start to that of the cycle and forms the run's Uuid from the result; Dice takes its seed
 * from that Uuid, which is why GenerateEventData can be called again and draw the same. The draws
 * for a run share one sequence, so adding or moving one changes those after it.
 */
#include "LocalRealm/Events/EventSchedule.h"

#include "Engine/Base/Random.h"
#include "Engine/Net/Digest.h"
#include "LocalRealm/Rules/Lottery.h"
#include "Shared/User/PlayerRules.h"
#include "WebContent/Content.h"

#include <cstring>

namespace LocalRealm
{
using namespace Engine;
using namespace Game;

namespace
{
constexpr int Percent = 100;

int64_t CyclePeriod(const Content& content)
{
    return EventCycleDuration(content) + PlayerRules::SecondsBetweenEventCycles;
}

constexpr auto Evenly = [](const auto&) { return 1; };
constexpr auto ByChance = [](const auto& record) { return record.Chance; };

void DrawMastery(const WebContent::SettingsMasteryEvent& settings, Random& dice, GeneratedMissionInfoData& data)
{
    if (const auto* type = DrawFrom(settings.BikeTypes, ByChance, dice))
        data.BikeType = type->BikeType;
    const auto* first = DrawFrom(settings.StuntCategories, ByChance, dice);
    if (!first)
        return;
    data.StuntCategory = first->Category;
    // The first category is recognised by its address and gets weight 0, to leave the second draw
    // to the others.
    const auto others = [first](const auto& category) { return &category == first ? 0 : category.Chance; };
    if (dice.Range(0, Percent) < settings.StuntSecondCategoryBonusChanse)
        if (const auto* second = DrawFrom(settings.StuntCategories, others, dice))
            data.StuntCategory2 = second->Category;
}

void DrawDelivery(const WebContent::SettingsDeliveryEvent& settings, Random& dice, GeneratedMissionInfoData& data)
{
    if (const auto* type = DrawFrom(settings.BikeTypes, ByChance, dice))
        data.BikeType = type->BikeType;
    if (const auto* mechanism = DrawFrom(settings.Mechanisms, ByChance, dice))
        data.DeliveryEventMechanismId = mechanism->Id;
    // Cargo belongs to an area, so without an area neither is set.
    const auto* area = DrawFrom(settings.Areas, Evenly, dice);
    if (!area)
        return;
    data.Area = area->Preset;
    if (const auto* cargo = DrawFrom(area->Cargos, Evenly, dice))
        data.Cargo = cargo->Cargo;
}

void DrawRace(const WebContent::Races& race, Random& dice, GeneratedMissionInfoData& data)
{
    // The weight picks one group, and all bike types of that group are admitted.
    if (const auto* admitted = DrawFrom(race.BikeTypes, &WebContent::RaceBikeTypes::RandomWeight, dice))
        for (const auto& type : admitted->BikeTypes)
            data.BikeTypes.emplace_back(type);
    data.Nitro = dice.Range(0, Percent) < race.NitroChance;
}
}

std::string_view EventRun::StateAt(int64_t now) const
{
    if (now < StartTime)
        return EventStateScheduled;
    // A run that ends at 1000 still counts as started at 1002 and is completed from 1003, which
    // leaves room for late scores.
    return now < EndTime() + EventSlackSeconds ? EventStateStarted : EventStateCompleted;
}

Random EventRun::Dice(std::string_view purpose) const
{
    uint64_t seed = 0;
    // The first eight bytes of the digest become the seed. Since the purpose is hashed along,
    // "terms" and "rivals" get sequences of their own within one run.
    std::memcpy(&seed, Digest::Sha256(Uuid + std::string(purpose)).data(), sizeof seed);
    return Random(seed);
}

int64_t EventCycleDuration(const Content& content)
{
    // Rows that are switched off do not lengthen the cycle. Switching the last one on or off
    // changes the period, and with it the start of the cycles.
    int lastStart = 0;
    for (const WebContent::EventEntries& row : content.EventEntries)
        if (row.Enabled)
            lastStart = std::max(lastStart, row.StartTimeSeconds);
    return std::max(1, lastStart + content.EventSettings->SecondsToRestartCycleFromLastEvent);
}

int64_t EventCycleStart(const Content& content, int64_t now)
{
    // With a duration of 900 and a gap of 100, the period is 1000. A `now` of 4899 gives 4000, but
    // 4950 lies in the gap and gives 5000, a start still to come.
    const int64_t time = now + PlayerRules::SecondsBetweenEventCycles;
    return time - time % CyclePeriod(content);
}

std::optional<EventRun> FindEventRun(const Content& content, int rowId, int64_t now)
{
    const WebContent::EventEntries* row = content.EventEntries.Find(rowId);
    const EventKind* kind = row && row->Enabled ? EventKind::Of(*row) : nullptr;
    const std::optional<EventTerms> terms = kind ? kind->TermsOf(content, *row) : std::nullopt;
    if (!terms)
        return std::nullopt;
    const int64_t start = EventCycleStart(content, now) + row->StartTimeSeconds;
    // The run refers to the row inside `content`, so it must not outlive it. A start of 5300 for
    // row 7 makes the Uuid "5300-7".
    return EventRun{*row, *kind, *terms, start, std::to_string(start) + "-" + std::to_string(rowId)};
}

int64_t NextEventStart(const Content& content, int rowId, int64_t time)
{
    const int64_t start = FindEventRun(content, rowId, time).value().StartTime;
    // A run that starts exactly at `time` counts as begun, so the one a period later is returned.
    return start > time ? start : start + CyclePeriod(content);
}

GeneratedMissionInfoData GenerateEventData(const Content& content, const EventRun& run, int64_t now)
{
    GeneratedMissionInfoData data{.EventID = run.Row.Id, .EventUUID = run.Uuid, .State = std::string(run.StateAt(now))};
    Random dice = run.Dice("terms");
    // A tournament matches none of these and has nothing drawn. `now` affects only the state, not
    // the draws.
    if (run.Kind == EventKind::Mastery)
        DrawMastery(content.SettingsMasteryEvent.At(run.Row.Mastery), dice, data);
    else if (run.Kind == EventKind::MassDelivery)
        DrawDelivery(content.SettingsDeliveryEvent.At(run.Row.Delivery), dice, data);
    else if (run.Kind.IsRace)
        DrawRace(content.Races.At(run.Row.Race), dice, data);
    return data;
}
}
