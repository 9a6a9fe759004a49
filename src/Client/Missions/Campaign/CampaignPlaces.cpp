/*
 * Turns what is placed in the scene for a campaign mission into its start, area, respawn points
 * and routes. On start, LayOutArea draws a rectangle around the subclass's Extent, and the barrier
 * takes its mesh from that outline; the walls stay hidden until ShowArea. Routes are built from
 * street names by WayFrom and cut to begin near the start. The delivery and follow kinds use it
 * for their routes, while the stunt kind takes its extent from a zone of the city.
 */
#include "Client/Missions/Campaign/CampaignPlaces.h"

#include "Client/City/CitySpots.h"
#include "Client/City/StreetRoute.h"
#include "Client/City/ZeltGraph.h"
#include "Client/Missions/Campaign/CampaignFollowTarget.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/Zones/ZoneOutline.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Palette.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE(MissionAreaTriangle, FIELD(Point1Index), FIELD(Point2Index), FIELD(Point3Index));
DESCRIBE_DERIVED(CampaignMissionSceneData, Component, FIELD(_missionId), FIELD(_walls), FIELD(_area), FIELD(_barrier),
                 FIELD(_missionAreaTriangles), FIELD(_laneOffset));
DESCRIBE_TYPE(DeliveryCampaignMissionSceneData, CampaignMissionSceneData, FIELD(_endPoints), FIELD(_routeStreets));
DESCRIBE_TYPE(FollowCampaignMissionSceneData, CampaignMissionSceneData, FIELD(TargetType), FIELD(TargetTemplate),
              FIELD(FollowTargetTemplateId), FIELD(CarPreset), FIELD(DetectionDistance), FIELD(FollowDistance),
              FIELD(_routeStreets));
DESCRIBE_TYPE(StuntCampaignMissionSceneData, CampaignMissionSceneData, FIELD(_zoneId));

namespace
{
/// Metres between two respawn points on the way.
constexpr float RespawnInterval = 40;
/// Metres from the extent to the walls: as far as the middle of a block of houses, so that no wall runs along a street.
constexpr float AreaMargin = 50;
/// Metres from the player's start to the car that is followed.
constexpr float TargetLead = 20;

// Returns an iterator into the given way, so the way must outlive it. For an empty way it is the
// end, which must not be dereferenced.
auto NearestTo(Vector3 place, const std::vector<Vector3>& way)
{
    return std::ranges::min_element(way, {}, [place](Vector3 point) { return Distance(point, place); });
}
}

Vector3 CampaignMissionSceneData::StartPosition() const
{
    return GetTransform().Position();
}

Vector3 CampaignMissionSceneData::StartDirection() const
{
    return GetTransform().Forward();
}

std::span<const Vector3> CampaignMissionSceneData::MissionArea() const
{
    return _area->Points();
}

Vector3 CampaignMissionSceneData::MissionAreaCenter() const
{
    return _area->Center();
}

std::vector<SimpleMapMarker> CampaignMissionSceneData::AreaAsMarkers() const
{
    SimpleMapMarker area{.Kind = SimpleMapMarkerKind::CampaignArea,
                         .Position = StartPosition(),
                         .Points = {MissionArea().begin(), MissionArea().end()}};
    for (const auto& [first, second, third] : _missionAreaTriangles)
        area.Triangles.push_back({first, second, third});
    SimpleMapMarker border{.Kind = SimpleMapMarkerKind::Route, .Points = area.Points, .Color = Palette::Named("Info")};
    // The first point is repeated to close the line, so four corners give five points.
    border.Points.push_back(area.Points.front());
    return {std::move(area), std::move(border)};
}

std::vector<RespawnPointData> CampaignMissionSceneData::RespawnPoints() const
{
    const auto at = [this](Vector3 place, Vector3 direction) {
        return RespawnPointData{.Anchor = {place, Quaternion::LookRotation(direction.WithY(0))},
                                .Type = RespawnPointData::PointType::Campaign,
                                .Tag = MissionId(),
                                .IsCustomPoint = true,
                                .IsActive = false};
    };
    // The start always comes first, so back() in the loop below has a point to return.
    std::vector<RespawnPointData> points{at(StartPosition(), StartDirection())};
    const std::vector<Vector3> way = Way();
    // Begins at 1 because the direction is taken from the previous point. The distance is measured
    // straight from the last respawn point: with way points 15, 30 and 45 metres from the start,
    // the one at 45 is the first beyond 40 and is taken.
    for (size_t i = 1; i < way.size(); ++i)
        if (Distance(way[i], points.back().Position()) > RespawnInterval)
            points.push_back(at(way[i], way[i] - way[i - 1]));
    return points;
}

std::vector<Vector3> CampaignMissionSceneData::WayFrom(float metresAhead, std::span<const std::string> streets) const
{
    std::vector<Vector3> way;
    try
    {
        way = AlongStreets(*GetSceneObject().FindAbove<CitySpots>(), streets, _laneOffset);
    }
    catch (const std::invalid_argument& error)
    {
        // Adds the path of the scene object, so the message tells which mission has the wrong
        // streets.
        throw std::invalid_argument(GetSceneObject().Path() + ": " + error.what());
    }
    const Vector3 from = StartPosition() + StartDirection() * metresAhead;
    // Drops what lies before the nearest point and keeps that point: if it has index 3, the first
    // three go. The way thus begins at a point of the streets, not exactly at the start.
    way.erase(way.begin(), NearestTo(from, way));
    return way;
}

void CampaignMissionSceneData::LayOutArea() const
{
    std::vector<Vector3> held = Extent();
    // The start is added so that the area holds it even if the extent lies elsewhere, and so that
    // minmax never gets an empty list.
    held.push_back(StartPosition());
    const auto [west, east] = std::ranges::minmax(held, {}, &Vector3::X);
    const auto [south, north] = std::ranges::minmax(held, {}, &Vector3::Z);
    // The corners go round the rectangle from south-west by way of north-west and north-east to
    // south-east. An extent from X 100 to 300 gives sides at 50 and 350.
    const std::array corners{
        Vector2{west.X - AreaMargin, south.Z - AreaMargin}, Vector2{west.X - AreaMargin, north.Z + AreaMargin},
        Vector2{east.X + AreaMargin, north.Z + AreaMargin}, Vector2{east.X + AreaMargin, south.Z - AreaMargin}};
    // Child i of the outline takes corner i, so the outline needs at least four children.
    for (size_t i = 0; i < corners.size(); ++i)
        _area->GetSceneObject().Children()[i]->GetTransform().SetPosition(
            OnGround(Vector3::FromXZ(corners[i], StartPosition().Y)));
}

void CampaignMissionSceneData::OnStarted()
{
    // The order matters: the corners are moved, the outline is refreshed from them, and only then
    // is its wall handed to the barrier.
    LayOutArea();
    _area->Refresh();
    _barrier->SetMesh(_area->Wall()->Mesh);
    _walls->SetActive(false);
}

Disposable CampaignMissionSceneData::ShowArea()
{
    _walls->SetActive(true);
    // The caller must keep the result for as long as the walls should stand. The action holds the
    // walls instead of this object and tests them, since they may be gone by then.
    return Disposable::FromAction([walls = _walls] {
        if (walls)
            walls->SetActive(false);
    });
}

std::vector<Vector3> DeliveryCampaignMissionSceneData::EndPoints() const
{
    std::vector<Vector3> points;
    for (const Ref<Transform>& end : _endPoints)
        points.push_back(end->Position());
    return points;
}

std::vector<Vector3> DeliveryCampaignMissionSceneData::RecommendedRoute() const
{
    std::vector<Vector3> way = WayFrom(0, _routeStreets);
    // std::next keeps the point nearest to the last end point and cuts what follows: if it is
    // index 6 of 10, seven points remain. Both the way and _endPoints must not be empty.
    way.erase(std::next(NearestTo(_endPoints.back()->Position(), way)), way.end());
    return way;
}

std::vector<Vector3> DeliveryCampaignMissionSceneData::Extent() const
{
    std::vector<Vector3> extent = Way();
    // End points may lie off the streets of the route, so they are added for the area to enclose
    // them.
    std::ranges::copy(EndPoints(), std::back_inserter(extent));
    return extent;
}

std::vector<Vector3> FollowCampaignMissionSceneData::Route() const
{
    // The lead places the target's first point ahead of the player instead of on top of them.
    return WayFrom(TargetLead, _routeStreets);
}

Ref<SceneStuntMissionData> StuntCampaignMissionSceneData::Zone() const
{
    for (const Ref<SceneStuntMissionData>& zone :
         GetSceneObject().FindAbove<ZeltGraph>()->Places<SceneStuntMissionData>())
        if (zone->MissionId() == _zoneId)
            return zone;
    // An unknown id throws, so callers get a zone and need no check for null.
    throw std::invalid_argument("the city has no stunt zone \"" + _zoneId + "\" for " + MissionId());
}

std::vector<Vector3> StuntCampaignMissionSceneData::Extent() const
{
    const std::span<const Vector3> corners = Zone()->ZonePoints();
    return {corners.begin(), corners.end()};
}
}
