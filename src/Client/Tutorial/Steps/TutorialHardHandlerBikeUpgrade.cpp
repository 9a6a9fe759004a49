/*
 * Leads the player to the garage and on through its windows until an upgrade has been pressed for
 * one given slot. PlayTutorial first waits for any of the three garage windows, then keeps acting
 * on the one that is open, each press leading towards the next. BuyUpgrade handles the last
 * window, and its result ends the loop. IsDone does not rely on that result but reads the levels
 * of the user's slots.
 */
#include "Client/Tutorial/Steps/TutorialHardHandlerBikeUpgrade.h"

#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/Garage/ChangingBikeInGarageWindow.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Client/UI/Garage/GarageStuntInfoItem.h"
#include "Client/UI/Garage/ListCharacteristicsView.h"
#include "Client/UI/Garage/UpgradeBikeInGarageWindow.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// The lines that the upgrade would better.
Disposable PulseUpgradedSkills(const UpgradeBikeInGarageWindow& window)
{
    const std::vector<Ref<GarageStuntInfoItem>> lines = window.SpecsView().SkillViews();
    for (const Ref<GarageStuntInfoItem>& line : lines)
        if (line->IsIncrement())
            line->TutorialPlayAnimation();
    // Keeps its own list of the lines and checks each one, since they may be destroyed before this
    // runs. It stops them all instead of asking IsIncrement again, as the answer may change once
    // the upgrade is bought.
    return Disposable::FromAction([lines] {
        for (const Ref<GarageStuntInfoItem>& line : lines)
            if (line)
                line->TutorialStopAnimation();
    });
}
}

Task<> TutorialHardHandlerBikeUpgrade::GetStartConditions()
{
    co_await FirstOf(Guide().WaitForWindowOpen<GarageMainWindow>(), Guide().WaitForPlayerReady());
}

/// Any slot of the bike that is ridden.
bool TutorialHardHandlerBikeUpgrade::IsDone(int /*progress*/) const
{
    const UserBikes& bikes = Guide().Client().User->Bikes();
    // A slot counts from level 2 on: level 1 is not yet an upgrade, and slots of bikes other than
    // the equipped one are passed over.
    return std::ranges::any_of(bikes.Slots(), [&bikes](const auto& slot) {
        return slot->BikeId() == bikes.EquippedBikeId().Value() && slot->Level().Value() > 1;
    });
}

Task<> TutorialHardHandlerBikeUpgrade::PlayTutorial(bool /*firstRun*/, int /*progress*/)
{
    TutorialGuide& guide = Guide();
    // Outlives the block below, so that one hint replaces the other in the same slot, while the
    // arrow and the enlarged mark end on arrival.
    DisposableSlot hint;
    {
        DisposableGroup leading;
        hint = guide.ShowHintView("tutorial_306_text_8", {"BackToGarage"});
        guide.EnlargeGPSMark().AddTo(leading);
        guide.ShowGPSArrowToOwnGarage().AddTo(leading);
        // Who is sent here once more may be before the slots already.
        const Task<> arrival = WaitUntil([&guide] {
            return guide.OpenWindow<GarageMainWindow>() || guide.OpenWindow<ChangingBikeInGarageWindow>() ||
                   guide.OpenWindow<UpgradeBikeInGarageWindow>();
        });
        co_await arrival;
    }
    guide.SendTutorial("306_20_garagemain");
    hint = guide.ShowHintView("tutorial_306_text_8_garage", {"Submit"});

    // By what is on top, so that it does not matter which way the player has come.
    for (bool isDone = false; !isDone;)
    {
        // The results of the first two presses are not needed, since the next round looks at the
        // windows again. When none of the three is open, waiting for the next frame keeps the loop
        // from spinning without end inside a single frame.
        if (const auto room = guide.OpenWindow<GarageMainWindow>())
            co_await guide.GuidedPress(room, room->TutorialUpgradeButton(), "306_21_garagemotobtn");
        else if (const auto bikes = guide.OpenWindow<ChangingBikeInGarageWindow>())
            co_await guide.GuidedPress(bikes, bikes->TutorialUpgradeBikeSlotButton(), "306_22_garageupgradebtn");
        else if (const auto upgrades = guide.OpenWindow<UpgradeBikeInGarageWindow>())
            isDone = co_await BuyUpgrade(upgrades);
        else
            co_await NextFrame();
    }
}

Task<> TutorialHardHandlerBikeUpgrade::Conclude(int /*progress*/)
{
    Guide().SendTutorial("306_25_garagebikeslotbuyother", true);
    return {};
}

Task<bool> TutorialHardHandlerBikeUpgrade::BuyUpgrade(WindowLease<UpgradeBikeInGarageWindow> window)
{
    TutorialGuide& guide = Guide();
    // A copy of its own, because the code is used again after the coroutine has been suspended.
    const std::string slot(guide.Client().Content->NewTutorialSettings->TutorialBikeSlotCode);
    DisposableGroup shown;
    guide.ShowHintView("tutorial_306_text_9", {"Submit"}).AddTo(shown);
    const bool isChosen =
        co_await guide.GuidedPress(window, window->TutorialGetSlotTarget(slot), "306_23_garagebikeslotbtn");
    // False sends PlayTutorial round its loop again, which starts from whatever window is open by
    // then.
    if (!isChosen)
        co_return false;
    // Must come before PulseUpgradedSkills, which looks just once at which lines would rise and so
    // needs the tutorial's slot to be selected.
    window->SelectSlot(slot);
    guide.ShowHintView("tutorial_306_text_10", {"Submit"}).AddTo(shown);
    PulseUpgradedSkills(*window.Get()).AddTo(shown);
    // The area around the skill lines, given without an action, so it can be shown but not
    // pressed.
    const TutorialTarget bars(UiRect::Of(window->SpecsView()).ParentRect());
    const bool isBought =
        co_await guide.GuidedPress(window, window->TutorialUpgradeButton(), "306_24_garagebikeslotbuybtn", bars);
    // True once the upgrade button has been pressed, which ends the loop in PlayTutorial.
    co_return isBought;
}
}
