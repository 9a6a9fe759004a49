#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

#include <vector>

namespace Game
{
/// The live scores of one event, by the ids of the network players.
class ParticipantTable
{
public:
    struct Participant
    {
        bool operator==(const Participant&) const = default;

        int64_t NetId = 0;
        int Score = 0;
    };

    /// Adds a participant with 0 points; one who is listed keeps theirs.
    void AddParticipant(int64_t netId);
    /// Enters it if need be.
    void SyncParticipantPoints(int64_t netId, int score);
    void RemoveParticipant(int64_t netId);

    /// 0 for one who is not there.
    int GetParticipantScores(int64_t netId) const;
    /// The highest first; equal scores in the order of their entry.
    std::vector<Participant> SortedTopScores() const;
    /// In a race: from 1, and of two equal scores the one that was reached first is ahead. 0 for one who is not there.
    int GetPlace(int64_t netId) const;

    Observable<> Changed() const { return _changed; }

private:
    std::vector<Participant> _participants;
    /// Who has last changed comes last.
    std::vector<int64_t> _orderOfChanges;
    ReactiveCommand<> _changed;
};
}
