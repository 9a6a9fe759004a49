#include "LocalRealm/Rooms/ScriptedRider.h"

#include "RealtimeNetwork/Protocol/NetworkBinaryWriter.h"
#include "RealtimeNetwork/Protocol/Payloads.h"

namespace LocalRealm
{
using namespace Game;
using Realtime::PlayerComponentId;

namespace
{
constexpr const char* Names[] = {"Mara", "Jonas", "Ines",  "Teo",  "Yuna", "Bram",  "Lotte", "Kofi",
                                 "Nika", "Oskar", "Priya", "Remy", "Suvi", "Vigge", "Zofia"};
constexpr int32_t FirstBikeId = 1;

// Metres and seconds.
constexpr float SlowestCruise = 10;
constexpr float CruiseStep = 1.3f;
constexpr int CruiseSteps = 5;
constexpr float Acceleration = 4;
constexpr float CorneringAcceleration = 5;
constexpr float Gravity = 9.81f;
/// Corners are rounded off over this distance to either side.
constexpr float Rounding = 3;
/// Far enough to brake from the fastest cruise.
constexpr float LookAhead = 30;
}

ScriptedRider::ScriptedRider(Room& room, int64_t id, int index, int count, std::vector<Vector3> round)
    : _room(room), _index(index), _round(std::move(round))
{
    Info.RealtimeId = id;
    for (size_t corner = 0; corner < _round.size(); ++corner)
        _length += Distance(_round[corner], _round[(corner + 1) % _round.size()]);
    if (!(_length > 0))
        throw std::invalid_argument("The riders' round needs two corners that lie apart");
    _distance = _length * index / count;
}

Vector3 ScriptedRider::OnCorners(float distance) const
{
    float left = Math::Repeat(distance, _length);
    for (size_t corner = 0; corner < _round.size(); ++corner)
    {
        const Vector3 next = _round[(corner + 1) % _round.size()];
        const float side = Distance(_round[corner], next);
        if (left < side)
            return Lerp(_round[corner], next, left / side);
        left -= side;
    }
    return _round.front();
}

Vector3 ScriptedRider::PlaceAt(float distance) const
{
    constexpr int Samples = 3;
    Vector3 sum;
    for (int sample = -Samples; sample <= Samples; ++sample)
        sum += OnCorners(distance + Rounding * sample / Samples);
    return sum / (2 * Samples + 1);
}

Vector3 ScriptedRider::HeadingAt(float distance) const
{
    return (PlaceAt(distance + 1) - PlaceAt(distance - 1)).Normalized();
}

/// Radians a metre, positive to the right.
float ScriptedRider::CurvatureAt(float distance) const
{
    return Math::Radians(SignedAngle(HeadingAt(distance - 0.5f), HeadingAt(distance + 0.5f), Vector3::Up));
}

void ScriptedRider::Ride(float seconds)
{
    // As fast as still lets it brake for every bend ahead.
    _speed = std::min(_speed + Acceleration * seconds, SlowestCruise + CruiseStep * (_index % CruiseSteps));
    for (float ahead = 0; ahead < LookAhead; ahead += Rounding)
        if (const float curvature = std::abs(CurvatureAt(_distance + ahead)); curvature > 0)
            _speed = std::min(_speed, std::sqrt(CorneringAcceleration / curvature + 2 * Acceleration * ahead));
    _distance = Math::Repeat(_distance + _speed * seconds, _length);
}

void ScriptedRider::Step()
{
    Ride(StepSeconds);
    SendMotion();
}

void ScriptedRider::OnNewcomer()
{
    Send(PlayerComponentId::Customization,
         Realtime::CustomizationPayload{.BikeId = FirstBikeId, .Username = Names[_index % std::size(Names)]});
    Send(PlayerComponentId::Gender, Realtime::GenderPayload{.IsMale = _index % 2 == 1});
    Send(PlayerComponentId::ActiveState, Realtime::ActiveStatePayload{UserActiveState::InCity});
}

void ScriptedRider::SendMotion()
{
    const Vector3 heading = HeadingAt(_distance);
    const float leanToTheRight = Math::Degrees(std::atan(_speed * _speed * CurvatureAt(_distance) / Gravity));
    const Quaternion rotation = Quaternion::LookRotation(heading) * Quaternion::FromEuler(0, 0, -leanToTheRight);
    Send(PlayerComponentId::Position, Realtime::PositionPayload{PlaceAt(_distance), rotation});
    Send(PlayerComponentId::BikePhysics, Realtime::BikePhysicsPayload{.Velocity = heading * _speed,
                                                                      .IsAnyWheelGrounded = true,
                                                                      .LeanAngle = leanToTheRight,
                                                                      .IsRearWheelGrounded = true});
}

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
