/*
 * Keeps a list of the cars now crossing, and compares intersections by their middles.
 */
#include "Client/Traffic/RightOfWay.h"

#include "Client/City/TrafficCity.h"

namespace Game
{
namespace
{
/// Metres: half of the least distance between two nodes of a plan. The baked lanes do not name their intersection.
constexpr float SameIntersection = 25;
}

bool RightOfWay::IsFree(const TrafficLane& lane) const
{
    const Vector3 middle = MiddleOfIntersection(lane);
    return std::ranges::none_of(_crossings, [&](const Crossing& other) {
        return other.From != &lane && Distance(other.Middle, middle) < SameIntersection;
    });
}

Disposable RightOfWay::Enter(const TrafficLane& lane)
{
    // A list, because each handle keeps an iterator that must stay valid while other cars come and
    // go.
    const auto entry = _crossings.insert(_crossings.end(), {&lane, MiddleOfIntersection(lane)});
    // The handle may outlive this object, and then does nothing.
    return Disposable::FromAction([self = Ref(this), entry] {
        if (self)
            self->_crossings.erase(entry);
    });
}

Vector3 RightOfWay::MiddleOfIntersection(const TrafficLane& lane) const
{
    // Averages the lane's end and the ends of its ways across, so lanes from different arms get
    // nearly the same middle.
    Vector3 sum = _city.GetWaypoint(lane.LanePath.Waypoints.back()).Position;
    for (const TrafficIntersectionPath& way : lane.IntersectionPaths)
        sum += _city.GetWaypoint(way.Path.Waypoints.back()).Position;
    return sum / static_cast<float>(lane.IntersectionPaths.size() + 1);
}
}
