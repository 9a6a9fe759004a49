#pragma once

namespace Game::CityGenerator
{
class ZeltRoad;

/// Fills most places of a road's parking bay, if it has one, with the templates of "ZeltResources/ParkedCars". They
/// face the way that the traffic beside them goes.
void ParkCars(const ZeltRoad& road);
}
