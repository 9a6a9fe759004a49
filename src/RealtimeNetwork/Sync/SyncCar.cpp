/*
 * Sends a traffic car's skin and waypoints and mirrors them in reactive properties. Local updates
 * pass through the same Apply as received messages, so `_state` and the properties agree on either
 * side.
 */
#include "RealtimeNetwork/Sync/SyncCar.h"

namespace Game
{
DESCRIBE_TYPE(SyncCarParams, NetworkContainerComponent);
DESCRIBE_TYPE(SyncCarWaypoints, NetworkContainerComponent);

void SyncCarParams::UpdateCarParams(int32_t carSkinTemplateId)
{
    // Comes before Send, because the message is written from `_state`.
    Apply({carSkinTemplateId});
    Send();
}

void SyncCarParams::Apply(Realtime::CarParamsPayload received)
{
    _state = received;
    _carSkinTemplateId.SetValue(received.CarSkinTemplateId);
}

void SyncCarWaypoints::SendCarWaypoints(int32_t currentWaypoint, int32_t nextWaypoint, int32_t afterNextWaypoint)
{
    Apply({currentWaypoint, nextWaypoint, afterNextWaypoint});
    Send();
}

void SyncCarWaypoints::Apply(Realtime::CarWaypointsPayload received)
{
    // The current one last: whoever hears of it finds the way ahead already set.
    _state = received;
    _afterNextWaypoint.SetValue(received.AfterNext);
    _nextWaypoint.SetValue(received.Next);
    _currentWaypoint.SetValue(received.Current);
}
}
