/*
 * Keeps track of whether the bike is inside a garage's ring, and colours the ring by ownership.
 * The detector's events drive _onBikeState, while ChangeStatePoint brings the ownership in from
 * outside and redraws.
 */
#include "Client/Garages/GaragePoint.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
DESCRIBE_TYPE(GaragePoint, PointInCityBase, FIELD(_purchasedColor), FIELD(_notPurchasedColor));

void GaragePoint::Init()
{
    GetTransform().SetPosition(Data().Point);
    const BikeColliderDetector& detector = *Ref(GetSceneObject().FindBelow<BikeColliderDetector>());
    detector.OnBikeEnter().Subscribe([this](Ref<PlayerBike> bike) { OnBikeEntered(*bike); }).AddTo(Disposables());
    detector.OnBikeExit().Subscribe([this] { OnBikeLeft(); }).AddTo(Disposables());
    // Points come from a pool, so the next use must not start with a bike inside.
    AtDispose([this] { OnBikeLeft(); });
    UpdateVisual();
}

void GaragePoint::OnBikeEntered(PlayerBike& bike)
{
    // The detector tells of neither.
    _stay = Streams::Merge(bike.Physics().IsCrashed().When(true), bike.IsInitialized().When(false)).Subscribe([this] {
        OnBikeLeft();
    });
    _onBikeState.SetValue(true);
}

void GaragePoint::OnBikeLeft()
{
    // Ends the watch for a crash, which only matters between entering and leaving.
    _stay.Clear();
    _onBikeState.SetValue(false);
}

void GaragePoint::ChangeStatePoint(bool isPurchased, const std::string& code)
{
    // Fires before the property changes, so a listener that reads IsPurchased here still gets the
    // previous value.
    _purchasedCode.Execute(code);
    _isPurchased.SetValue(isPurchased);
    UpdateVisual();
}

void GaragePoint::UpdateVisual()
{
    SetColor(_isPurchased.Value() ? _purchasedColor : _notPurchasedColor);
    PointInCityBase::UpdateVisual();
}

void GaragePoint::UpdateIcon()
{
    const InteractiveAreaVisualSettings& looks = VisualSettings();
    SetIcon(_isPurchased.Value() ? looks.PurchasedGarageIcon : looks.NotPurchasedGarageIcon);
}
}
