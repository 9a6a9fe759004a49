#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
class NitroModel;

/// The nitro of the ride: what is in the tank, and whether it burns. A world has one.
class NitroRuntimeModel final : public Object
{
public:
    /// The stored record of the bike that is ridden. Null for a bike without one, which has no fuel.
    const std::shared_ptr<const NitroModel>& MetaModel() const { return _metaModel; }
    /// Also notifies at each `Load`, since the capacity may be another.
    const ReadOnlyProperty<int>& CurrentFuel() const { return _currentFuel; }
    int Capacity() const;
    /// Whether the fuel is enough for the shortest burst.
    bool HasFuelToStart() const;
    /// What is added to the acceleration, as a share of it. It fades in and out.
    const ReadOnlyProperty<float>& PowerMultiplier() const { return _powerMultiplier; }
    const ReadOnlyProperty<bool>& IsActive() const { return _isActive; }

    void Load(std::shared_ptr<const NitroModel> metaModel);
    // Each keeps the fuel between empty and full.
    void SetFuelAmount(int value);
    void IncrementFuelAmount(int increment) { SetFuelAmount(_currentFuel.Value() + increment); }
    void DecrementFuelAmount(int decrement) { SetFuelAmount(_currentFuel.Value() - decrement); }
    void SetActivity(bool state) { _isActive.SetValue(state); }
    void SetPowerMultiplier(float powerMultiplier) { _powerMultiplier.SetValue(powerMultiplier); }

private:
    std::shared_ptr<const NitroModel> _metaModel;
    ReactiveProperty<int> _currentFuel;
    ReactiveProperty<float> _powerMultiplier;
    ReactiveProperty<bool> _isActive;
};
}
