/*
 * Files waypoints and traffic lights by square cell and collects the cells around a position.
 * World positions first become grid indices through the cell size in the settings, so the stored
 * grid fits only the size it was built with. Searches look cells up without creating any, while
 * filing creates those that it needs.
 */
#include "Client/City/CitySpacialMap.h"

#include "Engine/Scene/Catalogue.h"

namespace Game
{
DESCRIBE(CitySpacialMap::Cell, FIELD(CellIndex), FIELD(Waypoints), FIELD(PedestrianWaypoints));
DESCRIBE(CitySpacialMap, FIELD(_settings), FIELD(_grid));

const SpacialMapSettings& CitySpacialMap::Settings() const
{
    // Loaded at first use and then kept; `_settings` is mutable so that const searches can do
    // this.
    if (!_settings)
        _settings = Catalogue::Get<SpacialMapSettings>(SpacialMapSettings::DefaultAddress);
    return *_settings;
}

bool CitySpacialMap::ObjectInZone(Vector3 positionA, Vector3 positionB, int cellDistance) const
{
    return ObjectInZone(ToGridIndex(positionA), ToGridIndex(positionB), cellDistance);
}

bool CitySpacialMap::ObjectInZone(Vector2Int objectGridIndex, Vector2Int playerGridIndex, int cellDistance)
{
    const Vector2Int offset = objectGridIndex - playerGridIndex;
    // The comparison is strict: a distance of 1 accepts only the same cell, and 0 accepts none.
    return std::abs(offset.X) < cellDistance && std::abs(offset.Y) < cellDistance;
}

void CitySpacialMap::FillWithNeighbourCells(Vector3 position, int borderCellsCount, int gapCellsCount,
                                            std::vector<const Cell*>& whatToFill) const
{
    whatToFill.clear();
    const Vector2Int center = ToGridIndex(position);
    // The upper end is excluded, so the block is not symmetric: a border of 2 spans -2 to 1, which
    // is 16 cells. A gap of 1 then drops the nine from -1 to 1 and leaves seven. Indices without a
    // cell are skipped, so the list holds no null.
    for (int dx = -borderCellsCount; dx < borderCellsCount; ++dx)
        for (int dy = -borderCellsCount; dy < borderCellsCount; ++dy)
            if (std::abs(dx) > gapCellsCount || std::abs(dy) > gapCellsCount)
                if (const Cell* cell = _grid.Find(center + Vector2Int{dx, dy}))
                    whatToFill.push_back(cell);
}

void CitySpacialMap::FillWithNeighbourCells(Vector3 playerPosition, std::span<const Vector3> positions,
                                            int borderCellsCount, int gapCellsCount,
                                            std::vector<const Cell*>& whatToFill) const
{
    FillWithNeighbourCells(playerPosition, borderCellsCount, gapCellsCount, whatToFill);
    // Where a position has no cell, `Find` gives null, which matches nothing in the list.
    for (const Vector3 position : positions)
        std::erase(whatToFill, _grid.Find(ToGridIndex(position)));
}

CitySpacialMap::Cell& CitySpacialMap::GetOrCreateCell(Vector2Int objectGridIndex)
{
    // The count before adding becomes the new cell's number: 0, then 1, and so on. Cells compare
    // equal by it alone, so it must stay unique.
    if (!_grid.ContainsKey(objectGridIndex))
        _grid.Add(objectGridIndex, {.CellIndex = _grid.Count()});
    return *_grid.Find(objectGridIndex);
}

void CitySpacialMap::AddLightsToSector(std::span<const Ref<TrafficLight>> trafficLights)
{
    // Adds without looking for duplicates, so filing the same lights again would list them twice.
    // Each reference must be set, as it is dereferenced.
    for (const Ref<TrafficLight>& light : trafficLights)
        GetOrCreateCell(ToGridIndex(light->Position())).TrafficLights.push_back(light);
}
}
