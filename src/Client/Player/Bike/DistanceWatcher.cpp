/*
 * Turns a bike's growing total distance into an event per step, starting over with the ready bike
 * after each respawn.
 */
#include "Client/Player/Bike/DistanceWatcher.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"

namespace Game::Bike
{
namespace
{
Observable<float> StartTracking(const BikePhysics& bike, float step)
{
    const auto isNextReached = [step, next = step](float total) mutable {
        // One report passes one mark at most: with steps of 10, a total of 25 fires once and moves
        // the mark to 20.
        if (total < next)
            return false;
        next += step;
        return true;
    };
    return bike.TotalDistance().Filter(isNextReached).Map([step] { return step; });
}
}

Observable<float> DistanceWatcher::StartWatching() const
{
    return _player->Respawned().SwitchToLatest([player = _player, step = _stepDistance] {
        return player->WaitUntilBikeAndCharacterReady().ContinueWith(
            [player, step] { return StartTracking(*player->BikePhysicsProvider().Value(), step); });
    });
}
}
