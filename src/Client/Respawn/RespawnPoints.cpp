/*
 * Turns respawn points placed in a scene into plain data, and reports when a bike enters the
 * triggers that go with them. `GetRespawnPointData` copies the pose as it is at the call, so data
 * taken earlier does not follow an object that is moved later. The trigger components act on
 * nothing themselves: they pass the entry on without its value.
 */
#include "Client/Respawn/RespawnPoints.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Engine/Rendering/DebugLines.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(RespawnPoint, Component, FIELD(_anchor), FIELD(_pointType), FIELD(_tag), FIELD(_isCustomPoint));
DESCRIBE_TYPE(RespawnDetector, Component, FIELD(_pointType), FIELD(_detector), FIELD(_anchor));
DESCRIBE_TYPE(RaceAreaRespawnPoints, Component, FIELD(_bikeColliderDetector), FIELD(_respawnPoints));

namespace
{
Color ColorOf(RespawnPointData::PointType type)
{
    using enum RespawnPointData::PointType;
    switch (type)
    {
    case Tutorial: return Color::Blue;
    case Race: return Color::Red;
    case CheckPoint: return Color::Cyan;
    case Campaign: return {1, 0.92156863f, 0.015686275f};
    case Start: return Color::Green;
    // `Basic` ends here, and so would a new type that is given no case of its own.
    default: return Color::White;
    }
}
}

// `IsActive` counts, so a copy that has been switched off no longer equals the active one it came
// from.
bool RespawnPointData::operator==(const RespawnPointData& other) const
{
    return Anchor == other.Anchor && Type == other.Type && IsCustomPoint == other.IsCustomPoint &&
           IsActive == other.IsActive;
}

void RespawnPoint::Init(RespawnPointData::PointType pointType, std::string dataTag, bool isCustomPoint)
{
    _pointType = pointType;
    _tag = std::move(dataTag);
    _isCustomPoint = isCustomPoint;
}

RespawnPointData RespawnPoint::GetRespawnPointData() const
{
    const Transform& anchor = _anchor ? *_anchor : GetTransform();
    // `IsActive` keeps its default, so a point read again is active even if an earlier copy was
    // switched off.
    return {{anchor.Position(), anchor.Rotation()}, _pointType, _tag, _isCustomPoint};
}

void RespawnPoint::DrawGizmo() const
{
    const auto [place, rotation] = GetRespawnPointData().Anchor;
    const Vector3 ahead = place + rotation * Vector3::Forward * 2.5f;
    const Color color = _colorOverride.value_or(ColorOf(_pointType));
    DebugLines::Sphere(place, 1, color);
    DebugLines::Line(place, ahead, color);
    DebugLines::Sphere(ahead, 0.25f, color);
}

Observable<> RespawnDetector::BikeInteracted() const
{
    // Without a set detector the own object is searched at each call, and must then hold one, as
    // the result is used unchecked.
    return (_detector ? _detector : Ref(GetSceneObject().Find<BikeColliderDetector>()))->OnBikeEnter().AsUnit();
}

Observable<> RaceAreaRespawnPoints::BikeEntered() const
{
    return _bikeColliderDetector->OnBikeEnter().AsUnit();
}

void RaceAreaRespawnPoints::SetPointsShown(bool areShown) const
{
    for (const Ref<RespawnPoint>& point : _respawnPoints)
        point->GetSceneObject().SetActive(areShown);
}
}
