#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Visual;
}

namespace Game
{
struct FollowTargetFxParams
{
    // Metres.
    float DetectionDistance = 0;
    float FollowDistance = 0;
    bool IsCarefulTarget = false;
};

/// The two rings around a target, between which the rider must stay. The inner one of a careful target has teeth.
class FollowTargetFx final : public InitializableComponent<FollowTargetFxParams>
{
    GAME_COMPONENT(FollowTargetFx, FollowTargetFxParams)

private:
    void Init() override;

    // Each has a radius of 1.
    Ref<Transform> _detectionDistanceFx;
    Ref<Transform> _followDistanceFx;
    Ref<Visual> _attention;
    // From the least radius to the greatest, the teeth go from the fewest to the most.
    float _minAttentionScaleX = 0;
    float _maxAttentionScaleX = 0;
    float _minTilingAndOffX = 0;
    float _maxTilingAndOffX = 0;
};
}
