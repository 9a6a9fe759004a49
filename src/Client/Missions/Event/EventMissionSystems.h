#pragma once

#include "Client/Missions/Event/EventSession.h"

namespace Game
{
class EventStartAttentionInHUDView;
class IMissionsSystem;
struct EventClaimData;

/// The common front of the event missions: it gives notice of an event that is about to start, and shows the results
/// that have waited for the player.
class EventMissionSystems final : public Object
{
public:
    /// The most claims of one kind in one `AskShowRewards`.
    static constexpr int ShowRewardsMaxIterations = 100;

    struct Params
    {
        EventWorld World;
        /// Those of all kinds of event.
        std::vector<Ref<IMissionsSystem>> Systems;
        Ref<EventStartAttentionInHUDView> StartNotice;
    };

    explicit EventMissionSystems(Params params);
    void Dispose() { _disposables.Clear(); }

    /// Whether the player takes part in one. A tournament counts from its start.
    bool HasActiveEvent() const;
    /// Claims and shows one after the other: what an earlier game has not heard of, mastery, mass delivery,
    /// tournaments.
    void AskShowRewards();

private:
    static constexpr RepeatPolicy Briefly{.Repeats = 2};

    Task<> ShowAllRewards();
    Task<> ShowUnheardRewards(std::vector<EventClaimData> claims, RepeatPolicy policy);
    Task<> ShowPlacedRewards(const EventKind* kind);
    Task<> ShowDeliveryRewards();
    /// Logs why, and gives null, if the game data lacks the row or its settings.
    const WebContent::EventEntries* RowOf(const EventKind& kind, int id) const;
    bool IsInUnrewardedEvent(const EventKind& kind) const;
    Task<> ClaimAndShow(const EventKind* kind, const WebContent::EventEntries* row, std::string uuid,
                        RepeatPolicy policy = Briefly);

    const Params _params;
    DisposableGroup _disposables;
};
}
