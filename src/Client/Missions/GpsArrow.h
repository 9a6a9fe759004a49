#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Camera;
}

namespace Game
{
class IGpsArrowTarget;
class MarkerPointTracker;

struct GpsArrowParams
{
    Ref<Game::MarkerPointTracker> MarkerPointTracker;
};

/// The arrow in the camera's view. It is seen while there is something to point at.
class GpsArrow final : public InitializableComponent<GpsArrowParams>
{
    GAME_COMPONENT(GpsArrow, GpsArrowParams)

    /// Whether a sign for the target would cover what the player has to watch, and sees.
    static bool IsInTheWay(const IGpsArrowTarget& target, const Camera& camera);

private:
    void Init() override;
    void SetTargetObject(std::shared_ptr<const IGpsArrowTarget> target);
    void OnFrame() override;

    /// Stands below this object.
    Ref<Transform> _arrow;
    /// Degrees by which it is tipped towards the eye, which would else see it edge on.
    float _tilt = 0;

    std::shared_ptr<const IGpsArrowTarget> _target;
};
}
