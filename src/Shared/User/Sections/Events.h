#pragma once

// Timed events.

#include "Shared/User/Sections/Common.h"

namespace Game
{
struct EventsDiff
{
    RECORD(EventsDiff)
    struct ChangedEvent
    {
        RECORD(ChangedEvent)
        int id = 0;
        std::string state;
    };
    int64_t startCycleTime = 0;
    int64_t cycleDurationSeconds = 0;
    OptionalList<ChangedEvent> changedEvents;
};

/// The player's runs of one kind of event whose reward is still to be claimed.
struct FinishedEventsDiff
{
    RECORD(FinishedEventsDiff)
    struct Run
    {
        RECORD(Run)
        int id = 0;
        std::string uuid;
    };
    OptionalList<Run> notRewarded;
};
using MasteryEventDiff = FinishedEventsDiff;
using DeliveryEventDiff = FinishedEventsDiff;
using TournamentEventDiff = FinishedEventsDiff;
}
