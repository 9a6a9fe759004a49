#pragma once

#include "Client/UI/Map/SimpleMapMarker.h"
#include "Engine/Scene/Component.h"

#include <span>

namespace Game
{
class TweenAnimation;
class ZoneOutline;

/// The zone of a stunt mission, "templates/missions/stunt/Zone". Its object stands where the mission is offered.
class SceneStuntMissionData final : public Component
{
    OBJECT_TYPE(SceneStuntMissionData)

    const std::string& MissionId() const { return _missionId; }
    Vector3 StartPoint() const;
    std::span<const Vector3> ZonePoints() const;
    Vector3 Center() const;
    /// Whether it lies inside the outline and its band of heights.
    bool Contains(Vector3 point) const;
    SimpleMapMarker AsMarker() const;

    /// Its wall rises, and stands until the handle is disposed.
    [[nodiscard]] Disposable ShowBorder();

private:
    void OnStarted() override;

    std::string _missionId;
    Ref<ZoneOutline> _outline;
    Ref<TweenAnimation> _borderTween;
};
}
