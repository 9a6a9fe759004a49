#pragma once

#include "CityGenerator/Baking/TrafficBaker.h"
#include "CityGenerator/Blocks/BlockPlan.h"
#include "CityGenerator/Graph/ZeltRoad.h"
#include "CityGenerator/Terrain/GroundPlan.h"
#include "Engine/Base/Rect.h"

// The file that a city is made from; docs/generator.md explains it. Places are (x, z), and lengths are metres.
namespace Game::CityGenerator
{
struct NodePlan
{
    RECORD(NodePlan)

    Vector2 At;
    /// Above the ground.
    float Lift = 0;
    /// Replaces the lights of its roads by stop signs.
    bool HasStopSigns = false;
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
    /// Metres by which its middle rises over a straight line, if it does not follow the ground.
    float Arch = 0;
    /// Names of the plan's dressings.
    std::vector<std::string> Dressing;
};

enum class StreetSide
{
    Middle, ///< on the centre line, facing the street's end
    Right,  ///< on an edge, facing the way that one rides on that side
    Left,
};
DESCRIBE_ENUM(StreetSide, Middle, Right, Left)

/// Either at a place or on a street.
struct SpotPlan
{
    RECORD(SpotPlan)

    Vector2 At;
    std::string Street;
    /// Metres from the street's start, or from its end if negative. Without it, halfway.
    std::optional<float> Along;
    StreetSide Side = StreetSide::Middle;
    /// Further to its own right: from an edge, away from the road.
    float Out = 0;
    /// Degrees clockwise from north, or from the way that it faces on its street.
    float Heading = 0;
    /// What routes lead round, because something solid is to stand there; x is to the spot's right and y ahead.
    std::optional<Rect> KeptClear;
};

/// A closed way for the realm's scripted riders.
struct RoundPlan
{
    RECORD(RoundPlan)

    /// A road leads from each to the next, and from the last to the first.
    std::vector<std::string> Nodes;
};

/// A race as scripted riders ride it. All but the nodes are names of spots.
struct RacePlan : RoundPlan
{
    RECORD(RacePlan)

    /// The first place first.
    std::vector<std::string> Grid;
    /// In the order in which they are passed from the grid on; at a fork, those of the branch that the nodes lead
    /// along.
    std::vector<std::string> Gates;
    /// The one of the gates that ends a lap.
    std::string Finish;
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
    std::vector<Entry<RoundPlan>> Rounds;
    /// Keyed by the zones in which they begin.
    OrderedMap<std::string, Entry<RacePlan>> Races;
    OrderedMap<std::string, Entry<SpotPlan>> Spots;
};
}
