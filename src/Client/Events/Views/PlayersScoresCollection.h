#pragma once

#include <string>
#include <vector>

namespace Game
{
/// The ranking of a running event: the riders who have reached its least score, the best first, equal ones by name.
class PlayersScoresCollection
{
public:
    static constexpr int LeaderboardVisibleMaxPlayers = 3;

    struct PlayerScore
    {
        bool operator==(const PlayerScore&) const = default;

        std::string Nickname;
        int Score = 0;
        /// From 1.
        int Position = 0;
    };

    explicit PlayersScoresCollection(int minScorePermit = 0) : _minScorePermit(minScorePermit) {}

    /// `scores` replaces the rider's total.
    void SyncScores(const std::string& nickname, int scores);
    /// The top, and after it that rider if he stands below it.
    std::vector<PlayerScore> GetPlayersForTop(const std::string& nickname) const;
    void Clear() { _sortedPlayerScores.clear(); }

private:
    int _minScorePermit;
    std::vector<PlayerScore> _sortedPlayerScores;
};
}
