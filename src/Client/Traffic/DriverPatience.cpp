/*
 * Moves a driver between driving, waiting and insisting, by the time spent in the present state.
 */
#include "Client/Traffic/DriverPatience.h"

namespace Game
{
bool DriverPatience::Wait(double now)
{
    // With patience 3 and insistence 2, a wait begun at 10 turns to insisting at 13.5, and to
    // waiting again at 15.5.
    const double lasted = now - _since;
    if (_state == State::Driving || (_state == State::Insisting && lasted >= _insistence))
        Become(State::Waiting, now);
    else if (_state == State::Waiting && lasted > _presentPatience)
        Become(State::Insisting, now);
    return _state == State::Waiting;
}

void DriverPatience::DriveOn()
{
    if (_state == State::Waiting)
        _state = State::Driving;
    _presentPatience = _patience;
}

void DriverPatience::BeHurriedBy(const DriverPatience& behind)
{
    _presentPatience = std::min(_presentPatience, behind._presentPatience);
}

void DriverPatience::Become(State state, double now)
{
    _state = state;
    _since = now;
}
}
