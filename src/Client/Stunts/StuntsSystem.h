#pragma once

#include "Client/Stunts/StuntResults.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
class Content;
class ITimeProvider;
class PlayerBase;
class StuntModel;
class StuntRotationWatcher;
class StuntsModel;
class User;

/// All of it must outlast the system's `Dispose`.
struct StuntsSystemParams
{
    const Game::User& User;
    const Game::Content& Content;
    Game::StuntsModel& StuntsModel;
    PlayerBase& Player;
    const ITimeProvider& TimeProvider;
    StuntRotationWatcher& RotationWatcher;
    /// As the `StuntConditionWatcher` tells it.
    const ReadOnlyProperty<bool>& StuntsAvailable;
    /// As the `StuntLandingWatcher` tells it.
    Observable<LandingResult> Landing;
    /// Each near miss with a car.
    Observable<> DangerousDriving;
};

/// Scores the own player's jumps and near misses, and keeps the clips of the equipped stunts on bike and rider.
/// docs/stunts.md follows one jump through it.
class StuntsSystem final : public Object
{
public:
    explicit StuntsSystem(const StuntsSystemParams& params);
    void Dispose();

    /// Fires at most once for each jump, at its landing.
    Observable<StuntsResult> RespectStuntGained() const { return _respectStuntGained; }
    Observable<DangerousResult> RespectDangerousGained() const { return _respectDangerousGained; }
    /// The points of stunts and of dangerous driving.
    Observable<int> PointsGained() const;
    /// The ratings that have gone into a jump's multiplier.
    Observable<LandingResult> Landing() const { return _landing; }
    /// Whether the bike is in a jump.
    const ReadOnlyProperty<bool>& StuntsAvailable() const { return _params.StuntsAvailable; }
    const Game::StuntsModel& StuntsModel() const { return _params.StuntsModel; }

    /// The stunt button that has gone down; none when any goes up.
    void SetStuntToPerform(std::optional<int> button);
    std::optional<int> GetPendingStunt() const { return _nextButtonCode; }
    /// The share of its base time since an executed stunt began.
    float GetStuntRatio(const StuntModel& stunt) const;

private:
    void WatchJumps();
    void KeepStuntsWired();

    void TryToPerformStunt();
    void RunStunt(const std::shared_ptr<StuntModel>& stunt);
    void OnStuntFinished();

    void GoAir();
    void GoGround();
    void OnLanding(LandingResult landing);
    void PenalizeJump(const StuntModel& stunt);
    void FinishJump();
    void PublishResult();
    void DropJump();
    void OnRespawned();
    void OnDangerousDriving();

    const StuntsSystemParams _params;
    std::optional<int> _nextButtonCode;
    ReactiveCommand<StuntsResult> _respectStuntGained;
    ReactiveCommand<DangerousResult> _respectDangerousGained;
    ReactiveCommand<LandingResult> _landing;
    DisposableGroup _stuntDisposable;
    DisposableGroup _systemDisposable;
};
}
