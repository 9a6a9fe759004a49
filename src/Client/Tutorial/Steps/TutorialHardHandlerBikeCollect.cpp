/*
 * Shows the player's balance beside the price of a bike and waits until the bike can be bought.
 * The work is in CollectMoney, which is static so that the buying step can call it too when the
 * money has been spent elsewhere. What it puts on the screen and its subscriptions to money
 * changes hang on one group, which ends with the coroutine.
 */
#include "Client/Tutorial/Steps/TutorialHardHandlerBikeCollect.h"

#include "Client/Missions/MissionsController.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/MissionRewardsWindow.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/Tutorial/TutorialGuide.h"
#include "Client/Tutorial/Windows/TutorialProgressTextWindow.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// The way to the campaign, whose first mission pays more than any other. Once the player has been there, or rides for
/// someone else, it needs no pointer.
Disposable PointAtMenu(TutorialGuide& guide)
{
    const auto isFound = [&guide] { return guide.IsMenuShown() || guide.IsAnyMissionActive(); };
    const TutorialTarget menu = guide.World().Hud->SettingsUiProvider().TutorialMenuButton();
    // Shared, because the callback that clears it lives on in the returned subscription after this
    // function has returned.
    const auto pointing = std::make_shared<DisposableSlot>();
    *pointing = guide.PointAtControl(menu);
    const auto stop = [pointing] { pointing->Clear(); };
    // Clears the pointer as soon as the menu is shown or a mission is active. Finally covers the
    // other case, in which the subscription is disposed first because the money is already there.
    return Streams::Watch(isFound).When(true).Finally(stop).Subscribe(stop);
}
}

Task<> TutorialHardHandlerBikeCollect::GetStartConditions()
{
    Guide().Gate().ForceMapRedraw();
    Guide().TryDropLockConnection();
    return {};
}

bool TutorialHardHandlerBikeCollect::IsDone(int /*progress*/) const
{
    return Guide().Client().User->Bikes().IsBikeAlreadyBought(_targetBikeId);
}

Task<> TutorialHardHandlerBikeCollect::PlayTutorial(bool firstRun, int /*progress*/)
{
    TutorialGuide& guide = Guide();
    if (firstRun)
        guide.BindWindowExitButton<GarageMainWindow>().AddTo(Bindings());
    co_await CollectMoney(guide, _targetBikeId);
}

Task<> TutorialHardHandlerBikeCollect::CollectMoney(TutorialGuide& guide, int bikeId)
{
    const Ref<User> user = guide.Client().User;
    // Only the first price is shown. Whether the money suffices is left to CanBuyBike, so the
    // figures in the window do not decide when the wait ends.
    const WebContent::BikePrices& price = guide.Client().Content->Bikes.At(bikeId).BikePrices[0];
    const auto balance = [user, code = std::string(price.MoneyCode)] { return user->Money().GetAmount(code); };
    // A bike already owned also counts, so that buying it during the wait ends the wait, even if
    // CanBuyBike should then say no.
    const auto isEnough = [user, bikeId] {
        return user->Bikes().CanBuyBike(bikeId) || user->Bikes().IsBikeAlreadyBought(bikeId);
    };

    DisposableGroup shown;
    const Observable<> moneyChanged = user->Money().AnyMoneyChanged();
    const auto report = [&guide, isEnough] {
        guide.SendTutorial(isEnough() ? "306_33_buy2motoready" : "306_32_buy2motoplot");
    };
    // StartWith makes the first report at once, so a player who has enough from the start is
    // reported as ready too. After that every change of money reports again.
    moneyChanged.StartWith().Subscribe(report).AddTo(shown);

    // With enough money at the start, neither the window nor the pointer to the menu is shown.
    if (!isEnough())
    {
        co_await guide.WaitForPlayerReady();
        const MissionsController& missions = *guide.World().Missions;
        // The two events become true and false and are merged into one stream of whether a mission
        // runs. It tells changes only, so the state at the start is passed to the window
        // separately.
        const auto started = missions.MissionStarted().Map([] { return true; });
        const auto finished = missions.MissionFinished().Map([] { return false; });
        const auto window = guide.Client()
                                .WindowManager
                                ->Show<TutorialProgressTextWindow>({.Message = "tutorial_306_text_15",
                                                                    .Keys = {"Cancel", "Map"},
                                                                    .CurrentAmount = balance(),
                                                                    .TargetAmount = price.MoneyAmount,
                                                                    .AnyMissionActiveChanged = started.Merge(finished),
                                                                    .IsAnyMissionActive = guide.IsAnyMissionActive()})
                                .AddTo(shown);
        // The window can be gone before the money is complete, so it is checked on each update. It
        // opened with the current balance and needs no first update.
        const auto update = [window, balance, target = price.MoneyAmount] {
            if (window)
                window->UpdateProgress(balance(), target);
        };
        moneyChanged.Subscribe(update).AddTo(shown);
        PointAtMenu(guide).AddTo(shown);
        const Task<> earning = WaitUntil(isEnough);
        co_await earning;
    }

    // A ride that has brought the money comes to its end first.
    const Task<> ride = WaitUntil([&guide] {
        return !guide.IsAnyMissionActive() || guide.IsGarageOpen() || guide.OpenWindow<MissionRewardsWindow>() ||
               guide.OpenWindow<MissionFailureWindow>();
    });
    co_await ride;
}
}
