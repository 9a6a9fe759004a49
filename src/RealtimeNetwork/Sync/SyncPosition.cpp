#include "RealtimeNetwork/Sync/SyncPosition.h"

#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(SyncPosition, NetworkContainerComponent, FIELD(_timeToUpdate), FIELD(_distanceToWarp),
              FIELD(_storedPositionCount), FIELD(_precision));

namespace
{
/// A longer silence was spent standing, so the first move after it must not be spread over all of it.
constexpr float LongestMoveSeconds = 1;
/// Metres from the origin. Nothing real is further out, and the squares of lengths stay finite.
constexpr float FurthestPlace = 1e6f;
}

void SyncPosition::Init()
{
    SyncComponent::Init();
    _positionInfos.assign(std::max(_storedPositionCount, 1), {.UpdateTime = Time::RealNow()});
    _targetIndex = 0;
    _isPlaced = false;

    if (!IsMy())
    {
        Streams::EveryPhysicsStep().Subscribe([this] { MoveNetObject(); }).AddTo(Disposables());
        return;
    }
    const Observable<> ticks =
        _timeToUpdate > 0 ? Streams::Interval(_timeToUpdate, Clock::Real) : Streams::EveryFrame();
    ticks.Filter([this] { return HasMoved(); }).Subscribe([this] { Send(); }).AddTo(Disposables());
}

void SyncPosition::Reset()
{
    GetTransform().SetPosition(Vector3::Zero);
    _positionInfos.clear();
    _isPlaced = false;
}

const PositionInfo& SyncPosition::CPositionInfo() const
{
    return _positionInfos.at(_targetIndex);
}

bool SyncPosition::HasMoved() const
{
    const Vector3 moved = Abs(GetTransform().Position() - _state.Position);
    return _precision == Vector3::Zero || moved.X > _precision.X || moved.Y > _precision.Y || moved.Z > _precision.Z;
}

void SyncPosition::Write(NetworkBinaryWriter& writer)
{
    _state = {GetTransform().Position(), GetTransform().Rotation()};
    SyncComponent::Write(writer);
}

void SyncPosition::Apply(Realtime::PositionPayload received)
{
    if (!(received.Position.Length() < FurthestPlace) || !std::isfinite(Dot(received.Rotation, received.Rotation)))
        throw Realtime::MessageError("A pose lies outside the world");

    PositionInfo sample{received.Position, received.Rotation.Normalized(), {}, Time::RealNow()};
    if (!_isPlaced)
    {
        // One who stands still sends no second pose.
        _isPlaced = sample.Position != Vector3::Zero;
        std::ranges::fill(_positionInfos, sample);
        GetTransform().SetPose(sample.Position, sample.Rotation);
        return;
    }

    // Of several poses in one frame only the last counts, for it may be where the object has stopped.
    const bool replacesNewest = SyncDeltaTime() <= 0;
    sample.DeltaTime = replacesNewest ? _positionInfos.back().DeltaTime
                                      : std::min(SyncDeltaTime(), std::max(LongestMoveSeconds, _timeToUpdate));
    const Vector3 from = replacesNewest ? GetTransform().Position() : CPositionInfo().Position;
    sample.Velocity = (from - sample.Position) / sample.DeltaTime;
    if (!replacesNewest)
    {
        std::shift_left(_positionInfos.begin(), _positionInfos.end(), 1);
        _targetIndex = std::max(_targetIndex - 1, 0);
    }
    _positionInfos.back() = sample;
}

void SyncPosition::MoveNetObject()
{
    if (!_isPlaced)
        return;
    Transform& transform = GetTransform();
    const Vector3 position = transform.Position();
    const float distance = Distance(position, CPositionInfo().Position);
    if (distance > _distanceToWarp)
        return transform.SetPose(CPositionInfo().Position, CPositionInfo().Rotation);
    if (distance < _precision.Length())
        _targetIndex = std::min(_targetIndex + 1, static_cast<int>(_positionInfos.size()) - 1);

    const PositionInfo& target = CPositionInfo();
    const Quaternion rotation =
        Approximately(transform.Rotation(), target.Rotation)
            ? target.Rotation
            : Slerp(transform.Rotation(), target.Rotation, Time::PhysicsStep / target.DeltaTime);
    transform.SetPose(Advance(position, Time::PhysicsStep), rotation);
}

/// Time that is left on reaching a sample goes to the next. Were it lost, the object would fall behind by a whole
/// sample every few seconds, and lurch to catch up.
Vector3 SyncPosition::Advance(Vector3 from, float seconds)
{
    const PositionInfo& target = CPositionInfo();
    const float speed = target.Velocity.Length();
    const float distance = Distance(from, target.Position);
    if (distance >= speed * seconds || &target == &_positionInfos.back())
        return MoveTowards(from, target.Position, speed * seconds);
    ++_targetIndex;
    return Advance(target.Position, seconds - distance / speed);
}
}
