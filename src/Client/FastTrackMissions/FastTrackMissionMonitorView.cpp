/*
 * Shows the run that the parameters announce and goes idle when they announce none. Each new run
 * replaces the subscriptions of the one before; from then on progress is redrawn when the count
 * changes, and the clock on every frame.
 */
#include "Client/FastTrackMissions/FastTrackMissionMonitorView.h"

#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/User/Parts/UserFastTrackMissions.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(FastTrackMissionMonitorView, Component, FIELD(_timeleftText), FIELD(_progressText), FIELD(_rewardText),
              FIELD(_shownTween), FIELD(_hiddenTween), FIELD(_progressIndicatorImage));

namespace
{
int BestCount(const User& user, std::string_view missionCode)
{
    for (const auto& mission : user.FastTrackMissions().Missions())
        if (mission->Code() == missionCode)
            return mission->PointsReachedCount().Value();
    return 0;
}
}

void FastTrackMissionMonitorView::Init()
{
    // Starting with null takes the view through the path without a run before the first one is
    // announced.
    InputParams()
        .RunningMission.StartWith(nullptr)
        .Subscribe([this](Ref<IFastTrackRun> run) { Follow(run); })
        .AddTo(Disposables());
    AtDispose([this] { _missionSubscriptions.Clear(); });
}

void FastTrackMissionMonitorView::Follow(Ref<IFastTrackRun> run)
{
    // Without this the former run would go on writing to the same labels.
    _missionSubscriptions.Clear();
    RestartEither(static_cast<bool>(run), _shownTween, _hiddenTween);
    if (!run)
        return;
    run->PointsReachedCount().Subscribe([this, run] { ShowProgress(*run); }).AddTo(_missionSubscriptions);
    // StartWith draws the time at once, not a frame later.
    Streams::EveryFrame().StartWith().Subscribe([this, run] { ShowTime(*run); }).AddTo(_missionSubscriptions);
}

void FastTrackMissionMonitorView::ShowTime(const IFastTrackRun& run) const
{
    constexpr int SecondsPerMinute = 60;
    // 75.9 seconds left shows as 1 and 15; a clock past its end stays at 0.
    const int seconds = std::max(Math::TruncateToInt(run.SecondsLeft()), 0);
    const LocalizationHelper& units = *LocalizationSystem::LocalizationHelper();
    _timeleftText->SetText(Format("{0}<size=80%>{1}</size> {2}<size=80%>{3}</size>", seconds / SecondsPerMinute,
                                  units.ShortTimeMinuteLocalized(), seconds % SecondsPerMinute,
                                  units.ShortTimeSecondLocalized()));
    if (_progressIndicatorImage)
        _progressIndicatorImage->SetFillAmount(run.NormalizedTimeLeft());
}

void FastTrackMissionMonitorView::ShowProgress(const IFastTrackRun& run) const
{
    const int best = BestCount(*Client().User, run.Code());
    const int reached = run.PointsReachedCount().Value();
    // With a best of 3, one point reached and five in all, this reads 3/5, and the reward below
    // stays 0 until the fourth point.
    std::string progress = Format("<color=#FFF92B>{0}</color>/{1}", std::max(best, reached), run.PointsCount());
    // A key without a translation falls back to the bare progress.
    if (const std::string& key = InputParams().DepthFormatter; !key.empty())
        progress = Format(Client().LocalizationSystem->Translate(key).value_or("{0}"), progress);
    _progressText->SetText(progress);
    _rewardText->SetText(AmountText(reached > best ? run.Reward() : 0));
}
}
