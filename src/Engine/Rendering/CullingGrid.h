#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace Engine
{
struct Bounds;
struct CullingCell;

/// Something that is shown at a place, and that a `CullingGrid` can hold.
class Culled
{
protected:
    ~Culled() = default;

private:
    friend class CullingGrid;

    /// The box in the world that it stays in, and the metres from which it is not shown. False if it may move.
    virtual bool GetFixedPlace(Bounds& box, float& maxDistance) = 0;

    CullingCell* _cell = nullptr;
    size_t _placeInCell = 0;
};

/// Files what stands still by its place and its distance limit, so that a picture passes over whole cells.
class CullingGrid
{
public:
    CullingGrid();
    ~CullingGrid();

    /// It is asked for its place at the next `Collect`.
    void Add(Culled& member);
    /// Takes it out of its grid, if it is in one.
    static void Remove(Culled& member);
    /// Has it asked again, if it is in the grid.
    void Refile(Culled& member);

    /// All that may move, and of the others those for which `mayShow(box, maxDistance)` may hold.
    void Collect(const std::function<bool(const Bounds&, float)>& mayShow, std::vector<Culled*>& found);

private:
    struct Cells;

    void FileArrivals();
    static void Join(Culled& member, CullingCell& cell, const Bounds& box);

    std::unique_ptr<Cells> _cells;
};
}
