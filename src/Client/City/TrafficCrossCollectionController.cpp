/*
 * Refreshes the lamps around the rider from the schedules in `TrafficStateModel`. Each new rider
 * starts a one-second interval, and each tick collects the nearby map cells and passes the current
 * state to the lights in them.
 */
#include "Client/City/TrafficCrossCollectionController.h"

#include "Client/City/TrafficStateModel.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
void TrafficCrossCollectionController::Init()
{
    const auto everySecond = [](Ref<Transform> rider) {
        // Without a rider the stream is empty; switching to it ends the previous rider's ticks.
        return (rider ? Streams::Interval(1) : Observable<>()).Map([rider] { return rider; });
    };
    InputParams()
        .Rider.SwitchToLatest(everySecond)
        .Subscribe([this](Ref<Transform> rider) {
            if (rider)
                UpdateLampsAround(rider->Position());
        })
        .AddTo(Disposables());
}

void TrafficCrossCollectionController::UpdateLampsAround(Vector3 position)
{
    constexpr int NoGap = -1;
    const CitySpacialMap& map = InputParams().CityProvider->SpacialMap();
    map.FillWithNeighbourCells(position, map.Settings().LightTrafficCellsCount, NoGap, _cells);
    for (const CitySpacialMap::Cell* cell : _cells)
        for (const Ref<TrafficLight>& light : cell->TrafficLights)
            if (light)
            {
                const auto [secondsToChange, state] = InputParams().TrafficStateModel->GetTrafficLightState(light);
                // Green blinks with 3, 2 or 1 seconds left and is steady at 4.
                light->UpdateState(secondsToChange <= TrafficCity::TimeToBlink, state);
            }
}
}
