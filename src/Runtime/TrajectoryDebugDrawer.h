#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
/// Marks an object whose path debug tools may draw. It holds only the setting.
class TrajectoryDebugDrawer : public Component
{
    OBJECT_TYPE(TrajectoryDebugDrawer)

    float Duration() const { return _duration; }

private:
    float _duration = 10; ///< seconds that the path stays visible
};
}
