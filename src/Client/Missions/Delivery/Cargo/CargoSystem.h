#pragma once

#include "Client/Player/Bike/ICargoSystem.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Initializable.h"
#include "Shared/Missions/DeliveryTerms.h"

namespace Game
{
class Cargo;
class CargoTemplate;
class Content;
class IDeliveryMission;
class IPlayer;
class PlayerBike;
class PlayerBikeSkin;
class TemplatePool;

struct CargoSystemParams
{
    Ref<IPlayer> Player;
};

/// Owns what the player carries, for every kind of delivery, and lets hits, scrapes and water damage it. The cargo
/// stays the same from one bike to the next. Other riders' packages can be shown before `Init`.
class CargoSystem final : public Initializable<CargoSystemParams>, public ICargoSystem
{
    INITIALIZABLE(CargoSystem, CargoSystemParams)

    CargoSystem(const Content& content, Ref<CargoTemplate> cargoTemplate, Ref<TemplatePool> pool);

    const CargoTemplate& Template() const { return *_cargoTemplate; }
    const ReadOnlyProperty<Ref<Cargo>>& ActiveCargo() const { return _activeCargo; }
    /// 100 without a cargo.
    float CargoCurrentHealthPercent() const;
    /// What a hit or a scrape is about to take; water is not told.
    Observable<float> CargoApplyDamage() const { return _cargoApplyDamage; }
    Observable<float> CargoHealthChanged() const { return _cargoHealthChanged; }
    /// Its health has reached 0, and it is gone.
    Observable<> CargoDestroyed() const { return _cargoDestroyed; }

    /// Loads an intact cargo in place of any other. Disposing the handle unloads it, if it is still there.
    [[nodiscard]] Disposable ResetCargo(const IDeliveryMission& mission);
    void DisableCargo();
    /// No damage takes the health below this; 0 ends the protection.
    void SetCargoProtectionState(float minCargoHealth) { _minCargoHealth = minCargoHealth; }

    const ReadOnlyProperty<DeliveryMissionPackageTypes>& ActivePackageType() const override { return _packageType; }
    Disposable ShowCargo(DeliveryMissionPackageTypes packageType, Transform& anchor) override;

private:
    void Init() override;
    void WatchBike(const Ref<PlayerBike>& bike);
    void PutOnRack(const Ref<PlayerBikeSkin>& skin);
    void OnHealthChanged(float health);
    void OnContactLasts(float speed);
    void EndLongStay();
    void DamageBySpeed(float speed, CargoDamageModifiers modifier);
    void Soak() const;
    float Survivable(float damage) const;

    const Content& _content;
    Ref<CargoTemplate> _cargoTemplate;
    Ref<TemplatePool> _pool;

    ReactiveProperty<Ref<Cargo>> _activeCargo;
    ReactiveProperty<DeliveryMissionPackageTypes> _packageType;
    CargoDamageModifiers _hitModifier = CargoDamageModifiers::Regular;
    CargoDamageModifiers _longStayModifier = CargoDamageModifiers::LongStayRegular;
    float _minCargoHealth = 0;
    /// A contact takes its toll once, so this outlasts the timer.
    bool _isInLongStay = false;

    ReactiveCommand<float> _cargoApplyDamage;
    ReactiveCommand<float> _cargoHealthChanged;
    ReactiveCommand<> _cargoDestroyed;
    DisposableSlot _longStayTimer;
    DisposableSlot _damageFx;
    DisposableGroup _bikeDisposables;
    DisposableGroup _cargoDisposables;
};
}
