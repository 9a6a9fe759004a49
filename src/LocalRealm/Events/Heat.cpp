#include "LocalRealm/Events/Heat.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Records.h"
#include "LocalRealm/Meta/PlayerStore.h"
#include "LocalRealm/Rooms/ScriptedRider.h"
#include "WebContent/Content.h"

namespace LocalRealm
{
using namespace Engine;
using namespace Game;

DESCRIBE(Entrant, FIELD(UserId), FIELD(Nick), FIELD(BikeId), FIELD(IsScripted), FIELD(HasStarted), FIELD(Score),
         FIELD(Arrival), FIELD(GoneSince), FIELD(Pace), FIELD(IsSettled));
DESCRIBE(Heat, FIELD(EventId), FIELD(Uuid), FIELD(RoomId), FIELD(IsRace), FIELD(StartTime), FIELD(LastEntryTime),
         FIELD(EndTime), FIELD(IsCanceled), FIELD(RivalGains), FIELD(IsOnTrack), FIELD(World), FIELD(Zone), FIELD(Laps),
         FIELD(SetOffTime), FIELD(Entrants));

namespace
{
// A heat is no player's document, so no client can read it.
constexpr std::string_view NoOwner = "realm";
constexpr std::string_view Collection = "heats";

/// No heat opens so long before its start: one that seems to was opened by a clock that has been set back since.
constexpr int LongestLeadSeconds = 3600;

constexpr int MostRivals = 4;

/// A racer whose link is lost has so many seconds to come back before the others get their result.
constexpr int SecondsToComeBack = 20;

/// The countdown on the grid takes as long.
constexpr int SecondsToSetOff = 4;
/// So long after "GO" the scripted riders ride off.
constexpr int SecondsToReact = 1;
/// The shares of the limit that the slowest and the fastest racer ride in every bend. The town has more bends and
/// traffic, so there the slower ones hold back: ridden well, the first bike can come third on both courses.
constexpr float SlowestPaceOnTrack = 0.7f;
constexpr float SlowestPaceInTown = 0.5f;
constexpr float FastestPace = 0.95f;

/// How the scripted riders do in one kind of event. Their scores, or their paces in a race, are spread over the range,
/// one in each part of it, so that a fair ride beats somebody and only a good one all of them.
struct RivalForm
{
    float Weakest = 0;
    float Strongest = 0;
    int Gains = 1;
};

RivalForm FormOf(const Content& content, const EventRun& run)
{
    constexpr int SecondsPerJump = 20;
    constexpr int SecondsPerDelivery = 40;
    const int duration = run.Terms.EventDuration;
    const auto permit = static_cast<float>(run.Terms.MinScorePermit);
    if (run.Kind == EventKind::Tournament)
        return RivalForm{0.8f * permit, 2 * permit, duration};
    if (run.Kind == EventKind::Mastery)
        return RivalForm{permit, 4 * permit, duration / SecondsPerJump};
    if (run.Kind.IsRace)
        return RivalForm{run.Kind == EventKind::RaceTrack ? SlowestPaceOnTrack : SlowestPaceInTown, FastestPace};
    const auto base = static_cast<float>(content.SettingsDeliveryEvent.At(run.Row.Delivery).BaseRewardScore);
    return RivalForm{0.5f * base, 2 * base, duration / SecondsPerDelivery};
}
}

Heat Heat::Open(const Content& content, const EventRun& run, const Venue& venue)
{
    const int lateness =
        run.Kind.IsRace ? content.SettingsRace->TimeToLoad : content.EventSettings->DelaySecondsToStart;
    Heat heat{.EventId = run.Row.Id,
              .Uuid = run.Uuid,
              .RoomId = venue.RoomId,
              .IsRace = run.Kind.IsRace,
              .StartTime = run.StartTime,
              .LastEntryTime = std::min(run.StartTime + lateness + EventSlackSeconds, run.EndTime()),
              .EndTime = run.EndTime()};
    std::shared_ptr<const RaceCourse> course;
    if (run.Kind.IsRace)
    {
        const WebContent::Races& race = content.Races.At(run.Row.Race);
        heat.IsOnTrack = run.Kind == EventKind::RaceTrack;
        heat.World = heat.IsOnTrack ? std::string(race.RacePreset) : venue.World;
        heat.Zone = race.AreaPreset;
        heat.Laps = race.Laps;
        // On a track the grid waits for those who are still loading.
        heat.SetOffTime = run.StartTime + (heat.IsOnTrack ? lateness : 0) + SecondsToSetOff;
        course = RaceCourse::Find(heat.World, heat.Zone);
        // A racer who is not seen on the course would be a cheat.
        if (!course)
            return heat;
    }

    const RivalForm form = FormOf(content, run);
    heat.RivalGains = std::max(form.Gains, 1);
    Random dice = run.Dice("rivals");
    std::vector<RiderIdentity> riders = venue.Riders;
    dice.Shuffle(riders);
    const int count = std::min(static_cast<int>(riders.size()), MostRivals);
    for (int index = 0; index < count; ++index)
    {
        const float skill = (static_cast<float>(index) + dice.Value()) / static_cast<float>(count);
        const RiderIdentity& rider = riders[index];
        const float result = Math::Lerp(form.Weakest, form.Strongest, skill);
        Entrant entrant{.UserId = rider.UserId,
                        .Nick = rider.Nick,
                        .BikeId = rider.BikeId,
                        .IsScripted = true,
                        .HasStarted = true,
                        .IsSettled = true};
        if (course)
            heat.LetRace(entrant, course, result);
        else
            entrant.Score = Math::RoundToInt(result);
        heat.Entrants.push_back(entrant);
    }
    return heat;
}

/// The ride takes the same time whenever it is ridden, so its result is known.
void Heat::LetRace(Entrant& rival, std::shared_ptr<const RaceCourse> course, float pace) const
{
    const int place = static_cast<int>(Entrants.size()) + 1;
    const float seconds = RaceRide(std::move(course), place, Laps, pace).SecondsToFinish(ScriptedRider::StepSeconds);
    rival.Pace = pace;
    rival.Score = SecondsToReact + Math::CeilToInt(seconds);
}

std::optional<Heat> Heat::Load(PlayerStore& store, const std::string& key)
{
    try
    {
        if (const std::optional<std::string> text = store.Read(NoOwner, Collection, key))
            return Records::FromText<Heat>(*text);
    }
    catch (const JsonError& error)
    {
        LogSink::Error("The heat \"" + key + "\" is damaged: " + error.what());
    }
    return std::nullopt;
}

void Heat::Save(PlayerStore& store) const
{
    if (std::ranges::all_of(Entrants, &Entrant::IsSettled))
        store.Erase(NoOwner, Collection, Key());
    else
        store.Write(NoOwner, Collection, Key(), Records::ToText(*this));
}

void Heat::ReopenTracks(PlayerStore& store, IEventHost& host, int64_t now)
{
    for (const std::string& key : store.Keys(NoOwner, Collection))
        if (const std::optional<Heat> heat = Load(store, key); heat && heat->IsOnTrack && now < heat->EndTime)
            heat->OpenTrack(host);
}

Entrant* Heat::Find(std::string_view userId)
{
    const auto found = std::ranges::find(Entrants, userId, &Entrant::UserId);
    return found == Entrants.end() ? nullptr : &*found;
}

void Heat::Arrive(int64_t now)
{
    if (std::ranges::none_of(Entrants, &Entrant::IsScripted))
        SetOffTime = std::min(now, LastEntryTime - EventSlackSeconds) + SecondsToSetOff;
}

int Heat::LeastSeconds() const
{
    // The best bikes are faster on the straights than a scripted rider, and gates can be cut.
    constexpr float ShareOfFaultlessRide = 0.5f;
    std::shared_ptr<const RaceCourse> course = RaceCourse::Find(World, Zone);
    if (!course)
        return 0;
    const RaceRide faultless(std::move(course), /*place*/ 1, Laps, /*pace*/ 1);
    return Math::TruncateToInt(ShareOfFaultlessRide * faultless.SecondsToFinish(ScriptedRider::StepSeconds));
}

void Heat::Finish(Entrant& racer, int seconds, std::span<const std::string> arrivedRivals)
{
    int arrivals = std::ranges::max(Entrants, {}, &Entrant::Arrival).Arrival;
    for (Entrant& rival : Entrants)
    {
        if (!rival.IsScripted || rival.Arrival > 0)
            continue;
        if (rival.Score < seconds || std::ranges::count(arrivedRivals, rival.UserId) > 0)
        {
            rival.Score = std::min(rival.Score, seconds);
            rival.Arrival = ++arrivals;
        }
        else
            rival.Score = std::max(rival.Score, seconds);
    }
    racer.Score = seconds;
    racer.Arrival = ++arrivals;
}

bool Heat::IsDecided(int64_t now) const
{
    const auto isRiding = [now](const Entrant& entrant) {
        const bool hasLeft = entrant.GoneSince > 0 && now - entrant.GoneSince >= SecondsToComeBack;
        return entrant.HasStarted && !entrant.IsScripted && entrant.Arrival == 0 && !hasLeft;
    };
    const auto knowsResult = [](const Entrant& entrant) { return entrant.IsSettled && !entrant.IsScripted; };
    const bool isRaceOver = IsRace && now > LastEntryTime && std::ranges::none_of(Entrants, isRiding);
    return isRaceOver || std::ranges::any_of(Entrants, knowsResult) || now >= EndTime + EventSlackSeconds ||
           now < StartTime - LongestLeadSeconds;
}

std::vector<const Entrant*> Heat::Ranking() const
{
    std::vector<const Entrant*> ranking;
    for (const Entrant& entrant : Entrants)
        if (!IsCanceled && (IsRace ? entrant.IsScripted || entrant.Arrival > 0 : entrant.HasStarted))
            ranking.push_back(&entrant);
    std::ranges::stable_sort(ranking, {}, [this](const Entrant* entrant) {
        return IsRace ? std::tuple(entrant->Score, entrant->Arrival == 0, entrant->Arrival)
                      : std::tuple(-entrant->Score, entrant->IsScripted, 0);
    });
    return ranking;
}

std::vector<RivalPart> Heat::RivalParts() const
{
    std::vector<RivalPart> parts;
    for (const Entrant& entrant : Entrants)
        if (entrant.IsScripted)
        {
            const float lead = static_cast<float>(parts.size()) / MostRivals;
            parts.push_back({entrant.UserId, Uuid, StartTime, EndTime, entrant.Score, RivalGains, lead});
            const auto place = static_cast<int>(parts.size());
            if (IsRace)
                parts.back().Race = {World, Zone, place, Laps, entrant.Pace, SetOffTime + SecondsToReact};
        }
    return parts;
}
}
