/*
 * Joins named streets into one line of points on the ground. The streets are first turned so that
 * each goes on from the last, then shifted sideways one by one, joined by a curved bend and cut
 * into short steps. Heights are set at the very end, over all points.
 */
#include "Client/City/StreetRoute.h"

#include "Client/City/CitySpots.h"

namespace Game
{
namespace
{
using Way = std::vector<Vector3>;

/// Metres between two points, so that the way follows a slope.
constexpr float LongestStep = 8;
/// Straight pieces of a bend.
constexpr int BendSteps = 6;

// From the end of one way to the nearer end of the other, whichever way round that one lies.
float Gap(const Way& from, const Way& to)
{
    return std::min(Distance(from.back(), to.front()), Distance(from.back(), to.back()));
}

/// The streets, each turned so that it goes on where the one before ends.
std::vector<Way> InOrder(const CitySpots& city, std::span<const std::string> streets)
{
    std::vector<Way> ways;
    for (const std::string& street : streets)
    {
        const Way* line = city.Streets.Find(street);
        if (!line)
            throw std::invalid_argument("the city has no street \"" + street + "\"");
        Way& way = ways.emplace_back(*line);
        if (ways.size() < 2)
            continue;
        Way& before = ways[ways.size() - 2];
        // The first street can only be turned once the second is known, and later ones have a
        // fixed end to follow.
        if (ways.size() == 2 && Gap({before.rbegin(), before.rend()}, way) < Gap(before, way))
            std::ranges::reverse(before);
        if (Distance(before.back(), way.back()) < Distance(before.back(), way.front()))
            std::ranges::reverse(way);
    }
    return ways;
}

Vector3 Right(Vector3 from, Vector3 to)
{
    return Cross(Vector3::Up, (to - from).WithY(0)).Normalized();
}

void ShiftRight(Way& way, float metres)
{
    // The directions must come from the unshifted points, as `way` changes during the loop.
    const Way line = way;
    for (size_t i = 0; i < line.size(); ++i)
        way[i] += Right(line[i > 0 ? i - 1 : 0], line[std::min(i + 1, line.size() - 1)]) * metres;
}

/// Where both ways would meet if they went straight on, or else halfway between them.
Vector3 CornerBetween(const Way& before, const Way& after)
{
    const Vector3 end = before.back();
    const Vector3 ahead = (end - before[before.size() - 2]).WithY(0).Normalized();
    const Vector3 gap = after.front() - end;
    const Vector3 side = Right(after[0], after[1]);
    const float meeting = Dot(gap, side) / Dot(ahead, side);
    // Parallel ways divide by zero, and the result fails this test, so they get the point halfway.
    return meeting > 0 && meeting < gap.Length() ? end + ahead * meeting : end + gap / 2;
}

void AddBend(Way& route, Vector3 corner, Vector3 end)
{
    const Vector3 start = route.back();
    // Leaves out both ends: the start is already in the route, and the caller adds the end.
    for (int step = 1; step < BendSteps; ++step)
    {
        const float share = static_cast<float>(step) / BendSteps;
        route.push_back(Lerp(Lerp(start, corner, share), Lerp(corner, end, share), share));
    }
}
}

std::vector<Vector3> AlongStreets(const CitySpots& city, std::span<const std::string> streets, float right)
{
    Way route;
    const Way* before = nullptr;
    std::vector<Way> ways = InOrder(city, streets);
    for (Way& way : ways)
    {
        ShiftRight(way, right);
        if (before)
            AddBend(route, CornerBetween(*before, way), way.front());
        for (const Vector3 point : way)
        {
            // A piece of 20 m gets three steps. A point equal to the last gets none, so it is not
            // repeated.
            const int steps = route.empty() ? 1 : Math::CeilToInt(Distance(route.back(), point) / LongestStep);
            const Vector3 from = route.empty() ? point : route.back();
            for (int step = 1; step <= steps; ++step)
                route.push_back(Lerp(from, point, static_cast<float>(step) / static_cast<float>(steps)));
        }
        // `ways` no longer grows here, so the pointer stays valid. It shows a street that is
        // already shifted, as the bend needs.
        before = &way;
    }
    std::ranges::transform(route, route.begin(), OnGround);
    return route;
}
}
