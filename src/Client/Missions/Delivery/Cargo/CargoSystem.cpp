/*
 * Puts a mission's cargo on the player's bike and wears it down by hits, long contacts and water.
 * ResetCargo takes a cargo from the pool and follows the player's bike; WatchBike follows that
 * bike's physics and skin, and PutOnRack moves the cargo along. Damage passes through Survivable
 * to the cargo, whose health comes back through OnHealthChanged. At 0 the cargo is dropped and its
 * destruction announced. The disposables are nested: one group lives as long as the cargo, another
 * as long as the bike.
 */
#include "Client/Missions/Delivery/Cargo/CargoSystem.h"

#include "Client/Missions/Delivery/Cargo/Cargo.h"
#include "Client/Missions/Delivery/Cargo/CargoTemplate.h"
#include "Client/Missions/Delivery/IDeliveryMission.h"
#include "Client/Player/Bike/Effects/BikeDamageFx.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Engine/Base/Format.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Runtime/Log.h"
#include "Runtime/TemplatePool.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// Seconds that a contact must last to do damage of its own.
constexpr float SafeTimeSec = 0.5f;
/// In km/h; a bike that is slower does its cargo no harm.
constexpr float HarmlessSpeed = 1;
constexpr int WaterLayer = 4;

// The pose and scale are reset at each move, so that nothing remains from the former parent.
void Seat(Cargo& cargo, SceneObject& rack)
{
    cargo.GetSceneObject().SetParent(&rack, Keep::LocalPlacement);
    cargo.GetTransform().SetLocalPose(Vector3::Zero, Quaternion());
    cargo.GetTransform().SetLocalScale(Vector3::One);
}

Ref<BikeDamageFx> DamageFxOf(const PlayerBikeSkin& skin, DeliveryMissionPackageTypes type)
{
    switch (type)
    {
    case DeliveryMissionPackageTypes::Box: return skin.CargoBoxDamageFx();
    case DeliveryMissionPackageTypes::Documents: return skin.CargoDocDamageFx();
    case DeliveryMissionPackageTypes::Food: return skin.CargoFoodDamageFx();
    default: return nullptr;
    }
}

/// Health for each km/h.
float CoefficientOf(const Content& content, CargoDamageModifiers modifier)
{
    // A modifier that the table lacks is logged and does no damage.
    const auto table = DeliverySettings(content).CargoDamageModifiersTable();
    if (const auto found = table.find(EnumText(modifier)); found != table.end())
        return found->second;
    Log::Error(Format("{0} doesn't contains {1} damage modifier", "CargoDamageModifiersTable", EnumText(modifier)));
    return 0;
}
}

CargoSystem::CargoSystem(const Content& content, Ref<CargoTemplate> cargoTemplate, Ref<TemplatePool> pool)
    : _content(content), _cargoTemplate(cargoTemplate), _pool(pool)
{
}

void CargoSystem::Init()
{
    AtDispose([this] { DisableCargo(); });
}

// Without a cargo this is 100. Health serves as a percentage because InitialHealth is 100.
float CargoSystem::CargoCurrentHealthPercent() const
{
    return _activeCargo.Value() ? _activeCargo.Value()->CurrentHealth() : Cargo::InitialHealth;
}

// Only for show: this cargo doesn't become the active one and takes no damage. A type without a
// template gives an empty handle.
Disposable CargoSystem::ShowCargo(DeliveryMissionPackageTypes packageType, Transform& anchor)
{
    const Ref<Cargo> original = _cargoTemplate->GetCargo(packageType);
    if (!original)
        return {};
    Cargo& cargo = _pool->Get(original);
    Seat(cargo, anchor.GetSceneObject());
    return cargo.AsDisposable();
}

Disposable CargoSystem::ResetCargo(const IDeliveryMission& mission)
{
    // Comes before the template is looked up, so the former cargo goes even if the new mission has
    // none.
    DisableCargo();
    const Ref<Cargo> original = _cargoTemplate->GetCargo(mission.PackageType());
    if (!original)
        return {};

    _hitModifier = mission.CargoDamageModifier();
    _longStayModifier = mission.CargoLongStayDamageModifier();
    Cargo& cargo = _pool->Get(original);
    cargo.CargoHealthChanged().Subscribe([this](float health) { OnHealthChanged(health); }).AddTo(_cargoDisposables);
    // Must be set before the bike is followed below, since PutOnRack dereferences the active
    // cargo.
    _activeCargo.SetValue(&cargo);
    _packageType.SetValue(cargo.Type());
    InputParams().Player->Bike().Subscribe([this](Ref<PlayerBike> bike) { WatchBike(bike); }).AddTo(_cargoDisposables);
    const Disposable use = cargo.AsDisposable().AddTo(_cargoDisposables);

    // A handle ends only its own cargo. If a second ResetCargo has replaced it, `use` is no longer
    // active, and disposing the first handle leaves the new cargo alone.
    return Disposable::FromAction([self = Ref(this), use] {
        if (self && use.IsActive())
            self->DisableCargo();
    });
}

void CargoSystem::DisableCargo()
{
    // The bike's watchers go first, because Soak and PutOnRack need an active cargo, which is
    // cleared further down.
    _bikeDisposables.Clear();
    _damageFx.Clear();
    _cargoDisposables.Clear();
    _activeCargo.SetValue(nullptr);
    _packageType.SetValue(DeliveryMissionPackageTypes::Unknown);
}

void CargoSystem::WatchBike(const Ref<PlayerBike>& bike)
{
    _bikeDisposables.Clear();
    if (!bike)
        return PutOnRack(nullptr);

    bike->BikeSkin().Subscribe([this](const Ref<PlayerBikeSkin>& skin) { PutOnRack(skin); }).AddTo(_bikeDisposables);

    const BikePhysics& physics = bike->Physics();
    const auto speedOf = [](const BikeCollision& collision) { return collision.SpeedKilometersPerHourBeforeCollision; };
    physics.OnCollision()
        .Map(speedOf)
        .Subscribe([this](float speed) { DamageBySpeed(speed, _hitModifier); })
        .AddTo(_bikeDisposables);
    // Both colliders may report contacts many times in a frame; sampling passes on one speed at
    // its end.
    Streams::Merge(physics.MainColliderCollisionStay(), physics.OtherColliderCollisionStay())
        .Map(speedOf)
        .SampleAtEndOfFrame()
        .Subscribe([this](float speed) { OnContactLasts(speed); })
        .AddTo(_bikeDisposables);
    physics.CollisionExit().Subscribe([this] { EndLongStay(); }).AddTo(_bikeDisposables);
    // Also ends a long contact when the bike changes, or its timer would go on and damage the
    // cargo later.
    Disposable::FromAction([this] { EndLongStay(); }).AddTo(_bikeDisposables);

    physics.OnTriggerEntered()
        .Filter([](const Ref<Collider>& other) { return other && other->GetSceneObject().Layer() == WaterLayer; })
        .Filter([&physics] { return !physics.IsCrashed().Value(); })
        .Subscribe([this] { Soak(); })
        .AddTo(_bikeDisposables);
}

void CargoSystem::PutOnRack(const Ref<PlayerBikeSkin>& skin)
{
    _damageFx.Clear();
    Cargo& cargo = *_activeCargo.Value();
    // Without a skin the cargo is hidden and parked under the pool, but it stays active and keeps
    // its health.
    cargo.GetSceneObject().SetActive(static_cast<bool>(skin));
    // A skin that is given back goes to another rider, so the cargo waits elsewhere.
    Seat(cargo, skin ? skin->CargoContainer().GetSceneObject() : _pool->GetSceneObject());
    if (const Ref<BikeDamageFx> effect = skin ? DamageFxOf(*skin, cargo.Type()) : nullptr)
        _damageFx = effect->Init({.BikePhysics = InputParams().Player->BikePhysicsProvider().Value()});
}

void CargoSystem::OnHealthChanged(float health)
{
    _cargoHealthChanged.Execute(health);
    if (health > 0)
        return;
    // The cargo is dropped before the news goes out, so listeners find none active, and one that
    // they set in response isn't dropped here.
    DisableCargo();
    _cargoDestroyed.Execute();
}

void CargoSystem::OnContactLasts(float speed)
{
    // Only the first report of a contact starts the timer, with the speed of that moment. The flag
    // stays set after the timer has fired, so a lasting contact does its damage once, until
    // EndLongStay clears it.
    if (std::exchange(_isInLongStay, true))
        return;
    _longStayTimer = Streams::Timer(SafeTimeSec).Subscribe([this, speed] { DamageBySpeed(speed, _longStayModifier); });
}

void CargoSystem::EndLongStay()
{
    _isInLongStay = false;
    _longStayTimer.Clear();
}

void CargoSystem::DamageBySpeed(float speed, CargoDamageModifiers modifier)
{
    // This is the bike's speed now, while `speed` is the one before the collision. A bike that has
    // almost stopped does no damage, and its long contact starts over.
    if (InputParams().Player->BikePhysicsProvider().Value()->SpeedKilometersPerHour() < HarmlessSpeed)
        return EndLongStay();

    // At 40 km/h and a coefficient of 0.5 the damage is 20, before the minimum is applied.
    const float damage = Survivable(std::abs(speed) * CoefficientOf(_content, modifier));
    _cargoApplyDamage.Execute(damage);
    // Read again, because a listener to the damage just announced may have dropped the cargo.
    if (const Ref<Cargo> cargo = _activeCargo.Value())
        cargo->ApplyDamage(damage);
}

// Asks for the full health as damage: an unprotected cargo is destroyed, a protected one falls to
// its minimum.
void CargoSystem::Soak() const
{
    _activeCargo.Value()->ApplyDamage(Survivable(Cargo::InitialHealth));
}

/// A protected cargo lands on its minimum, also from below.
float CargoSystem::Survivable(float damage) const
{
    // With a minimum of 30, a health of 70 and a damage of 50, only 40 is taken and 30 is left. At
    // a health of 20 the result is -10, which heals the cargo up to 30. A minimum of 0 means no
    // protection.
    return _minCargoHealth > 0 ? std::min(damage, CargoCurrentHealthPercent() - _minCargoHealth) : damage;
}
}
