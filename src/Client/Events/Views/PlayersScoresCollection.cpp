/*
 * Keeps the riders sorted at all times: an update takes out the old entry, inserts the new one at
 * its place and numbers the whole list again.
 */
#include "Client/Events/Views/PlayersScoresCollection.h"

#include <algorithm>

namespace Game
{
void PlayersScoresCollection::SyncScores(const std::string& nickname, int scores)
{
    std::erase_if(_sortedPlayerScores, [&](const PlayerScore& rider) { return rider.Nickname == nickname; });
    // A total below the least score leaves the rider out, even if he was listed before.
    if (scores >= _minScorePermit)
    {
        // With Ann and Cid both at 50, Bob's 50 goes in before Cid.
        const auto next = std::ranges::find_if(_sortedPlayerScores, [&](const PlayerScore& rider) {
            return rider.Score < scores || (rider.Score == scores && nickname < rider.Nickname);
        });
        _sortedPlayerScores.insert(next, {nickname, scores});
    }
    int position = 0;
    for (PlayerScore& rider : _sortedPlayerScores)
        rider.Position = ++position;
}

std::vector<PlayersScoresCollection::PlayerScore> PlayersScoresCollection::GetPlayersForTop(
    const std::string& nickname) const
{
    std::vector<PlayerScore> top;
    std::ranges::copy_if(_sortedPlayerScores, std::back_inserter(top), [&](const PlayerScore& rider) {
        return rider.Position <= LeaderboardVisibleMaxPlayers || rider.Nickname == nickname;
    });
    return top;
}
}
