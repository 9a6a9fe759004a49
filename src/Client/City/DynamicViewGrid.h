#pragma once

#include "Client/City/SpacialMapSettings.h"
#include "Client/City/Spiral.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Transform.h"

#include <span>

namespace Game
{
/// A pointer or `Ref` to something that has a `Position()`. Two are the same view when they lead to the same object.
template <class View>
concept DynamicViewHandle = requires(const View& view) { Vector3(view->Position()); };

/// What a grid can hold: a handle, or a record with a `Position()` and an equality of its own.
template <class View>
concept IDynamicView = DynamicViewHandle<View> || requires(const View& view) { Vector3(view.Position()); };

/// The cell that a transform is in: at once, and then at each change. It ends with the transform.
Observable<Vector2Int> ObserveCellIndexChanged(Ref<Transform> transform, int cellSize, Phase phase);

/// What `next()` points to, until it gives null. Each loop over it begins with a fresh copy of `next`.
template <class Next>
class LazySequence
{
public:
    class Iterator
    {
    public:
        explicit Iterator(Next next) : _next(std::move(next)), _item(_next()) {}
        auto& operator*() const { return *_item; }
        void operator++() { _item = _next(); }
        bool operator==(std::default_sentinel_t) const { return !_item; }

    private:
        Next _next;
        std::invoke_result_t<Next&> _item;
    };

    explicit LazySequence(Next next) : _next(std::move(next)) {}
    Iterator begin() const { return Iterator(_next); }
    std::default_sentinel_t end() const { return {}; }

private:
    Next _next;
};

/// Sorts things into square cells on the ground, and finds those around a place in a spiral from the middle outwards.
/// A search is worked out while its result is walked, builds no list, and bears it if views come and go meanwhile.
template <IDynamicView View>
class DynamicViewGrid
{
public:
    /// Stays, also empty, until the grid is cleared.
    struct DynamicCell
    {
        Vector2Int CellIndex;
        std::vector<View> DynamicViews;
    };

    /// A search without counts of its own looks at the rings from `gapCellsCount` to `borderCellsCount`.
    DynamicViewGrid(int cellSize, int borderCellsCount, int gapCellsCount = 0, std::span<const View> views = {})
        : _cellSize(cellSize), _borderCellsCount(borderCellsCount), _gapCellsCount(gapCellsCount)
    {
        AddViews(views);
    }
    explicit DynamicViewGrid(const CellGridSettings& settings = {}, std::span<const View> views = {})
        : DynamicViewGrid(settings.CellSize(), settings.BorderCellsCount(), 0, views)
    {
    }

    /// A view that is added twice is found twice.
    void AddView(const View& view)
    {
        const Vector2Int index = ToGridIndex(PositionOf(view));
        _cells.try_emplace(index, DynamicCell{index}).first->second.DynamicViews.push_back(view);
        if constexpr (DynamicViewHandle<View>)
            _filedIn.emplace(view, index);
    }
    void AddViews(std::span<const View> views)
    {
        for (const View& view : views)
            AddView(view);
    }

    /// Takes it out once, from the cell it was filed in, also if it has moved or is gone. False if it is not there.
    bool RemoveView(View view)
    {
        const std::optional<Vector2Int> index = TakeIndexOf(view);
        DynamicCell* cell = index ? Find(*index) : nullptr;
        if (!cell)
            return false;
        const auto place = std::ranges::find(cell->DynamicViews, view);
        if (place == cell->DynamicViews.end())
            return false;
        cell->DynamicViews.erase(place);
        return true;
    }

    /// For a view that has moved: the grid does not notice that by itself.
    void Refile(View view)
        requires DynamicViewHandle<View>
    {
        const auto filed = _filedIn.find(view);
        if (filed != _filedIn.end() && filed->second != ToGridIndex(PositionOf(view)) && RemoveView(view))
            AddView(view);
    }

    void Clear()
    {
        _cells.clear();
        _filedIn.clear();
    }

    Vector2Int ToGridIndex(Vector3 position) const { return Game::ToGridIndex(position, _cellSize); }
    Observable<Vector2Int> ObserveCellIndexChanged(Ref<Transform> transform, Phase phase = Phase::FrameStreams) const
    {
        return Game::ObserveCellIndexChanged(transform, _cellSize, phase);
    }

    /// In no order. Add no view while walking them.
    auto DynamicCells() const
    {
        return LazySequence(
            [this, entry = _cells.begin()]() mutable { return entry == _cells.end() ? nullptr : &entry++->second; });
    }

    auto GetNeighbourCells(Vector2Int center, int borderCellsCount, int gapCellsCount) const
    {
        return LazySequence([this, spiral = Spiral(center, borderCellsCount, gapCellsCount)]() mutable {
            return static_cast<const DynamicCell*>(NextCell(spiral));
        });
    }

    auto GetViewsInNeighbourCells(Vector2Int center, int borderCellsCount, int gapCellsCount) const
    {
        const DynamicCell* cell = nullptr;
        size_t place = 0;
        return LazySequence([=, this, spiral = Spiral(center, borderCellsCount, gapCellsCount)]() mutable {
            for (; !cell || place >= cell->DynamicViews.size(); place = 0)
                if (!(cell = NextCell(spiral)))
                    return static_cast<const View*>(nullptr);
            return &cell->DynamicViews[place++];
        });
    }
    auto GetViewsInNeighbourCells(Vector2Int center) const
    {
        return GetViewsInNeighbourCells(center, _borderCellsCount, _gapCellsCount);
    }

    /// The cells around a position, each sorted for good at the moment it is reached.
    template <class IsBefore>
    auto SortInNeighbourCells(Vector3 position, int borderCellsCount, int gapCellsCount, IsBefore isBefore)
    {
        const Spiral start(ToGridIndex(position), borderCellsCount, gapCellsCount);
        return LazySequence([this, isBefore, spiral = start]() mutable -> const DynamicCell* {
            DynamicCell* cell = NextCell(spiral);
            if (cell)
                std::ranges::sort(cell->DynamicViews, isBefore);
            return cell;
        });
    }

    /// The cells still come in the order of the spiral; inside each, the nearest view in space is first.
    auto SortByDistanceInNeighbourCells(Vector3 position, int borderCellsCount, int gapCellsCount)
    {
        const auto isNearer = [position](const View& a, const View& b) {
            return (PositionOf(a) - position).LengthSquared() < (PositionOf(b) - position).LengthSquared();
        };
        return SortInNeighbourCells(position, borderCellsCount, gapCellsCount, isNearer);
    }
    auto SortByDistanceInNeighbourCells(Vector3 position)
    {
        return SortByDistanceInNeighbourCells(position, _borderCellsCount, _gapCellsCount);
    }

private:
    static Vector3 PositionOf(const View& view)
    {
        if constexpr (DynamicViewHandle<View>)
            return view->Position();
        else
            return view.Position();
    }

    /// A record carries its position, so only a handle's cell needs to be remembered.
    std::optional<Vector2Int> TakeIndexOf(const View& view)
    {
        if constexpr (DynamicViewHandle<View>)
        {
            const auto filed = _filedIn.extract(view);
            return filed ? std::optional(filed.mapped()) : std::nullopt;
        }
        else
            return ToGridIndex(view.Position());
    }

    DynamicCell* Find(Vector2Int index) const
    {
        const auto entry = _cells.find(index);
        return entry == _cells.end() ? nullptr : const_cast<DynamicCell*>(&entry->second);
    }

    DynamicCell* NextCell(Spiral& spiral) const
    {
        while (const std::optional<Vector2Int> index = spiral.Next())
            if (DynamicCell* cell = Find(*index))
                return cell;
        return nullptr;
    }

    int _cellSize;
    int _borderCellsCount;
    int _gapCellsCount;
    std::unordered_map<Vector2Int, DynamicCell> _cells;
    std::unordered_multimap<std::conditional_t<DynamicViewHandle<View>, View, int>, Vector2Int> _filedIn;
};
}
