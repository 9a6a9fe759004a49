#pragma once

#include "CityGenerator/Baking/TrafficBaker.h"
#include "CityGenerator/Blocks/BlockPlan.h"
#include "CityGenerator/Graph/ZeltRoad.h"
#include "CityGenerator/Terrain/GroundPlan.h"

// The file that a city is made from; docs/generator.md explains it. Places are (x, z), and lengths are metres.
namespace Game::CityGenerator
{
struct NodePlan
{
    RECORD(NodePlan)

    Vector2 At;
    /// Above the ground.
    float Lift = 0;
};

/// It has the settings of its kind, and may change any of them.
struct RoadPlan : RoadSettings
{
    RECORD(RoadPlan)

    std::string From;
    std::string To;
    std::string Kind;
    /// Makes it a street that places can be set on.
    std::string Name;
    /// The control points of its curve between the nodes; it is drawn towards them, not through them.
    std::vector<Vector2> Via;
    /// By which its middle rises over a straight line, if it does not follow the ground.
    float Arch = 0;
    /// Names of the plan's dressings.
    std::vector<std::string> Dressing;
};

struct SpotPlan
{
    RECORD(SpotPlan)

    Vector2 At;
    /// Degrees clockwise from north.
    float Heading = 0;
};

struct PlanFault
{
    int Line = 0;
    std::string Text;
};

/// A plan that cannot be built. Its text has a line for each fault, in the order of the file.
class PlanError : public std::runtime_error
{
public:
    PlanError(const std::string& file, std::vector<PlanFault> faults);
};

struct CityPlan
{
    template <class T>
    struct Entry : T
    {
        int Line = 0;
    };

    /// Never throws for what the text says: an entry that cannot be read is left out and becomes a fault.
    static CityPlan Parse(std::string_view text, std::string file = "Plan");
    /// "worlds/<world>/Plan.jsonc" of the assets. Throws `std::runtime_error` if there is none.
    static CityPlan Load(const std::string& world);

    std::string File;
    std::vector<PlanFault> Faults;

    /// Without it the roads lie at height 0 on nothing.
    std::optional<GroundPlan> Ground;
    TrafficSettings Traffic;
    OrderedMap<std::string, std::vector<SpawnerSettings>> Dressings;
    OrderedMap<std::string, Entry<NodePlan>> Nodes;
    std::vector<Entry<RoadPlan>> Roads;
    /// A block that has none is built with the defaults.
    std::vector<Entry<BlockPlan>> Blocks;
    OrderedMap<std::string, Entry<SpotPlan>> Spots;
};
}
