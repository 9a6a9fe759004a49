#include "Client/Navigation/NavigationPath.h"

namespace Game
{
const NavigationPath NavigationPath::Empty;

void NavigationPath::UpdatePath(int count, PathStatus status)
{
    while (std::ssize(_points) < count)
        _points.resize(std::max<size_t>(2 * _points.size(), 1));
    _count = count;
    _status = status;
}
}
