/*
 * Walks along an edge in steps of a metre and sets down lights and clutter, each kind counting its
 * own distance. `FindSideWalkPlaces` makes a row for each enabled kind, lets `Walk` collect the
 * places, then drops those too near a sign and the clutter too near a light.
 */
#include "CityGenerator/Blocks/SideWalkObjects.h"

namespace Game::CityGenerator
{
namespace
{
/// Metres around a light in which no clutter stands.
constexpr float LightClearance = 2.5f;
/// Metres around a sign in which none stands, since it may be a tree.
constexpr float SignClearance = 12;

/// One kind of object, and how far the walk has come since the last of them.
struct Row
{
    bool IsLight;
    float Spacing;
    float Offset;
    // A quarter counts as walked already, so with a spacing of 20 the first object comes after 15
    // metres.
    float Walked = Spacing / 4;
};

float OrDefault(float& offset, float standard)
{
    return Math::Approximately(offset, 0) ? offset = standard : offset;
}

bool IsNearAny(Vector3 place, PointSpan others, float distance)
{
    return std::ranges::any_of(others,
                               [&](Vector3 other) { return ZeltUtils::GroundDistance(place, other) < distance; });
}

std::vector<SideWalkPlace> Walk(PointSpan edge, std::vector<Row> rows, float height)
{
    std::vector<SideWalkPlace> places;
    Vector3 walker = edge.empty() ? Vector3() : edge[0];
    for (size_t j = 0; j + 1 < edge.size(); ++j)
    {
        const Vector3 step = (edge[j + 1] - edge[j]).Normalized();
        const Vector3 inwards = -ZeltUtils::RightOf(step);
        // Whole steps need not end on the vertex. Of a segment of 10.4 metres 10 are stepped, and
        // the other 0.4 are added here, so that the spacing carries on round bends.
        for (Row& row : rows)
            row.Walked += Distance(walker, edge[j]);
        walker = edge[j];
        for (int steps = Math::RoundToInt(Distance(edge[j], edge[j + 1])); steps > 0; --steps)
        {
            walker += step;
            for (Row& row : rows)
            {
                if (++row.Walked < row.Spacing)
                    continue;
                const Vector3 position = walker + inwards * row.Offset + Vector3::Up * height;
                // The first place that comes within half its spacing of the edge's end stops the
                // whole walk, for both kinds.
                if (Distance(position, edge.back()) < row.Spacing / 2)
                    return places;
                places.push_back({row.IsLight, position, inwards});
                row.Walked = 0;
            }
        }
    }
    return places;
}
}

std::vector<SideWalkPlace> FindSideWalkPlaces(PointSpan edge, CellSettings& settings, PointSpan signs)
{
    std::vector<Row> rows;
    if (settings.PathLight)
        rows.push_back({true, settings.PathLightSpacing, OrDefault(settings.OffsetLight, settings.SideWalkWidth / 5)});
    if (settings.EnableClutter && !settings.ClutterObjects.empty())
        rows.push_back(
            {false, settings.PathClutterSpacing, OrDefault(settings.OffsetClutter, settings.SideWalkWidth / 2.5f)});

    std::vector<SideWalkPlace> places = Walk(edge, rows, settings.SideWalkHeight);
    // Taken before anything is erased, so a light that is dropped for a sign still keeps clutter
    // away.
    Points lights;
    for (const SideWalkPlace& place : places)
        if (place.IsLight)
            lights.push_back(place.Position);
    std::erase_if(places, [&](const SideWalkPlace& place) {
        return place.IsLight ? IsNearAny(place.Position, signs, LightClearance)
                             : IsNearAny(place.Position, signs, SignClearance) ||
                                   IsNearAny(place.Position, lights, LightClearance);
    });
    return places;
}
}
