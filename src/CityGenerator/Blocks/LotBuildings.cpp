/*
 * Fills lots with copies of templates by trial. The templates are first measured into designs;
 * then each road side is walked from its start, or a single front is taken, and the designs are
 * tried there in a drawn order until one is free of all that stands. A placed building joins the
 * standing ones at once, so it blocks and influences the next, on later lots too. The order of the
 * lots and of the random draws therefore shapes the result.
 */
#include "CityGenerator/Blocks/LotBuildings.h"

#include "CityGenerator/Blocks/GroundShapes.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "Engine/Base/Random.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Instantiate.h"
#include "Runtime/Log.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Metres by which a place is moved on when nothing fits there.
constexpr float SearchStep = 0.5f;
/// How far behind its road side a front is tried, in metres; a bending road needs some room.
constexpr std::array Setbacks{0.0f, 0.3f, 0.8f, 1.5f};
/// Metres by which a building may reach over the edge of its lot, so that it can stand right on it.
constexpr float Leeway = 0.04f;
constexpr float NarrowestYard = 3.5f;
constexpr float WidestYard = 6;

// One template at one width. A template can have several designs, so copies are counted by
// template and not by design.
struct Design
{
    Ref<SceneObject> Template;
    /// As wide as all that it shows; from its front wall, which awnings may overhang, to its back.
    Bounds Ground;
    // Already contained in Ground; Place still has to apply it to the copy.
    float WidthScale = 1;
    /// In the present draw.
    float Luck = 0;

    float Width() const { return Ground.Size.X; }
};

// Each usable template gives one design at its own width and one more for each scale: two
// templates and three scales make eight. Templates that show nothing or have no width are left
// out, since a width of 0 would not move FillSide on.
std::vector<Design> MeasureTemplates(const Objects& templates, std::span<const float> widthScales)
{
    std::vector<Design> designs;
    for (const Ref<SceneObject>& original : templates)
    {
        const std::optional<Bounds> shown = original ? VisibleBox(*original) : std::nullopt;
        if (!shown || shown->Size.X <= 0)
            continue;
        // The box collider tells where the front wall is, so that an awning before it does not
        // push the building back from the road.
        const BoxCollider* walls = original->Find<BoxCollider>();
        const float front = walls ? walls->Center().Z - walls->Size().Z / 2 : shown->Min().Z;
        const Bounds ground = Bounds::FromMinMax(shown->Min().WithZ(front), shown->Max());
        designs.push_back({original, ground});
        for (const float scale : widthScales)
            designs.push_back({original, ground.Transformed(Matrix4::FromPose({}, {}, {scale, 1, 1})), scale});
    }
    return designs;
}

// Needs two points at least. With edges of 10 and 5, a distance of 12 lies 2 along the second.
// Beyond the end the last edge is simply prolonged, which FillSide needs for its leeway.
Vector3 PointAlong(PointSpan line, float distance)
{
    size_t i = 0;
    for (; i + 2 < line.size() && distance > Distance(line[i], line[i + 1]); ++i)
        distance -= Distance(line[i], line[i + 1]);
    return line[i] + (line[i + 1] - line[i]).Normalized() * distance;
}

// Holds references and a span to what the caller owns, so it must not outlive the call that made
// it.
class Builder
{
public:
    Builder(const CellSettings& settings, const GroundHeight& groundAt, PointSpan keptClear, SceneObject& holder,
            Random& random)
        : _settings(settings), _groundAt(groundAt), _keptClear(keptClear), _holder(holder), _random(random),
          _designs(MeasureTemplates(settings.TemplateBuildings, settings.WidthScales))
    {
        // Buildings placed by hand count as standing from the start, so new ones keep off them and
        // see them as neighbours.
        for (const Ref<SceneObject>& building : settings.PredefinedBuildings)
            if (const std::optional<Footprint> ground = building ? VisibleFootprint(*building) : std::nullopt)
                _standing.push_back({*ground, building->GetTransform().Position(), building});
    }

    void BuildOn(ZeltLot& lot)
    {
        const size_t first = _built.size();
        if (_settings.HuddleBuildings)
            for (const Points& side : lot.RoadSides)
                FillSide(lot, side);
        else
            PlaceAlone(lot);
        // Built spans all lots, so only what was added since `first` belongs to this one.
        if (_built.size() > first)
            lot.SetBuildings({_built.begin() + first, _built.end()});
    }

    const Objects& Built() const { return _built; }

private:
    struct Standing
    {
        // For a placed building this is the ground shrunk by the leeway, as TryPlace tested it.
        Footprint Ground;
        Vector3 Position;
        /// A building that was placed by hand is its own.
        Ref<SceneObject> Template;
        Color Walls;
    };

    void FillSide(const ZeltLot& lot, PointSpan side)
    {
        const float length = FindTotalDistOfPoints(side);
        for (float along = 0; along < length;)
        {
            // A design that fits is also built by this test, so it must not be called again for
            // the same place.
            const auto fits = [&](const Design& design) {
                return along + design.Width() <= length + Leeway &&
                       TryPlace(lot, design, PointAlong(side, along), PointAlong(side, along + design.Width()));
            };
            const Design* design = DrawDesign(PointAlong(side, along), fits);
            // Each round moves on by a width or a step, so the loop ends even where nothing fits.
            along += design ? design->Width() : SearchStep;
            if (design && _random.Chance(_settings.YardChance))
                along += _random.Range(NarrowestYard, WidestYard);
        }
    }

    /// Where the line from the lot's centre to its front leaves it.
    void PlaceAlone(const ZeltLot& lot)
    {
        constexpr float Reach = 100;
        const Vector3 center = FindCentroid(lot.LotPrint);
        const std::optional<Vector3> entry = IntersectsList(center, center + lot.Fwd * Reach, lot.LotPrint, true);
        if (!entry)
            return;
        // TryPlace moves the front inwards by the inset, so it is added here first. The two points
        // only give the middle and the direction; their order makes the building face along Fwd.
        const Vector3 front = *entry + lot.Fwd * _settings.LotInset, left = -RightOf(lot.Fwd);
        DrawDesign(front, [&](const Design& design) { return TryPlace(lot, design, front - left, front + left); });
    }

    /// Tries all in a random order, and that of the nearest neighbour last. Wide ones are favoured, since the narrow
    /// ones also get every rest of a row, and so are those that the block has few of.
    const Design* DrawDesign(Vector3 place, const std::function<bool(const Design&)>& fits)
    {
        for (Design& design : _designs)
        {
            const auto built = static_cast<float>(std::ranges::count(_standing, design.Template, &Standing::Template));
            // For the same random value, a design 16 wide scores twice as much as one 4 wide, but
            // half as much once three copies of it stand. The score is stored before sorting, as a
            // fresh draw in each comparison would give no consistent order.
            design.Luck = _random.Value() * std::sqrt(design.Width()) / (1 + built);
        }
        std::ranges::stable_sort(_designs, std::greater(), &Design::Luck);
        // The partition is stable, so the drawn order survives within both groups. The pointers in
        // `near` are done with before a fit adds to the standing buildings, which may move them.
        if (const std::vector<const Standing*> near = NeighboursOf(place); !near.empty())
            std::ranges::stable_partition(_designs,
                                          [&](const Design& one) { return one.Template != near[0]->Template; });
        // Stops at the first design that gets built. The pointer returned holds good only until
        // the next draw reorders the designs.
        const auto design = std::ranges::find_if(_designs, fits);
        return design == _designs.end() ? nullptr : &*design;
    }

    /// With the middle of its front between two points of a road side.
    bool TryPlace(const ZeltLot& lot, const Design& design, Vector3 from, Vector3 to)
    {
        const Vector3 inwards = -RightOf(to - from);
        const Quaternion rotation = Quaternion::LookRotation(inwards);
        // Leads from the template's origin to the middle of its front wall. If that is (1, 0, -4),
        // an unturned building with its front at (10, 0, 20) has its origin at (9, 0, 24).
        const Vector3 toFront{design.Ground.Center.X, 0, design.Ground.Min().Z};
        for (const float setback : Setbacks)
        {
            // Road sides are not shrunk with the lot's print, so the inset is added to every
            // setback. The smallest setback that is free wins.
            const Vector3 front = (from + to) / 2 + inwards * (_settings.LotInset + setback);
            const Vector3 position = front - rotation * toFront;
            // A building 8 wide is tested as 7.92, so that walls may touch a neighbour or the
            // lot's edge without counting as overlap.
            Footprint ground = FootprintOf({design.Ground.Center, design.Ground.Size - Vector3::One * (2 * Leeway)});
            for (Vector3& corner : ground)
                corner = position + rotation * corner;
            if (!IsFree(lot, ground))
                continue;
            Place(design, position.WithY(_groundAt(front)), rotation, ground);
            return true;
        }
        return false;
    }

    bool IsFree(const ZeltLot& lot, const Footprint& ground) const
    {
        const auto isInside = [&](Vector3 corner) { return PointInsidePolygon(lot.LotPrint, corner); };
        const auto isCovered = [&](Vector3 point) { return PointInsidePolygon(ground, point); };
        // Corners alone are not enough: a dent in the lot can reach into a building whose four
        // corners are all inside. Starting with the newest building changes only the speed, not
        // the answer.
        return std::ranges::all_of(ground, isInside) && !EdgesMeet(ground, lot.LotPrint) &&
               std::ranges::none_of(_keptClear, isCovered) &&
               std::ranges::none_of(_standing.rbegin(), _standing.rend(),
                                    [&](const Standing& other) { return SATRectangleRectangle(ground, other.Ground); });
    }

    /// The three nearest, the nearest first.
    std::vector<const Standing*> NeighboursOf(Vector3 place) const
    {
        // Distances run between positions, not walls. The pointers are good only until a building
        // is added.
        std::vector<std::pair<float, const Standing*>> byDistance;
        for (const Standing& other : _standing)
            byDistance.emplace_back(GroundDistance(other.Position, place), &other);
        const size_t count = std::min<size_t>(byDistance.size(), 3);
        std::partial_sort(byDistance.begin(), byDistance.begin() + count, byDistance.end());
        std::vector<const Standing*> nearest;
        for (size_t i = 0; i < count; ++i)
            nearest.push_back(byDistance[i].second);
        return nearest;
    }

    void Place(const Design& design, Vector3 position, Quaternion rotation, const Footprint& ground)
    {
        SceneObject& building = Instantiate(*design.Template, {&_holder, position, rotation});
        const float deviance = _settings.HeightDeviance;
        // A deviance of 0.1 gives heights from 0.9 to 1.1 times the template's; without one, no
        // random number is drawn.
        const float height = deviance > 0 ? _random.Range(1 - deviance, 1 + deviance) : 1;
        building.GetTransform().SetLocalScale(
            Scale(building.GetTransform().LocalScale(), {design.WidthScale, height, 1}));
        std::vector<Color> colors = _settings.WallColors;
        // With three colours and neighbours in two of them, the third is left. A single remaining
        // colour is kept, even if a neighbour has it.
        for (const Standing* neighbour : NeighboursOf(position))
            if (colors.size() > 1)
                std::erase(colors, neighbour->Walls);
        const Color walls = colors.empty() ? Color::White : _random.Pick(colors);
        // Without colours to pick from, the copy keeps its own tint, and white is merely noted
        // down.
        if (MeshVisual* visual = building.Find<MeshVisual>(); visual && !colors.empty())
            visual->Tint = walls;
        // Comes after the search for neighbours, or the building would be found as its own
        // nearest.
        _standing.push_back({ground, position, design.Template, walls});
        _built.emplace_back(&building);
    }

    const CellSettings& _settings;
    const GroundHeight& _groundAt;
    PointSpan _keptClear;
    SceneObject& _holder;
    Random& _random;
    // Reordered by each draw, so a position in it means nothing from one draw to the next.
    std::vector<Design> _designs;
    std::vector<Standing> _standing;
    Objects _built;
};
}

Objects ExtrudeLots(std::span<ZeltLot> lots, const CellSettings& settings, const GroundHeight& groundAt,
                    PointSpan keptClear, SceneObject& holder, Random& random)
{
    if (!settings.UseTemplateBuildings)
        return {};
    if (settings.TemplateBuildings.empty())
    {
        Log::Info("No Buildings to Place");
        return {};
    }
    // One builder serves all lots, so that buildings on adjoining lots keep clear of each other
    // and vary.
    Builder builder(settings, groundAt, keptClear, holder, random);
    for (ZeltLot& lot : lots)
        builder.BuildOn(lot);
    return builder.Built();
}
}
