/*
 * Shows the price, state and source of the selected stunt, and buys or equips it. The shop state
 * passed in drives the display: each change it publishes runs Refresh, which hides the whole
 * object when no stunt is selected. A purchase publishes such a change itself once the purchase
 * flow has finished.
 */
#include "Client/UI/Garage/Stunts/GarageStuntButtons.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/UI/Garage/Stunts/GarageStuntScroller.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/SettleAndTell.h"
#include "Client/UI/Widgets/PriceView.h"
#include "Engine/Canvas/Button.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/User.h"
#include "WebContent/Records/StuntRecords.h"

namespace Game
{
DESCRIBE_TYPE(GarageStuntButtons, Component, FIELD(_buyButton), FIELD(_refillButton), FIELD(_equipButton),
              FIELD(_label), FIELD(_source), FIELD(_priceWidget), FIELD(_viewStates), FIELD(_celebration));

namespace
{
void Report(GarageInteractionType what, const std::string& stuntCode)
{
    ClientDependenciesAsset::Instance().Analytics->SendGarageInteraction(what, GarageContextType::Stunt, stuntCode);
}
}

void GarageStuntButtons::Init()
{
    _priceWidget->Init({}).AddTo(Disposables());
    // Buying and refilling are the same purchase, so both buttons share one path and one loader
    // anchor.
    _buyButton->Clicked()
        .Merge(_refillButton->Clicked())
        .Subscribe([this] { Buy().AddTo(Disposables()); })
        .AddTo(Disposables());
    // Presses are dropped while an equip is still active, so a double press sends one request.
    _equipButton->Clicked()
        .Filter([this] { return !_equipping.IsActive(); })
        .Subscribe([this] { _equipping = Equip(); })
        .AddTo(Disposables());
    InputParams()->OnChanged().StartWith().Subscribe([this] { Refresh(); }).AddTo(Disposables());
    // These two are held outside Disposables, so they have to be cleared by hand.
    AtDispose([this] {
        _texts.Clear();
        _equipping.Clear();
    });
}

void GarageStuntButtons::Refresh()
{
    // Cleared before the early return, so that the old text bindings go even when nothing is
    // selected any more.
    _texts.Clear();
    const StuntShopState& shop = *InputParams();
    const WebContent::Stunts* stunt = shop.Selected();
    GetSceneObject().SetActive(stunt != nullptr);
    if (!stunt)
        return;
    ShowPriceOf(*stunt, *_priceWidget);
    _viewStates.ShowAtOnce(shop.GetState(*stunt));

    const LocalizationSystem& phrases = *Client().LocalizationSystem;
    phrases.Localize(_label, "garage_stunt_err_anotherslot", {shop.GetNumberSlot(*stunt)}).AddTo(_texts);
    const std::string_view source = stunt->SourceDescriptionPhrase;
    // The word "null" counts as no source, just like an empty phrase; either hides the label.
    const bool hasSource = !source.empty() && source != "null";
    _source->GetSceneObject().SetActive(hasSource);
    if (hasSource)
        phrases.Localize(_source, source).AddTo(_texts);
}

Task<> GarageStuntButtons::Buy()
{
    const WebContent::Stunts& stunt = *InputParams()->Selected();
    // The callbacks hold their own copy of the code, so they still speak of this stunt if the
    // player selects another while the purchase runs.
    const std::string code = stunt.Code;
    UserStunts& own = Client().User->Stunts();
    const Task<PurchaseOutcome> purchase = Client().PurchaseFlow->Buy({
        .Price = PriceOf(stunt.StuntPrices),
        .Call = [&own, code] { return own.BuyStunt(code); },
        .IsDone = [&own, code] { return own.IsOwned(code); },
        .LoaderAnchor = &_buyButton->GetSceneObject(),
        .Celebrate = [this] { RestartSafe(_celebration); },
        .Report = [code] { Report(GarageInteractionType::Purchase, code); },
    });
    co_await purchase;
    InputParams()->PublishChange(); // the balance is another, after the bank too
}

Task<bool> GarageStuntButtons::Equip()
{
    // Code and button are fixed at the press, so the check and the report concern what was asked
    // for, not what is selected later.
    const std::string code = InputParams()->Selected()->Code;
    const int button = InputParams()->SelectedButtonCode();
    UserStunts& own = Client().User->Stunts();
    const auto isEquipped = [&own, button, code] { return own.IsEquipped(button, code); };
    const auto report = [code] { Report(GarageInteractionType::Equip, code); };
    return SettleAndTell(*Client().UserDiffHandler, own.EquipStunt(button, code), isEquipped,
                         "garage_stunt_equip_failed", report);
}
}
