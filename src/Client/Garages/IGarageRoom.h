#pragma once

#include "Client/Garages/Garage.h"
#include "Engine/Reactive/Observable.h"

namespace Game
{
/// What the garages need of the room behind their doors.
class IGarageRoom
{
public:
    /// The player leaves.
    virtual Observable<SpawnBikeData> OnCloseGarage() const = 0;
    virtual Observable<int> OnBuyBike() const = 0;
    /// Shows or hides the room with its lights and its camera.
    virtual void SetShown(bool isShown) = 0;

protected:
    ~IGarageRoom() = default;
};
}
