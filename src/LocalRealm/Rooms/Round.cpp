/*
 * Turns a closed list of corners into evenly spread places with a heading, a curvature and a
 * speed, and tells where a rider is at a distance along them. The constructor evens and rounds the
 * corners and measures the bends, and only then can `SetSpeeds` derive the pace from the
 * curvatures. `At` and `DistanceTo` just read the result, and both rely on the places being evenly
 * spread over `_length`.
 */
#include "LocalRealm/Rooms/Round.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Records.h"

#include <algorithm>

namespace LocalRealm
{
using namespace Engine;

namespace
{
using Line = std::vector<Vector3>;

/// Metres.
constexpr float Spacing = 1;
/// A corner is spread over this many points to either side, twice, so that its curvature builds up gently.
constexpr int Rounding = 4;

// `%` keeps the sign of its left side, so the count is added once more: in a ring of 5, index -1
// gives 4 and index 5 gives 0. The ring must not be empty.
template <class T>
T& Around(std::span<T> ring, int index)
{
    const int count = static_cast<int>(ring.size());
    return ring[(index % count + count) % count];
}

float LengthOf(std::span<const Vector3> line)
{
    float length = 0;
    for (int index = 0; index < std::ssize(line); ++index)
        length += Distance(line[index], Around(line, index + 1));
    return length;
}

/// The same line as points that are all about `Spacing` apart.
Line Evened(std::span<const Vector3> line)
{
    const float length = LengthOf(line);
    // Rounded to whole points so that no short gap is left at the end: 100.4 metres become 100
    // points, 1.004 metres apart.
    const int count = Math::RoundToInt(length / Spacing);
    Line points;
    int corner = 0;
    float cornerAt = 0;
    while (std::ssize(points) < count)
    {
        const Vector3 from = Around(line, corner);
        const Vector3 to = Around(line, corner + 1);
        // How far the next point lies beyond the current corner. If that is past the end of the
        // edge, the loop goes on to the next corner and adds nothing.
        const float beyond = length * points.size() / count - cornerAt;
        if (beyond < Distance(from, to))
        {
            points.push_back(MoveTowards(from, to, beyond));
            continue;
        }
        cornerAt += Distance(from, to);
        ++corner;
    }
    return points;
}

Line Rounded(std::span<const Vector3> line)
{
    Line points(line.size());
    for (int index = 0; index < std::ssize(line); ++index)
        for (int offset = -Rounding; offset <= Rounding; ++offset)
            points[index] += Around(line, index + offset) / (2 * Rounding + 1);
    return points;
}
}

std::vector<Round> Round::OfWorld(const std::string& world)
{
    const std::string file = "worlds/" + world + "/Rounds.jsonc";
    const std::optional<std::string> text = Files::Read(Paths::Asset(file));
    std::vector<Round> rounds;
    for (const Line& corners : Records::FromText<std::vector<Line>>(text.value_or("[]")))
        rounds.emplace_back(corners);
    if (rounds.empty())
        throw std::runtime_error("Scripted riders need the rounds of their world, and there are none in " + file);
    return rounds;
}

Round::Round(std::span<const Vector3> corners, const RidingStyle& style)
{
    // Evened first, as rounding counts points and not metres. Evened again, as averaging draws the
    // points together in corners, and the curvature takes them to be `Spacing` apart.
    const Line points = Evened(Rounded(Rounded(Evened(corners))));
    const std::span line = points;
    _length = LengthOf(line);
    for (int index = 0; index < std::ssize(line); ++index)
    {
        const Vector3 before = line[index] - Around(line, index - 1);
        const Vector3 after = Around(line, index + 1) - line[index];
        const float turn = std::atan2(Cross(before, after).Y, Dot(before, after));
        _places.push_back({line[index], (before + after).Normalized(), turn / Spacing});
    }
    SetSpeeds(style);
}

void Round::SetSpeeds(const RidingStyle& style)
{
    for (Place& place : _places)
    {
        const float bend = std::abs(place.Curvature);
        // From v² = a / curvature: a bend with a radius of 10 metres has 0.1, so by default
        // sqrt(5.5 / 0.1), about 7.4 metres a second.
        place.Speed =
            bend > 0 ? std::min(std::sqrt(style.CorneringAcceleration / bend), style.CruiseSpeed) : style.CruiseSpeed;
    }

    // Forwards for speeding up and backwards for braking; two laps each, as a bend also reaches across the start.
    const std::span places = std::span(_places);
    for (const int step : {1, -1})
        for (int index = 0; std::abs(index) < 2 * std::ssize(places); index += step)
        {
            const float from = Around(places, index).Speed;
            float& next = Around(places, index + step).Speed;
            // This can only lower a speed. Next to a place at 7.4, at most sqrt(55 + 8), about
            // 7.9, is left.
            next = std::min(next, std::sqrt(from * from + 2 * style.Acceleration * Spacing));
        }
}

Round::Place Round::At(float distance) const
{
    // Scaled by the number of places, as they are not exactly `Spacing` apart. Rounding down turns
    // -0.5 steps into index -1 and share 0.5.
    const float steps = distance / _length * _places.size();
    const int index = Math::FloorToInt(steps);
    const float share = steps - index;
    const Place& a = Around(std::span(_places), index);
    const Place& b = Around(std::span(_places), index + 1);
    return {Lerp(a.Position, b.Position, share), Lerp(a.Heading, b.Heading, share).Normalized(),
            Math::Lerp(a.Curvature, b.Curvature, share), Math::Lerp(a.Speed, b.Speed, share)};
}

float Round::DistanceTo(Vector3 position) const
{
    const auto nearest = std::ranges::min_element(
        _places, {}, [position](const Place& place) { return Distance(place.Position, position); });
    return static_cast<float>(nearest - _places.begin()) * _length / static_cast<float>(_places.size());
}
}
