#include "Client/Missions/Event/ParticipantTable.h"

namespace Game
{
void ParticipantTable::AddParticipant(int64_t netId)
{
    SyncParticipantPoints(netId, GetParticipantScores(netId));
}

void ParticipantTable::SyncParticipantPoints(int64_t netId, int score)
{
    const auto known = std::ranges::find(_participants, netId, &Participant::NetId);
    if (known == _participants.end())
        _participants.push_back({netId, score});
    else if (std::exchange(known->Score, score) == score)
        return;
    _changed.Execute();
}

void ParticipantTable::RemoveParticipant(int64_t netId)
{
    if (std::erase_if(_participants, [netId](const Participant& one) { return one.NetId == netId; }) > 0)
        _changed.Execute();
}

int ParticipantTable::GetParticipantScores(int64_t netId) const
{
    const auto known = std::ranges::find(_participants, netId, &Participant::NetId);
    return known == _participants.end() ? 0 : known->Score;
}

std::vector<ParticipantTable::Participant> ParticipantTable::SortedTopScores() const
{
    std::vector<Participant> sorted = _participants;
    std::ranges::stable_sort(sorted, std::greater(), &Participant::Score);
    return sorted;
}
}
