/*
 * Keeps the rules of one delivery, from an offer with a limited life through the ride to its end.
 * `BeginOffer` starts the offer's clock, `Take` replaces it with the ride's time limit, and then
 * `PassCheckpoint` or `Fail` leads to an end through `SetState`. Listeners may let go of the
 * delivery while it is notifying them, so it holds a reference to itself around those calls. The
 * offer is measured on the engine's real-time clock, the ride in Unix seconds, which lets a stored
 * start be carried on.
 */
#include "Client/Missions/Delivery/DeliveryMission.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/Extensions/TimeExtensions.h"

namespace Game
{
namespace
{
/// Seconds; no offer is gone sooner.
constexpr double ShortestLife = 1;

double UnixNow()
{
    return std::chrono::duration<double>(UtcNow() - EpochTime).count();
}
}

const EnumDesc& DescOf(MissionFailureReasons)
{
    using enum MissionFailureReasons;
    static const EnumDesc desc{{{TimerExpired, "lose_timer"},
                                {CargoDestroyed, "lose_durability"},
                                {PlayerReject, "lose_cancel"},
                                {Leave, "lose_leave"}}};
    return desc;
}

DeliveryMission::DeliveryMission(DeliveryTerms terms) : _terms(std::move(terms)) {}

void DeliveryMission::BeginOffer()
{
    // The exact end is kept for display, while the timer gets whole seconds: a life of 90.2
    // expires after 91, and `TimeLeft` stays at 0 for the rest.
    _expirationTime = Time::RealNow() + _terms.LifeTime;
    const auto life = static_cast<float>(std::max(std::ceil(_terms.LifeTime), ShortestLife));
    _timer = Streams::Timer(life, Clock::Real).Subscribe([this] {
        const auto pin = shared_from_this();
        _expired.Execute();
    });
}

double DeliveryMission::TimeLeft() const
{
    return _expirationTime ? std::max(*_expirationTime - Time::RealNow(), 0.0) : _terms.LifeTime;
}

void DeliveryMission::Take(std::optional<int64_t> startTime)
{
    if (_state.Value() != MissionStates::Untaken || _isDisposed)
        return;
    // The slot is shared with the offer's clock, which must not expire a delivery that is being
    // ridden.
    _timer.Clear();
    // The later steps index the end points without a check, so `Taken` must imply at least one.
    if (_terms.EndPointsData.empty())
        return SetState(MissionStates::Failed);

    _startTime = startTime ? static_cast<double>(*startTime) : UnixNow();
    // A resumed ride gets only the rest: with 300 seconds allowed and a start 120 seconds ago, the
    // timer runs for 180.
    if (_terms.HasTimer() && _terms.RequiredTime > 0)
        _timer = Streams::Timer(static_cast<float>(RequiredTimeLeft())).Subscribe([this] {
            Fail(MissionFailureReasons::TimerExpired);
        });
    SetState(MissionStates::Taken);
}

void DeliveryMission::PassCheckpoint(Vector3 playerPosition)
{
    if (!IsRunning())
        return;
    // The player may have moved since the last update, and the point served is the one closest
    // now.
    UpdateClosestEndPoint(playerPosition);
    _terms.EndPointsData[_closestEndPoint.Value()].SetDelivered();
    if (std::ranges::all_of(_terms.EndPointsData, &MissionPointData::IsDelivered))
        return SetState(MissionStates::Completed);

    const auto pin = shared_from_this();
    // Chosen before the signal, so that its listeners already see the next target.
    UpdateClosestEndPoint(playerPosition);
    _missionPointPassed.Execute();
}

void DeliveryMission::Fail(MissionFailureReasons reason)
{
    if (!IsRunning())
        return;
    // Set before the state, because listeners read the reason as soon as they see `Failed`.
    _failureReason = reason;
    SetState(MissionStates::Failed);
}

void DeliveryMission::SetState(MissionStates state)
{
    const auto pin = shared_from_this();
    if (state != MissionStates::Taken)
    {
        _timer.Clear();
        // Freezes the ride's time before listeners hear of the end, so that they read the final
        // figures.
        _endTime = UnixNow();
    }
    _state.SetValue(state);
}

void DeliveryMission::Dispose()
{
    _isDisposed = true;
    _timer.Clear();
}

void DeliveryMission::UpdateClosestEndPoint(Vector3 playerPosition)
{
    float least = Math::Infinity;
    // Stays as it is when no end point is left to serve.
    size_t closest = _closestEndPoint.Value();
    for (size_t index = 0; index < _terms.EndPointsData.size(); ++index)
    {
        const MissionPointData& end = _terms.EndPointsData[index];
        const float distance = Distance(end.Point, playerPosition);
        if (!end.IsDelivered() && distance < least)
        {
            least = distance;
            closest = index;
        }
    }
    _closestEndPoint.SetValue(closest);
}

DeliveryMission::Framing DeliveryMission::GetCenterStartAndEndPoint() const
{
    // With no end left, the frame is the start itself at distance 0. Ends 100 and 300 metres away
    // in one direction give a centre at 150 and a distance of 300.
    Vector3 farthest = Position();
    for (const MissionPointData& end : _terms.EndPointsData)
        if (!end.IsDelivered() && Distance(end.Point, Position()) > Distance(farthest, Position()))
            farthest = end.Point;
    return {(Position() + farthest) / 2, Distance(Position(), farthest)};
}

double DeliveryMission::SinceStartMissionTime() const
{
    return _startTime ? _endTime.value_or(UnixNow()) - *_startTime : 0;
}

Vector3 DeliveryMission::GpsArrowTargetPosition() const
{
    return _state.Value() == MissionStates::Taken ? _terms.EndPointsData[_closestEndPoint.Value()].Point : Position();
}

std::string DeliveryMission::ToString() const
{
    // Hours, minutes and seconds: 3725 gives 01:02:05.
    const auto span = [](double time) {
        const int seconds = Math::TruncateToInt(time);
        return Format("{0:00}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60, seconds % 60);
    };
    return Format("{0}, LifeTime: {1}, Required time: {2}", _terms.Title, span(_terms.LifeTime),
                  span(_terms.RequiredTime));
}

std::string DeliveryMission::AnalyticsMode() const
{
    return Text::ToLower(AnalyticsStageMode());
}

std::string DeliveryMission::AnalyticsDifficulty() const
{
    return Text::ToLower(EnumText(CargoDamageModifier()));
}

int DeliveryMission::AnalyticsBaseTime() const
{
    return Math::TruncateToInt(_terms.RequiredTime);
}

int DeliveryMission::AnalyticsActiveTime() const
{
    return Math::TruncateToInt(SinceStartMissionTime());
}
}
