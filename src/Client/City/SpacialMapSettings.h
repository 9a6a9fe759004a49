#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Base/VectorInt.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
/// The cell of a position in every grid of the city: x and z, cut towards zero and divided by the cell size. So cell 0
/// is twice as wide as the others.
Vector2Int ToGridIndex(Vector3 position, int cellSize);

/// The size of the city's cells, and how many of them around a rider are alive. A border is how far a search reaches,
/// a gap what it leaves out in the middle.
class SpacialMapSettings final : public Asset
{
    OBJECT_TYPE(SpacialMapSettings)

    static constexpr const char* DefaultAddress = "settings/SpacialMapSettings";

    /// Makes the gap of the cars smaller than their border, and that smaller than the distance at which they go.
    void OnLoaded();

    /// Metres.
    int CellSize = 50;
    /// Border of the search for where pedestrians appear; `PreventSpawnPedestriansCellsCount` is its gap.
    int SpawnPedestriansCellsCount = 2;
    int PreventSpawnPedestriansCellsCount = 0;
    /// Border of the search for where cars appear; `PreventSpawnTrafficCellsCount` is its gap.
    int SpawnTrafficCellsCount = 3;
    int PreventSpawnTrafficCellsCount = 1;
    /// The border within which traffic lights change their lamps.
    int LightTrafficCellsCount = 4;
    /// The distance at which a car is taken away.
    int SyncTrafficCellsCount = 5;
};

/// The grid in which a system keeps its things: sectors, billboards, respawn points.
struct CellGridSettings
{
    RECORD(CellGridSettings)

    /// Throws for a size or a multiplier below 1.
    void OnLoaded() const;

    /// Metres.
    int CellSize() const;
    /// How many rings of cells around its middle a search looks at.
    int BorderCellsCount() const { return Border / CellSizeMultiplier; }

    /// Gives the cell size if it is set.
    Ref<Game::SpacialMapSettings> SpacialMapSettings;
    int OwnCellSize = 20;
    /// In cells before the multiplier.
    int Border = 1;
    /// Makes the cells of the city's map this many times as large, and the border as many times smaller.
    int CellSizeMultiplier = 1;
};
}
