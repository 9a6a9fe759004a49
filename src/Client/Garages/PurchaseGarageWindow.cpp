/*
 * Fills the window that offers one garage: its texts, picture, price, a small map and the player's
 * money. The parameters bring the garage, and its code leads to the texts in the game data.
 * Whether the player can pay is worked out from the current money at each question, so the price
 * follows later changes, while the map keeps what held when it was filled. The button only calls
 * the handler from the parameters; nothing is bought here.
 */
#include "Client/Garages/PurchaseGarageWindow.h"

#include "Client/Bank/ExchangePackCompactView.h"
#include "Client/Districts/DistrictTexts.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Map/SimpleMap.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Parts/UserGarages.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(PurchaseGarageWindow, Window, FIELD(_titleLabel), FIELD(_descriptionLabel), FIELD(_districtLabel),
              FIELD(_priceView), FIELD(_picture), FIELD(_pictures), FIELD(_simpleMap), FIELD(_moneyViews),
              FIELD(_purchaseGarageButton));

namespace
{
/// Metres.
constexpr Vector2 MapReach{150, 150};
}

void PurchaseGarageWindow::Init()
{
    AnalyticsWindow::Init();
    IGarage& garage = InputParams().Garage;
    const WebContent::Garages& record = Client().Content->Garages.At(garage.Code);
    Localize(_titleLabel, record.TitlePhrase);
    Localize(_descriptionLabel, record.DescriptionPhrase);
    Localize(_districtLabel,
             DistrictPhraseAt(garage.GaragePointData.Point, InputParams().DistrictsConfig, *Client().User));
    // A garage need not have an entry here; without one the image is given null.
    const Ref<Sprite>* picture = _pictures.Find(std::string(garage.Code));
    IconBinding::Set(*_picture, picture ? *picture : nullptr);
    InitMap();

    _priceView->Init({garage.MoneyCode, garage.Price}).AddTo(Disposables());
    // StartWith runs the handler once on subscribing, so the price shows the right state before
    // any money has changed.
    Client()
        .User->Money()
        .AnyMoneyChanged()
        .StartWith()
        .Subscribe([this] { _priceView->ToggleAffordableState(IsPurchaseAvailable()); })
        .AddTo(Disposables());
    _moneyViews->Init({{std::string(Client().Content->UiSettings->SoftMoneyCode)}}).AddTo(Disposables());
    OnClick(_purchaseGarageButton, [this] {
        // A copy, as the purchase may end this showing.
        std::function(InputParams().OnPurchase)(&_purchaseGarageButton->GetSceneObject());
    });
}

void PurchaseGarageWindow::InitMap()
{
    const Vector3 place = InputParams().Garage.GaragePointData.Point;
    const auto& owned = Client().User->Garages().AvailableGarages();
    // Garages that the player owns come first, matched by code; the one on offer is added after
    // them and is also the map's centre.
    std::vector<SimpleMapMarker> markers;
    for (IGarage& garage : InputParams().GaragesOnClient)
        if (std::ranges::count(owned, garage.Code, &UserGarages::Garage::Code) > 0)
            markers.push_back({SimpleMapMarkerKind::GaragePurchased, garage.GaragePointData.Point});
    markers.push_back(
        {IsPurchaseAvailable() ? SimpleMapMarkerKind::GarageForSale : SimpleMapMarkerKind::GarageLocked, place});
    _simpleMap->Init({.Center = place, .Reach = MapReach, .Markers = std::move(markers)}).AddTo(Disposables());
}

bool PurchaseGarageWindow::IsPurchaseAvailable() const
{
    // Having exactly the price is enough: 500 against a price of 500 passes, 499 does not.
    return Client().User->Money().GetAmount(InputParams().Garage.MoneyCode) >= InputParams().Garage.Price;
}

Observable<> PurchaseGarageWindow::Accepted() const
{
    // The choice is made when this is called, so money gained afterwards does not wake a stream
    // that was taken as silent.
    return IsPurchaseAvailable() ? _purchaseGarageButton->Clicked() : Streams::Never();
}

void PurchaseGarageWindow::OnCloseButtonClicked()
{
    // Told before closing, while the showing that listeners follow has not yet ended.
    _rejected.Execute();
    Close();
}
}
