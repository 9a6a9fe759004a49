#pragma once

#include "RealtimeNetwork/Sync/SyncComponent.h"

// What a traffic car tells besides its pose. Whoever uses a received number as an index must check it.
namespace Game
{
class SyncCarParams final : public SyncComponent<Realtime::CarParamsPayload>
{
    GAME_COMPONENT(SyncCarParams, NetworkContainerParams)

    const ReadOnlyProperty<int32_t>& CarSkinTemplateId() const { return _carSkinTemplateId; }
    void UpdateCarParams(int32_t carSkinTemplateId);

private:
    void Apply(Realtime::CarParamsPayload received) override;
    void Reset() override { Apply({}); }

    ReactiveProperty<int32_t> _carSkinTemplateId;
};

/// The lane waypoints that the car drives along.
class SyncCarWaypoints final : public SyncComponent<Realtime::CarWaypointsPayload>
{
    GAME_COMPONENT(SyncCarWaypoints, NetworkContainerParams)

    const ReadOnlyProperty<int32_t>& CurrentWaypoint() const { return _currentWaypoint; }
    const ReadOnlyProperty<int32_t>& NextWaypoint() const { return _nextWaypoint; }
    const ReadOnlyProperty<int32_t>& AfterNextWaypoint() const { return _afterNextWaypoint; }
    void SendCarWaypoints(int32_t currentWaypoint, int32_t nextWaypoint, int32_t afterNextWaypoint);

private:
    void Apply(Realtime::CarWaypointsPayload received) override;
    void Reset() override { Apply({}); }

    ReactiveProperty<int32_t> _currentWaypoint;
    ReactiveProperty<int32_t> _nextWaypoint;
    ReactiveProperty<int32_t> _afterNextWaypoint;
};
}
