/*
 * Plays the notices for a landing, a ranked jump and a near miss as coroutines that wait for one
 * animation after another and send labels or money flying off at set points. Each view keeps its
 * running task, its localised texts and its flights in one disposable group. A new landing, ranked
 * jump or near miss clears its view's group before adding to it, so what is left of the run before
 * cannot go on beside the new one. The landing view also publishes the multiplier that is still in
 * flight, so that the jump's total can hold it back until it arrives.
 */
#include "Client/Stunts/Views/StuntResultViews.h"

#include "Client/Stunts/StuntScoring.h"
#include "Client/UI/Currency/IMoneyViews.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Rewards/ImageFlyAnimation.h"
#include "Engine/Base/Format.h"
#include "Engine/Tasks/Waits.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(StuntLandingResultView, Component, FIELD(_resultText), FIELD(_multiplierText), FIELD(_showPanelAnimation),
              FIELD(_hidePanelAnimation), FIELD(_imageFlyAnimation), FIELD(_endPointMultiplier));
DESCRIBE_DERIVED(StuntRewardNotice, Component, FIELD(_money), FIELD(_resultFlyAnimation), FIELD(_moneyFlyAnimation),
                 FIELD(_resetState));
DESCRIBE_TYPE(StuntRankResultView, StuntRewardNotice, FIELD(_commonResultText), FIELD(_rankResultText),
              FIELD(_rankIcon), FIELD(_commonNotification), FIELD(_showRankResultNotification),
              FIELD(_showRankInfoNotification), FIELD(_hideRankNotification));
DESCRIBE_TYPE(StuntDriveResultView, StuntRewardNotice, FIELD(_driveMessage), FIELD(_showDrivingNotification),
              FIELD(_hideDrivingNotification));

namespace
{
// Restarts the animation and makes a task of the first value of its stream, so that a sequence can
// wait for it with co_await.
Task<Unit> Played(Ref<TweenAnimation> animation)
{
    return FirstValue(RestartAsObservable(animation));
}

// What Init returns goes to `owner`, so clearing that group ends the flight's setup; the returned
// stream is for callers that wait for the arrival.
Observable<> Fly(ImageFlyAnimation& flight, ImageFlyAnimationParams params, DisposableGroup& owner)
{
    flight.Init(std::move(params)).AddTo(owner);
    return flight.Play();
}
}

void StuntLandingResultView::Init()
{
    // The group is emptied by each new landing as well, so it is kept apart from Disposables() and
    // has to be cleared here when the use ends.
    AtDispose([this] { _animationDisposables.Clear(); });
}

void StuntLandingResultView::PlayResult(LandingResult result)
{
    const WebContent::StuntSettings& settings = *Client().Content->StuntSettings;
    // This has to come before the title and the task are added, as both join the same group.
    _animationDisposables.Clear();
    const ContentText& title = result == LandingResult::Ideal ? settings.IdealLandingTitle : settings.GoodLandingTitle;
    Client().LocalizationSystem->Localize(_resultText, title).AddTo(_animationDisposables);
    Play(StuntScoring::LandingMultiplier(settings, result)).AddTo(_animationDisposables);
}

Task<> StuntLandingResultView::Play(float multiplier)
{
    // Set before the first wait, so the amount is already held back from the jump's multiplier
    // while the panel is still appearing.
    _multiplierInFlight.SetValue(multiplier);
    _multiplierText->SetText(Format("x  {0}", multiplier));
    _multiplierText->SetEnabled(true);
    // A hide left over from the landing before would work against the show that starts next.
    _hidePanelAnimation->Halt();
    co_await Played(_showPanelAnimation);

    // The label on the panel goes out as the flying one, with the same number, takes over.
    _multiplierText->SetEnabled(false);
    const auto flown = FirstValue(Fly(*_imageFlyAnimation,
                                      {.EndPosition = _endPointMultiplier,
                                       .IsVisibleText = true,
                                       .Label = Format("{0}", multiplier),
                                       .WindowCoinsFlyEffectType = WindowCoinsFlyEffectType::StuntMultiplier},
                                      _animationDisposables));
    co_await flown;
    // Only after the arrival does the amount count as landed, and the jump's multiplier rises with
    // it.
    _multiplierInFlight.SetValue(0);
    RestartSafe(_hidePanelAnimation);
}

void StuntRewardNotice::Init()
{
    AtDispose([this] { _notificationDisposable.Clear(); });
}

// Derived notices call this before they add anything to the group, since it clears the group
// first.
void StuntRewardNotice::Begin(const RewardMoney& money)
{
    _notificationDisposable.Clear();
    RestartSafe(_resetState);
    _money->Init(money).AddTo(_notificationDisposable);
}

// The flight's stream is not passed on, so callers carry on at once while the points are under
// way.
void StuntRewardNotice::FlyPoints(int points)
{
    Fly(*_resultFlyAnimation,
        {.EndPosition = InputParams().NitroTransform,
         .IsVisibleText = true,
         .Label = AmountText(points),
         .WindowCoinsFlyEffectType = WindowCoinsFlyEffectType::StuntResult},
        _notificationDisposable);
}

void StuntRewardNotice::FlyMoney(const std::string& moneyCode)
{
    IMoneyViews& balances = *InputParams().MoneyViews;
    // The balance is brought up before its transform is taken as the end of the flight.
    balances.ShowCurrency(moneyCode);
    Fly(*_moneyFlyAnimation,
        {.MoneyCode = moneyCode,
         .EndPosition = balances.GetTransformCurrency(moneyCode),
         .WindowCoinsFlyEffectType = WindowCoinsFlyEffectType::StuntDrive},
        _notificationDisposable);
}

// Without a rank only the points are shown: no money, no flight, and the notification group is
// left as it is. With one, the whole sequence in Play runs.
void StuntRankResultView::OnStuntRespectGained(const StuntsResult& result)
{
    if (!result.StuntRank)
    {
        _commonResultText->SetText(AmountText(result.Points));
        RestartSafe(_commonNotification);
        return;
    }

    const RewardMoney money = StuntScoring::GetShowedStuntMoney(*result.StuntRank);
    // A sequence that was cut short may have left either of these running; the first animation
    // needs no halt, as Play restarts it.
    _hideRankNotification->Halt();
    _showRankInfoNotification->Halt();
    Begin(money);
    _rankResultText->SetText(AmountText(result.Points));
    IconBinding::Show(*_rankIcon, result.StuntRank->Preset).AddTo(_notificationDisposable);
    Play(result.Points, money.Code).AddTo(_notificationDisposable);
}

// The arguments are taken by value because they must live in the coroutine's frame: the caller's
// `money` is gone after the first wait. Points leave once the result is shown, money once the
// rank's details are.
Task<> StuntRankResultView::Play(int points, std::string moneyCode)
{
    co_await Played(_showRankResultNotification);
    FlyPoints(points);
    co_await Played(_showRankInfoNotification);
    FlyMoney(moneyCode);
    RestartSafe(_hideRankNotification);
}

// Needs a RewardRank, as both the points and the money are read from it.
void StuntDriveResultView::OnDangerousRespectGained(const DangerousResult& result)
{
    const int points = result.RewardRank->PointsReward;
    const RewardMoney money = StuntScoring::GetShowedStuntMoney(*result.RewardRank);
    _hideDrivingNotification->Halt();
    Begin(money);
    Client()
        .LocalizationSystem
        ->Localize(_driveMessage, "{0} {1}", {PhraseValue::Phrase("hud_notif_dangerousdriving"), points})
        .AddTo(_notificationDisposable);
    Play(points, money.Code).AddTo(_notificationDisposable);
}

Task<> StuntDriveResultView::Play(int points, std::string moneyCode)
{
    co_await Played(_showDrivingNotification);
    // Unlike the rank's notice, this one starts to hide before its rewards leave, and both fly at
    // the same time.
    RestartSafe(_hideDrivingNotification);
    FlyPoints(points);
    FlyMoney(moneyCode);
}
}
