#include "Engine/Rendering/CullingGrid.h"

#include "Engine/Base/Bounds.h"

#include <map>
#include <utility>

namespace Engine
{
struct CullingCell
{
    struct Member
    {
        Culled* Thing;
        Bounds Box;
    };

    std::vector<Member> Members;
    /// Around all that were members since it was last empty.
    Bounds Box;
};

namespace
{
/// Metres. A region is a square of cells, and is passed over as a whole before any of them is looked at.
constexpr float CellSize = 64;
constexpr int RegionSide = 4;
constexpr float RegionSize = RegionSide * CellSize;
/// Distance limits are rounded up to a multiple of this, so that there are few different ones.
constexpr float ReachStep = 32;

struct Region
{
    std::array<CullingCell, RegionSide * RegionSide> Cells;
    size_t Number = 0;
};

struct Outline
{
    /// Around all that were ever members.
    Bounds Box;
    float Reach;
    const Region* Inside;
};

std::pair<int, int> SquareOf(Vector3 point, float size)
{
    return {Math::FloorToInt(point.X / size), Math::FloorToInt(point.Z / size)};
}
}

struct CullingGrid::Cells
{
    CullingCell Arrivals;
    CullingCell Moving;
    /// By the distance limit of their members, and by place.
    std::map<std::pair<float, std::pair<int, int>>, Region> Regions;
    /// By the regions' numbers. Every picture looks at each, so they stand side by side.
    std::vector<Outline> Outlines;
};

CullingGrid::CullingGrid() : _cells(std::make_unique<Cells>()) {}
CullingGrid::~CullingGrid() = default;

void CullingGrid::Add(Culled& member)
{
    Join(member, _cells->Arrivals, {});
}

void CullingGrid::Remove(Culled& member)
{
    if (!member._cell)
        return;
    std::vector<CullingCell::Member>& members = std::exchange(member._cell, nullptr)->Members;
    members[member._placeInCell] = members.back();
    members.back().Thing->_placeInCell = member._placeInCell;
    members.pop_back();
}

void CullingGrid::Refile(Culled& member)
{
    if (!member._cell)
        return;
    Remove(member);
    Add(member);
}

void CullingGrid::Collect(const std::function<bool(const Bounds&, float)>& mayShow, std::vector<Culled*>& found)
{
    FileArrivals();
    found.clear();
    for (const CullingCell::Member& member : _cells->Moving.Members)
        found.push_back(member.Thing);
    for (const auto& [box, reach, region] : _cells->Outlines)
    {
        if (!mayShow(box, reach))
            continue;
        for (const CullingCell& cell : region->Cells)
            __builtin_prefetch(cell.Members.data());
        // Many cells have one member, whose own box says it all.
        for (const CullingCell& cell : region->Cells)
            if (cell.Members.size() <= 1 || mayShow(cell.Box, reach))
                for (const CullingCell::Member& member : cell.Members)
                    if (mayShow(member.Box, reach))
                        found.push_back(member.Thing);
    }
}

void CullingGrid::FileArrivals()
{
    // One by one, because asking for a place may lay out a canvas, which refiles others.
    for (auto& arrivals = _cells->Arrivals.Members; !arrivals.empty();)
    {
        Culled& member = *arrivals.back().Thing;
        Bounds box;
        float maxDistance = 0;
        const bool isFixed = member.GetFixedPlace(box, maxDistance);
        Remove(member);
        if (!isFixed || !box.Center.IsFinite() || !box.Size.IsFinite() || std::isnan(maxDistance))
        {
            Join(member, _cells->Moving, {});
            continue;
        }
        const float reach = std::ceil(maxDistance / ReachStep) * ReachStep;
        const auto [entry, isNew] = _cells->Regions.try_emplace({reach, SquareOf(box.Center, RegionSize)});
        Region& region = entry->second;
        if (isNew)
        {
            region.Number = _cells->Outlines.size();
            _cells->Outlines.push_back({box, reach, &region});
        }
        _cells->Outlines[region.Number].Box.Encapsulate(box);

        const auto [x, z] = SquareOf(box.Center, CellSize);
        CullingCell& cell =
            region.Cells[static_cast<unsigned>(z) % RegionSide * RegionSide + static_cast<unsigned>(x) % RegionSide];
        if (cell.Members.empty())
            cell.Box = box;
        cell.Box.Encapsulate(box);
        Join(member, cell, box);
    }
}

void CullingGrid::Join(Culled& member, CullingCell& cell, const Bounds& box)
{
    member._cell = &cell;
    member._placeInCell = cell.Members.size();
    cell.Members.push_back({&member, box});
}
}
