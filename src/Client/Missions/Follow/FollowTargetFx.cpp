/*
 * Fits the rings around a target to the distances of its mission. All of it happens once, in Init:
 * the rings are scaled to their radii, and the toothed one gets a number of teeth that suits its
 * size.
 */
#include "Client/Missions/Follow/FollowTargetFx.h"

#include "Engine/Base/Math.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Game
{
DESCRIBE_TYPE(FollowTargetFx, Component, FIELD(_detectionDistanceFx), FIELD(_followDistanceFx), FIELD(_attention),
              FIELD(_minAttentionScaleX), FIELD(_maxAttentionScaleX), FIELD(_minTilingAndOffX),
              FIELD(_maxTilingAndOffX));

namespace
{
// These make the teeth a band in the middle of their ring's height.
constexpr float TilingY = 2;
constexpr float OffsetY = -0.74f;

void Widen(Transform& ring, float radius)
{
    // Only X and Z change, so a ring keeps its height at any radius.
    ring.SetLocalScale({radius, ring.LocalScale().Y, radius});
}
}

void FollowTargetFx::Init()
{
    const auto& [detectionDistance, followDistance, isCareful] = InputParams();
    Widen(*_detectionDistanceFx, detectionDistance);
    Widen(*_followDistanceFx, followDistance);
    Widen(_attention->GetTransform(), detectionDistance);

    // A whole number, or the ring would have a seam.
    const float share = Math::InverseLerp(_minAttentionScaleX, _maxAttentionScaleX, detectionDistance);
    // With radii from 5 to 15 and teeth from 10 to 21, a distance of 10 gives a share of 0.5, so
    // 15.5, cut to 15.
    const float teeth = std::trunc(Math::Lerp(_minTilingAndOffX, _maxTilingAndOffX, share));
    _attention->Properties.SetVector("Tiling", Vector4{teeth, TilingY, 0, OffsetY});
    _attention->GetSceneObject().SetActive(isCareful);
}
}
