/*
 * Answers whether the main camera sees a mesh visual, once or as a stream, and lays one distance
 * limit on the visuals of an object.
 */
#include "Engine/Rendering/Visuals/Visibility.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
DESCRIBE_TYPE(DistanceLimit, Component, FIELD(_maxDistance));

bool IsVisible(const MeshVisual& visual)
{
    const Camera* camera = Camera::Main();
    if (!camera || !visual.IsRunning() || !camera->VisibleLayers.Contains(visual.GetSceneObject().Layer()))
        return false;
    const Bounds box = visual.WorldBounds();
    const Vector3 eye = camera->GetTransform().Position();
    // Measured to the nearest point of the box: one centred 60 m off that reaches 20 m towards the
    // eye passes a limit of 50.
    return Distance(eye, box.ClosestPoint(eye)) <= visual.MaxDistance &&
           camera->Sees(box.Center, box.Extents().Length());
}

Observable<bool> ObserveVisible(Ref<MeshVisual> visual)
{
    return Streams::Watch([visual] { return visual && IsVisible(*visual); }, Phase::EndOfFrame);
}

void DistanceLimit::OnCreated()
{
    for (const Ref<Visual>& visual : GetSceneObject().FindAllBelow<Visual>(Inactive::Include))
    {
        // The smaller limit wins, so nested limits can only tighten.
        visual->MaxDistance = std::min(visual->MaxDistance, _maxDistance);
        visual->Refile();
    }
}
}
