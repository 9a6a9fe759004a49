#pragma once

#include "Client/City/CitySpacialMap.h"
#include "Client/City/ITrafficCityProvider.h"
#include "Engine/Reactive/Observable.h"
#include "Runtime/Initializable.h"

namespace Game
{
class TrafficStateModel;

struct TrafficCrossCollectionControllerParams
{
    const Game::TrafficStateModel* TrafficStateModel = nullptr;
    Ref<ITrafficCityProvider> CityProvider;
    /// The local player's transform: the present one first, and none while there is none.
    Observable<Ref<Transform>> Rider;
};

/// Switches the lamps of the traffic lights near the rider, once a second. The others keep what they last showed.
class TrafficCrossCollectionController final : public Initializable<TrafficCrossCollectionControllerParams>
{
    INITIALIZABLE(TrafficCrossCollectionController, TrafficCrossCollectionControllerParams)

private:
    void Init() override;
    void UpdateLampsAround(Vector3 position);

    std::vector<const CitySpacialMap::Cell*> _cells;
};
}
