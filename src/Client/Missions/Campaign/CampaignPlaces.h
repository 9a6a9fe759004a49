#pragma once

// The places of a city where the missions of campaigns are played: one component for each kind.

#include "Client/City/TrafficCity.h"
#include "Client/Missions/MissionType.h"
#include "Client/Respawn/RespawnPoints.h"
#include "Client/UI/Map/SimpleMapMarker.h"
#include "Shared/User/MissionData.h"

#include <span>

namespace Engine
{
class MeshCollider;
}

namespace Game
{
class CampaignFollowCarTarget;
class SceneStuntMissionData;
class ZoneOutline;

/// A part of a mission's area, as maps fill it: three places in the list of its corners.
struct MissionAreaTriangle
{
    RECORD(MissionAreaTriangle)

    int Point1Index = 0;
    int Point2Index = 0;
    int Point3Index = 0;
};

/// Its object stands where the player begins, and faces that way.
class CampaignMissionSceneData : public Component
{
    RECORD(CampaignMissionSceneData)

    /// Its id in the game data.
    const std::string& MissionId() const { return _missionId; }
    virtual Game::MissionType MissionType() const = 0;
    Vector3 StartPosition() const;
    Vector3 StartDirection() const;
    std::span<const Vector3> MissionArea() const;
    Vector3 MissionAreaCenter() const;
    /// Fills the area on a map, and draws its border.
    std::vector<SimpleMapMarker> AreaAsMarkers() const;
    /// Where the bike goes after a crash in this mission.
    std::vector<RespawnPointData> RespawnPoints() const;

    /// The area's walls stand until the handle is disposed. Bikes run into them, and traffic passes.
    [[nodiscard]] Disposable ShowArea();

protected:
    // Not sooner, because the places are set on the ground when they are created.
    void OnStarted() override;
    /// The way that the mission leads; empty if it stays in one place.
    virtual std::vector<Vector3> Way() const { return {}; }
    /// What the area must hold, besides the start.
    virtual std::vector<Vector3> Extent() const { return Way(); }
    /// The way along those streets, from so many metres ahead of the player's start.
    std::vector<Vector3> WayFrom(float metresAhead, std::span<const std::string> streets) const;

private:
    void LayOutArea() const;

    std::string _missionId;
    /// Holds the two below.
    Ref<SceneObject> _walls;
    /// Has four corners, which are laid around the extent.
    Ref<ZoneOutline> _area;
    Ref<MeshCollider> _barrier;
    std::vector<MissionAreaTriangle> _missionAreaTriangles;
    /// Metres from the centre lines of its streets to the lane that its way keeps to.
    float _laneOffset = 2;
};

class DeliveryCampaignMissionSceneData final : public CampaignMissionSceneData
{
    OBJECT_TYPE(DeliveryCampaignMissionSceneData)

    Game::MissionType MissionType() const override { return MissionType::CampaignDelivery; }
    std::vector<Vector3> EndPoints() const;
    /// The way from the start to the last end.
    std::vector<Vector3> RecommendedRoute() const;

private:
    std::vector<Vector3> Way() const override { return RecommendedRoute(); }
    std::vector<Vector3> Extent() const override;

    std::vector<Ref<Transform>> _endPoints;
    /// Their names, in order.
    std::vector<std::string> _routeStreets;
};

class FollowCampaignMissionSceneData final : public CampaignMissionSceneData
{
    OBJECT_TYPE(FollowCampaignMissionSceneData)

    Game::MissionType MissionType() const override { return MissionType::CampaignFollow; }
    /// The way that the target drives, and at whose end it stops.
    std::vector<Vector3> Route() const;

    /// Only a car has a driver that keeps to a route; `citytool check` refuses the others.
    FollowMissionTargetType TargetType = FollowMissionTargetType::Car;
    Ref<CampaignFollowCarTarget> TargetTemplate;
    /// An index of the traffic's `CarSkins`.
    int FollowTargetTemplateId = 0;
    TrafficCarPreset CarPreset;
    // Metres.
    float DetectionDistance = 8;
    float FollowDistance = 60;

private:
    std::vector<Vector3> Way() const override { return Route(); }

    /// Their names, in order.
    std::vector<std::string> _routeStreets;
};

class StuntCampaignMissionSceneData final : public CampaignMissionSceneData
{
    OBJECT_TYPE(StuntCampaignMissionSceneData)

    Game::MissionType MissionType() const override { return MissionType::CampaignStunt; }

    Ref<SceneStuntMissionData> Zone() const;

private:
    std::vector<Vector3> Extent() const override;

    /// A zone of the city, by its own `MissionId`.
    std::string _zoneId;
};
}
