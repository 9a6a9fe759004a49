/*
 * Turns what the rider does into points of the mission model until its time is up. The constructor
 * makes all subscriptions, and one flag, set as jumps begin and end, decides whether gained
 * respect counts. Dispose ends them all at once.
 */
#include "Client/StuntMissionSystem/StuntMissionController.h"

#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/Stunts/StuntScoring.h"
#include "Client/Stunts/StuntsModel.h"
#include "Engine/Reactive/ClockStreams.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// Seconds.
constexpr float CheckInZoneTimeInterval = 0.5f;
}

StuntMissionController::StuntMissionController(std::shared_ptr<StuntMissionModel> mission, StuntMissionRider rider,
                                               std::function<bool()> isPlayerInZone)
    : _mission(std::move(mission)), _rider(std::move(rider)), _isPlayerInZone(std::move(isPlayerInZone))
{
    Streams::Interval(CheckInZoneTimeInterval)
        .Subscribe([this] { _mission->SetInZone(_isPlayerInZone()); })
        .AddTo(_disposables);
    // TimeLeft stops at 0, so this holds on each later frame too; OnTimeUp runs once because it
    // disposes the subscription.
    Streams::EveryFrame()
        .Filter([this] { return _mission->TimeLeft() <= 0; })
        .Subscribe([this] { OnTimeUp(); })
        .AddTo(_disposables);

    const StuntsModel& jump = *_rider.Jump;
    jump.JumpStarted().Subscribe([this] { OnJumpStarted(); }).AddTo(_disposables);
    jump.StuntCompleted().Subscribe([this](const std::string& code) { OnStuntCompleted(code); }).AddTo(_disposables);
    // A jump's points come before its end is told, so this cannot change whether that jump counts,
    // only the near misses after it.
    jump.JumpEnded().Subscribe([this] { _jumpInZone = _jumpInZone || _isPlayerInZone(); }).AddTo(_disposables);
    _rider.RespectGained.Filter([this] { return _jumpInZone; })
        .Subscribe([this](int points) { _mission->AddPoints(points); })
        .AddTo(_disposables);
}

void StuntMissionController::OnJumpStarted()
{
    _jumpInZone = _isPlayerInZone();
    const Content& content = *_rider.Content;
    // The bonus for the bike does not ask for the zone; points of a jump begun outside are dropped
    // by the filter above.
    if (content.Bikes.At(_rider.EquippedBikeId()).Type == _mission->MissionData().bikeType)
        _rider.Jump->AddMultiplier(content.StuntMissionSettings->BikeTypeMultiplierBonus);
}

void StuntMissionController::OnStuntCompleted(const std::string& code) const
{
    const Content& content = *_rider.Content;
    if (content.Stunts.At(code).Category == _mission->MissionData().stuntCategory)
        _rider.Jump->AddMultiplier(content.StuntMissionSettings->StuntCategoryMultiplierBonus);
}

/// A jump that is still in the air gives what it has, wherever it began, and is not scored again at its landing.
void StuntMissionController::OnTimeUp()
{
    // A listener may let go of it.
    const auto self = shared_from_this();
    // The subscriptions go first, so that nothing the reset below sets off adds points again. The
    // jump's values must be read before that reset, and completion is told last, when the sum is
    // final.
    Dispose();
    StuntsModel& jump = *_rider.Jump;
    _mission->AddPoints(StuntScoring::JumpPoints(jump.RespectPoint().Value(), jump.RespectMultiplier().Value()));
    jump.ResetModel();
    _onCompleted.Execute();
}
}
