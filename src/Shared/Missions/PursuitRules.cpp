/*
 * Runs one pursuit as a small state machine driven by Update. Each update sorts the distance into
 * one of three zones, and the zone decides whether a scale grows or a bonus is earned. A single
 * timestamp, shared by all three zones, paces both and restarts when the zone changes. Failure is
 * not stored but read from the scales, and the win flag overrides it.
 */
#include "Shared/Missions/PursuitRules.h"

#include "WebContent/Records/CampaignRecords.h"

#include <utility>

namespace Game
{
const EnumDesc& DescOf(FollowMissionFailureReason)
{
    using enum FollowMissionFailureReason;
    static const EnumDesc desc{{{DetectedByFollowTarget, "lose_toclose"},
                                {FollowTargetLost, "lose_tofar"},
                                {RejectedByUser, "lose_cancel"},
                                {Leave, "lose_leave"}}};
    return desc;
}

PursuitRules::PursuitRules(const WebContent::FollowMissonsSettings& settings, FollowMissionGeneratedData terms,
                           double startTime)
    : _settings(settings), _terms(std::move(terms)), _startTime(startTime), _lastValuesUpdateTime(startTime)
{
}

void PursuitRules::Update(double now, float distance)
{
    if (IsOver())
        return;
    // The exchange stores the new state and yields the old one, so time spent in one zone never
    // counts towards growth or a bonus in the next.
    if (const FollowState state = StateAt(distance); std::exchange(_state, state) != state)
        _lastValuesUpdateTime = now;

    switch (_state)
    {
    case FollowState::InDetectionArea: GrowScale(_detectionValue, DetectionDelayFromMissionStart, now); break;
    case FollowState::InFollowArea: EarnBonus(now); break;
    case FollowState::OutOfFollowArea: GrowScale(_looseTargetValue, LooseTargetDelayFromMissionStart, now); break;
    }
    // Set after the scales have grown; Failure() looks at this flag first, which is what lets the
    // win prevail.
    _isWon = now - _startTime >= _terms.Duration;
}

FollowState PursuitRules::StateAt(float distance) const
{
    // Tested first, so the detection area wins where the two overlap. Limits belong to the outer
    // zone: with distances 10 and 50, exactly 10 is in the follow area and exactly 50 is out of
    // it.
    if (distance < _terms.DetectionDistance)
        return FollowState::InDetectionArea;
    return distance < _terms.FollowDistance ? FollowState::InFollowArea : FollowState::OutOfFollowArea;
}

void PursuitRules::GrowScale(float& value, double delayFromStart, double now)
{
    // The timestamp is left alone during the initial delay, so a rider who has been in the zone
    // long enough gets the first increment as soon as the delay is over.
    if (now - _startTime <= delayFromStart || now - _lastValuesUpdateTime <= _settings.TimeToUpdateScale.Seconds())
        return;
    // One increment at most per update, however long the frame was.
    value += _settings.ScaleIncrement * (_terms.IsCarefulTarget ? _settings.CarefullTargetTimeMultiplier : 1);
    _lastValuesUpdateTime = now;
}

/// The wait before the first bonus is served once for each unbroken stretch.
void PursuitRules::EarnBonus(double now)
{
    const double wait = _settings.MinBonusTimeMs.Seconds();
    if (now - _lastValuesUpdateTime <= wait + _settings.BonusTimer.Seconds())
        return;
    _bonusAmount += _settings.BonusSoft;
    // Backdating by the wait leaves only BonusTimer to pass for the next bonus. With a wait of 3
    // and a timer of 1, a stretch entered at 10 pays just after 14; the timestamp becomes about
    // 11, and the next bonus follows just after 15.
    _lastValuesUpdateTime = now - wait;
}

std::optional<FollowMissionFailureReason> PursuitRules::Failure() const
{
    if (_isWon)
        return std::nullopt;
    // One size serves both scales. RejectedByUser and Leave are never returned here, as they don't
    // follow from the distance.
    if (_detectionValue >= _settings.DetectionScaleSize)
        return FollowMissionFailureReason::DetectedByFollowTarget;
    if (_looseTargetValue >= _settings.DetectionScaleSize)
        return FollowMissionFailureReason::FollowTargetLost;
    return std::nullopt;
}

float PursuitRules::DetectionShare() const
{
    // Can exceed 1, since the value isn't clamped: increments of 30 on a size of 100 stop at 120,
    // which gives 1.2.
    return _detectionValue / _settings.DetectionScaleSize;
}

float PursuitRules::LooseTargetShare() const
{
    return _looseTargetValue / _settings.DetectionScaleSize;
}
}
