/*
 * Keeps a package's health between 0 and InitialHealth, and reports it after each call.
 */
#include "Client/Missions/Delivery/Cargo/Cargo.h"

namespace Game
{
DESCRIBE_TYPE(Cargo, Component, FIELD(_packageType));

void Cargo::ApplyDamage(float damage)
{
    _currentHealth = Math::Clamp(_currentHealth - damage, 0, InitialHealth);
    _cargoHealthChanged.Execute(_currentHealth);
}
}
