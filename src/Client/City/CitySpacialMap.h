#pragma once

#include "Client/City/SpacialMapSettings.h"
#include "Client/City/TrafficLight.h"
#include "Client/City/Waypoints.h"
#include "Runtime/SerializableDictionary.h"

#include <span>

namespace Game
{
/// The baked grid that finds the waypoints and lights around a rider.
class CitySpacialMap
{
    RECORD(CitySpacialMap)

    struct Cell
    {
        RECORD(Cell)

        bool operator==(const Cell& other) const { return CellIndex == other.CellIndex; }

        /// Its running number.
        int CellIndex = 0;
        std::vector<TrafficWaypointRef> Waypoints;
        std::vector<PedestrianWaypointRef> PedestrianWaypoints;
        /// Filed when the world starts, and never stored.
        std::vector<Ref<TrafficLight>> TrafficLights;
    };

    explicit CitySpacialMap(Ref<SpacialMapSettings> settings = nullptr) : _settings(settings) {}

    /// The shipped ones unless others were given.
    const SpacialMapSettings& Settings() const;
    Vector2Int ToGridIndex(Vector3 position) const { return Game::ToGridIndex(position, Settings().CellSize); }

    /// Whether the two are fewer than `cellDistance` cells apart along both axes.
    bool ObjectInZone(Vector3 positionA, Vector3 positionB, int cellDistance) const;
    static bool ObjectInZone(Vector2Int objectGridIndex, Vector2Int playerGridIndex, int cellDistance);

    /// The cells at offsets from `-borderCellsCount` to `borderCellsCount - 1`, without those that are within
    /// `gapCellsCount` along both axes; a gap of -1 leaves none out. The pointers hold until a cell is created.
    void FillWithNeighbourCells(Vector3 position, int borderCellsCount, int gapCellsCount,
                                std::vector<const Cell*>& whatToFill) const;
    /// Fills in the same cells as without `positions`, but leaves out those in which one of these lies.
    void FillWithNeighbourCells(Vector3 playerPosition, std::span<const Vector3> positions, int borderCellsCount,
                                int gapCellsCount, std::vector<const Cell*>& whatToFill) const;

    const SerializableDictionary<Vector2Int, Cell>& Grid() const { return _grid; }
    Cell& GetOrCreateCell(Vector2Int objectGridIndex);
    void AddLightsToSector(std::span<const Ref<TrafficLight>> trafficLights);

private:
    mutable Ref<SpacialMapSettings> _settings;
    SerializableDictionary<Vector2Int, Cell> _grid;
};
}
