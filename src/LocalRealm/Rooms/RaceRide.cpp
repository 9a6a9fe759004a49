/*
 * Moves a scripted rider along a race course that is read from the world's Races.jsonc. Find turns
 * a laid race into a closed line and measures its gates in metres along it; the constructor then
 * puts the rider on the grid and works out the length of the ride. Advance alone changes a ride,
 * and the other methods derive their answers from the distance covered.
 */
#include "LocalRealm/Rooms/RaceRide.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Records.h"

namespace LocalRealm
{
using namespace Engine;

namespace
{
// Shapes the speeds of the line in Find, and its acceleration is used again in Advance.
constexpr RidingStyle Racing{.CruiseSpeed = 36, .Acceleration = 7, .CorneringAcceleration = 14};

/// How the generator writes a race.
struct LaidRace
{
    RECORD(LaidRace)

    std::string Zone;
    std::vector<Vector3> Line;
    std::vector<Vector3> Grid;
    std::vector<Vector3> Gates;
    int Finish = 0;
};
DESCRIBE(LaidRace, FIELD(Zone), FIELD(Line), FIELD(Grid), FIELD(Gates), FIELD(Finish));

/// Metres in which a rider gets from the grid to his own track.
constexpr float MergingDistance = 40;
constexpr int TrackCount = 4;
constexpr float TrackSpacing = 0.9f;

Vector3 RightOf(const Round::Place& place)
{
    // At right angles to up, so a shift along it leaves the rider's height alone.
    return Cross(Vector3::Up, place.Heading).Normalized();
}
}

std::shared_ptr<const RaceCourse> RaceCourse::Find(const std::string& world, const std::string& zone)
{
    // Without a text an empty list is parsed, so the result is null, as for an unknown zone.
    const std::optional<std::string> text = Files::Read(Paths::Asset("worlds/" + world + "/Races.jsonc"));
    const auto races = Records::FromText<std::vector<LaidRace>>(text.value_or("[]"));
    const auto race = std::ranges::find(races, zone, &LaidRace::Zone);
    if (race == races.end())
        return nullptr;
    RaceCourse course{.Line = Round(race->Line, Racing), .Grid = race->Grid, .Finish = race->Finish};
    for (const Vector3 gate : race->Gates)
        course.Gates.push_back(course.Line.DistanceTo(gate));
    return std::make_shared<const RaceCourse>(std::move(course));
}

RaceRide::RaceRide(std::shared_ptr<const RaceCourse> course, int place, int laps, float pace)
    : _course(std::move(course)), _pace(pace)
{
    // Places beyond the grid take its nearest end: on a grid of 8, place 0 starts from the first
    // spot and place 12 from the eighth.
    const Vector3 grid = _course->Grid.at(std::clamp<int>(place, 1, std::ssize(_course->Grid)) - 1);
    _start = _course->Line.DistanceTo(grid);
    const Round::Place line = _course->Line.At(_start);
    _gridSide = Dot(grid - line.Position, RightOf(line));
    // Places 4, 1, 2 and 3 ride at -1.35, -0.45, 0.45 and 1.35 metres; place 5 has the track of
    // place 1 again.
    _side = (place % TrackCount - (TrackCount - 1) / 2.f) * TrackSpacing;

    // On a line of 1000 m with the start at 980, three laps to a first gate at 0 make 20 + 3000 m.
    // If the finish is a later gate at 900, the way to it is the first lap: 920 + 2000 m.
    const int fullLaps = _course->Finish == 0 ? laps : laps - 1;
    const float toFinish = Math::Repeat(_course->Gates[_course->Finish] - _start, _course->Line.Length());
    _length = toFinish + fullLaps * _course->Line.Length();
}

void RaceRide::Advance(float seconds)
{
    const float limit = _course->Line.At(_start + _distance).Speed * _pace;
    // Only speeding up takes time; a lower limit holds at once.
    _speed = std::min(_speed + Racing.Acceleration * _pace * seconds, limit);
    _distance += _speed * seconds;
}

Round::Place RaceRide::Where() const
{
    Round::Place place = _course->Line.At(_start + _distance);
    // After 10 m the rider is a quarter of the way to his track, and from 40 m on he keeps to it.
    const float side = Math::Lerp(_gridSide, _side, Math::Clamp01(_distance / MergingDistance));
    place.Position += RightOf(place) * side;
    place.Speed = _speed;
    return place;
}

int RaceRide::GatesPassed() const
{
    /// Metres behind the finish, so that it counts itself.
    constexpr float Margin = 0.5f;
    const float length = _course->Line.Length();
    const float counted = std::min(_distance, _length + Margin);
    int count = 0;
    // A gate 100 m ahead on a line of 1000 m gives floor(-0.05) + 1 = 0 at 50 m, 1 at 100 m and 2
    // at 1100 m.
    for (const float gate : _course->Gates)
        count += Math::FloorToInt((counted - Math::Repeat(gate - _start, length)) / length) + 1;
    return count;
}

float RaceRide::SecondsToFinish(float step) const
{
    // A copy rides on from the present state, so this one stays where it is. `step` must be above
    // 0, or the loop would not end.
    RaceRide ride = *this;
    float seconds = 0;
    for (; !ride.IsThrough(); seconds += step)
        ride.Advance(step);
    return seconds;
}
}
