#include "Runtime/TrajectoryDebugDrawer.h"

namespace Game
{
DESCRIBE_TYPE(TrajectoryDebugDrawer, Component, FIELD(_duration));
}
