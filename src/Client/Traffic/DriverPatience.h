#pragma once

#include "Engine/Base/Math.h"
#include "Runtime/Game.h"

namespace Game
{
/// A driver's patience with one kind of hindrance, such as red lights. He waits for it, and once that has taken too
/// long he insists: he drives on in spite of it. Times are game times, and durations seconds.
class DriverPatience
{
public:
    enum class State
    {
        Driving,
        Waiting,
        Insisting,
    };

    /// After `insistence` he would wait again.
    explicit DriverPatience(float patience = Math::Infinity, float insistence = Math::Infinity)
        : _patience(patience), _insistence(insistence), _presentPatience(patience)
    {
    }

    /// To be called for as long as something hinders him. Says whether he waits for it.
    bool Wait(double now);
    /// The car moves, so the next wait counts from its own beginning. Who insists goes on insisting.
    void DriveOn();
    /// What he insisted on is done.
    void Calm() { _state = State::Driving; }
    /// Until he drives on, he waits no longer than the one behind him would.
    void BeHurriedBy(const DriverPatience& behind);

private:
    void Become(State state, double now);

    float _patience;
    float _insistence;
    float _presentPatience;
    State _state = State::Driving;
    /// When that state began.
    double _since = 0;
};
}
