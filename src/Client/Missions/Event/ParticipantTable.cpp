/*
 * Keeps the participants in the order of their entry and stamps each newly reached score with a
 * rising turn number, by which ties are settled. For riders with a user id the stamp comes from a
 * map that RemoveParticipant leaves alone, so it outlasts a lost connection.
 */
#include "Client/Missions/Event/ParticipantTable.h"

#include <algorithm>

namespace Game
{
void ParticipantTable::AddParticipant(int64_t netId)
{
    // For one who is listed this writes back the same score, which changes no turn and fires
    // nothing.
    SyncParticipantPoints(netId, GetParticipantScores(netId));
}

void ParticipantTable::SyncParticipantPoints(int64_t netId, int score, const std::string& userId)
{
    const auto known = std::ranges::find(_participants, netId, &Participant::NetId);
    if (known == _participants.end())
        _participants.push_back({{netId, score}, TurnOf(userId, score)});
    else if (std::exchange(known->Score, score) == score)
        return;
    else
        known->Turn = TurnOf(userId, score);
    _changed.Execute();
}

int ParticipantTable::TurnOf(const std::string& userId, int score)
{
    if (userId.empty())
        return ++_turnCount;
    Entry& latest = _latest[userId];
    // Turn 0 marks an entry that the lookup has just created, as real turns begin at 1. Whoever
    // had 5 points at turn 3 and returns with 5 gets turn 3 again; with 6 it is a new turn.
    if (latest.Turn == 0 || latest.Score != score)
        latest = {{0, score}, ++_turnCount};
    return latest.Turn;
}

void ParticipantTable::RemoveParticipant(int64_t netId)
{
    if (std::erase_if(_participants, [netId](const Participant& one) { return one.NetId == netId; }) > 0)
        _changed.Execute();
}

std::vector<ParticipantTable::Entry>::const_iterator ParticipantTable::Find(int64_t netId) const
{
    return std::ranges::find(_participants, netId, &Participant::NetId);
}

int ParticipantTable::GetParticipantScores(int64_t netId) const
{
    const auto known = Find(netId);
    return known == _participants.end() ? 0 : known->Score;
}

std::vector<ParticipantTable::Participant> ParticipantTable::SortedTopScores() const
{
    std::vector<Participant> sorted(_participants.begin(), _participants.end());
    std::ranges::stable_sort(sorted, std::greater(), &Participant::Score);
    return sorted;
}

int ParticipantTable::GetPlace(int64_t netId) const
{
    const auto own = Find(netId);
    if (own == _participants.end())
        return 0;
    // With 9 points, 7 at turn 2 and 7 at turn 4, the places are 1, 2 and 3.
    return 1 + static_cast<int>(std::ranges::count_if(_participants, [own](const Entry& other) {
               return other.Score > own->Score || (other.Score == own->Score && other.Turn < own->Turn);
           }));
}
}
