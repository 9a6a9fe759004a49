/*
 * Moves a made-up rider through a room and reports it in messages. `Step` takes the pose from
 * `Ride`, which follows the race while there is one and the round otherwise, then sends a changed
 * score, the position and the bike's physics. `Play` switches to another event and may begin a
 * race, which `ShowProgress` drops at the end. A rider without a round needs a race from `Play`
 * before its first `Step`.
 */
#include "LocalRealm/Rooms/ScriptedRider.h"

#include "LocalRealm/Rooms/RoomOptions.h"
#include "RealtimeNetwork/Protocol/NetworkBinaryWriter.h"
#include "RealtimeNetwork/Protocol/Payloads.h"

namespace LocalRealm
{
using namespace Game;
using Realtime::PlayerComponentId;

namespace
{
// If `MaxRiders` grows, names must be added, as the rest of the array would be null pointers.
constexpr std::array<const char*, RoomOptions::MaxRiders> Names = {
    "Mara",  "Jonas", "Ines", "Teo",   "Yuna",  "Bram", "Lotte", "Kofi", "Nika", "Oskar",
    "Priya", "Remy",  "Suvi", "Vigge", "Zofia", "Amir", "Britt", "Chen", "Dara"};
// They ride the first bikes of the game data, in its first colours.
constexpr int BikeCount = 5;
constexpr int ColorCount = 12;

// Metres and seconds.
constexpr float Gravity = 9.81f;
constexpr float Wheelbase = 1.4f;
constexpr float SwerveFrom = 30;
constexpr float SwerveUntil = -3;
constexpr float SwerveSpeed = 3;
/// Between the middles of two bikes that pass each other.
constexpr float Berth = 1.8f;
}

// With 2 rounds and 6 riders, 0, 2 and 4 share the first round, at its start, a third and two
// thirds. `_distance` is computed from `_round`, so `_round` must stay declared before it.
// `rounds` must not be empty.
ScriptedRider::ScriptedRider(Room& room, std::span<const Round> rounds, int index, int count, int person)
    : _room(room), _person(person), _round(&rounds[index % rounds.size()]), _distance(_round->Length() * index / count)
{
    Info.RealtimeId = index + 1;
}

ScriptedRider::ScriptedRider(Room& room, int index, const ScriptedRider& other) : _room(room), _person(other._person)
{
    Info.RealtimeId = index + 1;
}

RiderIdentity ScriptedRider::Identity() const
{
    return {"rider-" + std::to_string(_person + 1), Names[_person % Names.size()], _person % BikeCount + 1};
}

void ScriptedRider::Play(const RivalPart& part, int64_t now)
{
    if (_part && _part->EventUuid == part.EventUuid)
        return;
    _part = part;
    _race.reset();
    if (part.Race)
        if (const auto course = RaceCourse::Find(part.Race->World, part.Race->Zone))
        {
            _race.emplace(course, part.Race->Place, part.Race->Laps, part.Race->Pace);
            // Rides the missed time in the same steps as `Ride`: 10 seconds make 31 steps. Before
            // the start the time is negative, and the race stays at its beginning.
            for (auto ridden = static_cast<float>(now - part.Race->SetOffTime); ridden > 0; ridden -= StepSeconds)
                _race->Advance(StepSeconds);
        }
    _score = ScoreAt(now);
    SendRegistration();
}

int ScriptedRider::ScoreAt(int64_t now) const
{
    if (_race)
        return _race->GatesPassed();
    return _part->Race ? 0 : _part->ScoreAt(now);
}

/// The score goes first, or that of the last event would count for a moment in this one.
void ScriptedRider::SendRegistration()
{
    Send(PlayerComponentId::EventScores, Realtime::EventScoresPayload{_score});
    Send(PlayerComponentId::EventRegister, Realtime::EventRegisterPayload{_part->UserId, _part->EventUuid});
}

void ScriptedRider::ShowProgress(int64_t now)
{
    // Once the race is dropped `ScoreAt` would give 0, which must not replace the score that was
    // sent.
    if (_part->Race && !_race)
        return;
    if (const int score = ScoreAt(now); std::exchange(_score, score) != score)
        Send(PlayerComponentId::EventScores, Realtime::EventScoresPayload{_score});
    // Comes last, so that the final score is out before the race goes. One without a round keeps
    // the race, as it has no other place to be.
    if (_round && now >= _part->EndTime)
        _race.reset();
}

Round::Place ScriptedRider::Ride(int64_t now)
{
    if (_race)
    {
        if (now >= _part->Race->SetOffTime)
            _race->Advance(StepSeconds);
        return _race->Where();
    }
    // A race leaves `_distance` alone, so the rider comes back to the round where it left it.
    _distance = Math::Repeat(_distance + _round->At(_distance).Speed * StepSeconds, _round->Length());
    Round::Place place = _round->At(_distance);
    Swerve(place);
    return place;
}

// The first member found in the way decides, measured from the round itself and not from the
// swerve so far. One that is 0.5 metres to the right gives -1.3; one that is 1.2 to the left gives
// 0.6, the shorter way.
float ScriptedRider::WantedSwerve(const Round::Place& place) const
{
    const Vector3 right = Cross(Vector3::Up, place.Heading);
    for (const RoomMember* other : _room.Members())
    {
        if (other == this || !other->Position)
            continue;
        const Vector3 way = *other->Position - place.Position;
        const float ahead = Dot(way, place.Heading);
        const float aside = Dot(way, right);
        // On the left, where the road is wider, unless that is much the longer way.
        if (ahead > SwerveUntil && ahead < SwerveFrom && std::abs(aside) < Berth)
            return aside > -Berth / 2 ? aside - Berth : aside + Berth;
    }
    return 0;
}

void ScriptedRider::Swerve(Round::Place& place)
{
    const float before =
        std::exchange(_swerve, Math::MoveTowards(_swerve, WantedSwerve(place), SwerveSpeed * StepSeconds));
    const Vector3 right = Cross(Vector3::Up, place.Heading);
    place.Position += right * _swerve;
    // Turns the bike along its real path: at 17 metres a second a step is 5.6 metres ahead and at
    // most 0.99 aside, about 10 degrees.
    place.Heading = (place.Heading * (place.Speed * StepSeconds) + right * (_swerve - before)).Normalized();
}

void ScriptedRider::Step(int64_t now)
{
    const Round::Place place = Ride(now);
    if (_part)
        ShowProgress(now);
    // The angle at which gravity balances the bend: 7.4 metres a second at a curvature of 0.1
    // gives atan(5.5 / 9.81), about 29 degrees.
    const float lean = Math::Degrees(std::atan(place.Speed * place.Speed * place.Curvature / Gravity));
    const Quaternion rotation = Quaternion::LookRotation(place.Heading) * Quaternion::FromEuler(0, 0, -lean);
    Send(PlayerComponentId::Position, Realtime::PositionPayload{place.Position, rotation});
    Send(PlayerComponentId::BikePhysics,
         Realtime::BikePhysicsPayload{.Velocity = place.Heading * place.Speed,
                                      .IsAnyWheelGrounded = true,
                                      .LeanAngle = lean,
                                      .SteerAngle = Math::Degrees(std::atan(Wheelbase * place.Curvature)),
                                      .IsRearWheelGrounded = true});
}

// Says again what `Step` does not repeat, as a newcomer has missed it.
void ScriptedRider::OnNewcomer()
{
    // Neighbours differ in both, and no two of twelve have the same pair.
    const int32_t color = _person % ColorCount + 1;
    const int32_t middle = (_person * 5 + 4) % ColorCount + 1;
    Send(PlayerComponentId::Customization, Realtime::CustomizationPayload{.BikeId = Identity().BikeId,
                                                                          .ColorFrontId = color,
                                                                          .ColorMiddleId = middle,
                                                                          .ColorRearId = color,
                                                                          .Username = Identity().Nick});
    Send(PlayerComponentId::Gender, Realtime::GenderPayload{.IsMale = _person % 2 == 1});
    Send(PlayerComponentId::ActiveState, Realtime::ActiveStatePayload{UserActiveState::InCity});
    if (_part)
        SendRegistration();
}

// The component and then the realtime id go behind the payload, in this order.
template <class Payload>
void ScriptedRider::Send(PlayerComponentId component, const Payload& payload)
{
    std::array<char, Realtime::DefaultBufferSize> buffer;
    NetworkBinaryWriter writer(buffer);
    writer.Write(payload);
    writer.Write(component);
    writer.Write(Info.RealtimeId);
    _room.Receive(*this, writer.Finish(Realtime::MessageType::Message));
}
}
