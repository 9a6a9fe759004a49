#pragma once

#include "Client/City/DynamicViewGrid.h"
#include "Client/Sectors/Sector.h"
#include "Client/UI/Windows/CityLoadingSources.h"
#include "Engine/Base/Curve.h"
#include "Runtime/Initializable.h"

namespace Game
{
class SectorLoadSettings final : public Asset
{
    OBJECT_TYPE(SectorLoadSettings)

    /// The sectors in the cells around the target are looked at whenever it enters another cell.
    CellGridSettings Grid;
    /// Seconds after which loading counts as done, whatever is still missing.
    float MaxLoadingTimeSec = 3;
    /// How many metres ahead of a bike the target lies, by its speed in km/h.
    Curve SpeedPreloadCurve;
};

struct SectorManagerParams
{
    Game::GraphicSettingsType GraphicSettingsType = GraphicSettingsType::None;
    Ref<Game::ResourceManager> ResourceManager;
    Ref<const SectorLoadSettings> Settings;
};

/// Streams the sectors of all loaded scenes around a target. Besides those near it, a fixed number of them is looked
/// at in each frame, in turn.
class SectorManager final : public Initializable<SectorManagerParams>, public ISectorLoading
{
    INITIALIZABLE(SectorManager, SectorManagerParams)

    /// Nothing is streamed before there is one. Begins the loading anew.
    void SwitchTarget(std::function<Vector3()> sectorTarget);
    void ResetLoading();
    /// Takes in the sectors that are not initialised yet.
    void InitNewSectors();

    void SortSectors(Vector3 target) override;
    void SetLoadingPriority(int sectorsPerFrame, float loadingRatio) override;
    Observable<> Loaded() override;
    const ReadOnlyProperty<float>& LoadProgress() const override { return _loadPercent; }

private:
    void Init() override;
    void Tick();
    void UpdateNeighbours(Vector3 target);
    bool AreAllStable() const;

    /// In the order of the sweep.
    std::vector<Ref<Sector>> _sectors;
    DynamicViewGrid<Ref<Sector>> _grid;
    std::function<Vector3()> _sectorTarget;
    std::optional<Vector2Int> _currentCellIndex;
    int _iterationsPerFrame = 50;
    /// A factor on the radius of every sector.
    float _loadingRatio = 1;
    /// Counted since the loading began anew.
    size_t _checks = 0;
    ReactiveProperty<float> _loadPercent;
};
}
