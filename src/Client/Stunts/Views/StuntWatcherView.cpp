/*
 * Shows the score of a jump as it grows, and passes its results on to the notices. The watcher
 * subscribes to the jump's streams and to those of its results; each stunt that becomes current
 * gets subscriptions of its own, which are replaced with the next. Points and multipliers open the
 * panel through one reactive flag, and a delayed reaction to the jump's end closes it. The
 * multiplier shown is the jump's last one less what the landing view still has in flight, so it is
 * redrawn when either changes.
 */
#include "Client/Stunts/Views/StuntWatcherView.h"

#include "Client/Stunts/StuntModel.h"
#include "Client/Stunts/StuntsModel.h"
#include "Client/Stunts/StuntsSystem.h"
#include "Client/Stunts/Views/StuntControlView.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Reactive/ClockStreams.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(StuntRunningItemView, Component, FIELD(_titleText), FIELD(_progressBar), FIELD(_scaleAnchor));
DESCRIBE_TYPE(StuntRunningGroupView, Component, FIELD(_currentStuntItemView), FIELD(_previousStuntItemView));
DESCRIBE_TYPE(StuntWatcherView, Component, FIELD(_pointsText), FIELD(_multiplierText), FIELD(_onState),
              FIELD(_offState), FIELD(_pointsGainedTween), FIELD(_baseGainedTween), FIELD(_stuntGroupView),
              FIELD(_landingResultView), FIELD(_stuntDriveResultView), FIELD(_stuntRankResultView));

void StuntRunningItemView::SetTitle(std::string_view key)
{
    // An empty key switches off the whole object, its bar included.
    GetSceneObject().SetActive(!key.empty());
    // The slot holds one localisation at a time, so the new title replaces that of the old key.
    _title = TextLabelExtensions::Localize(_titleText, StuntWatcherView::Client().Content, key);
}

// The anchor grows along with the bar: ratio 0 gives scale 1, 0.5 gives 1.15 and 1 gives MaxScale,
// 1.3.
void StuntRunningItemView::SetRatio(float ratio) const
{
    _progressBar->SetFillAmount(ratio);
    _scaleAnchor->SetLocalScale(Vector3::One * Math::Lerp(1, MaxScale, ratio));
}

void StuntRunningGroupView::Init()
{
    ResetView();
    AtDispose([this] { _progress.Clear(); });
}

void StuntRunningGroupView::ResetView()
{
    // The next AddStunt moves this title to the previous line, so it must be empty for that line
    // to stay hidden.
    _currentStuntTitle.clear();
    _currentStuntItemView->SetTitle("");
    _previousStuntItemView->SetTitle("");
}

void StuntRunningGroupView::EmptyBars()
{
    // The per-frame update has to stop first, or it would fill the current bar again in the next
    // frame.
    _progress.Clear();
    _currentStuntItemView->SetRatio(0);
    _previousStuntItemView->SetRatio(0);
}

void StuntRunningGroupView::AddStunt(const std::string& title)
{
    EmptyBars();
    // Stores the new title and hands the old one to the previous line. After A and then B, the
    // lines read B and A; after a reset, the first stunt leaves the previous line hidden.
    _previousStuntItemView->SetTitle(std::exchange(_currentStuntTitle, title));
    _currentStuntItemView->SetTitle(title);
}

void StuntRunningGroupView::AddStunt(std::shared_ptr<StuntModel> stunt)
{
    if (!stunt)
        return EmptyBars();

    // This must come before the subscription below, because it empties `_progress` by way of
    // EmptyBars.
    AddStunt(std::string(Client().Content->Stunts.At(stunt->Code()).Title));
    // The lambda shares ownership of the stunt, which therefore lives at least until the slot is
    // cleared or replaced. The bar falls to 0 whenever the stunt is not in Execution.
    _progress = Streams::EveryFrame().Subscribe([this, stunt] {
        const bool isHeld = stunt->StuntState().Value() == StuntState::Execution;
        _currentStuntItemView->SetRatio(isHeld ? InputParams()->GetStuntRatio(*stunt) : 0);
    });
}

void StuntWatcherView::Init()
{
    // The child views are initialised before the watches are set up, since those call into them.
    const Params& params = InputParams();
    _stuntGroupView->Init(params.StuntsSystem).AddTo(Disposables());
    _landingResultView->Init({}).AddTo(Disposables());
    _stuntDriveResultView->Init(params.Targets).AddTo(Disposables());
    _stuntRankResultView->Init(params.Targets).AddTo(Disposables());
    AtDispose([this] { _stuntDisposable.Clear(); });

    // Set before subscribing, so that a value left by an earlier use does not decide the first
    // state.
    SetPanelState(false);
    _isPanelShown.Subscribe([this](bool isShown) { RestartEither(isShown, _onState, _offState); }).AddTo(Disposables());
    WatchJumps();
    WatchResults();
}

void StuntWatcherView::WatchJumps()
{
    const StuntsSystem& stunts = *InputParams().StuntsSystem;
    const StuntsModel& jump = stunts.StuntsModel();
    jump.JumpStarted().Subscribe([this] { OnJumpStarted(); }).AddTo(Disposables());
    jump.JumpEnded().Delay(WaitTime).Subscribe([this] { SetPanelState(false); }).AddTo(Disposables());
    jump.CurrentStunt()
        .Subscribe([this](const std::shared_ptr<StuntModel>& stunt) { OnStuntChanged(stunt); })
        .AddTo(Disposables());
    // Zero is dropped, as ShowPoints would open the panel and overwrite the score with it.
    jump.RespectPoint()
        .Filter([](int points) { return points > 0; })
        .Subscribe([this](int points) { ShowPoints(points); })
        .AddTo(Disposables());
    // The return to 1 is dropped, so `_multiplier` keeps the jump's last value until OnJumpStarted
    // resets it.
    jump.RespectMultiplier()
        .Filter([](float multiplier) { return multiplier > 1; })
        .Subscribe([this](float multiplier) {
            _multiplier = multiplier;
            ShowMultiplier();
            SetPanelState(true);
        })
        .AddTo(Disposables());
}

void StuntWatcherView::WatchResults()
{
    const StuntsSystem& stunts = *InputParams().StuntsSystem;
    stunts.Landing()
        .Subscribe([this](LandingResult landing) {
            _stuntGroupView->ResetView();
            _landingResultView->PlayResult(landing);
        })
        .AddTo(Disposables());
    // Redraws the total both when an amount takes off and when it lands.
    _landingResultView->MultiplierInFlight().Subscribe([this] { ShowMultiplier(); }).AddTo(Disposables());

    // Both notices send their points into the tank.
    const auto hasTank = [] { return HasEquippedBikeNitro(Client()); };
    stunts.RespectStuntGained()
        .Filter(hasTank)
        .Subscribe([this](const StuntsResult& result) { _stuntRankResultView->OnStuntRespectGained(result); })
        .AddTo(Disposables());
    stunts.RespectDangerousGained()
        .Filter(hasTank)
        .Subscribe([this](const DangerousResult& result) { _stuntDriveResultView->OnDangerousRespectGained(result); })
        .AddTo(Disposables());
}

void StuntWatcherView::OnJumpStarted()
{
    // Written directly, because ShowPoints would also open the panel and play the tween for gained
    // points.
    _pointsText->SetText("0");
    _multiplier = 1;
    ShowMultiplier();
    _stuntGroupView->ResetView();
}

void StuntWatcherView::OnStuntChanged(const std::shared_ptr<StuntModel>& stunt)
{
    // Without this the stunt before would go on writing its own points into the same label.
    _stuntDisposable.Clear();
    _stuntGroupView->AddStunt(stunt);
    if (!stunt)
        return;
    const StuntsModel& jump = InputParams().StuntsSystem->StuntsModel();
    // The jump's points and those of the running stunt are added up for display: 200 banked and 30
    // so far show as 230. `jump` is captured by reference, so the model must outlast this
    // subscription.
    stunt->RespectPoint()
        .Subscribe([this, &jump](int points) { ShowPoints(jump.RespectPoint().Value() + points); })
        .AddTo(_stuntDisposable);
    stunt->BaseRewardReceived().Subscribe([this] { RestartSafe(_baseGainedTween); }).AddTo(_stuntDisposable);
}

void StuntWatcherView::ShowPoints(int points)
{
    SetPanelState(true);
    _pointsText->SetText(AmountText(points));
    RestartSafe(_pointsGainedTween);
}

void StuntWatcherView::ShowMultiplier() const
{
    // With a multiplier of 3 and 1.5 in flight this shows 1.5, then 3.0 on arrival. The floor of 1
    // covers a landing that makes up the whole: 1.5 less 1.5 shows 1.0, not 0.0.
    const float arrived = std::max(_multiplier - _landingResultView->MultiplierInFlight().Value(), 1.0f);
    _multiplierText->SetText(Format("{0:0.0}", arrived));
}
}
