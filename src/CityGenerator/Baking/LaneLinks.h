#pragma once

namespace Game::CityGenerator
{
class RoadGraph;

/// Makes the lanes of all roads and connectors anew.
void RegenerateTrafficData(const RoadGraph& graph);

/// Notes for every lane what may follow it, and lays the ways across the intersections. A road that cannot be led
/// across one is logged and loses its lanes; one that does not fit its connector is logged and ends the pass.
void BuildTrafficData(const RoadGraph& graph);
}
