#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
class DeliveryRun;

/// The delivery that is being ridden, whichever system has started it. The display and the map read it here.
class IDeliveryRunSource
{
public:
    /// The run from its start, with its cargo and its side task in place, until its system is done with it; else null.
    virtual const ReadOnlyProperty<std::shared_ptr<DeliveryRun>>& CurrentRun() const = 0;

protected:
    ~IDeliveryRunSource() = default;
};
}
