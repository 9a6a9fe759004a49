#pragma once

#include "Client/FastTrackMissions/FastTrackMissionMonitorView.h"
#include "Client/Missions/IMission.h"

namespace Game
{
namespace WebContent
{
struct FastTrackMissions;
}

/// How a run has ended.
struct FastTrackResult
{
    enum class Type
    {
        None,      ///< the player has dropped it
        Succeeded, ///< it has beaten the player's best, with all checkpoints or not
        Failed,
        Cancelled, ///< the server has changed the player's fast tracks meanwhile
    };

    std::string Code;
    int PointsReachedCount = 0;
    /// The player's best when it began.
    int BestBefore = 0;
    Type AssignedType = Type::None;
};

/// What a run pays that has beaten the best.
struct FastTrackReward
{
    static FastTrackReward Of(const WebContent::FastTrackMissions& record, int best, int pointsReached);
    /// The name of its claim, for `RewardClaim`.
    static std::string ThingOf(const std::string& code);

    /// Given only while the best is 0.
    std::optional<int> Base;
    /// The points for the checkpoints beyond the best.
    int Points = 0;
};

/// The types of bike that a fast track admits, in the present language: "Street, Cross". Empty if it admits every bike.
std::string RequiredBikeTypesOf(const WebContent::FastTrackMissions& record);

/// One run. Its clock is game time, so slow motion costs the rider nothing.
class FastTrackMission final : public Object, public IMission, public IFastTrackRun
{
public:
    /// `route` has a position for each step.
    FastTrackMission(const WebContent::FastTrackMissions& record, int best, std::vector<Vector3> route);

    int Best() const { return _best; }
    bool IsDone() const { return _pointsReachedCount.Value() >= PointsCount(); }
    /// The gate to ride to now, and the one after that.
    std::vector<Vector3> NextGates() const;
    void ReachPoint() { _pointsReachedCount.SetValue(_pointsReachedCount.Value() + 1); }

    const std::string& Code() const override { return _code; }
    const ReadOnlyProperty<int>& PointsReachedCount() const override { return _pointsReachedCount; }
    int PointsCount() const override { return static_cast<int>(_route.size()); }
    float SecondsLeft() const override;
    float NormalizedTimeLeft() const override;
    int Reward() const override;

    MissionType Type() const override { return MissionType::FastTrack; }
    std::string ID() const override { return _code; }
    /// Where the checkpoint to ride to stands; zero after the last.
    Vector3 Position() const override { return IsDone() ? Vector3::Zero : _route[_pointsReachedCount.Value()]; }
    Vector3 GpsArrowTargetPosition() const override { return Position(); }
    Observable<> Expired() const override;
    double TimeLeft() const override { return 0; }
    void Dispose() override {}

    std::string AnalyticsStageCoords() const override { return {}; }
    std::string AnalyticsStageType() const override { return {}; }
    std::string AnalyticsStageMode() const override { return {}; }
    std::string AnalyticsMode() const override { return {}; }
    std::string AnalyticsDifficulty() const override { return {}; }
    int AnalyticsBaseTime() const override { return 0; }
    int AnalyticsActiveTime() const override { return 0; }

private:
    const WebContent::FastTrackMissions& _record;
    std::string _code;
    int _best;
    std::vector<Vector3> _route;
    double _startedTime;
    ReactiveProperty<int> _pointsReachedCount;
};

/// A start point, as the map lists it. It does not expire.
class FastTrackActivity final : public IMapActivity
{
public:
    FastTrackActivity(std::string code, Vector3 position, int reward)
        : _code(std::move(code)), _position(position), _reward(reward)
    {
    }

    std::string ID() const override { return _code; }
    Vector3 Position() const override { return _position; }
    int Reward() const override { return _reward; }
    Observable<> Expired() const override;
    double TimeLeft() const override { return 0; }

private:
    std::string _code;
    Vector3 _position;
    int _reward;
};
}
