#include "Client/City/ZeltGraph.h"

namespace Game
{
DESCRIBE_TYPE(ZeltGraph, Component, FIELD(_trafficCity), FIELD(_spacialMap), FIELD(_pathToSaveCombinedMeshes));

namespace
{
template <class Marker>
auto ReadMarkers(const SceneObject& city)
{
    std::vector<decltype(std::declval<Marker>().GetData())> records;
    for (const Ref<Marker>& marker : city.FindAllBelow<Marker>())
        records.push_back(marker->GetData());
    return records;
}
}

void ZeltGraph::SetBaked(Game::TrafficCity trafficCity, CitySpacialMap spacialMap)
{
    _trafficCity = std::move(trafficCity);
    _spacialMap = std::move(spacialMap);
}

const std::string& ZeltGraph::PathToSaveCombinedMeshes()
{
    if (_pathToSaveCombinedMeshes.empty())
        _pathToSaveCombinedMeshes = Scene::Default().Address();
    return _pathToSaveCombinedMeshes;
}

// Not sooner, because places are set on their spots when they are created. Not later, because the city is switched off
// while the garage is open, and its markers then say nothing.
void ZeltGraph::OnStarted()
{
    _deliveryBuildings = ReadMarkers<DeliveryMissionBuilding>(GetSceneObject());
    _followMissionStartPoints = ReadMarkers<FollowMissionMarker>(GetSceneObject());
    _commonCollectables = ReadMarkers<CollectableMarker>(GetSceneObject());
}
}
