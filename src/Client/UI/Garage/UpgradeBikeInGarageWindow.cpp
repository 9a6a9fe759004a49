/*
 * Shows one slot of a bike at a time and sells its next level. SelectSlot stores the slot's model
 * in _slot, and ShowSlot fills texts, prices and specs from it, again at each update of the user's
 * bikes or nitro. Upgrade hands the purchase to PurchaseFlow and leaves the redrawing to those
 * updates. What is drawn for the current slot lives in _selection, which ShowSlot empties on each
 * run; the rest goes into the window's Disposables.
 */
#include "Client/UI/Garage/UpgradeBikeInGarageWindow.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/Player/Bike/Skin/PlayerBikeLobbySkin.h"
#include "Client/UI/BikeControls/DragSensors.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Garage/BikeSlotsView.h"
#include "Client/UI/Garage/ListCharacteristicsView.h"
#include "Client/UI/Garage/LobbyBikeController.h"
#include "Client/UI/Garage/LobbyCameraController.h"
#include "Client/UI/Garage/UpgradePricesView.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/Parts/UserNitro.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(UpgradeBikeInGarageWindow, Window, FIELD(_rawInputSource), FIELD(_upgradeButton),
              FIELD(_upgradeButtonText), FIELD(_bikeTitleText), FIELD(_focusSlotTitleText), FIELD(_focusSlotLevelText),
              FIELD(_slotsView), FIELD(_pricesView), FIELD(_moneyViews), FIELD(_specsView),
              FIELD(_buttonMarkerVisibleTween), FIELD(_notButtonMarkerVisibleTween), FIELD(_maximumLevelReachedTween),
              FIELD(_notMaximumLevelReachedTween), FIELD(_upgradedTween));

void UpgradeBikeInGarageWindow::Init()
{
    const Content& content = *Client().Content;
    const WebContent::UiSettings& codes = *content.UiSettings;
    _moneyViews
        ->Init({{std::string(codes.LikeMoneyCode), std::string(codes.HardMoneyCode), std::string(codes.SoftMoneyCode)}})
        .AddTo(Disposables());
    _bikeTitleText->SetPlainText(std::string(content.Bikes.At(InputParams().BikeId).Title));
    _rawInputSource->OnMoveX()
        .Subscribe([this](float pixels) { InputParams().LobbyBikeController->Drag(pixels); })
        .AddTo(Disposables());
    // The subscriptions in _selection read _slot, so they go first.
    AtDispose([this] {
        _selection.Clear();
        _slot.reset();
    });

    _slotsView->Init({InputParams().BikeId}).AddTo(Disposables());
    // Without slots _slot stays empty, so the button is hidden and nothing that reads _slot gets
    // subscribed.
    _upgradeButton->GetSceneObject().SetActive(!_slotsView->SlotViews().empty());
    if (_slotsView->SlotViews().empty())
        return;
    _slotsView->Clicked().Subscribe([this](const std::string& code) { SelectSlot(code); }).AddTo(Disposables());
    SelectSlot(InputParams().BikeSlotCode);

    const User& user = *Client().User;
    // Only now, since ShowSlot needs a selected slot.
    user.Bikes().Updated().Merge(user.Nitro().Updated()).Subscribe([this] { ShowSlot(); }).AddTo(Disposables());
    // The wait after an upgrade ends with the window; cut short, it would leave the button off for
    // the next opening.
    _upgradeButton->SetInteractable(true);
    OnClick(_upgradeButton, [this] { Upgrade(); });
}

// Falls back to the first slot if the code is unknown; the bike must have at least one.
void UpgradeBikeInGarageWindow::SelectSlot(std::string_view slotCode)
{
    const Ref<BikeSlotView> view = _slotsView->GetSlotView(slotCode);
    _slot = (view ? view : _slotsView->SlotViews().at(0))->Model();
    // The model's own code, since the fallback may have chosen another slot than the one asked
    // for.
    const std::string& code = _slot->SlotCode();
    _slotsView->SetSelectSlot(code);
    ShowSlot();

    InputParams().LobbyBikeController->Align(AlignmentContextType::Upgrade, code);
    InputParams().LobbyCameraController->Align(code);
    if (const Ref<PlayerBikeLobbySkin> skin = InputParams().LobbyBikeController->BikeLobbySkin())
        skin->SelectSlot(code);
}

void UpgradeBikeInGarageWindow::ShowSlot()
{
    // ShowSlot also runs again for the same slot, and the old subscriptions would pile up.
    _selection.Clear();
    const Content& content = *Client().Content;
    const auto localize = [&](const Ref<Label>& label, std::string_view key, PhraseValues values = {}) {
        TextLabelExtensions::Localize(label, &content, key, std::move(values)).AddTo(_selection);
    };
    const int level = _slot->Level();
    const bool isAtMaximum = _slot->GetState() == UpgradeState::MaxLevelReached;
    localize(_focusSlotTitleText, _slot->TitlePhrase());
    localize(_focusSlotLevelText, "garage_upgrade_level", {level, _slot->MaxLevel()});
    // At level 3 of 5 the button names level 4; at 5 it stays 5, as there is no sixth.
    localize(_upgradeButtonText, "garage_upgrade_buy_btn", {isAtMaximum ? level : level + 1});
    RestartEither(isAtMaximum, _maximumLevelReachedTween, _notMaximumLevelReachedTween);
    // StartWith sets the marker at once; later a change of money touches only the marker, with the
    // state read anew.
    Client()
        .User->Money()
        .AnyMoneyChanged()
        .StartWith()
        .Subscribe([this] {
            RestartEither(_slot->GetState() == UpgradeState::UpgradeAllowed, _buttonMarkerVisibleTween,
                          _notButtonMarkerVisibleTween);
        })
        .AddTo(_selection);
    _pricesView->Init(_slot->GetPrices()).AddTo(_selection);
    _specsView->Init(BikeSpecLines::OfUpgrade(*Client().User, content, *_slot)).AddTo(_selection);
}

void UpgradeBikeInGarageWindow::Upgrade()
{
    // A copy, so that choosing another slot during the purchase does not change what is bought,
    // checked and reported.
    const BikeSlotModel slot = *_slot;
    if (slot.GetState() == UpgradeState::MaxLevelReached)
        return;
    const int level = slot.Level();
    const auto celebrate = [this] {
        RestartSafe(_upgradedTween);
        if (const Ref<PlayerBikeLobbySkin> skin = InputParams().LobbyBikeController->BikeLobbySkin())
            skin->UpgradeSlot();
        // For so long another press would be taken for the second half of this one.
        _upgradeButton->SetInteractable(false);
        // Kept in Disposables: in _selection the next ShowSlot would drop the timer, and the
        // button would stay off.
        Streams::Timer(Input::DoublePressTime, Clock::Real)
            .Subscribe([this] { _upgradeButton->SetInteractable(true); })
            .AddTo(Disposables());
    };
    // Reports the level before the purchase: 3 for a step from 3 to 4.
    const auto report = [slot, level] {
        Client().Analytics->SendGarageInteraction(GarageInteractionType::Upgrade, GarageContextType::Slot,
                                                  slot.SlotCode(), level);
    };
    // Not in _selection, which an update of the bikes clears by way of ShowSlot while the purchase
    // may still be running.
    Client()
        .PurchaseFlow
        ->Buy({.Price = slot.GetPrices(),
               .Call = [slot] { return slot.Upgrade(); },
               .IsDone = [slot, level] { return slot.Level() > level; },
               .LoaderAnchor = &_upgradeButton->GetSceneObject(),
               .Celebrate = celebrate,
               .Report = report})
        .AddTo(Disposables());
}

TutorialTarget UpgradeBikeInGarageWindow::TutorialGetSlotTarget(std::string_view slotCode) const
{
    const Ref<BikeSlotView> view = _slotsView->GetSlotView(slotCode);
    return view ? view->Target() : TutorialTarget();
}
}
