#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace Game
{
class Content;

namespace WebContent
{
struct EventEntries;
}

/// What the settings of every kind say about one row of the cycle.
struct EventTerms
{
    /// Seconds from the start to the end of the mission.
    int MissionDuration = 0;
    /// Seconds; for a race its preparation is included.
    int EventDuration = 0;
    /// The least score that counts; 0 for the kinds that have none.
    int MinScorePermit = 0;
};

/// All that sets the five kinds of timed event apart, for the client and the realm alike. There is one object for each.
struct EventKind
{
    static const EventKind Tournament, Mastery, MassDelivery, RaceCity, RaceTrack;
    static std::span<const EventKind* const> All();
    /// Null if the row's `EventTypeCode` is none of the five.
    static const EventKind* Of(const WebContent::EventEntries& row);

    bool operator==(const EventKind& other) const { return this == &other; }
    /// "race_track_event_start" for `EventOperations::Start`.
    std::string CallName(std::string_view operation) const;

    /// The code of its `EventTypes` record.
    std::string_view Code;
    std::string_view CallPrefix;
    /// None if the game data lacks the row's settings.
    std::optional<EventTerms> (*TermsOf)(const Content& content, const WebContent::EventEntries& row);
    /// The event under which analytics books its rewards.
    std::string_view RewardEvent;
    std::string_view RewardItem; ///< The item under which it does.

    /// The server takes the time of a race, so its complete call carries no score. A race that has started is not
    /// checked with the server again, as the other kinds are.
    bool IsRace = false;
    /// A refresh that finds the run cancelled or finished cancels the event.
    bool IsCanceledByRefresh = false;
    /// `GeneratedDataUpdated` is raised also when the server lists no run.
    bool ReportsMissingRun = false;
};
}
