#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

#include <vector>

namespace Game
{
class BikePhysics;

/// Rides a bike to a place as a player does: with the game's buttons, along the navigation mesh, or straight where the
/// world has none. It slows for bends, swerves round cars, backs up where a turn is too tight, declines what it is
/// offered on the way, and asks for the roadside when it is stuck. It heeds no light. It lets the buttons go when it
/// ends.
class SteeringRider
{
public:
    struct Params
    {
        Vector3 Goal;
        /// Otherwise it passes the goal at full speed.
        bool Stops = true;
        /// Otherwise it goes straight there, also over a ramp.
        bool FollowsMesh = true;
    };

    explicit SteeringRider(const Params& params) : _params(params) {}
    SteeringRider(const SteeringRider&) = delete;
    SteeringRider& operator=(const SteeringRider&) = delete;
    ~SteeringRider();

    /// Call it once before every frame. True when the bike has arrived.
    bool Ride(const BikePhysics& bike);
    /// Moves the goal.
    void SetGoal(Vector3 goal) { _params.Goal = goal; }
    /// Metres along the way, as of the last `Ride`.
    float MetresLeft() const;

private:
    struct Buttons
    {
        bool Throttle = false;
        bool Brake = false;
        bool Left = false;
        bool Right = false;
    };

    void FindWay(Vector3 from);
    Vector3 PointAhead(float metres) const;
    float AllowedSpeed() const;
    /// Sets `_swerve`, and gives the speed that the cars ahead allow.
    float AvoidCars(const BikePhysics& bike);
    Buttons Follow(const BikePhysics& bike);
    /// Degrees from where the bike faces to where it steers for; positive to the right.
    float OffCourse(const BikePhysics& bike) const;
    bool IsStuck(const BikePhysics& bike);
    bool IsCircling();
    Task<> AskForTheRoadside();
    void Hold(const Buttons& buttons);

    Params _params;
    /// From the bike to the goal.
    std::vector<Vector3> _way;
    double _nextSearchTime = 0;
    double _backingUntil = 0;
    /// Leads from the way to where it rides past a car.
    Vector3 _swerve;
    /// The last real step forward.
    Vector3 _progressPlace;
    float _progressOffCourse = 0;
    double _progressTime = -1;
    /// How near it has come to which goal, and for how long it has ridden since.
    float _leastMetresLeft = Math::Infinity;
    Vector3 _nearedGoal;
    float _secondsNoNearer = 0;
    Buttons _held;
    double _lastRollingTime = 0;
    double _freeingUntil = 0;
    DisposableSlot _rescue;
};
}
