/*
 * Lets the player browse the looks of one bike by slot, try them on the lobby bike, buy them and
 * equip them. Control runs down one chain: SelectTab stores the slot and calls ShowList, which
 * rebuilds the grid and calls Select, which binds the card and buttons and ends in ShowPreview.
 * Subscriptions for the grid and for the selected look live in two groups, _list and _selection,
 * which are cleared before they are filled again. Equipping and the follow-up to a purchase share
 * the slot _equipping.
 */
#include "Client/UI/Garage/Customization/GarageBikeCustomizationWindow.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/Looks/LookCard.h"
#include "Client/Player/Bike/Skin/PlayerBikeLobbySkin.h"
#include "Client/UI/BikeControls/DragSensors.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Garage/Customization/BikeCustomizationItemView.h"
#include "Client/UI/Garage/Customization/NewCustomizationItemBoughtWindow.h"
#include "Client/UI/Garage/LobbyBikeController.h"
#include "Client/UI/Garage/UpgradePricesView.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Notices/SettleAndTell.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Canvas/Label.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(CustomizationTab, Component, FIELD(Slot), FIELD(Selected), FIELD(Unselected));
// Run-time members such as _tabs, _selected and _equipping are not listed; the code below fills
// them.
DESCRIBE_TYPE(GarageBikeCustomizationWindow, Window, FIELD(_rawInputSource), FIELD(_bikeTitleText), FIELD(_moneyViews),
              FIELD(_nitroButton), FIELD(_nitroOpenTween), FIELD(_nitroCloseTween), FIELD(_itemAnchor),
              FIELD(_itemTemplate), FIELD(_selectedCard), FIELD(_lockedDescriptionText), FIELD(_priceWidget),
              FIELD(_buyCustomizationButton), FIELD(_equipCustomizationButton), FIELD(_windowStates));

namespace
{
/// What the game data writes for a look that has none.
constexpr std::string_view NullDescription = "null";

// Paint is asked first, then nitro, and whatever is neither is viewed as a flag.
AlignmentContextType AlignmentOf(CustomizationSlotType slot)
{
    if (IsPaintType(slot))
        return AlignmentContextType::CustomizationColor;
    return IsNitroType(slot) ? AlignmentContextType::CustomizationNitro : AlignmentContextType::CustomizationFlag;
}

// Sorts slots in the same order as AlignmentOf, so the reported context matches the side of the
// bike on view.
void Report(GarageInteractionType interaction, const CustomizationItem& item)
{
    const CustomizationSlotType slot = item.CustomizationSlot();
    const GarageContextType other = IsNitroType(slot) ? GarageContextType::Nitro : GarageContextType::Flag;
    Window::Client().Analytics->SendGarageInteraction(interaction, IsPaintType(slot) ? GarageContextType::Color : other,
                                                      item.Id());
}

/// Whether the bike wears it afterwards; if not, the player has been told.
Task<bool> PutOn(const CustomizationItem& item, std::function<void()> report = {})
{
    // The check holds its own copy of the item, since it may be asked after the caller's reference
    // has ended.
    return SettleAndTell(
        *Window::Client().UserDiffHandler, item.Equip(), [item] { return item.IsEquipped(); }, "garage_equip_failed",
        std::move(report));
}
}

void GarageBikeCustomizationWindow::Init()
{
    const Ref<LobbyBikeController> lobby = InputParams().LobbyBikeController;
    const WebContent::Bikes& bike = Client().Content->Bikes.At(InputParams().BikeId);
    const WebContent::UiSettings& codes = *Client().Content->UiSettings;
    _bikeTitleText->SetPlainText(std::string(bike.Title));
    _moneyViews
        ->Init({{std::string(codes.LikeMoneyCode), std::string(codes.HardMoneyCode), std::string(codes.SoftMoneyCode)}})
        .AddTo(Disposables());
    _rawInputSource->OnMoveX().Subscribe([lobby](float pixels) { lobby->Drag(pixels); }).AddTo(Disposables());
    // The slot and the two groups are members apart from the window's own disposables, so they
    // have to be emptied by hand here. The bike gets its equipped looks back last.
    AtDispose([this, lobby] {
        _equipping.Clear();
        _selection.Clear();
        _list.Clear();
        if (lobby)
            lobby->ShowEquippedLooks();
    });

    // Inactive tabs are included, so one that is hidden at this moment still gets its click
    // handler and its highlight.
    _tabs = GetSceneObject().FindAllBelow<CustomizationTab>(Inactive::Include);
    for (const Ref<CustomizationTab>& tab : _tabs)
        OnClick(tab->GetSceneObject().Find<Button>(), [this, tab] { SelectTab(tab->Slot); });
    _nitroButton->GetSceneObject().SetActive(bike.IsNitroActive);
    // SelectTab folds the panel only for slots that are not nitro, so the flag read after it is
    // still the one from before the press: a closed panel opens and an open one closes, with the
    // fire colour tab selected either way.
    OnClick(_nitroButton, [this] {
        SelectTab(CustomizationSlotType::NitroFireColor);
        SetNitroPanelOpen(!_isNitroPanelOpen);
    });
    OnClick(_buyCustomizationButton, [this] { BuyCustomization(); });
    // A press is ignored while the slot is busy, which covers the wait after a purchase too; a new
    // task would otherwise take the place of the running one.
    OnClick(_equipCustomizationButton, [this] {
        if (!_equipping.IsActive())
            _equipping = EquipCustomization();
    });
    // Needs _tabs to be filled already, because SelectTab sets the highlight of each tab from it.
    SelectTab(CustomizationSlotType::RearBike);

    // The bike repaints itself at every change of the player's looks.
    Client()
        .User->UserCustomization()
        .Updated()
        .Merge(lobby->BikeChanged())
        .Merge(State().When(WindowState::Closing).AsUnit())
        .Subscribe([this] { ShowPreview(); })
        .AddTo(Disposables());
}

// The nitro button reverses this flag, so the panel should be moved only through here, or flag and
// tween would part.
void GarageBikeCustomizationWindow::SetNitroPanelOpen(bool isOpen)
{
    _isNitroPanelOpen = isOpen;
    RestartEither(isOpen, _nitroOpenTween, _nitroCloseTween);
}

void GarageBikeCustomizationWindow::SelectTab(CustomizationSlotType slot)
{
    // Stored before ShowList, which reads it to choose the items.
    _slot = slot;
    for (const Ref<CustomizationTab>& tab : _tabs)
        RestartEither(tab->Slot == slot, tab->Selected, tab->Unselected);
    // Nitro slots leave the panel as it is, so moving from one nitro tab to another does not fold
    // it away.
    if (!IsNitroType(slot))
        SetNitroPanelOpen(false);
    // The slot's name is the key for the colour anchors; flags and nitro have one anchor each and
    // ignore it.
    InputParams().LobbyBikeController->Align(AlignmentOf(slot), EnumText(slot));
    ShowList();
}

void GarageBikeCustomizationWindow::ShowList()
{
    // The former views go first, or two lists would stand under the same anchor.
    _list.Clear();
    const auto items = CustomizationItem::AllOf(Client().User, *Client().Content, InputParams().BikeId, _slot);
    for (const CustomizationItem& item : items)
    {
        BikeCustomizationItemView& view = Client().TemplatePool->Get(_itemTemplate, item, _itemAnchor.Get());
        view.AddTo(_list);
        // The item is captured by copy, as the items are local to this method and the click comes
        // later.
        view.Clicked().Subscribe([this, item] { Select(item); }).AddTo(view.Disposables());
        // Views follow the selected id, so Select needs to know none of them: with looks 4, 7 and
        // 9 in the grid, setting 7 gives true to one view and false to the other two. The
        // reference to the view holds because the subscription ends with the view.
        _selectedLookId.Subscribe([&view, id = item.LookId()](int selected) { view.SetSelected(selected == id); })
            .AddTo(view.Disposables());
    }

    _selectedCard->GetSceneObject().SetActive(!items.empty());
    if (items.empty())
    {
        // With no look to try, ShowPreview leaves the bike in its equipped looks.
        _selected.reset();
        _selection.Clear();
        _windowStates.Show(CustomizationItemState::Locked);
        return ShowPreview();
    }
    // If none is equipped the first look is taken; front() is valid here because the empty case
    // has returned above.
    const auto equipped = std::ranges::find_if(items, &CustomizationItem::IsEquipped);
    Select(equipped == items.end() ? items.front() : *equipped);
}

void GarageBikeCustomizationWindow::Select(const CustomizationItem& item)
{
    // Drops the bindings of the former look first, so that a later change of its state cannot
    // switch the buttons of the new one.
    _selection.Clear();
    _selected = item;
    // Moves the highlight in the grid, through the subscriptions that ShowList made.
    _selectedLookId.SetValue(item.LookId());
    _selectedCard->Init(item).AddTo(_selection);
    _priceWidget->Init(item.Cost()).AddTo(_selection);
    TextLabelExtensions::Localize(_lockedDescriptionText, Client().Content, item.Description()).AddTo(_selection);
    // Later states arrive here too, so a look that is bought while selected changes its buttons
    // without being selected again.
    StatesOf(item, *Client().User)
        .Subscribe([this, item](CustomizationItemState state) {
            _windowStates.Show(state);
            // Evaluated at each state, since availability changes with it. An available look hides
            // the text, and so does a locked one whose description is "null".
            _lockedDescriptionText->GetSceneObject().SetActive(!item.IsAvailable() &&
                                                               item.Description() != NullDescription);
        })
        .AddTo(_selection);
    ShowPreview();
}

// Paints from the equipped looks up, so nothing tried earlier stays on: after trying a paint and
// moving to a flag, the bike shows its own paint with the new flag. Without a skin nothing is
// tried on. While the window is closing the second step is skipped, which is why Init also calls
// this at that state.
void GarageBikeCustomizationWindow::ShowPreview() const
{
    const LobbyBikeController& lobby = *InputParams().LobbyBikeController;
    lobby.ShowEquippedLooks();
    if (const Ref<PlayerBikeLobbySkin> skin = lobby.BikeLobbySkin();
        skin && _selected && State().Value() != WindowState::Closing)
        _selected->SetPreview(*skin);
}

void GarageBikeCustomizationWindow::BuyCustomization()
{
    const CustomizationItem item = _selected.value();
    // A look that the player already has is not bought again.
    if (item.IsAvailable())
        return;
    // What has been bought is put on also if the player has left by then.
    const auto equipping = std::make_shared<Task<bool>>();
    // The shared task links two callbacks: this one starts equipping and stores the task, and
    // Celebrate waits for it, so this has to run before Celebrate. It does not capture the window,
    // and can therefore work without it.
    const auto report = [item, equipping] {
        Report(GarageInteractionType::Purchase, item);
        *equipping = PutOn(item);
    };
    // The callbacks hold a copy of the item, so selecting another look during the purchase does
    // not change what is bought. Celebrate is the only callback that captures the window.
    Client()
        .PurchaseFlow
        ->Buy({.Price = item.Cost(),
               .Call = [item] { return item.Buy(); },
               .IsDone = [item] { return item.IsAvailable(); },
               .LoaderAnchor = &_buyCustomizationButton->GetSceneObject(),
               .Celebrate = [this, item, equipping] { _equipping = ShowBought(item, *equipping); },
               .Report = report})
        .AddTo(Disposables());
}

// Takes its arguments by value, because the coroutine goes on after the caller has returned.
Task<> GarageBikeCustomizationWindow::ShowBought(CustomizationItem item, Task<bool> equipping)
{
    const Task<> equipped = WaitFor(std::move(equipping));
    // Whether equipping succeeded is not asked: the look is bought in any case, so the list is
    // rebuilt and the window shown after a failure too.
    co_await equipped;
    // Lists the tab that is open now, which need not be the one of the bought look.
    ShowList();
    Client().WindowManager->Show<NewCustomizationItemBoughtWindow>(item).AddTo(Disposables());
}

Task<> GarageBikeCustomizationWindow::EquipCustomization()
{
    // Copied at the press, so a selection made during the wait does not change what is equipped.
    const CustomizationItem item = _selected.value();
    return WaitFor(PutOn(item, [item] { Report(GarageInteractionType::Equip, item); }));
}

Task<> GarageBikeCustomizationWindow::WaitFor(Task<bool> equipping)
{
    // The slot lives in the coroutine's frame, so the cover lasts as long as the wait and goes
    // with it.
    DisposableSlot loader;
    loader = LoaderView::Cover(_equipCustomizationButton->GetSceneObject());
    co_await equipping;
}
}
