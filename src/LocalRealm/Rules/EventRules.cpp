#include "LocalRealm/Events/EventPrizes.h"
#include "LocalRealm/Events/Heat.h"
#include "LocalRealm/Rules/RuleBook.h"
#include "Shared/User/Calls/Events.h"

namespace LocalRealm
{
namespace
{
/// Far above the fastest bike's metres, and the best stunts' points.
constexpr int MostScorePerSecond = 1000;
constexpr std::string_view EarlierResultsKey = "earlier event results";

/// The section that lists the runs whose reward waits. The races have none.
DiffMember<FinishedEventsDiff> WaitingListOf(const EventKind& kind)
{
    if (kind == EventKind::Tournament)
        return &Diff::tournamentEvent;
    if (kind == EventKind::Mastery)
        return &Diff::masteryEvent;
    return kind == EventKind::MassDelivery ? &Diff::deliveryEvent : nullptr;
}

/// The heat of that run, if the player has entered it and is not settled yet.
std::optional<Heat> OwnHeat(PlayerState& player, const std::string& uuid)
{
    const auto& entries = player.EditLedger().EventEntries;
    const auto entry = std::ranges::find(entries, uuid, &Ledger::EventEntry::Uuid);
    if (entry == entries.end())
        return std::nullopt;
    std::optional<Heat> heat = Heat::Load(player.Transaction.Store(), entry->HeatKey);
    return heat && heat->Find(player.Transaction.UserId()) ? heat : std::nullopt;
}

Entrant& Self(PlayerState& player, Heat& heat)
{
    return Found(heat.Find(player.Transaction.UserId()));
}

/// Takes the run off the ledger and the waiting lists.
void Forget(PlayerState& player, const std::string& uuid)
{
    std::erase_if(player.EditLedger().EventEntries, [&](const auto& entry) { return entry.Uuid == uuid; });
    for (const EventKind* kind : EventKind::All())
        if (const auto list = WaitingListOf(*kind);
            list && FindEntry(player.Read(list).notRewarded, &FinishedEventsDiff::Run::uuid, uuid))
            std::erase_if(*player.Edit(list).notRewarded, [&](const auto& run) { return run.uuid == uuid; });
}

/// The ledger has the result that was claimed last. A client may also have missed some before it, and ask again.
Json EarlierResults(const PlayerState& player)
{
    return player.Transaction.ReadNote(EarlierResultsKey, Json::List());
}

Json ResultOf(PlayerState& player, const std::string& uuid)
{
    const Ledger& ledger = player.EditLedger();
    Require(!uuid.empty(), ERR_NOT_FOUND);
    if (uuid == ledger.LastEventUuid)
        return ledger.LastEventResult;
    const Json results = EarlierResults(player);
    const auto isIt = [&uuid](const Json& entry) { return entry["uuid"].AsText() == uuid; };
    const auto found = std::ranges::find_if(results.Items(), isIt);
    Require(found != results.Items().end(), ERR_NOT_FOUND);
    return (*found)["result"];
}

void KeepLastResult(PlayerState& player)
{
    constexpr size_t Most = 3;
    const Ledger& ledger = player.EditLedger();
    const Json earlier = EarlierResults(player);
    Json kept = Json::List({Json::Object({{"uuid", ledger.LastEventUuid}, {"result", ledger.LastEventResult}})});
    for (const Json& entry : earlier.Items())
        if (kept.Items().size() < Most)
            kept.Add(entry);
    player.Transaction.WritePrivate(EarlierResultsKey, kept);
}

void Settle(PlayerState& player, Heat& heat)
{
    KeepLastResult(player);
    player.EditLedger().LastEventResult = PayOutHeat(player, heat);
    player.EditLedger().LastEventUuid = heat.Uuid;
    Self(player, heat).IsSettled = true;
    heat.Save(player.Transaction.Store());
    Forget(player, heat.Uuid);
}

/// Any program can name itself with a racer's id, so a racer is there as long as one link of that id is.
bool IsRacing(IEventHost& host, const Heat& heat, const Entrant& racer)
{
    return std::ranges::any_of(host.VenuesOf(racer.UserId), [&heat](const Venue& venue) {
        const bool isThere = heat.IsOnTrack ? venue.TrackName == heat.Key() : venue.RoomId == heat.RoomId;
        // Whose game has begun anew may be back in the room, but no longer rides.
        return isThere && venue.EventUuid == heat.Uuid;
    });
}

/// What was noted at an earlier question may be long over.
void NoteWhoHasLeft(PlayerState& player, Heat& heat)
{
    IEventHost* const host = player.Context.EventHost;
    if (!host || !heat.IsRace)
        return;
    for (Entrant& racer : heat.Entrants)
    {
        if (racer.IsScripted || racer.Arrival > 0)
            continue;
        if (IsRacing(*host, heat, racer))
            racer.GoneSince = 0;
        else if (racer.GoneSince == 0)
            racer.GoneSince = player.Now();
    }
    heat.Save(player.Transaction.Store());
}

/// Settles what no client will ask for: races, which are on no waiting list, runs that the player has only queued for,
/// and those that the game data has lost.
void SettleUnclaimed(PlayerState& player)
{
    for (const Ledger::EventEntry& entry : std::vector(player.EditLedger().EventEntries))
    {
        std::optional<Heat> heat = OwnHeat(player, entry.Uuid);
        if (!heat)
        {
            Forget(player, entry.Uuid);
            continue;
        }
        const WebContent::EventEntries* row = player.GameData.EventEntries.Find(heat->EventId);
        const EventKind* kind = row ? EventKind::Of(*row) : nullptr;
        const Entrant& self = Self(player, *heat);
        const bool willBeClaimed =
            kind && WaitingListOf(*kind) && kind->TermsOf(player.GameData, *row) && self.HasStarted;
        // A link that was lost in the middle of a race signs in as well.
        const bool mayStillFinish =
            heat->IsRace && self.HasStarted && self.Arrival == 0 && player.Now() < heat->EndTime;
        NoteWhoHasLeft(player, *heat);
        try
        {
            if (!willBeClaimed && !mayStillFinish && heat->IsDecided(player.Now()))
                Settle(player, *heat);
        }
        catch (const Refusal&)
        {
            // The purse is full. The prize waits, and the player must still be able to sign in.
        }
    }
}

/// The room in which the player takes part in that run, or is about to. It is one of several if another program uses
/// the player's id and the player's own game has yet to tell its room of the run.
std::vector<Venue> VenuesFor(PlayerState& player, const std::string& uuid)
{
    if (!player.Context.EventHost)
        return {};
    std::vector<Venue> venues = player.Context.EventHost->VenuesOf(player.Transaction.UserId());
    const auto isElsewhere = [&uuid](const Venue& venue) { return venue.EventUuid != uuid; };
    if (!std::ranges::all_of(venues, isElsewhere))
        std::erase_if(venues, isElsewhere);
    return venues;
}

Venue VenueOf(PlayerState& player, const std::string& uuid)
{
    const std::vector<Venue> venues = VenuesFor(player, uuid);
    return venues.empty() ? Venue() : venues.front();
}

/// The run that a call names, which must be one of this kind and of the current cycle.
EventRun RunOf(PlayerState& player, const EventKind& kind, const EventRunId& call)
{
    const std::optional<EventRun> run = FindEventRun(player.GameData, call.eventId, player.Now());
    Require(player.Context.HasEvents && run && run->Kind == kind && run->Uuid == call.eventUUID, ERR_NOT_FOUND);
    return *run;
}

/// The heat that the player is in, or else that of the player's room, entered now. Refuses with `tooLate`.
Heat Enter(PlayerState& player, const EventRun& run, RefusalReason tooLate)
{
    Require(player.Now() < run.EndTime(), tooLate);
    if (std::optional<Heat> own = OwnHeat(player, run.Uuid))
        return *own;
    Require(player.Now() >= run.StartTime - run.Row.SecondsToNotifyHUD - EventSlackSeconds, ERR_TOO_EARLY);
    SettleUnclaimed(player);

    const Heat fresh = Heat::Open(player.GameData, run, VenueOf(player, run.Uuid));
    Heat heat = Heat::Load(player.Transaction.Store(), fresh.Key()).value_or(fresh);
    Require(player.Now() <= heat.LastEntryTime && !heat.Find(player.Transaction.UserId()), tooLate);
    if (run.Kind.IsRace)
        Require(std::ssize(heat.Entrants) < player.GameData.Races.At(run.Row.Race).MaxPlayers, ERR_LIMIT_REACHED);
    heat.Entrants.push_back({.UserId = player.Transaction.UserId(),
                             .Nick = player.Transaction.Username(),
                             .BikeId = player.Read(&Diff::bikes).equippedBikeId});
    player.EditLedger().EventEntries.push_back({run.Uuid, heat.Key()});
    return heat;
}

void CastRivals(const PlayerState& player, const Heat& heat)
{
    if (player.Context.EventHost && !heat.IsCanceled && !heat.IsOnTrack)
        for (const RivalPart& part : heat.RivalParts())
            player.Context.EventHost->Cast(part);
}

void SaveAndCast(PlayerState& player, const Heat& heat)
{
    heat.Save(player.Transaction.Store());
    CastRivals(player, heat);
}

/// After a restart of the realm its riders know nothing of the events that their names stand in.
void CastRivalsAgain(PlayerState& player)
{
    for (const Ledger::EventEntry& entry : player.EditLedger().EventEntries)
        if (const std::optional<Heat> heat = OwnHeat(player, entry.Uuid); heat && player.Now() < heat->EndTime)
            CastRivals(player, *heat);
}

Json StartReply(PlayerState& player, const EventRun& run, const Heat& heat)
{
    const bool isOnTrack = run.Kind == EventKind::RaceTrack;
    Json queue = Json::List();
    int place = 0;
    for (const Entrant& entrant : heat.Entrants)
        queue.Add(heat.IsRace ? Json::Object({{"userId", entrant.UserId}, {isOnTrack ? "position" : "place", ++place}})
                              : Json(entrant.UserId));
    if (!isOnTrack)
        return Json::Object({{"roomId", heat.RoomId}, {"state", EventStateStarted}, {"queue", queue}});

    const TrackRoom track = heat.OpenTrack(Found(player.Context.EventHost));
    const Json room = Json::Object({{"RoomInfo", Json::Object({{"RoomId", track.RoomId}})}});
    const Json server = Json::Object({{"orleansServerIP", track.Address},
                                      {"orleansServerPort", std::to_string(track.WWWPort)},
                                      {"orleansServerPortRealtime", std::to_string(track.RealtimePort)}});
    return Json::Object({{"matching", Json::Object({{"room", room}, {"server", server}, {"players", queue}})}});
}

void GetEventCycle(PlayerState& player, const EmptyRpcParameters&)
{
    const EventsDiff cycle{EventCycleStart(player.GameData, player.Now()), EventCycleDuration(player.GameData)};
    player.Transaction.SetCustomData(Json::Object({{"events", Records::ToText(cycle, {.SkipNone = true})}}));
}

void GetGeneratedData(PlayerState& player, const EventKind& kind, const EmptyRpcParameters&)
{
    EventGeneratedData runs;
    for (const WebContent::EventEntries& row : player.GameData.EventEntries)
    {
        const std::optional<EventRun> run = FindEventRun(player.GameData, row.Id, player.Now());
        if (!player.Context.HasEvents || !run || run->Kind != kind)
            continue;
        runs.push_back(GenerateEventData(player.GameData, *run, player.Now()));
        if (const std::optional<Heat> heat = OwnHeat(player, run->Uuid); heat && heat->IsCanceled)
            runs.back().State = EventStateCanceled;
    }
    player.Transaction.SetCustomData(Json::Object({{"generated", Records::ToJson(runs)}}));
}

void Queue(PlayerState& player, const EventKind& kind, const EventRunId& call)
{
    const EventRun run = RunOf(player, kind, call);
    // Whoever enters in the wrong room competes alone. By the start it shows which one is right.
    if (VenuesFor(player, run.Uuid).size() <= 1)
        SaveAndCast(player, Enter(player, run, ERR_NOT_ALLOWED));
}

void Start(PlayerState& player, const EventKind& kind, const EventRunId& call)
{
    const RefusalReason notStarted = kind.IsRace                       ? ERR_RACE_EVENT_NOT_STARTED
                                     : kind == EventKind::MassDelivery ? ERR_DELIVERY_EVENT_NOT_STARTED
                                                                       : ERR_NOT_ALLOWED;
    const auto answerWith = [&](std::string_view state) {
        Require(!kind.IsRace, notStarted);
        player.Transaction.SetCustomData(Json::Object({{"state", state}}));
    };
    const EventRun run = RunOf(player, kind, call);
    if (player.Now() < run.StartTime - EventSlackSeconds)
        return answerWith(EventStateScheduled);

    Heat heat = Enter(player, run, notStarted);
    const auto isUnderWay = [](const Entrant& entrant) { return entrant.HasStarted && !entrant.IsScripted; };
    const int fewest =
        std::max(run.Row.MinPlayers, kind.IsRace ? player.GameData.Races.At(run.Row.Race).MinPlayers : 0);
    if (std::ranges::none_of(heat.Entrants, isUnderWay) && VenueOf(player, run.Uuid).MemberCount < fewest)
        heat.IsCanceled = true;
    // Who is on the way to the track asks again there.
    if (heat.IsOnTrack && Self(player, heat).HasStarted)
        heat.Arrive(player.Now());
    Self(player, heat).HasStarted = !heat.IsCanceled;
    if (heat.IsCanceled)
        answerWith(EventStateCanceled);
    else
    {
        if (const auto list = WaitingListOf(kind))
            FindOrAdd(player.Edit(list).notRewarded, &FinishedEventsDiff::Run::uuid, {run.Row.Id, run.Uuid});
        player.Transaction.SetCustomData(StartReply(player, run, heat));
    }
    SaveAndCast(player, heat);
}

/// A score that comes after the decision is dropped without a word: an honest client sends one whenever another mission
/// has kept it from the result. The best one stays, as a game that was killed may have lost its last points.
void ReportScore(PlayerState& player, const EventKind&, const EventScoreRpcParameters& call)
{
    std::optional<Heat> heat = OwnHeat(player, call.eventUUID);
    if (!heat || heat->IsRace || heat->IsDecided(player.Now()) || !Self(player, *heat).HasStarted)
        return;
    const int64_t seconds = std::max<int64_t>(player.Now() - heat->StartTime, 0) + EventSlackSeconds;
    int& score = Self(player, *heat).Score;
    score = std::max(score, Capped(call.score, seconds * MostScorePerSecond));
    heat->Save(player.Transaction.Store());
}

void FinishRace(PlayerState& player, const EventKind&, const EventRunId& call)
{
    std::optional<Heat> heat = OwnHeat(player, call.eventUUID);
    Require(heat && heat->IsRace && Self(player, *heat).HasStarted, ERR_NOT_FOUND);
    Entrant& self = Self(player, *heat);
    NoteWhoHasLeft(player, *heat);
    // The link to the room may be down, and the race is ridden to its end all the same.
    self.GoneSince = 0;
    if (self.Arrival > 0 || heat->IsDecided(player.Now()))
        return;
    const int64_t seconds = player.Now() - heat->SetOffTime;
    Require(player.Now() > heat->LastEntryTime && seconds >= heat->LeastSeconds(), ERR_TOO_EARLY);
    heat->Finish(self, static_cast<int>(seconds), VenueOf(player, heat->Uuid).Arrived);
    heat->Save(player.Transaction.Store());
}

/// Until the heat is decided the reply is empty, and the client asks again.
void ClaimRewards(PlayerState& player, const EventKind&, const EventRunId& call)
{
    if (std::optional<Heat> heat = OwnHeat(player, call.eventUUID))
    {
        NoteWhoHasLeft(player, *heat);
        if (!heat->IsDecided(player.Now()))
            return;
        Settle(player, *heat);
    }
    player.Transaction.SetCustomData(ResultOf(player, call.eventUUID));
}

template <class Parameters>
void AddRule(RuleBook& rules, const EventKind& kind, std::string_view operation,
             void (*rule)(PlayerState&, const EventKind&, const Parameters&))
{
    rules.Add(RemoteCall<Parameters>{kind.CallName(operation)},
              [rule, &kind](PlayerState& player, const Parameters& call) { rule(player, kind, call); });
}
}

void AddEventRules(RuleBook& rules)
{
    rules.OnSignIn(SettleUnclaimed);
    rules.OnSignIn(CastRivalsAgain);
    rules.Add(Calls::GetEventCycleData, GetEventCycle);
    for (const EventKind* kind : EventKind::All())
    {
        AddRule(rules, *kind, EventOperations::GetGeneratedData, GetGeneratedData);
        AddRule(rules, *kind, EventOperations::Queue, Queue);
        AddRule(rules, *kind, EventOperations::Start, Start);
        if (kind->IsRace)
            AddRule(rules, *kind, EventOperations::Complete, FinishRace);
        else
            AddRule(rules, *kind, EventOperations::Complete, ReportScore);
        AddRule(rules, *kind, EventOperations::Rewards, ClaimRewards);
    }
}
}
