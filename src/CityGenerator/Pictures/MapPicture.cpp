#include "CityGenerator/Pictures/MapPicture.h"

#include "CityGenerator/Blocks/ZeltCell.h"
#include "CityGenerator/Geometry/Footprints.h"
#include "CityGenerator/Pictures/Drawing.h"
#include "Client/City/CitySpots.h"
#include "Engine/Scene/SceneObject.h"

namespace Game::CityGenerator
{
namespace
{
constexpr Color Land = Color::FromBytes(176, 204, 150);
constexpr Color Water = Color::FromBytes(132, 186, 222);
constexpr Color Pavement = Color::FromBytes(222, 214, 198);
constexpr Color House = Color::FromBytes(196, 160, 136);
constexpr Color Road = Color::FromBytes(255, 252, 244);

/// Squares along each side in which the shore is sought.
constexpr int ShoreSteps = 128;

/// Three corners for each triangle of the ground that lies under water.
Points WaterOf(const GroundPlan& ground, Rect area)
{
    if (!ground.WaterLevel)
        return {};
    Points grid;
    for (int row = 0; row <= ShoreSteps; ++row)
        for (int column = 0; column <= ShoreSteps; ++column)
        {
            const Vector2 place =
                area.PointAt(Vector2{static_cast<float>(column), static_cast<float>(row)} / ShoreSteps);
            grid.push_back(Vector3::FromXZ(place, ground.HeightAt(place) - *ground.WaterLevel));
        }

    Points corners;
    Points wet;
    for (int row = 0; row < ShoreSteps; ++row)
        for (int first = row * (ShoreSteps + 1), end = first + ShoreSteps; first < end; ++first)
        {
            const Footprint square{grid[first], grid[first + 1], grid[first + ShoreSteps + 2],
                                   grid[first + ShoreSteps + 1]};
            wet.clear();
            for (size_t i = 0; i < square.size(); ++i)
            {
                const Vector3 from = square[i];
                const Vector3 to = square[(i + 1) % square.size()];
                if (from.Y < 0)
                    wet.push_back(from);
                if ((from.Y < 0) != (to.Y < 0))
                    wet.push_back(Lerp(from, to, Math::InverseLerp(from.Y, to.Y, 0)));
            }
            for (size_t i = 2; i < wet.size(); ++i)
                corners.insert(corners.end(), {wet[0], wet[i - 1], wet[i]});
        }
    return corners;
}

void Add(Points& all, PointSpan more)
{
    all.insert(all.end(), more.begin(), more.end());
}

/// In the order of drawing.
std::vector<std::pair<Points, Color>> ShapesOf(const GroundPlan& ground, const PavedCity& city, Rect area)
{
    Points pavements;
    Points houses;
    for (const Ref<ZeltCell>& cell : city.Cells)
    {
        for (const auto& paved : {cell->Made().SideWalk, cell->Settings.IsPaved ? cell->Made().Footing : nullptr})
            if (paved)
                Add(pavements, SolidTrianglesOf(*paved));
        for (const Objects* buildings : {&cell->Made().Buildings, &std::as_const(cell->Settings).PredefinedBuildings})
            for (const Ref<SceneObject>& building : *buildings)
                if (const std::optional<Footprint> print = ZeltUtils::VisibleFootprint(*building))
                    Add(houses, Points{(*print)[0], (*print)[1], (*print)[2], (*print)[2], (*print)[3], (*print)[0]});
    }
    Points roads;
    for (const PavedRoad& road : city.Roads)
        Add(roads, road.Triangles);
    for (const PavedNode& node : city.Nodes)
        Add(roads, node.Triangles);
    return {{WaterOf(ground, area), Water}, {pavements, Pavement}, {houses, House}, {roads, Road}};
}
}

std::vector<std::unique_ptr<Texture>> DrawMapChunks(const GroundPlan& ground, const PavedCity& city, Rect area)
{
    constexpr int Pixels = CityMapPicture::ChunkPixels;
    std::vector<uint8_t> rowOfLand;
    for (int x = 0; x < Pixels; ++x)
        std::ranges::copy(Land.ToBytes(), std::back_inserter(rowOfLand));

    const auto shapes = ShapesOf(ground, city, area);
    const Vector2 size = area.Size() / CityMapPicture::ChunksInRow;
    std::vector<std::unique_ptr<Texture>> chunks;
    for (int row = 0; row < CityMapPicture::ChunksInRow; ++row)
        for (int column = 0; column < CityMapPicture::ChunksInRow; ++column)
        {
            Texture& chunk = *chunks.emplace_back(std::make_unique<Texture>(Pixels, Pixels));
            for (int y = 0; y < Pixels; ++y)
                chunk.SetPixels(0, y, Pixels, 1, rowOfLand);
            const Vector2 corner = area.Min() + Scale(size, {static_cast<float>(column), static_cast<float>(row)});
            Drawing drawing(chunk, Rect::FromMinSize(corner, size));
            for (const auto& [triangles, color] : shapes)
                drawing.FillTriangles(triangles, color);
        }
    return chunks;
}
}
