#include "Client/Missions/Event/ParticipantTable.h"

#include <algorithm>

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
    std::erase(_orderOfChanges, netId);
    _orderOfChanges.push_back(netId);
    _changed.Execute();
}

void ParticipantTable::RemoveParticipant(int64_t netId)
{
    std::erase(_orderOfChanges, netId);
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

int ParticipantTable::GetPlace(int64_t netId) const
{
    const auto own = std::ranges::find(_orderOfChanges, netId);
    if (own == _orderOfChanges.end())
        return 0;
    const int score = GetParticipantScores(netId);
    const auto isAhead = [&](int64_t other) { return GetParticipantScores(other) > score; };
    const auto isLevel = [&](int64_t other) { return GetParticipantScores(other) == score; };
    return 1 + static_cast<int>(std::ranges::count_if(_orderOfChanges, isAhead) +
                                std::count_if(_orderOfChanges.begin(), own, isLevel));
}
}
