#pragma once

#include "Engine/Base/EnumDesc.h"
#include "Shared/User/MissionData.h"

#include <optional>

namespace Game::WebContent
{
struct FollowMissonsSettings;
}

namespace Game
{
/// Where the rider is, seen from the one who is followed.
enum class FollowState
{
    OutOfFollowArea,
    InFollowArea,
    InDetectionArea,
};

enum class FollowMissionFailureReason
{
    DetectedByFollowTarget,
    FollowTargetLost,
    RejectedByUser,
    Leave,
};

/// Named by the results that they are reported as, such as "lose_tofar".
const EnumDesc& DescOf(FollowMissionFailureReason);

/// Judges one pursuit, of the city or of a campaign, by the distance to its target. Too close fills one scale and too
/// far another, and neither ever falls; the right distance earns a bonus. Times are seconds of one clock.
class PursuitRules
{
public:
    // Seconds from the start in which that scale does not grow: the rider has to find his place first.
    static constexpr double DetectionDelayFromMissionStart = 5;
    static constexpr double LooseTargetDelayFromMissionStart = 10;

    /// `settings` must outlive it.
    PursuitRules(const WebContent::FollowMissonsSettings& settings, FollowMissionGeneratedData terms, double startTime);

    /// Call it once a frame. It changes nothing after the end.
    void Update(double now, float distance);

    /// The time is up. That counts before a scale which fills in the same update.
    bool IsWon() const { return _isWon; }
    std::optional<FollowMissionFailureReason> Failure() const;
    bool IsOver() const { return _isWon || Failure(); }

    double StartTime() const { return _startTime; }
    FollowState CurrentState() const { return _state; }
    // A scale is full at 1.
    float DetectionShare() const;
    float LooseTargetShare() const;
    /// Soft money.
    int BonusAmount() const { return _bonusAmount; }

private:
    FollowState StateAt(float distance) const;
    void GrowScale(float& value, double delayFromStart, double now);
    void EarnBonus(double now);

    const WebContent::FollowMissonsSettings& _settings;
    FollowMissionGeneratedData _terms;
    double _startTime;

    FollowState _state = FollowState::InFollowArea;
    /// When the state last changed, or its value last grew.
    double _lastValuesUpdateTime;
    float _detectionValue = 0;
    float _looseTargetValue = 0;
    int _bonusAmount = 0;
    bool _isWon = false;
};
}
