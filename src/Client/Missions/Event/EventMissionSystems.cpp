/*
 * Gives notice of events that are about to start, and claims and shows the results of those that
 * have ended. The constructor subscribes to the notices, while AskShowRewards starts one task that
 * goes through its stages in order and waits for each result window to close before the next
 * claim. The stages share ClaimAndShow, which stores the claim, asks the server and decides
 * whether the result is worth a window. The stored claims let a later round ask again for an
 * answer that was lost.
 */
#include "Client/Missions/Event/EventMissionSystems.h"

#include "Client/Events/Views/EventNotices.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Event/EventResultWindow.h"
#include "Client/Missions/Event/RepeatPolicy.h"
#include "Client/Missions/IMissionsSystem.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Engine/Base/Format.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserFinishedEvents.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
constexpr float SecondsBetweenRewards = 0.5f;
constexpr RepeatPolicy WhileARaceLasts{.PauseSeconds = 3};
}

EventMissionSystems::EventMissionSystems(Params params) : _params(std::move(params))
{
    // Both sources of notices below pass through this gate. A notice that the tutorial doesn't
    // allow is dropped, not put off.
    const auto tell = [this](const std::shared_ptr<IEvent>& event) {
        const TutorialGate& tutorial = *_params.World.Tutorial;
        // A newcomer's first missions are not talked over.
        const bool isInFirstMission =
            !tutorial.TutorialCompleted().Value() && _params.World.Observer->HasActiveMission();
        if (tutorial.IsAllowedOnStep(TutorialIndex::BikeCollect) && !isInFirstMission)
            _params.StartNotice->Show(event);
    };
    // The search below keeps a reference to these events, so the user must outlive the
    // subscriptions, which end with Dispose.
    const UserEvents& events = _params.World.User->Events();
    events.TimeToNotifyHUD().Subscribe(tell).AddTo(_disposables);
    // Who comes into the city after a notice has missed it. One kind of event after the other is heard of.
    const auto findNear = [&events]() -> std::shared_ptr<IEvent> {
        const UserEvents::Events available = events.GetAvailableEvents();
        const auto isNear = [](const auto& event) { return event->State().Value() == EventStates::Pending; };
        const auto next = std::ranges::find_if(available, isNear);
        return next == available.end() ? nullptr : *next;
    };
    // StartWith makes it look at once, without waiting for an update. First ends the search at the
    // first pending event, so it yields one at most, and later ones come through TimeToNotifyHUD.
    events.Updated()
        .StartWith()
        .Map(findNear)
        .First([](const std::shared_ptr<IEvent>& event) { return event != nullptr; })
        .Subscribe(tell)
        .AddTo(_disposables);
}

bool EventMissionSystems::HasActiveEvent() const
{
    return std::ranges::any_of(_params.Systems,
                               [](const Ref<IMissionsSystem>& system) { return system->Mission() != nullptr; });
}

void EventMissionSystems::AskShowRewards()
{
    // The running sequence is kept with the subscriptions, so that Dispose lets go of it too.
    ShowAllRewards().AddTo(_disposables);
}

Task<> EventMissionSystems::ShowAllRewards()
{
    // What is claimed from now on is shown by whoever claims it.
    const std::vector<EventClaimData> unheard = _params.World.Storage->Runtime.EventClaims;
    // Before all others, as the server repeats only the results that it has told last.
    co_await ShowUnheardRewards(unheard, Briefly);
    co_await ShowPlacedRewards(&EventKind::Mastery);
    co_await ShowDeliveryRewards();
    co_await ShowPlacedRewards(&EventKind::Tournament);
    // This goes through the same copy again. Claims that have been answered since are gone from
    // the storage and are skipped, and the rest are asked for with pauses of 3 seconds.
    co_await ShowUnheardRewards(unheard, WhileARaceLasts);
}

/// In a race, others may still be riding.
Task<> EventMissionSystems::ShowUnheardRewards(std::vector<EventClaimData> claims, RepeatPolicy policy)
{
    for (const EventClaimData& claim : claims)
    {
        // The storage is looked at again for each claim, because the awaits between them leave
        // time for it to be answered elsewhere. Claims of another user stay stored and aren't
        // asked for.
        const bool isUnheard = claim.UserId == _params.World.User->UserId() &&
                               std::ranges::count(_params.World.Storage->Runtime.EventClaims, claim) > 0;
        const WebContent::EventEntries* row = _params.World.Content->EventEntries.Find(claim.EventId);
        const EventKind* kind = row ? EventKind::Of(*row) : nullptr;
        // ClaimAndShow reads the terms without a check, so a claim whose row, kind or settings the
        // content lacks must be left out here.
        if (isUnheard && kind && kind->TermsOf(*_params.World.Content, *row))
            co_await ClaimAndShow(kind, row, claim.EventUUID, policy);
    }
}

/// The server takes a run off the list when it pays, so one that has no result yet is asked for again.
Task<> EventMissionSystems::ShowPlacedRewards(const EventKind* kind)
{
    // This refers to the live list, not to a copy, so each turn sees what the server has taken off
    // in the meantime.
    const auto& waiting = FinishedEventsOf(*_params.World.User, *kind)->NotRewardedEvents();
    // The cap ends the loop even if a run stays on the list after every claim.
    for (int attempt = 0; attempt < ShowRewardsMaxIterations && !waiting.Value().empty(); ++attempt)
    {
        // The run is copied, as the list may change while the claim is awaited.
        const FinishedEventsDiff::Run first = waiting.Value().front();
        const WebContent::EventEntries* row = RowOf(*kind, first.id);
        // Without its row a run can't be claimed and would be met again at the front, so the whole
        // kind stops here. It also stops while the player is still in a mission whose own result
        // is on this list.
        if (!row || IsInUnrewardedEvent(*kind))
            co_return;
        co_await ClaimAndShow(kind, row, first.uuid);
        co_await Delay(SecondsBetweenRewards);
    }
}

/// Each is asked for until the server answers, but not for long.
Task<> EventMissionSystems::ShowDeliveryRewards()
{
    // Unlike the placed kinds, this works on a copy, so each run on it gets one claim, and a
    // missing row skips only that run. No more than the first 100 are taken.
    UserFinishedEvents::Runs waiting = _params.World.User->DeliveryEvent().NotRewardedEvents().Value();
    waiting.resize(std::min<size_t>(waiting.size(), ShowRewardsMaxIterations));
    for (const FinishedEventsDiff::Run& run : waiting)
        if (const WebContent::EventEntries* row = RowOf(EventKind::MassDelivery, run.id))
            co_await ClaimAndShow(&EventKind::MassDelivery, row, run.uuid);
}

const WebContent::EventEntries* EventMissionSystems::RowOf(const EventKind& kind, int id) const
{
    const Content& content = *_params.World.Content;
    const WebContent::EventEntries* row = content.EventEntries.Find(id);
    // A row without its settings counts as missing, so callers may use the terms of any row they
    // get from here.
    if (row && kind.TermsOf(content, *row))
        return row;

    if (kind == EventKind::Tournament)
        Log::Error(row ? Format("Can't read rewards. Tournament event settings with ID [{0}] not found in content",
                                row->Tournament)
                       : Format("Can't read rewards. Event with ID [{0}] not found in content.", id));
    else if (row)
        Log::Error(Format("Cant read rewards. {0} event settings with id [{1}] not found.",
                          kind == EventKind::Mastery ? "Mastery" : "Delivery", id));
    else
        Log::Error(Format("Cant read rewards. Event in library with id [{0}] not found.", id));
    return nullptr;
}

bool EventMissionSystems::IsInUnrewardedEvent(const EventKind& kind) const
{
    const UserFinishedEvents& waiting = *FinishedEventsOf(*_params.World.User, kind);
    return std::ranges::any_of(_params.Systems, [&](const Ref<IMissionsSystem>& system) {
        // A mission's ID is compared with the UUIDs of the runs that still wait for their reward.
        return system->Mission() && waiting.HasNotRewardedUUID(system->Mission()->ID());
    });
}

Task<> EventMissionSystems::ClaimAndShow(const EventKind* kind, const WebContent::EventEntries* row, std::string uuid,
                                         RepeatPolicy policy)
{
    RuntimeLocalData& stored = _params.World.Storage->Runtime;
    // The claim is stored, and the storing awaited, before the server is asked. If the game ends
    // before the answer comes, the next game still finds it.
    const TaskHandle storing = stored.ClaimEvent({_params.World.User->UserId(), row->Id, uuid});
    co_await WhenEnded(storing);
    // The request may be sent several times, so it holds its own copy of the run.
    const auto ask = [requests = _params.World.User->Events().Requests(*kind), run = EventRunId{row->Id, uuid}] {
        return requests.Rewards(run);
    };
    // One whose answer was late or lost has been paid, and would be on no list at the next ride-out.
    const auto isAnswered = [](const EventRewardsReply& reply) { return reply.Result || !reply.ErrorMessage.empty(); };
    const auto asked = AskUntil(policy, ask, isAnswered);
    const EventRewardsReply reply = co_await asked;
    // A refusal with a message is an answer too and ends the claim. With no answer at all it stays
    // stored for a later round.
    if (isAnswered(reply))
        stored.DropEventClaim(uuid);
    // In a race, a result without a place above 0 isn't shown.
    const bool isInResult = reply.Result && (!kind->IsRace || reply.Result->Place > 0);
    // The least score is included: with a minimum of 50, a score of 49 has been claimed but opens
    // no window, while 50 does.
    if (!isInResult || reply.Result->Score < kind->TermsOf(*_params.World.Content, *row)->MinScorePermit)
        co_return;
    EventResultData result = *reply.Result;
    // Boards of other kinds than races are put in order here, highest score first, and riders with
    // equal scores keep the order in which they came.
    if (!kind->IsRace)
        std::ranges::stable_sort(result.Leaderboard, std::greater(), &EventLeaderboardRow::Score);
    const Task<> shown = ShowEventResult(_params.World, {row->Id, uuid}, result);
    co_await shown;
}
}
