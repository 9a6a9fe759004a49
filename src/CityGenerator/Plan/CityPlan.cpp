/*
 * Turns the text of a plan into a `CityPlan` and gathers what is wrong with it instead of stopping
 * at the first mistake. `Load` finds the file and hands its text to `Parse`, which lets a
 * `PlanReader` visit the sections in a fixed order, so that kinds, dressings, nodes and spots are
 * read before the roads and races that name them. Each entry is read inside `Guard`, which makes a
 * thrown error into a fault with a line number, after which the next entry has its turn.
 */
#include "CityGenerator/Plan/CityPlan.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Records.h"
#include "Engine/Scene/Catalogue.h"

#include <charconv>
#include <unordered_set>

namespace Game::CityGenerator
{
DESCRIBE(NodePlan, FIELD(At), FIELD(Lift), FIELD(HasStopSigns));
DESCRIBE_DERIVED(RoadPlan, RoadSettings, FIELD(From), FIELD(To), FIELD(Kind), FIELD(Name), FIELD(Via), FIELD(Arch),
                 FIELD(Dressing));
DESCRIBE(SpotPlan, FIELD(At), FIELD(Street), FIELD(Along), FIELD(Side), FIELD(Out), FIELD(Heading), FIELD(KeptClear));
DESCRIBE(RoundPlan, FIELD(Nodes));
DESCRIBE_DERIVED(RacePlan, RoundPlan, FIELD(Grid), FIELD(Gates), FIELD(Finish));

namespace
{
/// Metres. Denser than this, a slip of the pen would make objects without end.
constexpr float SmallestSpacing = 0.5f;
constexpr float WidestRoad = 100;

// Looks up the asset at the address and checks that the field can hold its type. Both failures are
// thrown as errors of `reference`, which ties them to its place in the plan.
Object* ReadReference(const Json& reference, const ValueType& field)
{
    try
    {
        Object* asset = Catalogue::Get<Object>(reference.AsText()).Get();
        if (!field.Cast(asset))
            throw reference.Unexpected("the address of a " + ObjectType::NameOf(*field.Target));
        return asset;
    }
    catch (const AssetError& error)
    {
        throw reference.Error(error.what());
    }
}

const Records::ReadRules Rules{.IsStrict = true, .References = ReadReference};

/// The text of a `JsonError` begins with "line 12: ".
PlanFault FaultOf(std::string_view error, int entryLine)
{
    constexpr std::string_view Start = "line ";
    const size_t colon = error.find(": ");
    PlanFault fault{entryLine, std::string(error)};
    if (error.starts_with(Start) && colon != error.npos)
    {
        std::from_chars(error.data() + Start.size(), error.data() + colon, fault.Line);
        fault.Text = error.substr(colon + 2);
    }
    return fault;
}

std::string ListOf(const std::string& file, std::vector<PlanFault> faults)
{
    // Faults are found section by section, not from top to bottom. The sort is stable, so those of
    // one line stay in the order in which they were found.
    std::ranges::stable_sort(faults, {}, &PlanFault::Line);
    std::string text;
    for (const PlanFault& fault : faults)
        text += Format("{0}{1}:{2}: {3}", text.empty() ? "" : "\n", file, fault.Line, fault.Text);
    return text;
}

// Ends the reading of an entry at the first rule that it breaks; the surrounding `Guard` makes the
// error a fault.
void Require(bool holds, const Json& entry, const std::string& expected)
{
    if (!holds)
        throw entry.Error("expected " + expected);
}

// Fills the plan that it is given by reference, so the plan must outlive it. What only the reading
// needs, such as kinds and street names, stays in here.
class PlanReader
{
public:
    explicit PlanReader(CityPlan& plan) : _plan(plan) {}

    void Read(std::string_view text)
    {
        Guard(_file, [&] {
            // If the parsing throws, `_file` is not assigned, and the syntax error is what the
            // plan reports.
            _file = Json::Parse(text, Json::Syntax::HandWritten);
            constexpr std::array Sections{"Ground", "Traffic", "Kinds",  "Dressings", "Nodes",
                                          "Roads",  "Blocks",  "Rounds", "Spots",     "Races"};
            // An unknown section is a fault of its own and does not keep the known ones from being
            // read.
            for (const Json& section : _file.Members())
                if (std::ranges::count(Sections, section.Name()) == 0)
                    _plan.Faults.push_back({section.Line(), "a plan has no section \"" + section.Name() + "\""});
        });
        // The order matters from here on: `ReadRoad` looks into the kinds, dressings and nodes
        // that have been read, and `ReadRace` into the spots.
        Section("Ground", [&](const Json& json) { _plan.Ground = Records::FromJson<GroundPlan>(json, Rules); });
        Section("Traffic", [&](const Json& json) { _plan.Traffic = Records::FromJson<TrafficSettings>(json, Rules); });
        Named("Kinds", [&](const Json& json) { Add(_kinds, json, Records::FromJson<RoadSettings>(json, Rules)); });
        Named("Dressings", [&](const Json& json) { ReadDressing(json); });
        Named("Nodes", [&](const Json& json) { Add(_plan.Nodes, json, EntryOf<NodePlan>(json)); });
        Listed("Roads", [&](const Json& json) { ReadRoad(json); });
        Listed("Blocks", [&](const Json& json) { _plan.Blocks.push_back(EntryOf<BlockPlan>(json)); });
        Listed("Rounds", [&](const Json& json) { ReadRound(json); });
        Named("Spots", [&](const Json& json) { ReadSpot(json); });
        Named("Races", [&](const Json& json) { ReadRace(json); });
    }

private:
    using Visit = std::function<void(const Json&)>;

    // Gives at most one fault for each call, as the first error ends `read`. Errors of other types
    // pass through to the caller of `Parse`.
    void Guard(const Json& entry, const std::function<void()>& read)
    {
        try
        {
            read();
        }
        catch (const JsonError& error)
        {
            _plan.Faults.push_back(FaultOf(error.what(), entry.Line()));
        }
        catch (const std::invalid_argument& expected)
        {
            _plan.Faults.push_back({entry.Line(), std::string("expected ") + expected.what()});
        }
    }

    void Section(std::string_view name, const Visit& visit)
    {
        // A section that is absent is no fault; its part of the plan keeps its default.
        if (const Json* section = _file.Find(name))
            Guard(*section, [&] { visit(*section); });
    }

    void Each(std::span<const Json> entries, const Visit& visit)
    {
        // Each entry has a guard of its own inside that of the section, so a bad one costs only
        // itself.
        for (const Json& entry : entries)
            Guard(entry, [&] { visit(entry); });
    }

    void Named(std::string_view name, const Visit& visit)
    {
        Section(name, [&](const Json& section) { Each(section.Members(), visit); });
    }

    void Listed(std::string_view name, const Visit& visit)
    {
        Section(name, [&](const Json& section) { Each(section.Items(), visit); });
    }

    template <class T>
    static CityPlan::Entry<T> EntryOf(const Json& json)
    {
        // Asked of the text, because a missing place would leave the field at its default and look
        // like a real one.
        Require(json.Find("At") != nullptr, json, "an entry with a place \"At\"");
        return {Records::FromJson<T>(json, Rules), json.Line()};
    }

    template <class T>
    static void Add(OrderedMap<std::string, T>& entries, const Json& json, T entry)
    {
        Require(entries.Add(json.Name(), std::move(entry)), json, "a new name, found \"" + json.Name() + "\" again");
    }

    void ReadDressing(const Json& json)
    {
        auto spawners = Records::FromJson<std::vector<SpawnerSettings>>(json, Rules);
        for (const SpawnerSettings& spawner : spawners)
        {
            // One bad spawner leaves out the whole dressing, since the error is thrown before
            // `Add`.
            Require(spawner.Spacing >= SmallestSpacing, json, Format("a spacing of {0} m or more", SmallestSpacing));
            Require(spawner.SpawnType != SpawnerType::Template || spawner.Template, json, "a template to copy");
        }
        Add(_plan.Dressings, json, std::move(spawners));
    }

    /// False for an entry that is there and could not be read, which is a fault already.
    template <class T>
    bool Knows(const OrderedMap<std::string, T>& entries, std::string_view section, const std::string& name,
               const Json& user) const
    {
        // Looks in the text first, then among the entries that were read. If a node is there but
        // its "At" is missing, the node has its fault and a road to it is dropped without a second
        // one; a name that the text lacks is a fault of the user.
        Require(_file[section].Find(name) != nullptr, user, Format("one of the {0}, found \"{1}\"", section, name));
        return entries.Contains(name);
    }

    void ReadRoad(const Json& json)
    {
        RoadPlan road;
        if (const Json* kind = json.Find("Kind"))
        {
            if (!Knows(_kinds, "Kinds", kind->AsText(), json))
                return;
            // Copies only the settings, and must come before the road's own members. With a lane
            // width of 4 in the kind and 3 in the road, the road ends with 3.
            static_cast<RoadSettings&>(road) = _kinds.At(kind->AsText());
        }
        // Read one by one into the same road, because `FromJson` would begin a new record and lose
        // what the kind gave.
        for (const Json& member : json.Members())
            Records::ReadField(member, RoadPlan::Desc, &road, Rules);

        // Checked after the merge, so these limits hold for values from the kind too. A bad kind
        // is therefore reported at the roads that use it.
        Require(road.LaneWidth >= 1 &&
                    std::min({road.LeftShoulderWidth, road.RightShoulderWidth, road.CenterSpacing}) >= 0,
                json, "lanes of 1 m or more, and no width below 0");
        Require(road.Width() <= WidestRoad, json, Format("a road of {0} m or less across", WidestRoad));
        Require(std::min(road.WaypointDistance, road.Support.BeamSpacing) >= SmallestSpacing, json,
                Format("waypoints and beams {0} m or more apart", SmallestSpacing));
        // This also stops a road that names neither node, as both names are then empty and equal.
        Require(road.From != road.To, json, "a road between two nodes");
        // Unnamed roads never clash. A name counts as used from here on, even if its road is left
        // out further down.
        Require(road.Name.empty() || _streets.insert(road.Name).second, json,
                "a new name, found \"" + road.Name + "\" again");
        // A dressing that could not be read is taken off and the road stays; one that the text
        // does not have throws, and the road is left out.
        std::erase_if(road.Dressing,
                      [&](const auto& name) { return !Knows(_plan.Dressings, "Dressings", name, json); });
        if (Knows(_plan.Nodes, "Nodes", road.From, json) && Knows(_plan.Nodes, "Nodes", road.To, json))
            _plan.Roads.push_back({std::move(road), json.Line()});
    }

    template <class T>
    static CityPlan::Entry<T> RoundOf(const Json& json)
    {
        const auto round = Records::FromJson<T>(json, Rules);
        // Only the number is checked here, not whether the nodes exist or have roads between them.
        Require(round.Nodes.size() >= 3, json, "a round of three nodes or more");
        return {round, json.Line()};
    }

    void ReadRound(const Json& json) { _plan.Rounds.push_back(RoundOf<RoundPlan>(json)); }

    void ReadRace(const Json& json)
    {
        const auto race = RoundOf<RacePlan>(json);
        Require(!race.Grid.empty(), json, "a grid");
        // Exactly one, so a finish that is listed twice fails, as does a race without gates.
        Require(std::ranges::count(race.Gates, race.Finish) == 1, json, "a finish that is one of the gates");
        // The answer is not used: an unknown name throws, and a spot that could not be read has
        // its fault already.
        for (const auto* spots : {&race.Grid, &race.Gates})
            for (const std::string& name : *spots)
                Knows(_plan.Spots, "Spots", name, json);
        Add(_plan.Races, json, race);
    }

    void ReadSpot(const Json& json)
    {
        const auto spot = Records::FromJson<SpotPlan>(json, Rules);
        // The two sides differ only if exactly one is given. With both it compares false with
        // false, with neither true with true, and either way the spot is refused.
        Require(!json.Find("At") != spot.Street.empty(), json, "either a place \"At\" or a \"Street\"");
        Require(!spot.KeptClear || !spot.KeptClear->IsEmpty(), json, "a width and a length to keep clear");
        Add(_plan.Spots, json, {spot, json.Line()});
    }

    CityPlan& _plan;
    // Kept for the whole reading, as `Knows` searches it for names.
    Json _file;
    OrderedMap<std::string, RoadSettings> _kinds;
    std::unordered_set<std::string> _streets;
};
}

// Keeps the faults only as text, so a caller who needs the lines as numbers must take them from
// the plan.
PlanError::PlanError(const std::string& file, std::vector<PlanFault> faults)
    : std::runtime_error(ListOf(file, std::move(faults)))
{
}

// The caller has to look at `Faults`, since a plan with gaps comes back like any other.
CityPlan CityPlan::Parse(std::string_view text, std::string file)
{
    CityPlan plan{.File = std::move(file)};
    PlanReader(plan).Read(text);
    return plan;
}

CityPlan CityPlan::Load(const std::string& world)
{
    const std::string file = "worlds/" + world + "/Plan.jsonc";
    const std::optional<std::string> text = Files::Read(Paths::Asset(file));
    if (!text)
        throw std::runtime_error("There is no plan assets/" + file);
    return Parse(*text, "assets/" + file);
}
}
