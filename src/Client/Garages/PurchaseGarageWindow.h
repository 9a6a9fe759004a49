#pragma once

#include "Client/Garages/Garage.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Windows/AnalyticsWindow.h"
#include "Engine/Base/OrderedMap.h"

namespace Engine
{
class Image;
class Sprite;
}

namespace Game
{
class DistrictsConfig;
class ExchangePackCompactView;
class MoneyViews;
class SimpleMap;

struct PurchaseGarageWindowParams
{
    std::vector<Game::Garage> GaragesOnClient;
    /// The one on offer.
    Game::Garage Garage;
    Ref<Game::DistrictsConfig> DistrictsConfig;
    /// Given the button that was pressed, whether the player can pay or not.
    std::function<void(Ref<SceneObject> button)> OnPurchase;
};

/// Offers the garage before which the bike has stopped.
class PurchaseGarageWindow final : public AnalyticsWindow<PurchaseGarageWindow, PurchaseGarageWindowParams>
{
    OBJECT_TYPE(PurchaseGarageWindow)

    bool IsFullScreen() const override { return false; }

    bool IsPurchaseAvailable() const;
    TutorialTarget TutorialBuyGarageTarget() const { return _purchaseGarageButton; }

private:
    void Init() override;
    void InitMap();
    void OnCloseButtonClicked() override;

    std::string AnalyticsParameterPopUpID() const override { return "garage_purchase"; }
    std::string AnalyticsParameterShowReason() const override { return "garage"; }
    /// Never, for a player who could not pay when it opened.
    Observable<> Accepted() const override;
    Observable<> Rejected() const override { return _rejected; }

    Ref<Label> _titleLabel;
    Ref<Label> _descriptionLabel;
    Ref<Label> _districtLabel;
    Ref<ExchangePackCompactView> _priceView;
    Ref<Image> _picture;
    /// Keyed by the garage's code.
    OrderedMap<std::string, Ref<Sprite>> _pictures;
    Ref<SimpleMap> _simpleMap;
    Ref<MoneyViews> _moneyViews;
    Ref<Button> _purchaseGarageButton;

    ReactiveCommand<> _rejected;
};
}
