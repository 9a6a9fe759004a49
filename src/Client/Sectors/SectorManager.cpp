/*
 * Keeps the sectors around a moving target up to date by two routes that both end in a sector's
 * UpdateState. When the target enters another grid cell, the sectors of the cells around it are
 * updated at once; besides, a sweep goes round the whole list, a limited number per frame. The
 * sweep's counter also gives the load progress, for which Loaded waits before it asks whether the
 * sectors are stable.
 */
#include "Client/Sectors/SectorManager.h"

#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Tasks/BackgroundPriority.h"

namespace Game
{
DESCRIBE_TYPE(SectorLoadSettings, Asset, FIELD(Grid), FIELD(MaxLoadingTimeSec), FIELD(SpeedPreloadCurve));

void SectorManager::Init()
{
    _grid = DynamicViewGrid<Ref<Sector>>(InputParams().Settings->Grid);
    InitNewSectors();
    // None leaves the background priority as it is.
    if (const GraphicSettingsType preset = InputParams().GraphicSettingsType; preset != GraphicSettingsType::None)
        SetBackgroundPriority(preset == GraphicSettingsType::High ? BackgroundPriority::BelowNormal
                                                                  : BackgroundPriority::Normal);
    Streams::EveryFrame().Subscribe([this] { Tick(); }).AddTo(Disposables());
    AtDispose([this] {
        _sectors.clear();
        _sectorTarget = nullptr;
    });
}

void SectorManager::InitNewSectors()
{
    for (const Ref<Sector>& sector : Scene::FindAllAnywhere<Sector>(Inactive::Include))
    {
        // This keeps a repeated call from listing a sector twice, so it can be run again when more
        // sectors have appeared.
        if (sector->IsInitialized().Value())
            continue;
        sector->UpdateSectorData();
        sector->Init({InputParams().GraphicSettingsType, InputParams().ResourceManager}).AddTo(Disposables());
        _sectors.push_back(sector);
        _grid.AddView(sector);
    }
    // With no cell remembered, the next Tick sees a change even if the target stands still, and so
    // looks at the new sectors near it.
    _currentCellIndex.reset();
}

void SectorManager::SwitchTarget(std::function<Vector3()> sectorTarget)
{
    _sectorTarget = std::move(sectorTarget);
    ResetLoading();
}

void SectorManager::ResetLoading()
{
    // The count is also the position of the sweep, which thus begins again at the front of the
    // list, with the nearest sectors if SortSectors has just run.
    _checks = 0;
    _loadPercent.SetValue(0);
}

void SectorManager::SortSectors(Vector3 target)
{
    std::ranges::stable_sort(_sectors, {}, [target](const Ref<Sector>& sector) {
        // Sectors that are gone sort last, and are never dereferenced.
        return sector ? Distance(target.XZ(), sector->CenterPoint) : Math::Infinity;
    });
}

void SectorManager::SetLoadingPriority(int sectorsPerFrame, float loadingRatio)
{
    _iterationsPerFrame = sectorsPerFrame;
    _loadingRatio = loadingRatio;
    ResetLoading();
}

Observable<> SectorManager::Loaded()
{
    // Without this, a share of 1 left from an earlier loading would end the wait at once.
    ResetLoading();
    const auto whenStable = [self = Ref(this)] {
        return Streams::EveryFrame().First([self] { return !self || self->AreAllStable(); });
    };
    // It may be asked for before the city has been set up.
    const Ref<const SectorLoadSettings> settings = InputParams().Settings;
    const float patience = settings ? settings->MaxLoadingTimeSec : SectorLoadSettings().MaxLoadingTimeSec;
    // The timer runs against both stages together. Without a target the share stays at 0, and only
    // the timer ends the wait.
    return _loadPercent.First([](float share) { return share >= 1; })
        .ContinueWith(whenStable)
        .Race(Streams::Timer(patience))
        .First();
}

void SectorManager::Tick()
{
    if (!_sectorTarget)
        return;
    for (const Ref<Sector>& sector : _sectors)
        if (!sector)
            _grid.RemoveView(sector);
    std::erase(_sectors, nullptr);
    // An empty list has nothing to wait for, and would make the modulo and the division below
    // divide by zero.
    if (_sectors.empty())
        return _loadPercent.SetValue(1);

    const Vector3 target = _sectorTarget();
    // The exchange stores the new cell and compares the old one; an empty optional differs from
    // every cell.
    if (const Vector2Int cell = _grid.ToGridIndex(target); std::exchange(_currentCellIndex, cell) != cell)
        UpdateNeighbours(target);
    // A second look in the same frame would find nothing new.
    for (int i = 0; i < std::min<int>(_iterationsPerFrame, _sectors.size()); ++i)
        _sectors[_checks++ % _sectors.size()]->UpdateState(target.XZ(), _loadingRatio);
    // The count runs on after the first round, hence the clamp. With 200 sectors and 50 per frame
    // the share is 0.25 after one frame and 1 after four.
    _loadPercent.SetValue(Math::Clamp01(static_cast<float>(_checks) / _sectors.size()));
}

// The nearest sector of every cell first, then the second of every cell: their meshes arrive in that order.
void SectorManager::UpdateNeighbours(Vector3 target)
{
    std::vector<std::pair<size_t, Ref<Sector>>> ranked;
    for (const auto& cell : _grid.SortByDistanceInNeighbourCells(target))
        for (size_t rank = 0; rank < cell.DynamicViews.size(); ++rank)
            ranked.emplace_back(rank, cell.DynamicViews[rank]);
    // Being stable, the sort keeps the cells in order of distance within a rank: cells A with a1,
    // a2 and B with b1 give a1, b1, a2.
    std::ranges::stable_sort(ranked, {}, [](const auto& entry) { return entry.first; });
    for (const auto& [rank, sector] : ranked)
        sector->UpdateState(target.XZ(), _loadingRatio);
}

bool SectorManager::AreAllStable() const
{
    return std::ranges::all_of(_sectors, [](const Ref<Sector>& sector) { return !sector || sector->IsStable(); });
}
}
