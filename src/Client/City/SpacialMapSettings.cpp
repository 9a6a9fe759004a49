/*
 * Checks the settings of the city's grids once they are loaded, and turns positions into cells.
 * Sizes below 1 are refused, because `ToGridIndex` divides by them.
 */
#include "Client/City/SpacialMapSettings.h"

#include "Engine/Base/Format.h"
#include "Runtime/Extensions/MathExtensions.h"

namespace Game
{
DESCRIBE_TYPE(SpacialMapSettings, Asset, FIELD(CellSize), FIELD(SpawnPedestriansCellsCount),
              FIELD(PreventSpawnPedestriansCellsCount), FIELD(SpawnTrafficCellsCount),
              FIELD(PreventSpawnTrafficCellsCount), FIELD(LightTrafficCellsCount), FIELD(SyncTrafficCellsCount));
DESCRIBE(CellGridSettings, FIELD(SpacialMapSettings), FIELD(OwnCellSize), FIELD(Border), FIELD(CellSizeMultiplier));

namespace
{
void RequirePositive(int value, std::string_view what)
{
    if (value < 1)
        throw std::invalid_argument(Format("expected a {0} of at least 1, got {1}", what, value));
}
}

Vector2Int ToGridIndex(Vector3 position, int cellSize)
{
    const Vector2Int metres = ToXZInt(position);
    return {metres.X / cellSize, metres.Y / cellSize};
}

void SpacialMapSettings::OnLoaded()
{
    RequirePositive(CellSize, "cell size");
    // The order matters, as the second limit builds on the first: a gap of 4 with a border of 3
    // and a distance of 5 becomes 4, 5 and 6.
    SpawnTrafficCellsCount = std::max(SpawnTrafficCellsCount, PreventSpawnTrafficCellsCount + 1);
    SyncTrafficCellsCount = std::max(SyncTrafficCellsCount, SpawnTrafficCellsCount + 1);
}

void CellGridSettings::OnLoaded() const
{
    RequirePositive(OwnCellSize, "cell size");
    RequirePositive(CellSizeMultiplier, "multiplier");
}

int CellGridSettings::CellSize() const
{
    // The multiplier acts only on the shared map's size: 50 with a multiplier of 2 gives 100.
    return SpacialMapSettings ? SpacialMapSettings->CellSize * CellSizeMultiplier : OwnCellSize;
}
}
