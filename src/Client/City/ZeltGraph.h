#pragma once

#include "Client/City/CityMarkers.h"
#include "Client/City/CitySpacialMap.h"
#include "Client/City/ITrafficCityProvider.h"
#include "Client/City/TrafficCity.h"
#include "Engine/Scene/Scene.h"

#include <typeindex>

namespace Game
{
class BikeDeliveryMissionStartPoint;
class CheckPointsRoute;
class EventMassDeliveryMissionPoint;
class EventMasteryMissionPoint;
class EventRaceMissionPoint;
class EventRaceTrackPoint;
class EventTournamentMissionPoint;
class FastTrackMissionStartPointContent;
class JumpCheckAreaSceneContent;
class JumpCheckSceneContent;
class MechanismPointView;
class SpeedCheck;
class StuntCheckSceneContent;
class StuntMissionPointView;

/// The city as the game reads it, on the root object of all that belongs to it: the baked traffic, and the places.
/// A place is any component below that object; putting it there is all it takes to have it listed.
class ZeltGraph final : public Component, public ITrafficCityProvider
{
    OBJECT_TYPE(ZeltGraph)

    template <class T>
    using PlaceList = const std::vector<Ref<T>>&;

    CitySpacialMap& SpacialMap() override { return _spacialMap; }
    const Game::TrafficCity& TrafficCity() const override { return _trafficCity; }
    /// Takes over what the generator has made.
    void SetBaked(Game::TrafficCity trafficCity, CitySpacialMap spacialMap);
    /// The address that was stored, or else the one that the default scene has at the first call.
    const std::string& PathToSaveCombinedMeshes();

    /// The places of one type, switched on or not, in the order of the tree. The list is made at the first call.
    template <class T>
    PlaceList<T> Places() const
    {
        std::shared_ptr<void>& list = _places[typeid(T)];
        if (!list)
            list = std::make_shared<std::vector<Ref<T>>>(GetSceneObject().FindAllBelow<T>(Inactive::Include));
        return *static_cast<std::vector<Ref<T>>*>(list.get());
    }

    // What the markers said that were active when the city started.
    const std::vector<DeliveryMissionBuildingData>& DeliveryMissionBuildings() const { return _deliveryBuildings; }
    const std::vector<FollowMissionPointData>& FollowMissionStartPoints() const { return _followMissionStartPoints; }
    const std::vector<CollectableData>& CommonCollectables() const { return _commonCollectables; }

    // Templates only so that the city need not include the systems that own the types.
    // clang-format off
    PlaceList<GarageBuilding> GarageBuildings() const { return Places<GarageBuilding>(); }
    template <class T = MechanismPointView> PlaceList<T> MechanismPoints() const { return Places<T>(); }
    template <class T = StuntMissionPointView> PlaceList<T> StuntMissionPoints() const { return Places<T>(); }
    template <class T = StuntCheckSceneContent> PlaceList<T> StuntCheckPoints() const { return Places<T>(); }
    template <class T = JumpCheckSceneContent> PlaceList<T> JumpChecks() const { return Places<T>(); }
    template <class T = JumpCheckAreaSceneContent> PlaceList<T> JumpCheckAreas() const { return Places<T>(); }
    template <class T = SpeedCheck> PlaceList<T> SpeedChecks() const { return Places<T>(); }
    template <class T = Game::CheckPointsRoute> PlaceList<T> CheckPointsRoute() const { return Places<T>(); }
    template <class T = EventRaceTrackPoint> PlaceList<T> EventRaceTrackPoints() const { return Places<T>(); }
    template <class T = EventMasteryMissionPoint>
    PlaceList<T> EventMasteryMissionStartPoints() const { return Places<T>(); }
    template <class T = EventRaceMissionPoint> PlaceList<T> EventRaceMissionStartPoints() const { return Places<T>(); }
    template <class T = EventMassDeliveryMissionPoint>
    PlaceList<T> EventMassDeliveryMissionStartPoints() const { return Places<T>(); }
    template <class T = EventTournamentMissionPoint>
    PlaceList<T> EventTournamentMissionStartPoints() const { return Places<T>(); }
    template <class T = FastTrackMissionStartPointContent>
    PlaceList<T> FastTrackMissionStartPoints() const { return Places<T>(); }
    // clang-format on

    /// The starts of bike deliveries in the city; if it has none, those that are anywhere else.
    template <class T = BikeDeliveryMissionStartPoint>
    std::vector<Ref<T>> BikeDeliveryMissions() const
    {
        return Places<T>().empty() ? Scene::FindAllAnywhere<T>(Inactive::Include) : Places<T>();
    }

private:
    void OnStarted() override;

    Game::TrafficCity _trafficCity;
    CitySpacialMap _spacialMap;
    std::string _pathToSaveCombinedMeshes;

    mutable std::unordered_map<std::type_index, std::shared_ptr<void>> _places;
    std::vector<DeliveryMissionBuildingData> _deliveryBuildings;
    std::vector<FollowMissionPointData> _followMissionStartPoints;
    std::vector<CollectableData> _commonCollectables;
};
}
