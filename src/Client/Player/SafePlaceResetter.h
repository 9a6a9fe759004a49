#pragma once

#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Engine/Base/Quaternion.h"

namespace Game
{
/// Stands a player's bike at the last place where it rode on level ground with room ahead: a moment after a crash, on
/// request, and whenever the player gets another bike.
class SafePlaceResetter final : public Object, public IBikeResetter
{
public:
    /// The start, on the ground, is the first safe place.
    SafePlaceResetter(Ref<IPlayer> player, Vector3 startPosition, Quaternion startRotation);

    void ResetBikeSamePlace() override { ResetTo(_safePlace, "respawn_button_pressed"); }
    void ResetBikeToInitialState() override { ResetTo(_start, "respawn_button_pressed"); }
    void StopBikeResetting() override { _pendingReset.Clear(); }

    void Dispose();

private:
    struct Place
    {
        Vector3 Position;
        Quaternion Rotation;
    };

    void WatchBike();
    void ResetTo(Place place, const char* reason);

    Ref<IPlayer> _player;
    Place _start;
    Place _safePlace;
    DisposableSlot _pendingReset;
    DisposableGroup _disposables;
};
}
