#pragma once

#include "Client/Missions/PointInteractingStateMachine.h"
#include "Client/Stunts/Checks/StuntCheckModel.h"
#include "Client/UI/Windows/WindowLease.h"
#include "Engine/Tasks/Task.h"

namespace Engine
{
class Transform;
}

namespace Game
{
class IWindowManager;
class IPlayer;
class StuntCheckSceneContent;
class StuntCheckSequenceResultView;
class StuntsModel;
class UserDiffHandler;

struct StuntCheckSystemParams
{
    std::vector<Ref<StuntCheckSceneContent>> StuntChecks;
    StuntCheckModel& CheckModel;
    UserStuntChecks& UserChecks;
    UserDiffHandler& Server;
    const Game::StuntsModel& StuntsModel;
    Ref<IPlayer> Player;
    Ref<IWindowManager> WindowManager;
    Ref<StuntCheckSequenceResultView> ResultView;
    Ref<Transform> Camera;
    /// See `StuntCheckSequenceWindowParams`.
    std::function<WindowLease<>(std::shared_ptr<StuntCheck>)> OpenStuntShop;
    /// While it says so, a stop in a zone opens no window: a mission's time would run on behind it.
    std::function<bool()> IsPlayerBusy = [] { return false; };
    /// Tells its present value to a new subscriber. Meanwhile a check still pays, and else keeps quiet.
    Observable<bool> IsMissionRunning;
};

/// Follows the rider in and out of the stunt checks' zones, shows a check's sequence when he stops in one, and has the
/// sequence paid when a jump that began there completes it.
class StuntCheckSystem final : public Object
{
public:
    struct Attempt
    {
        std::string Code;
        /// Whether the server has paid for a sequence.
        bool IsSuccess = false;
    };

    /// Hides all zones until `RestartSystem`.
    explicit StuntCheckSystem(StuntCheckSystemParams params);
    /// Shows the zones that are still hidden, until their checks are complete.
    void RestartSystem();
    void Dispose();

    /// The zones that are shown.
    std::vector<Ref<StuntCheckSceneContent>> ActiveChecks() const;
    /// None if no zone has that code.
    Ref<StuntCheckSceneContent> GetViewByCode(std::string_view code) const;

    Observable<> OnStuntEntered() const { return _onStuntEntered; }
    Observable<> OnStuntExited() const { return _onStuntExited; }
    /// Fires for each jump that began in a zone.
    Observable<Attempt> StuntCheckCompleted() const { return _stuntCheckCompleted; }

private:
    void InitStuntCheck(StuntCheckSceneContent& zone, const std::shared_ptr<StuntCheck>& check);
    void OnBikeEntered(const std::shared_ptr<StuntCheck>& check);
    void OnBikeExited();
    void Interact();
    void OnJumpStarted();
    void OnSequenceCompleted(bool success);
    void ShowSequence() const;
    Task<> ClaimReward(std::shared_ptr<StuntCheck> check);

    const StuntCheckSystemParams _params;
    PointInteractingStateMachine _pointInteractingStateMachine;
    bool _isInZone = false;
    bool _isInJump = false;
    bool _isMissionRunning = false;
    ReactiveCommand<> _onStuntEntered;
    ReactiveCommand<> _onStuntExited;
    ReactiveCommand<Attempt> _stuntCheckCompleted;
    DisposableGroup _stuntDisposable;
    DisposableGroup _inZoneDisposable;
    DisposableGroup _systemDisposable;
};
}
