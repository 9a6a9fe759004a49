#pragma once

#include "Client/Garages/Garage.h"
#include "Client/Missions/PointInCity.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game
{
/// The ring before a garage's door, "templates/garage/Point".
class GaragePoint final : public PointInCity<GaragePointData>
{
    GAME_COMPONENT(GaragePoint, GaragePointData)

    CityPointKind Kind() const override { return CityPointKind::Garage; }
    const GaragePointData& Data() const { return InputParams(); }

    /// Whether the own bike is inside. One that crashes or is put away there has left.
    const ReadOnlyProperty<bool>& OnBikeState() const { return _onBikeState; }

    using PointInCityBase::ChangeStatePoint;
    void ChangeStatePoint(bool isPurchased, const std::string& code);
    const ReadOnlyProperty<bool>& IsPurchased() const { return _isPurchased; }
    /// Fires at every `ChangeStatePoint`.
    Observable<std::string> PurchasedCode() const { return _purchasedCode; }

private:
    void Init() override;
    void UpdateVisual() override;
    void UpdateIcon() override;
    void OnBikeEntered(PlayerBike& bike);
    void OnBikeLeft();

    PointColor _purchasedColor = PointColor::Blue;
    PointColor _notPurchasedColor = PointColor::Green;

    ReactiveProperty<bool> _onBikeState;
    ReactiveProperty<bool> _isPurchased;
    ReactiveCommand<std::string> _purchasedCode;
    DisposableSlot _stay;
};
}
