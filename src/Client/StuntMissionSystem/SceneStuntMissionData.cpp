/*
 * Answers where a stunt mission's zone lies and shows its border on request. The shape comes from
 * the outline, the starting point from the object's own transform, so the two may differ. The wall
 * is hidden at the start and appears only through ShowBorder.
 */
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/Zones/ZoneOutline.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(SceneStuntMissionData, Component, FIELD(_missionId), FIELD(_outline), FIELD(_borderTween));

// Not sooner, because the corners are set on the ground when they are created.
void SceneStuntMissionData::OnStarted()
{
    _outline->Refresh();
    _outline->Wall()->SetEnabled(false);
}

Vector3 SceneStuntMissionData::StartPoint() const
{
    return GetTransform().Position();
}

std::span<const Vector3> SceneStuntMissionData::ZonePoints() const
{
    return _outline->Points();
}

Vector3 SceneStuntMissionData::Center() const
{
    return _outline->Center();
}

bool SceneStuntMissionData::Contains(Vector3 point) const
{
    return _outline->Contains(point);
}

SimpleMapMarker SceneStuntMissionData::AsMarker() const
{
    const std::span<const Vector3> corners = ZonePoints();
    // The corners are copied, so the marker does not depend on the outline's storage.
    return {
        .Kind = SimpleMapMarkerKind::StuntZone, .Position = StartPoint(), .Points = {corners.begin(), corners.end()}};
}

Disposable SceneStuntMissionData::ShowBorder()
{
    const Ref<MeshVisual> wall = _outline->Wall();
    wall->SetEnabled(true);
    RestartSafe(_borderTween);
    // The handle holds the wall and not this component, and checks it because the scene may have
    // destroyed it first.
    return Disposable::FromAction([wall] {
        if (wall)
            wall->SetEnabled(false);
    });
}
}
