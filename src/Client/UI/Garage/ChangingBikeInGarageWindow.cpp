/*
 * Runs the garage window in which bikes are looked at, bought and equipped. The selected id is the
 * state that the rest hangs on: a click on a row or a finished purchase sets it, and ShowSelection
 * redraws the window from it. When the user's bikes update, ShowList builds the rows anew and
 * ShowSelection runs again, since it is what marks the selected row. What belongs to one selection
 * lives in its own group, which is emptied before the next is shown. Windows opened on top are
 * tied to this one's disposables, and the lobby is reset after those that may have turned the
 * bike.
 */
#include "Client/UI/Garage/ChangingBikeInGarageWindow.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Badges/MarkerViews.h"
#include "Client/UI/BikeControls/DragSensors.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Garage/BikeSlotsView.h"
#include "Client/UI/Garage/Customization/GarageBikeCustomizationWindow.h"
#include "Client/UI/Garage/ListCharacteristicsView.h"
#include "Client/UI/Garage/LobbyBikeController.h"
#include "Client/UI/Garage/LobbyCameraController.h"
#include "Client/UI/Garage/PurchasedBikeWindow.h"
#include "Client/UI/Garage/UpgradeBikeInGarageWindow.h"
#include "Client/UI/Garage/UpgradePricesView.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Notices/SettleAndTell.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Canvas/Label.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/PlayerRules.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(ChangingBikeInGarageWindow, Window, FIELD(_rawInputSource), FIELD(_nameBikeLabel), FIELD(_bikesScroller),
              FIELD(_characteristicsView), FIELD(_moneyViews), FIELD(_chooseBikeButton), FIELD(_buyBikeButton),
              FIELD(_upgradeBikeSlotButton), FIELD(_customizationBikeSlotButton), FIELD(_bikeSlotsView),
              FIELD(_priceWidget), FIELD(_markerView), FIELD(_windowStates));

namespace
{
constexpr std::string_view BrakesSlotCode = "brakes";

// The general upgrade button names no slot, so one is chosen here: the nitro slot for a bike with
// active nitro, the brakes for any other.
std::string DefaultSlotCode(const WebContent::Bikes& bike)
{
    return std::string(bike.IsNitroActive ? PlayerRules::NitroSlotCode : BrakesSlotCode);
}
}

void ChangingBikeInGarageWindow::Init()
{
    const User& user = *Client().User;
    const WebContent::UiSettings& codes = *Client().Content->UiSettings;
    _moneyViews->Init({{std::string(codes.HardMoneyCode), std::string(codes.SoftMoneyCode)}}).AddTo(Disposables());
    _rawInputSource->OnMoveX()
        .Subscribe([this](float pixels) { InputParams().LobbyBikeController->Drag(pixels); })
        .AddTo(Disposables());

    // This must come before the subscriptions below, because ShowSelection looks the bike up by
    // this id.
    _selectedBikeId.SetValue(user.Bikes().EquippedBikeId().Value());
    // StartWith fills the list at once. This is subscribed before ShowSelection, which needs the
    // rows to be there to mark one of them.
    user.Bikes().Updated().StartWith().Subscribe([this] { ShowList(); }).AddTo(Disposables());
    _bikesScroller.Clicked()
        .Subscribe([this](const auto& row) { _selectedBikeId.SetValue(row->Bike.Id()); })
        .AddTo(Disposables());

    // Buying or equipping can leave the selected id as it is while the bike's state changes, so
    // the bikes' updates have to trigger a redraw too.
    _selectedBikeId.AsUnit().Merge(user.Bikes().Updated()).Subscribe([this] { ShowSelection(); }).AddTo(Disposables());
    // Neither of these two is held by Disposables(), so they are released by hand.
    AtDispose([this] {
        _selection.Clear();
        _bikesScroller.Dispose();
    });

    // EquipBike turns the button off while it waits. If its task ends early with the window, the
    // line that turns it on again is not reached, so each Init starts with it on.
    _chooseBikeButton->SetInteractable(true);
    OnClick(_chooseBikeButton, [this] { EquipBike().AddTo(Disposables()); });
    OnClick(_buyBikeButton, [this] { BuyBike(); });
    OnClick(_upgradeBikeSlotButton, [this] { OpenUpgrades(DefaultSlotCode(Selected().BikeContent())); });
    OnClick(_customizationBikeSlotButton, [this] { OpenCustomization(); });
    _bikeSlotsView->Clicked().Subscribe([this](const std::string& code) { OpenUpgrades(code); }).AddTo(Disposables());
}

ChooseBikeListItemModel ChangingBikeInGarageWindow::Selected() const
{
    return {Client().User, Client().Content->Bikes.At(_selectedBikeId.Value())};
}

void ChangingBikeInGarageWindow::ShowList()
{
    // The rows are made in the order of _models. GetTutorialBikeButton relies on this when it uses
    // an index in _models as the index of a row.
    _models = ChooseBikeListItemModel::Listed(Client().User, *Client().Content);
    std::vector<std::shared_ptr<ChooseBikeListItemViewModel>> rows;
    for (const ChooseBikeListItemModel& model : _models)
        rows.push_back(std::make_shared<ChooseBikeListItemViewModel>(model));
    _bikesScroller.Init(std::move(rows));
}

void ChangingBikeInGarageWindow::ShowSelection()
{
    // Ends what the previous bike left running, such as its money subscription, which would
    // otherwise go on setting the window's state for the wrong bike.
    _selection.Clear();
    const ChooseBikeListItemModel bike = Selected();
    for (const auto& row : _bikesScroller.Models())
        row->SetSelected(row->Bike.Id() == bike.Id());
    const TutorialGate& tutorial = *Client().Tutorial;
    _nameBikeLabel->SetPlainText(std::string(bike.BikeContent().Title));
    // The comparison is with the equipped bike, so when that one is selected both sides of each
    // line are equal.
    _characteristicsView->Init(BikeSpecLines::OfChange(*Client().User, *Client().Content, bike.Id())).AddTo(_selection);
    _priceWidget->Init(bike.Prices()).AddTo(_selection);
    _markerView->Init({bike.Id()}).AddTo(_selection);
    // The model works out its state when asked, so a change of money can move the window between
    // two states: at a price of 500, a balance of 400 gives CantBuy and 600 gives Locked.
    Client()
        .User->Money()
        .AnyMoneyChanged()
        .StartWith()
        .Subscribe([this, bike] { _windowStates.Show(bike.GetState()); })
        .AddTo(_selection);

    // Without this permission the slots are not filled until the tutorial unblocks the step. That
    // wait belongs to _selection, so choosing another bike drops it. The slots are filled for a
    // bike that is not owned as well; only the two buttons depend on ownership.
    const bool allowsUpgrades = tutorial.IsAllowedOnStep(TutorialIndex::SlotUpgrade);
    _upgradeBikeSlotButton->GetSceneObject().SetActive(allowsUpgrades && bike.IsBikeBought());
    _customizationBikeSlotButton->GetSceneObject().SetActive(tutorial.IsAllowedOnStep(TutorialIndex::BikeMission) &&
                                                             bike.IsBikeBought());
    (allowsUpgrades ? Streams::Return() : tutorial.UnblockOnStep(TutorialIndex::SlotUpgrade))
        .Subscribe([this, bike] { _bikeSlotsView->Init({bike.Id()}).AddTo(_selection); })
        .AddTo(_selection);
}

Task<> ChangingBikeInGarageWindow::EquipBike()
{
    UserBikes& bikes = Client().User->Bikes();
    // The id is fixed before the wait, so the check and the report stay with this bike even if the
    // player selects another one meanwhile.
    const int bikeId = _selectedBikeId.Value();
    _chooseBikeButton->SetInteractable(false);
    // As a local of the coroutine, the loader is held across the co_await below.
    DisposableSlot loader;
    loader = LoaderView::Cover(_chooseBikeButton->GetSceneObject());
    const auto isEquipped = [&bikes, bikeId] { return bikes.EquippedBikeId().Value() == bikeId; };
    // It captures the id and not the window, so it does not depend on the window still being
    // there.
    const auto report = [bikeId] {
        GetNotificationWindow()->SmallWithIconNotifier("garage_bikes_selected_text");
        Client().Analytics->SendGarageInteraction(GarageInteractionType::Equip, GarageContextType::Bike, bikeId);
    };
    const Task<bool> settled =
        SettleAndTell(*Client().UserDiffHandler, bikes.EquipBike(bikeId), isEquipped, "garage_equip_failed", report);
    // The outcome is not looked at: the button comes back on after a refusal as well as after a
    // success.
    co_await settled;
    _chooseBikeButton->SetInteractable(true);
}

void ChangingBikeInGarageWindow::BuyBike()
{
    const ChooseBikeListItemModel bike = Selected();
    const int id = bike.Id();
    // The callback is copied out of the parameters and the window is not captured, so the purchase
    // can be reported after the window has closed.
    const auto report = [id, reportPurchase = InputParams().ReportPurchase] {
        Client().Analytics->SendGarageInteraction(GarageInteractionType::Purchase, GarageContextType::Bike, id);
        reportPurchase(id);
    };
    // The request, the check and the report all use the bike that was selected at the click.
    // IsDone asks the user's bikes again each time, so it turns true once the bike is owned.
    Client()
        .PurchaseFlow
        ->Buy({.Price = bike.Prices(),
               .Call = [id] { return Client().User->Bikes().BuyBike(id, {"bike_purchase", std::to_string(id)}); },
               .IsDone = [bike] { return bike.IsBikeBought(); },
               .LoaderAnchor = &_buyBikeButton->GetSceneObject(),
               .Celebrate = [this, id] { ShowPurchasedBikeWindow(id); },
               .Report = report})
        .AddTo(Disposables());
}

void ChangingBikeInGarageWindow::ShowPurchasedBikeWindow(int bikeId)
{
    // The player may have looked at another one meanwhile.
    _selectedBikeId.SetValue(bikeId);
    // Fired after the selection has been set, so a listener that reads the selected id finds the
    // bought bike.
    _onBuyBike.Execute(bikeId);
    const WindowLease<> window = Client().WindowManager->Show<PurchasedBikeWindow>({bikeId});
    window.OnClosed().Subscribe([this] { _onConfirmPurchasedBike.Execute(); }).AddTo(Disposables());
    window.AddTo(Disposables());
}

void ChangingBikeInGarageWindow::OpenUpgrades(const std::string& slotCode)
{
    // The upgrade button is hidden for a bike that is not owned, but the slots can still be
    // clicked, and those clicks end up here.
    if (!Selected().IsBikeBought())
        return;
    const Params& given = InputParams();
    // Saved before the window opens, since the bike may be turned there and is reset when that
    // window closes.
    given.LobbyBikeController->SaveInitialRotation();
    ResetLobbyAfter(Client().WindowManager->Show<UpgradeBikeInGarageWindow>(
        {_selectedBikeId.Value(), slotCode, given.LobbyBikeController, given.LobbyCameraController}));
}

void ChangingBikeInGarageWindow::OpenCustomization()
{
    const Ref<LobbyBikeController> bikeController = InputParams().LobbyBikeController;
    bikeController->SaveInitialRotation();
    ResetLobbyAfter(
        Client().WindowManager->Show<GarageBikeCustomizationWindow>({_selectedBikeId.Value(), bikeController}));
}

void ChangingBikeInGarageWindow::ResetLobbyAfter(const WindowLease<>& window)
{
    window.OnClosed()
        .Subscribe([this] {
            InputParams().LobbyBikeController->Reset();
            InputParams().LobbyCameraController->Reset();
        })
        .AddTo(Disposables());
    window.AddTo(Disposables());
}

TutorialTarget ChangingBikeInGarageWindow::TutorialChangeBikeTarget() const
{
    // Affordable puts the cheapest first, so front() is the target. With nothing to buy, the
    // target is empty.
    const std::vector<int> ids = ChooseBikeListItemModel::Affordable(_models);
    return ids.empty() ? TutorialTarget() : GetTutorialBikeButton(ids.front());
}

TutorialTarget ChangingBikeInGarageWindow::GetTutorialBikeButton(int bikeId) const
{
    const auto model = std::ranges::find(_models, bikeId, &ChooseBikeListItemModel::Id);
    if (model == _models.end())
        return {};
    // Only active rows can be searched, so the list jumps to the bike first. The row is then
    // matched by id, not by its place among the active ones.
    _bikesScroller.JumpTo({.DataIndex = static_cast<int>(model - _models.begin())});
    for (const Ref<ChooseBikeListItem>& row : _bikesScroller.GetActiveItems())
        if (row->Data()->Bike.Id() == bikeId)
            return row->Target();
    return {};
}
}
