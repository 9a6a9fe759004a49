/*
 * Draws a running stunt mission from its model: time left, points, rewards and whether the rider
 * is in the zone. StuntMissionUI shows itself, hands the same params to the timer and progress
 * views, and hides again when disposed. From then on each view follows the model's streams and
 * writes nothing back. The reward range drives most of it: it counts the steps already won, so it
 * is also the index of the step being ridden for.
 */
#include "Client/StuntMissionSystem/StuntMissionUI.h"

#include "Client/Missions/Widgets/SeparatorView.h"
#include "Client/StuntMissionSystem/StuntMissionModel.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Rewards/ImageFlyAnimation.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Slider.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(StuntMissionTimerView, Component, FIELD(_dataTimer), FIELD(_timerCircle), FIELD(_currentReward),
              FIELD(_bonusReward));
DESCRIBE_TYPE(StuntMissionProgressView, Component, FIELD(_rewardBar), FIELD(_pointsLabel), FIELD(_mainRewardSeparator),
              FIELD(_bonusRewardSeparator), FIELD(_imageFlyAnimation), FIELD(_mainRewardEndPoint),
              FIELD(_bonusRewardEndPoint));
DESCRIBE_TYPE(StuntMissionUI, Component, FIELD(_stuntMissionTimerView), FIELD(_stuntMissionProgressView),
              FIELD(_inZone), FIELD(_outOfZone), FIELD(_allWon));

namespace
{
// Also the place of the main reward's separator, so the mark and the bar's halves stay together.
constexpr float MiddleBarValue = 0.5f;
/// Without any points the bar still shows its colour.
constexpr float InitialValueProgressBar = 0.023f;

/// The last one for an index beyond them.
const StuntMissionModel::RewardPair& StepOf(const StuntMissionModel& mission, int index)
{
    // With three steps an index of 5 gives the third. There must be at least one step, as size() -
    // 1 wraps round for an empty list.
    const auto& steps = mission.GetRewardPairs();
    return steps[std::min<size_t>(index, steps.size() - 1)];
}

// The parent is switched rather than the label, so whatever surrounds the text comes and goes with
// it.
void ShowIfEarned(Label& label, int likes, bool isEarned)
{
    label.SetText(AmountText(likes));
    label.GetSceneObject().Parent()->SetActive(isEarned);
}
}

void StuntMissionTimerView::Init()
{
    const std::shared_ptr<const StuntMissionModel> mission = InputParams().Mission;
    _dataTimer->Init({[mission] { return mission->TimeLeft(); }}).AddTo(Disposables());
    // StartWith fills the circle at once instead of after the first interval.
    Streams::Interval(1)
        .StartWith()
        .Subscribe([this, mission] { _timerCircle->SetFillAmount(1 - mission->ProgressRatio()); })
        .AddTo(Disposables());
    mission->RewardRange()
        .Subscribe([this, mission](int range) {
            ShowIfEarned(*_currentReward, mission->GetMainReward(), range >= 1);
            ShowIfEarned(*_bonusReward, mission->GetBonusReward(), range >= 2);
        })
        .AddTo(Disposables());
}

// Takes the share of the way between the last step won and the next, then fits it to the bar. With
// steps at 100, 300 and 600, 50 points fill a quarter, 200 points three quarters, and 450 points
// half, since from range 2 on a step has the whole bar. Lerp then lifts these above the initial
// value: a quarter becomes 0.023 + 0.977 * 0.25, about 0.267. Once all is won both ends are the
// same step, and the share is 1 instead of a division by zero.
float StuntMissionProgressView::BarValueOf(const StuntMissionModel& mission)
{
    const int range = mission.RewardRange().Value();
    const int from = range == 0 ? 0 : StepOf(mission, range - 1).Points;
    const int to = StepOf(mission, range).Points;
    const float share = to > from ? Math::InverseLerp(from, to, mission.RespectPoint().Value()) : 1;
    const float filled = range >= 2 ? share : (static_cast<float>(range) + share) * MiddleBarValue;
    return Math::Lerp(InitialValueProgressBar, 1, filled);
}

void StuntMissionProgressView::Init()
{
    const StuntMissionModel& mission = *InputParams().Mission;
    _mainRewardSeparator->Init({mission.GetMainReward(), MiddleBarValue}).AddTo(Disposables());
    mission.RewardRange().Subscribe([this](int range) { OnRangeChanged(range); }).AddTo(Disposables());
    // The range is merged in because it changes the goal in the label and the scale of the bar,
    // even where the points stay the same.
    Streams::Merge(mission.RespectPoint(), mission.RewardRange())
        .Subscribe([this] { ShowPoints(); })
        .AddTo(Disposables());
}

void StuntMissionProgressView::ShowPoints() const
{
    const StuntMissionModel& mission = *InputParams().Mission;
    _rewardBar->SetNormalizedValue(BarValueOf(mission));
    _pointsLabel->SetText(Format("{0:N0} / {1:N0}", mission.RespectPoint().Value(),
                                 StepOf(mission, mission.RewardRange().Value()).Points));
}

void StuntMissionProgressView::OnRangeChanged(int range)
{
    const StuntMissionModel& mission = *InputParams().Mission;
    // Ranges 0 and 1 both show the second step as the bonus, as the first is the main reward. With
    // three steps, range 2 shows the third and range 3 hides the separator; with a single step it
    // is hidden from the start.
    const int steps = static_cast<int>(mission.GetRewardPairs().size());
    _mainRewardSeparator->GetSceneObject().SetActive(range < 2);
    _mainRewardSeparator->RefreshState(range > 0);
    // It never promises a bonus that there is not.
    _bonusRewardSeparator->GetSceneObject().SetActive(std::max(range, 1) < steps);
    // It still holds the likes of the previous range, so it is disposed before it is initialised
    // again.
    _bonusRewardSeparator->Dispose();
    _bonusRewardSeparator->Init({StepOf(mission, std::max(range, 1)).Likes, 1}).AddTo(Disposables());
    // Nothing has been won yet, so there is no reward to fly.
    if (range == 0)
        return;

    using enum WindowCoinsFlyEffectType;
    _imageFlyAnimation->Dispose();
    // The label is that of the step just won, range - 1, while the separator above already shows
    // the next one.
    _imageFlyAnimation
        ->Init({.MoneyCode = Client().Content->UiSettings->LikeMoneyCode,
                .EndPosition = range == 1 ? _mainRewardEndPoint : _bonusRewardEndPoint,
                .IsVisibleText = true,
                .Label = AmountText(StepOf(mission, range - 1).Likes),
                .WindowCoinsFlyEffectType = range == 1 ? StuntMissionUiMainReward : StuntMissionUiBonusReward})
        .AddTo(Disposables());
    _imageFlyAnimation->Play();
}

void StuntMissionUI::Init()
{
    GetSceneObject().SetActive(true);
    AtDispose([this] { GetSceneObject().SetActive(false); });
    _stuntMissionTimerView->Init(InputParams()).AddTo(Disposables());
    _stuntMissionProgressView->Init(InputParams()).AddTo(Disposables());
    const StuntMissionModel& mission = *InputParams().Mission;
    Streams::Merge(mission.IsInZone(), mission.RewardRange()).Subscribe([this] { ShowState(); }).AddTo(Disposables());
}

void StuntMissionUI::ShowState() const
{
    const StuntMissionModel& mission = *InputParams().Mission;
    // The range equals the number of steps once the last is won. That outranks the zone, so
    // leaving it then no longer shows the out-of-zone state.
    const bool isAllWon = mission.RewardRange().Value() == std::ssize(mission.GetRewardPairs());
    const bool isInZone = mission.IsInZone().Value();
    _allWon->SetActive(isAllWon);
    _inZone->SetActive(!isAllWon && isInZone);
    _outOfZone->SetActive(!isAllWon && !isInZone);
}
}
