#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

#include <map>
#include <string>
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
    /// Enters it if need be. Whose `userId` is given may come back from a lost room under another `netId`; an equal
    /// score has then been reached when it was first told.
    void SyncParticipantPoints(int64_t netId, int score, const std::string& userId = {});
    void RemoveParticipant(int64_t netId);

    /// 0 for one who is not there.
    int GetParticipantScores(int64_t netId) const;
    /// The highest first; equal scores in the order of their entry.
    std::vector<Participant> SortedTopScores() const;
    /// In a race: from 1, and of two equal scores the one that was reached first is ahead. 0 for one who is not there.
    int GetPlace(int64_t netId) const;

    Observable<> Changed() const { return _changed; }

private:
    struct Entry : Participant
    {
        /// Of two equal scores the one with the lower turn was reached first.
        int Turn = 0;
    };

    int TurnOf(const std::string& userId, int score);
    std::vector<Entry>::const_iterator Find(int64_t netId) const;

    std::vector<Entry> _participants;
    /// The latest of each rider, by user id; the network id is another after each reconnect.
    std::map<std::string, Entry> _latest;
    int _turnCount = 0;
    ReactiveCommand<> _changed;
};
}
