/*
 * Leads the player through the garage to buy one given bike and then to equip it. Buy goes round
 * until the user's data says that the bike is owned, acting each time on whichever garage window
 * is open. Equip confirms the purchase and chooses the bike, but gives up quietly if the player
 * goes elsewhere. Conclude leads out of the garage and gives the closing messages, and it allows
 * for PlayTutorial not having run.
 */
#include "Client/Tutorial/Steps/TutorialHardHandlerBikeBuy.h"

#include "Client/Tutorial/Steps/TutorialHardHandlerBikeCollect.h"
#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/Garage/ChangingBikeInGarageWindow.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Client/UI/Garage/PurchasedBikeWindow.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
/// Seconds in which a purchase has been answered or has failed.
constexpr float PurchaseTime = 3;

/// The new bike stands in the middle of the room, behind the window.
TutorialTarget RoomBehind(const Ref<Window>& window)
{
    return TutorialTarget(&UiRect::Of(*window));
}
}

bool TutorialHardHandlerBikeBuy::IsBikeBought() const
{
    return Guide().Client().User->Bikes().IsBikeAlreadyBought(_targetBikeId);
}

// Owning the bike is not enough. If it is bought but another one is equipped, this is false, and
// PlayTutorial passes through Buy at once and goes on to Equip.
bool TutorialHardHandlerBikeBuy::IsDone(int /*progress*/) const
{
    return Guide().Client().User->Bikes().EquippedBikeId().Value() == _targetBikeId;
}

Task<> TutorialHardHandlerBikeBuy::GetStartConditions()
{
    co_await FirstOf(Guide().WaitForWindowOpen<GarageMainWindow>(), Guide().WaitForPlayerReady());
}

Task<> TutorialHardHandlerBikeBuy::PlayTutorial(bool /*firstRun*/, int /*progress*/)
{
    // Tells Conclude that the step codes have been dealt with along the way.
    _isLed = true;
    co_await Buy();
    co_await Equip();
}

Task<> TutorialHardHandlerBikeBuy::Buy()
{
    TutorialGuide& guide = Guide();
    const UserBikes& bikes = guide.Client().User->Bikes();
    bool hasEntered = false;
    // Ownership decides, not the result of a press. A window closed too early, a press that did
    // not happen or a purchase that failed just leads to another round.
    while (!IsBikeBought())
    {
        // The money may have gone into something else meanwhile.
        if (!bikes.CanBuyBike(_targetBikeId))
            co_await TutorialHardHandlerBikeCollect::CollectMoney(guide, _targetBikeId);

        // Belongs to one round, so the hint and the arrow of an earlier round are never left
        // standing.
        DisposableGroup shown;
        if (!guide.IsGarageOpen())
            guide.ShowHintView("tutorial_306_text_16", {"BackToGarage"}).AddTo(shown);
        guide.ShowGPSArrowToOwnGarage().AddTo(shown);
        const Task<> arrival = WaitUntil([&guide] {
            return guide.OpenWindow<GarageMainWindow>() || guide.OpenWindow<ChangingBikeInGarageWindow>();
        });
        co_await arrival;
        // Clears the way before OpenList or BuyInList puts up a hint of its own.
        shown.Clear();
        // The exchange returns the old value, false in the first round and true afterwards, so
        // this code is sent once however often the loop runs.
        if (!std::exchange(hasEntered, true))
            guide.SendTutorial("306_34_garagemain");

        // From the main window the press only leads on to the list; the purchase itself is made in
        // a later round, which finds the list open.
        if (const auto room = guide.OpenWindow<GarageMainWindow>())
            co_await OpenList(room);
        else if (const auto list = guide.OpenWindow<ChangingBikeInGarageWindow>())
            co_await BuyInList(list);
    }
}

Task<> TutorialHardHandlerBikeBuy::OpenList(WindowLease<GarageMainWindow> room)
{
    // The slot holds the hint for as long as this coroutine runs, and takes it down whether or not
    // the press took place.
    DisposableSlot text;
    text = Guide().ShowHintView("tutorial_306_text_17", {"Submit"});
    co_await Guide().GuidedPress(room, room->TutorialUpgradeButton(), "306_35_garagemotobtn");
}

Task<bool> TutorialHardHandlerBikeBuy::PickInList(WindowLease<ChangingBikeInGarageWindow> bikes)
{
    DisposableSlot text;
    text = Guide().ShowHintView("tutorial_306_text_17", {"Submit"});
    co_return co_await Guide().GuidedPress(bikes, bikes->GetTutorialBikeButton(_targetBikeId), "306_36_garagemoto2btn");
}

Task<> TutorialHardHandlerBikeBuy::BuyInList(WindowLease<ChangingBikeInGarageWindow> bikes)
{
    TutorialGuide& guide = Guide();
    const bool isPicked = co_await PickInList(bikes);
    // Without a picked bike there is nothing to order, and the loop in Buy decides what comes
    // next.
    if (!isPicked)
        co_return;
    DisposableSlot text;
    text = guide.ShowHintView("tutorial_306_text_18", {"Submit"});
    const bool isOrdered = co_await guide.GuidedPress(bikes, bikes->TutorialBuyBikeTarget(), "306_37_garagemotobuybtn",
                                                      RoomBehind(bikes.Get()));
    // Gives the purchase time to be answered. Without this wait Buy would find the bike not yet
    // owned and lead the player to order it again.
    if (isOrdered)
        co_await FirstOf(guide.WaitForWindowOpen<PurchasedBikeWindow>(), RealDelay(PurchaseTime));
}

Task<> TutorialHardHandlerBikeBuy::Equip()
{
    TutorialGuide& guide = Guide();
    // The window is absent when the bike was bought in an earlier session, or when it did not open
    // in time; the confirmation is then skipped.
    if (const auto purchase = guide.OpenWindow<PurchasedBikeWindow>())
        co_await guide.GuidedPress(purchase, purchase->TutorialConfirmButton(), "306_38_garagemotoboughtbtn",
                                   RoomBehind(purchase.Get()));
    co_await FirstOf(guide.WaitForWindowOpen<ChangingBikeInGarageWindow>(), guide.WaitForWindowOpen<GarageMainWindow>(),
                     guide.WaitForPlayerReady());
    // After a restart, or when the player has left the list.
    if (const auto room = guide.OpenWindow<GarageMainWindow>())
    {
        co_await OpenList(room);
        co_await FirstOf(guide.WaitForWindowOpen<ChangingBikeInGarageWindow>(), guide.WaitForPlayerReady());
    }
    // Looked up anew, because the waits above also end when the player is ready without having
    // opened the list.
    const auto bikes = guide.OpenWindow<ChangingBikeInGarageWindow>();
    if (!bikes)
        co_return;
    const TutorialTarget choose = bikes->TutorialChooseBikeTarget();
    // If the choose button is already showing, no bike needs picking. Otherwise the target bike is
    // pressed in the list first, which should bring the button up.
    const bool isPicked = choose.Place()->GetSceneObject().IsActiveInScene() || co_await PickInList(bikes);
    if (!isPicked)
        co_return;
    DisposableSlot text;
    text = guide.ShowHintView("tutorial_306_text_19", {"Submit"});
    co_await guide.GuidedPress(bikes, choose, "306_39_garagemotoselectbtn", RoomBehind(bikes.Get()));
}

Task<> TutorialHardHandlerBikeBuy::Conclude(int progress)
{
    TutorialGuide& guide = Guide();
    // The same six codes that Buy and Equip use, sent in one go when PlayTutorial has not run on
    // this handler.
    if (!_isLed)
        for (const char* step : {"306_34_garagemain", "306_35_garagemotobtn", "306_36_garagemoto2btn",
                                 "306_37_garagemotobuybtn", "306_38_garagemotoboughtbtn", "306_39_garagemotoselectbtn"})
            guide.SendTutorial(step, true);
    {
        // The bound exit buttons and the hints last until the player is out of the garage, and are
        // gone before the closing messages appear.
        DisposableGroup shown;
        guide.BindWindowExitButton<ChangingBikeInGarageWindow>().AddTo(shown);
        guide.BindWindowExitButton<GarageMainWindow>().AddTo(shown);
        if (guide.OpenWindow<ChangingBikeInGarageWindow>())
            guide.ShowHintView("tutorial_306_text_20", {"Cancel"}).AddTo(shown);
        co_await FirstOf(guide.WaitForWindowOpen<GarageMainWindow>(), guide.WaitForPlayerReady());
        // Asked only after the wait, since the player may have left the garage altogether, and
        // then needs no hint on how to leave it.
        if (guide.IsGarageOpen())
            guide.ShowHintView("tutorial_306_text_21", {"Submit"}).AddTo(shown);
        co_await guide.WaitForPlayerReady();
    }
    // Who had bought it long before, and was out riding, has been led to nothing.
    if (!IsDone(progress))
    {
        const Task<> reading = guide.ShowHintWindowAutoClose("tutorial_306_text_23", {"BackToGarage"});
        co_await reading;
        co_await guide.WaitForPlayerReady();
    }
    const Task<> reading = guide.ShowHintWindowAutoClose("tutorial_306_text_22", {"Map"});
    co_await reading;
}
}
