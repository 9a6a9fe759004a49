#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Base/Object.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <list>

namespace Game
{
struct TrafficCity;
struct TrafficLane;

/// Keeps cars apart on the intersections that have no lights: those of one lane cross at a time.
class RightOfWay final : public Object
{
public:
    explicit RightOfWay(const TrafficCity& city) : _city(city) {}

    /// Whether no car of another lane is on the intersection at that lane's end.
    bool IsFree(const TrafficLane& lane) const;
    /// A car of that lane is on it until the handle is disposed.
    [[nodiscard]] Disposable Enter(const TrafficLane& lane);

private:
    struct Crossing
    {
        const TrafficLane* From = nullptr;
        Vector3 Middle;
    };

    Vector3 MiddleOfIntersection(const TrafficLane& lane) const;

    const TrafficCity& _city;
    std::list<Crossing> _crossings;
};
}
