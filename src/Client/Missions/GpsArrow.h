#pragma once

#include "Runtime/InitializableComponent.h"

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

private:
    void Init() override;
    void SetTargetObject(std::shared_ptr<const IGpsArrowTarget> target);
    void OnFrame() override;

    /// Below this object.
    Ref<Transform> _arrow;
    /// Degrees by which it is tipped towards the eye, which would else see it edge on.
    float _tilt = 0;

    std::shared_ptr<const IGpsArrowTarget> _target;
};
}
