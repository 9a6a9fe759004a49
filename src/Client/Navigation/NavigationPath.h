#pragma once

#include "Engine/Navigation/NavigationMesh.h"
#include "Runtime/Game.h"

namespace Game
{
/// A route, in a storage that is used again for the next one.
class NavigationPath
{
public:
    /// No route at all.
    static const NavigationPath Empty;

    explicit NavigationPath(int capacity = 0) : _points(capacity) {}

    /// From the start to the target.
    std::span<const Vector3> Points() const { return std::span(_points).first(_count); }
    int Count() const { return _count; }
    PathStatus Status() const { return _status; }
    bool IsValid() const { return _status != PathStatus::Invalid; }
    /// An index beyond the end gives the last point. Not for a path without points.
    Vector3 PointAt(int index) const { return _points.at(std::min(index, _count - 1)); }

    std::span<Vector3> Storage() { return _points; }
    /// Says how much of the storage is the route, and doubles the storage until that fits.
    void UpdatePath(int count, PathStatus status);

private:
    std::vector<Vector3> _points;
    int _count = 0;
    PathStatus _status = PathStatus::Invalid;
};
}
