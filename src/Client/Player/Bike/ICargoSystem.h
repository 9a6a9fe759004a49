#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"
#include "Shared/DeliveryMissionPackageTypes.h"

namespace Engine
{
class Transform;
}

namespace Game
{
/// What bikes need of the cargo of deliveries.
class ICargoSystem
{
public:
    /// What the own player carries; `Unknown` for nothing.
    virtual const ReadOnlyProperty<DeliveryMissionPackageTypes>& ActivePackageType() const = 0;
    /// Puts a package on another player's bike, at the origin of `anchor`, until the handle is disposed.
    [[nodiscard]] virtual Disposable ShowCargo(DeliveryMissionPackageTypes packageType, Transform& anchor) = 0;

protected:
    ~ICargoSystem() = default;
};
}
