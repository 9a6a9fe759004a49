#pragma once

#include "Client/City/DynamicViewGrid.h"
#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Map/MapMarkBase.h"
#include "Client/UI/Map/MapMarkSource.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game
{
/// Keeps the marks that the world's sources ask for, by kind and in a grid. What derives from it shows them.
class MapBase : public ClientInitializableComponent<MapBaseParams>
{
    RECORD(MapBase)

    /// Fires after each fill, and once at the end of a frame in which sources have changed.
    Observable<> MarksUpdated() const { return _marksUpdated; }

    // All lists are snapshots, with the kinds in the order of their sources.
    MapMarks Marks() const;
    /// The marks by the kinds that they are filed under, in the order given.
    MapMarks GetMarksOfType(std::initializer_list<MapMarkType> kinds) const;
    /// The first so many that the running mission leads to at once.
    MapMarks GetTrackedMarks() const;
    /// Those around the player; all while he has no bike.
    MapMarks GetVisibleMarks() const;
    /// Those in the square of cells around one, from the middle outwards.
    MapMarks GetVisibleMarks(Vector2Int cell) const;
    Vector2Int CellOf(Vector3 position) const { return _grid.ToGridIndex(position); }

    /// Selects the first mark with that code, and no other. None if there is none.
    MapMarkHandle SelectPoint(const std::string& code) const;
    /// Makes all marks anew.
    void FillMarks();

protected:
    explicit MapBase(MapType type) : _mapType(type) {}

    /// An override subscribes to `MarksUpdated` before it calls this one.
    void Init() override;
    const MapSurface& Surface() const { return InputParams().Surface; }

    /// An inactive object, below which marks wait while they are not shown.
    Ref<SceneObject> _shelf;

private:
    struct FiledMark
    {
        std::string Code;
        Ref<MapMarkBase> Mark;
    };

    /// The marks of one source.
    struct Kind
    {
        MapMarkSource Source;
        std::vector<FiledMark> Marks;
    };

    void AddMissing(Kind& kind);
    /// "" for all.
    void Remove(Kind& kind, const std::string& code);
    int GetTrackedMarksRequiredAmount() const;

    /// Metres.
    int _cellSize = 20;
    /// Cells to each side of the middle one.
    int _borderCellsCount = 20;
    std::vector<MapMarkType> _ignoreMarkers;

    MapType _mapType;
    std::vector<Kind> _kinds;
    DynamicViewGrid<Ref<MapMarkBase>> _grid;
    ReactiveCommand<> _markMoved;
    ReactiveCommand<> _marksUpdated;
};
}
