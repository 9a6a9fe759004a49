#pragma once

#include "Client/Missions/Follow/IFollowTarget.h"
#include "Shared/Missions/PursuitRules.h"

namespace Game
{
/// A pursuit on offer. It never expires.
class FollowMission : public IMission
{
public:
    static constexpr const char* TitleCode = "quest_pursuit_title";
    static constexpr const char* DescriptionCode = "quest_startscreen_text_pursuit";

    FollowMission(const WebContent::FollowMissonsSettings& settings, FollowMissionGeneratedData data);

    const FollowMissionGeneratedData& Data() const { return _data; }
    /// Seconds.
    double Duration() const { return _data.Duration; }
    /// The most that keeping the distance can earn.
    int BonusReward() const { return _bonusReward; }

    MissionType Type() const override { return MissionType::Follow; }
    std::string ID() const override { return _data.Id; }
    int Reward() const override { return _data.BaseReward; }
    Vector3 Position() const override { return _data.StartPoint.Position; }
    Vector3 GpsArrowTargetPosition() const override { return Position(); }
    Observable<> Expired() const override;
    double TimeLeft() const override { return std::numeric_limits<double>::max(); }
    void Dispose() override {}

    std::string AnalyticsStageCoords() const override { return AnalyticConsts::ToAnalyticsCoords(Position()); }
    std::string AnalyticsStageType() const override { return "follow"; }
    std::string AnalyticsStageMode() const override { return EnumText(_data.TargetType); }
    std::string AnalyticsMode() const override;
    std::string AnalyticsDifficulty() const override { return _data.IsCarefulTarget ? "attentive" : "regular"; }
    int AnalyticsBaseTime() const override;
    int AnalyticsActiveTime() const override { return 0; }

private:
    FollowMissionGeneratedData _data;
    int _bonusReward = 0;
};

/// A pursuit that is being ridden, from the moment at which it is made. It owns its target, and runs on game time.
class ActiveFollowMission : public FollowMission
{
public:
    ActiveFollowMission(const WebContent::FollowMissonsSettings& settings, const FollowMissionGeneratedData& data,
                        Ref<IFollowTarget> target);

    const PursuitRules& Rules() const { return _rules; }
    /// Call it once a frame.
    void Update(Vector3 playerPosition);

    // Seconds.
    double ActiveDuration() const;
    double ActiveTimeLeft() const { return std::max(0.0, Duration() - ActiveDuration()); }
    /// How much of its time has passed, in percent.
    int Progress() const;

    bool IsWatched() const override { return true; }
    /// Where the target is; after the end, where it was last.
    Vector3 GpsArrowTargetPosition() const override { return _target ? _target->WorldPosition() : _lastTargetPosition; }
    int AnalyticsActiveTime() const override;
    void Dispose() override;

private:
    PursuitRules _rules;
    Ref<IFollowTarget> _target;
    Vector3 _lastTargetPosition;
};
}
