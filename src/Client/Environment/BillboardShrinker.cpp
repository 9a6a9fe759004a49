/*
 * Scales its object each frame by the distance to the look target of the billboard on the same
 * object.
 */
#include "Client/Environment/BillboardShrinker.h"

#include "Client/Environment/TargetBillboard.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(BillboardShrinker, Component, FIELD(_fullSizeDistance));

void BillboardShrinker::OnCreated()
{
    _billboard = GetSceneObject().Find<GamePlayTargetBillboard>();
}

void BillboardShrinker::OnFrame()
{
    const Ref<Transform> camera = _billboard->LookTarget().Value();
    const float distance = camera ? Distance(camera->Position(), _billboard->Position()) : _fullSizeDistance;
    // At the default 12 metres, a camera 6 away gives 0.5 and a scale of 0.25; the lower bound
    // keeps the scale from going below 0.01.
    const float share = Math::Clamp(distance / _fullSizeDistance, 0.1f, 1.0f);
    // Squared, so that it gets smaller in the picture too.
    if (const Vector3 scale = Vector3::One * (share * share); scale != GetTransform().LocalScale())
        GetTransform().SetLocalScale(scale);
}
}
