#pragma once

#include "LocalRealm/Rooms/Round.h"

#include <memory>

namespace LocalRealm
{
/// Where the races of a world are ridden, as its plan says.
struct RaceCourse
{
    /// Null if the world has no race that begins in that zone.
    static std::shared_ptr<const RaceCourse> Find(const std::string& world, const std::string& zone);

    /// A closed line, also for a race that ends elsewhere than it began.
    Round Line;
    std::vector<Engine::Vector3> Grid;
    /// Metres along the line, in the order in which they are passed from the grid on.
    std::vector<float> Gates;
    /// Its index in `Gates`. If it is the first one, the riders leave the grid over it, which ends no lap.
    int Finish = 0;
};

/// How a scripted rider takes a race. It moves by equal steps, so the same ride always takes the same time.
class RaceRide
{
public:
    /// `place` on the grid counts from 1. With a `pace` of 1 the rider is at the limit of the bike in every bend.
    RaceRide(std::shared_ptr<const RaceCourse> course, int place, int laps, float pace);

    void Advance(float seconds);
    /// Where the rider is now. He goes on behind the finish.
    Round::Place Where() const;
    /// None count behind the finish.
    int GatesPassed() const;
    bool IsThrough() const { return _distance >= _length; }
    /// Seconds from the start, for one who advances by such steps.
    float SecondsToFinish(float step) const;

private:
    std::shared_ptr<const RaceCourse> _course;
    float _pace;
    // Metres along the line.
    float _start;
    float _length;
    float _distance = 0;
    // Metres to the right of the line: on the grid, and later on, so that no two riders take the same track.
    float _gridSide;
    float _side;
    float _speed = 0;
};
}
