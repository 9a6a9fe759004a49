#pragma once

// When the timed events run, and what is drawn for them. All of it follows from the game data and the clock, so it is
// the same for all players and after a restart, and nothing is stored. Times are Unix seconds.

#include "Shared/Events/EventKind.h"
#include "Shared/Events/EventReplies.h"

namespace Engine
{
class Random;
}

namespace LocalRealm
{
/// A client's clock may be this far off the realm's, and its last score this late.
constexpr int EventSlackSeconds = 3;

/// One run of one row of the cycle.
struct EventRun
{
    int64_t EndTime() const { return StartTime + Terms.EventDuration; }
    std::string_view StateAt(int64_t now) const;
    /// Draws the same for the same run and `purpose`.
    Engine::Random Dice(std::string_view purpose) const;

    const Game::WebContent::EventEntries& Row;
    const Game::EventKind& Kind;
    Game::EventTerms Terms;
    int64_t StartTime = 0;
    std::string Uuid;
};

int64_t EventCycleDuration(const Game::Content& content);
/// Cycles follow each other from the beginning of Unix time. The gap between two belongs to the later one, so that a
/// client whose clock is a moment ahead is not given the runs of the cycle that it has just left.
int64_t EventCycleStart(const Game::Content& content, int64_t now);

/// The run of a row in the cycle of `now`; none if the row is missing, switched off, or lacks its settings.
std::optional<EventRun> FindEventRun(const Game::Content& content, int rowId, int64_t now);
/// The start of the first run of a row that begins after `time`. Throws if the row has no runs.
int64_t NextEventStart(const Game::Content& content, int rowId, int64_t time);

Game::GeneratedMissionInfoData GenerateEventData(const Game::Content& content, const EventRun& run, int64_t now);
}
