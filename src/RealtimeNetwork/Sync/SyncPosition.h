#pragma once

#include "RealtimeNetwork/Sync/SyncComponent.h"

namespace Game
{
struct PositionInfo
{
    Vector3 Position;
    Quaternion Rotation;
    /// Only its length counts: how fast the object moves towards this sample.
    Vector3 Velocity;
    /// Real time of its arrival.
    double UpdateTime = 0;
    /// Seconds since the sample before.
    float DeltaTime = 1;
};

/// Sends its object's pose a few times a second while it moves; on the other clients, walks the object through the
/// last few poses at the speed measured between them. The origin means "not placed yet".
class SyncPosition final : public SyncComponent<Realtime::PositionPayload>
{
    GAME_COMPONENT(SyncPosition, NetworkContainerParams)

    /// The oldest first.
    const std::vector<PositionInfo>& PositionInfos() const { return _positionInfos; }
    /// The sample that the object moves towards. Only while initialised.
    const PositionInfo& CPositionInfo() const;
    /// Whether a pose has arrived.
    bool IsPlaced() const { return _isPlaced; }
    /// Whether it has moved since the pose that was sent last.
    bool HasMoved() const;

private:
    void Init() override;
    void Write(NetworkBinaryWriter& writer) override;
    void Apply(Realtime::PositionPayload received) override;
    void Reset() override;
    void MoveNetObject();
    Vector3 Advance(Vector3 from, float seconds);

    /// Real seconds between two looks at the pose; 0 is every frame.
    float _timeToUpdate = 0.33f;
    /// Metres from its target beyond which an object jumps there.
    float _distanceToWarp = 100;
    int _storedPositionCount = 3;
    /// Metres on each axis that do not count as moving.
    Vector3 _precision{0.01f, 0.01f, 0.01f};

    std::vector<PositionInfo> _positionInfos;
    int _targetIndex = 0;
    bool _isPlaced = false;
};
}
