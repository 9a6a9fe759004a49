#pragma once

#include "Client/Missions/Delivery/IDeliveryMission.h"
#include "Client/Missions/IMission.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"

namespace Game
{
enum class MissionStates
{
    Untaken, ///< on offer
    Taken,
    Failed,
    Completed,
};

enum class MissionFailureReasons
{
    TimerExpired,
    CargoDestroyed,
    PlayerReject,
    Leave, ///< the world ended under it
};

/// Named by the results that they are reported as, such as "lose_timer".
const EnumDesc& DescOf(MissionFailureReasons);

/// One delivery, from its offer to its end: its states, its clocks and which of its ends are served. It knows nothing
/// of the scene; a `DeliveryRun` plays it there. Make it with `std::make_shared`.
class DeliveryMission : public IMission, public IDeliveryMission, public std::enable_shared_from_this<DeliveryMission>
{
public:
    static constexpr const char* TitleCode = "quest_delivery_title";
    static constexpr const char* DescriptionCode = "quest_startscreen_text_delivery";

    /// The middle between the start and the farthest end still to serve, and their distance.
    struct Framing
    {
        Vector3 Center;
        float Distance = 0;
    };

    explicit DeliveryMission(DeliveryTerms terms);

    /// Its end points show which are served.
    const DeliveryTerms& Terms() const { return _terms; }
    const ReadOnlyProperty<MissionStates>& State() const { return _state; }
    /// Valid once it has failed.
    MissionFailureReasons FailureReason() const { return _failureReason; }
    /// An end point has been served, and others remain.
    Observable<> MissionPointPassed() const { return _missionPointPassed; }
    /// Another end point is the closest of those still to serve.
    Observable<> ClosestEndPointChanged() const { return _closestEndPoint.SkipCurrent().AsUnit(); }

    /// Lets the offer's life run, in real time. Without this it never expires.
    void BeginOffer();
    /// Starts the ride, now or as of a stored start in Unix seconds. One without an end point fails at once.
    void Take(std::optional<int64_t> startTime = std::nullopt);
    // Both do nothing unless it is being ridden, so it ends once.
    /// Serves the closest end point; the last one completes it.
    void PassCheckpoint(Vector3 playerPosition);
    void Fail(MissionFailureReasons reason);
    /// Stops its clocks. It keeps its state, and changes no more.
    void Dispose() override;

    /// Looks among those still to serve; of two at one distance, the earlier counts.
    void UpdateClosestEndPoint(Vector3 playerPosition);
    Framing GetCenterStartAndEndPoint() const;

    // By the device's clock, in seconds, until it is completed or has failed. Before the start no time has passed;
    // after the limit what is left is negative.
    double StartTime() const { return _startTime.value_or(0); }
    double SinceStartMissionTime() const;
    double RequiredTimeLeft() const { return _terms.RequiredTime - SinceStartMissionTime(); }

    /// A text for the log and the debug window.
    std::string ToString() const;

    MissionType Type() const override { return MissionType::Delivery; }
    std::string ID() const override { return _terms.Id; }
    int Reward() const override { return _terms.Reward; }
    Vector3 Position() const override { return _terms.StartPointData.Point; }
    Observable<> Expired() const override { return _expired; }
    /// Seconds left of the offer, not of the ride.
    double TimeLeft() const override;
    /// The closest end point while it is being ridden, else its start.
    Vector3 GpsArrowTargetPosition() const override;

    DeliveryMissionPackageTypes PackageType() const override { return _terms.PackageType; }
    CargoDamageModifiers CargoDamageModifier() const override { return _terms.CargoDamageModifier(); }
    CargoDamageModifiers CargoLongStayDamageModifier() const override { return _terms.CargoLongStayDamageModifier(); }

    std::string AnalyticsStageCoords() const override { return AnalyticConsts::ToAnalyticsCoords(Position()); }
    std::string AnalyticsStageType() const override { return "delivery"; }
    std::string AnalyticsStageMode() const override { return EnumText(PackageType()); }
    std::string AnalyticsMode() const override;
    std::string AnalyticsDifficulty() const override;
    int AnalyticsBaseTime() const override;
    int AnalyticsActiveTime() const override;

private:
    bool IsRunning() const { return _state.Value() == MissionStates::Taken && !_isDisposed; }
    void SetState(MissionStates state);

    DeliveryTerms _terms;
    ReactiveProperty<MissionStates> _state{MissionStates::Untaken};
    MissionFailureReasons _failureReason = MissionFailureReasons::TimerExpired;
    /// An index of the end points.
    ReactiveProperty<size_t> _closestEndPoint;
    /// On `Time::RealNow`.
    std::optional<double> _expirationTime;
    std::optional<double> _startTime;
    std::optional<double> _endTime;
    bool _isDisposed = false;

    ReactiveCommand<> _expired;
    ReactiveCommand<> _missionPointPassed;
    /// The offer's life, and then the time limit.
    DisposableSlot _timer;
};
}
