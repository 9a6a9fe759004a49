/*
 * Draws the city's map as flat coloured triangles. AddLand, AddBlocks and AddRoads each append
 * layers of triangles in world coordinates, and DrawMapChunks paints the whole list, in order, on
 * every chunk over a base of plain land. The order of the layers is therefore the order of
 * painting: what is added later hides what lies under it. The layers are made once for the whole
 * area, and each chunk's Drawing cuts off what falls outside it.
 */
#include "CityGenerator/Pictures/MapPicture.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/Curves.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "CityGenerator/Pictures/Drawing.h"
#include "Client/City/CitySpots.h"
#include "Engine/Scene/SceneObject.h"

namespace Game::CityGenerator
{
namespace
{
// The interface's night blues, on which its bright marks and routes stand out. The wider a road, the lighter it is.
constexpr Color Land = Color::FromBytes(40, 66, 68);
constexpr Color Summit = Color::FromBytes(62, 92, 84);
constexpr Color Shore = Color::FromBytes(122, 122, 108);
constexpr Color Shallows = Color::FromBytes(36, 92, 138);
constexpr Color Water = Color::FromBytes(28, 72, 116);
constexpr Color Park = Color::FromBytes(46, 104, 82);
constexpr Color Yard = Color::FromBytes(41, 50, 75);
constexpr Color Square = Color::FromBytes(80, 92, 120);
constexpr Color House = Color::FromBytes(72, 85, 120);
// Shows as a dark rim along both sides of a road, since the road itself is painted over its
// middle.
constexpr Color Casing = Color::FromBytes(20, 25, 40);
constexpr Color Alley = Color::FromBytes(128, 138, 166);
constexpr Color Street = Color::FromBytes(176, 186, 210);
constexpr Color Avenue = Color::FromBytes(232, 236, 246);

/// Metres.
constexpr float SurveyStep = 6;
// How far the ground must lie under the water level before Shallows gives way to Water.
constexpr float ShallowsDepth = 3.5f;
constexpr float ContourStep = 12;
constexpr int Contours = 6;
constexpr float RimWidth = 90;
// Narrower roads are alleys, and a road of exactly this width is already a street.
constexpr float NarrowestStreet = 6.5f;
constexpr float NarrowestAvenue = 15;
// Added on each side, so a road 8 m wide gets a casing of 11.6 m.
constexpr float CasingWidth = 1.8f;
/// Between two houses that touch.
constexpr float HouseGap = 0.9f;

using Layer = std::pair<Points, Color>;

/// The planned heights, on a grid.
class Relief
{
public:
    // Takes the count of squares from the width alone and uses it in both directions, so the area
    // should be square. It is rounded up: 100 m gives 17 squares, each a little under SurveyStep.
    Relief(const GroundPlan& ground, Rect area) : _squares(Math::CeilToInt(area.Width / SurveyStep))
    {
        // Both loops include the last index, since a row of squares has one more point than
        // squares. Hence the row length of _squares + 1 in every index into _grid.
        for (int row = 0; row <= _squares; ++row)
            for (int column = 0; column <= _squares; ++column)
            {
                const Vector2 share = Vector2{static_cast<float>(column), static_cast<float>(row)} / _squares;
                _grid.push_back(Vector3::FromXZ(area.PointAt(share), ground.HeightAt(area.PointAt(share))));
            }
    }

    /// The maps draw the picture's edge on and on, so hills there would become stripes.
    void LevelRim(float lowestLand)
    {
        float sum = 0;
        int count = 0;
        const auto fromEdge = [this](int place) { return std::min(place, _squares - place); };
        // Points at or under lowestLand are passed over, so the water and the beach keep their
        // outline.
        const auto forEachOnLand = [&](auto act) {
            for (int i = 0; i < std::ssize(_grid); ++i)
                if (_grid[i].Y > lowestLand)
                    act(_grid[i].Y, std::min(fromEdge(i / (_squares + 1)), fromEdge(i % (_squares + 1))));
        };
        // The mean of the land on the outermost points has to be complete before the next pass
        // changes any height.
        forEachOnLand([&](float height, int squaresAway) {
            sum += squaresAway == 0 ? height : 0;
            count += squaresAway == 0;
        });
        forEachOnLand([&](float& height, int squaresAway) {
            // Without land on the edge there is no mean to level to. Otherwise the edge takes the
            // mean itself, and the heights further in keep more of their own: five squares in, 5 *
            // 6 / 90 leaves a third of the difference from the mean.
            if (count > 0)
                height = Math::Lerp(sum / count, height, squaresAway * SurveyStep / RimWidth);
        });
    }

    /// Three corners for each triangle of the ground that lies lower, or higher.
    Points Below(float level) const { return Beyond(level, -1); }
    Points Above(float level) const { return Beyond(level, 1); }

private:
    // Cuts each square of the grid along the level and splits what remains into triangles. A side
    // of 1 keeps what is higher and -1 what is lower; a point exactly on the level is in neither.
    Points Beyond(float level, float side) const
    {
        const auto isBeyond = [&](Vector3 point) { return (point.Y - level) * side > 0; };
        Points corners;
        Points part;
        for (int row = 0; row < _squares; ++row)
            for (int first = row * (_squares + 1), end = first + _squares; first < end; ++first)
            {
                const auto squareAt = [&](int from, int to) {
                    // The corners go round the square, so that each one and the next span a side.
                    // The clipping below relies on this.
                    return Footprint{_grid[from], _grid[to], _grid[to + _squares + 1], _grid[from + _squares + 1]};
                };
                // Whole squares that follow each other are taken as one.
                const int from = first;
                const auto isWhole = [&](int at) { return std::ranges::all_of(squareAt(at, at + 1), isBeyond); };
                // Advances the loop's own counter, so the squares taken into the run are not
                // visited again. The heights inside the run are lost, which does no harm as the
                // picture is flat.
                while (first + 1 < end && isWhole(first) && isWhole(first + 1))
                    ++first;
                const Footprint square = squareAt(from, first + 1);
                part.clear();
                for (size_t i = 0; i < square.size(); ++i)
                {
                    const Vector3 a = square[i], b = square[(i + 1) % square.size()];
                    if (isBeyond(a))
                        part.push_back(a);
                    // Adds the point where the side crosses the level: between heights 2 and 6,
                    // level 3 is a quarter of the way. The two heights differ whenever this is
                    // reached.
                    if (isBeyond(a) != isBeyond(b))
                        part.push_back(Lerp(a, b, Math::InverseLerp(a.Y, b.Y, level)));
                }
                // A fan from the first point. With fewer than three points, as for a square wholly
                // on the wrong side, it adds nothing.
                for (size_t i = 2; i < part.size(); ++i)
                    corners.insert(corners.end(), {part[0], part[i - 1], part[i]});
            }
        return corners;
    }

    int _squares;
    Points _grid;
};

void Add(Points& all, PointSpan more)
{
    all.insert(all.end(), more.begin(), more.end());
}

void AddLand(const GroundPlan& ground, Rect area, std::vector<Layer>& layers)
{
    Relief relief(ground, area);
    // Without water the bound is minus infinity, so all points count as land.
    relief.LevelRim(ground.WaterLevel ? *ground.WaterLevel + ground.BeachHeight : -Math::Infinity);
    // Levels run from 18 to 78 m in steps of 12, and the last takes the full Summit colour. Each
    // lies within the one before, so the higher ground must be painted later.
    for (int i = 1; i <= Contours; ++i)
        layers.emplace_back(relief.Above(ContourStep * (i + 0.5f)),
                            Lerp(Land, Summit, static_cast<float>(i) / Contours));
    // From the widest area to the narrowest, for the deeper water lies within the shallows and
    // these within the shore.
    if (const std::optional<float> level = ground.WaterLevel)
        layers.insert(layers.end(), {{relief.Below(*level + ground.BeachHeight), Shore},
                                     {relief.Below(*level), Shallows},
                                     {relief.Below(*level - ShallowsDepth), Water}});
}

void AddHouse(const SceneObject& building, Points& houses)
{
    std::optional<Footprint> print = ZeltUtils::VisibleFootprint(building);
    if (!print)
        return;
    const Vector3 center = ZeltUtils::FindCentroid(*print);
    // Moves each corner towards the centre, so that houses wall to wall show a line of ground
    // between them.
    for (Vector3& corner : *print)
        corner += (center - corner.WithY(0)).Normalized() * HouseGap;
    Add(houses, Points{(*print)[0], (*print)[1], (*print)[2], (*print)[2], (*print)[3], (*print)[0]});
}

void AddBlocks(const PavedCity& city, std::vector<Layer>& layers)
{
    Points yards, parks, squares, houses;
    for (const Ref<ZeltCell>& cell : city.Cells)
    {
        // Paving decides first. Of the rest, a block for which no buildings were made is a park,
        // even if it has predefined ones; those are still drawn as houses.
        Points& ground = cell->Settings.IsPaved ? squares : cell->Made().Buildings.empty() ? parks : yards;
        for (const Ref<SceneObject>& surface : {cell->Made().SideWalk, cell->Made().Footing})
            if (surface)
                Add(ground, SolidTrianglesOf(*surface));
        for (const Objects* buildings : {&cell->Made().Buildings, &std::as_const(cell->Settings).PredefinedBuildings})
            for (const Ref<SceneObject>& building : *buildings)
                AddHouse(*building, houses);
    }
    layers.insert(layers.end(), {{yards, Yard}, {parks, Park}, {squares, Square}, {houses, House}});
}

void AddRoads(const PavedCity& city, std::vector<Layer>& layers)
{
    Points casings, alleys, streets, avenues;
    const auto classOf = [&](float width) -> Points& {
        return width >= NarrowestAvenue ? avenues : width >= NarrowestStreet ? streets : alleys;
    };
    for (const PavedRoad& road : city.Roads)
    {
        Add(classOf(road.Width), road.Triangles);
        const Points left = ZeltUtils::OffsetPath(road.CentreLine, -road.Width / 2 - CasingWidth);
        const Points right = ZeltUtils::OffsetPath(road.CentreLine, road.Width / 2 + CasingWidth);
        for (size_t i = 1; i < left.size(); ++i)
            Add(casings, Points{left[i - 1], left[i], right[i], right[i], right[i - 1], left[i - 1]});
    }
    // A junction is coloured like a road of the width in MaxRadius, which the city builder fills
    // from the widest road that meets there.
    for (const PavedNode& node : city.Nodes)
        Add(classOf(static_cast<float>(node.MaxRadius)), node.Triangles);
    // All casings come before all road surfaces, or the rim of one road would cut across another
    // where they meet.
    layers.insert(layers.end(), {{casings, Casing}, {alleys, Alley}, {streets, Street}, {avenues, Avenue}});
}
}

std::vector<std::unique_ptr<Texture>> DrawMapChunks(const GroundPlan& ground, const PavedCity& city, Rect area)
{
    constexpr int Pixels = CityMapPicture::ChunkPixels;
    std::vector<uint8_t> rowOfLand;
    for (int x = 0; x < Pixels; ++x)
        std::ranges::copy(Land.ToBytes(), std::back_inserter(rowOfLand));

    std::vector<Layer> layers;
    AddLand(ground, area, layers);
    AddBlocks(city, layers);
    AddRoads(city, layers);

    const Vector2 size = area.Size() / CityMapPicture::ChunksInRow;
    std::vector<std::unique_ptr<Texture>> chunks;
    // Row by row, which the caller relies on when it works out a chunk's row and column from its
    // index.
    for (int row = 0; row < CityMapPicture::ChunksInRow; ++row)
        for (int column = 0; column < CityMapPicture::ChunksInRow; ++column)
        {
            Texture& chunk = *chunks.emplace_back(std::make_unique<Texture>(Pixels, Pixels));
            for (int y = 0; y < Pixels; ++y)
                chunk.SetPixels(0, y, Pixels, 1, rowOfLand);
            const Vector2 corner = area.Min() + Scale(size, {static_cast<float>(column), static_cast<float>(row)});
            Drawing drawing(chunk, Rect::FromMinSize(corner, size));
            for (const auto& [triangles, color] : layers)
                drawing.FillTriangles(triangles, color);
        }
    return chunks;
}
}
