#pragma once

#include "RealtimeNetwork/Sync/SyncCar.h"
#include "RealtimeNetwork/Sync/SyncPosition.h"
#include "RealtimeNetwork/Tree/RootNetworkContainerComponent.h"

namespace Game
{
/// A traffic car that one player drives for all. It is hidden while it stands at the origin, where it waits to be
/// placed.
class NetworkCar final : public RootNetworkContainerComponent
{
    GAME_COMPONENT(NetworkCar, NetworkContainerParams)

    /// The driver that the template names, if any; it is disposed with the car. Its own class gets it with `As`.
    Ref<ICustomDisposable> CarAi() const { return _carAi; }
    Game::SyncCarParams& SyncCarParams() const { return *_params; }
    Game::SyncPosition& SyncPosition() const { return *_position; }
    Game::SyncCarWaypoints& SyncCarWaypoints() const { return *_waypoints; }

    void Dispose() override;

private:
    void Init() override;
    void AttachComponents() override;

    Ref<ICustomDisposable> _carAi;
    Ref<Game::SyncCarParams> _params;
    Ref<Game::SyncPosition> _position;
    Ref<Game::SyncCarWaypoints> _waypoints;
};
}
