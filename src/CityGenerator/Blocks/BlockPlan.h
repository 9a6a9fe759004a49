#pragma once

#include "Engine/Base/RecordDesc.h"
#include "Engine/Base/Vector2.h"
#include "Runtime/Game.h"

// Places are (x, z) in the world.
namespace Game::CityGenerator
{
struct CellCycle;
class ZeltCell;

enum class BlockKind
{
    Houses,  ///< a row along every road, with the land behind it walled off
    Square,  ///< paved and open
    Park,    ///< open, with the trees that grow there
    Country, ///< left as the land is, with its hills and without a sidewalk
};
DESCRIBE_ENUM(BlockKind, Houses, Square, Park, Country)

/// A building that is placed by hand. The lots that it touches get no other.
struct BuildingPlan
{
    RECORD(BuildingPlan)

    /// The template's address.
    std::string Template;
    Vector2 At;
    /// Degrees by which it is turned clockwise; at 0 its front faces south.
    float Heading = 0;
};

struct BlockPlan
{
    RECORD(BlockPlan)

    /// Any place inside the block.
    Vector2 At;
    std::string Theme = "Village";
    /// Without one, the block's place gives it.
    std::optional<int> Seed;
    BlockKind Kind = BlockKind::Houses;
    bool HasSideWalk = true;
    std::vector<BuildingPlan> Buildings;
};

/// Whether a place lies inside the roads of a cycle.
bool Encloses(const CellCycle& cycle, Vector2 place);
/// What is wrong with an entry, as sentences; nothing if it can be built on that cycle.
std::vector<std::string> FaultsOf(const BlockPlan& plan, const CellCycle& cycle);

/// Builds a block that has its cycle, as its entry and its theme say, down to the fences.
void DressBlock(ZeltCell& cell, const BlockPlan& plan);
}
