#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"
#include "Shared/DeliveryMissionPackageTypes.h"

namespace Game
{
/// A package on a bike's rack. Each use begins with its full health.
class Cargo final : public InitializableComponent<>
{
    GAME_COMPONENT(Cargo, Unit)

    static constexpr float InitialHealth = 100;

    DeliveryMissionPackageTypes Type() const { return _packageType; }
    /// 0..100
    float CurrentHealth() const { return _currentHealth; }
    /// Fires after every damage, with the health that is left. At 0 the cargo is destroyed.
    Observable<float> CargoHealthChanged() const { return _cargoHealthChanged; }

    /// A negative damage heals.
    void ApplyDamage(float damage);

private:
    void Init() override { _currentHealth = InitialHealth; }

    DeliveryMissionPackageTypes _packageType = DeliveryMissionPackageTypes::Unknown;

    float _currentHealth = InitialHealth;
    ReactiveCommand<float> _cargoHealthChanged;
};
}
