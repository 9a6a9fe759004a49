#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

namespace Game
{
class LocalBikePhysics;

/// Plays a long jump in slow motion, and leaves the world's time alone: it flies its own copy of the bike's velocity
/// and hands the body a share of it. The way through the air stays the same.
class BikeSlowMotionInAir final
{
public:
    enum class State
    {
        BikeOnGround,  ///< or crashed
        WaitingDelay,  ///< in the air, but it may only be a hop
        SlowingTime,   ///< the time scale goes to its least
        RestoringTime, ///< an impact is near, and the scale goes back to 1
    };

    /// It steps after the bike, by the bike's settings.
    explicit BikeSlowMotionInAir(LocalBikePhysics& bike);

    State CurrentState() const { return _currentState; }
    void Dispose() { _disposables.Clear(); }

private:
    void Step();
    void Fly();
    void MoveTimeScaleTowards(float target);
    void Land();
    void Enter(State state);

    LocalBikePhysics& _bike;
    State _currentState = State::BikeOnGround;
    float _timeInCurrentState = 0;
    float _currentTimeScale = 1;
    /// The velocity of the flight, as it would be without slow motion.
    Vector3 _velocity;
    Vector3 _takeOffVelocity;
    /// What the body has after the engine's step, unless something has pushed it.
    Vector3 _expectedVelocity;
    DisposableGroup _disposables;
};
}
