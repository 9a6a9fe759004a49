#pragma once

#include "Workshop/Script/SteeringRider.h"

#include <deque>

namespace Testing
{
/// Steers for where the target of a pursuit was, that far behind it.
class TailingRider
{
public:
    explicit TailingRider(size_t metresBehind = 10) : _metresBehind(metresBehind) {}

    /// Once before every frame.
    void Ride(const Game::BikePhysics& bike, Engine::Vector3 target)
    {
        if (_trail.empty() || Distance(_trail.back(), target) > 1)
            _trail.push_back(target);
        while (_trail.size() > std::max<size_t>(_metresBehind, 1))
            _trail.pop_front();
        _rider.SetGoal(_trail.front());
        _rider.Ride(bike);
    }

private:
    size_t _metresBehind;
    std::deque<Engine::Vector3> _trail;
    Game::SteeringRider _rider{{}};
};
}
