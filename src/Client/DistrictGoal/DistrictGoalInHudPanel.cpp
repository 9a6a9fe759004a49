/*
 * Keeps two things on the riding display up to date. The player's goals decide which district has
 * a reward ready, and that value drives the button's animations, its click and the key.
 * Separately, a change of progress fills the goal item and plays its animation, which waits for
 * the end of the tutorial if that is still running.
 */
#include "Client/DistrictGoal/DistrictGoalInHudPanel.h"

#include "Client/DistrictGoal/DistrictGoalListItem.h"
#include "Client/DistrictGoal/DistrictProgressWindow.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Buttons/ClickSound.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/UI/Windows/ButtonKey.h"
#include "Engine/Canvas/Button.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/User.h"
#include "WebContent/Records/DistrictRecords.h"

namespace Game
{
DESCRIBE_TYPE(DistrictGoalInHudPanel, Component, FIELD(_button), FIELD(_districtGoalListItem), FIELD(_rewardReadyState),
              FIELD(_notVisibleRewardState), FIELD(_goalProgressState));

void DistrictGoalInHudPanel::Init()
{
    _isAwaiting = false;
    // Clearing the slot also drops the handler that would have lowered the flag at the animation's
    // end, so it is lowered here by hand.
    AtDispose([this] {
        _animation.Clear();
        _isAnimationActive.SetValue(false);
    });
    // `StartWith` makes the first check at once, so the district is already known when the
    // animations subscribe to it below.
    Client()
        .User->DistrictGoals()
        .Updated()
        .StartWith()
        .Subscribe([this] { _takeRewardDistrict.SetValue(DistrictWithReward()); })
        .AddTo(Disposables());
    _takeRewardDistrict
        .Subscribe([this](auto* district) { RestartEither(district, _rewardReadyState, _notVisibleRewardState); })
        .AddTo(Disposables());
    _button->Clicked()
        .Subscribe([this] {
            if (_takeRewardDistrict.Value())
                _onGoalsDistrictOpen.Execute(_takeRewardDistrict.Value());
        })
        .AddTo(Disposables());

    // The progress that is there at the start is skipped; only later changes are flashed.
    InputParams()
        .DistrictGoalSystem->ChangeGoalProgress()
        .SkipCurrent()
        .Subscribe([this](const DistrictGoalSystem::Progress& progress) { ShowProgress(progress); })
        .AddTo(Disposables());
    // The exchange passes only if a goal was waiting, and resets the mark, so the goal is played
    // once.
    Client()
        .Tutorial->TutorialCompleted()
        .SkipCurrent()
        .When(true)
        .Filter([this] { return std::exchange(_isAwaiting, false); })
        .Subscribe([this] { PlayProgress(); })
        .AddTo(Disposables());
}

void DistrictGoalInHudPanel::OnLateFrame()
{
    if (!ButtonKey::WasPressed("DistrictGoals"))
        return;
    const DistrictGoalSystem& goals = *InputParams().DistrictGoalSystem;
    const bool mayLook = goals.IsInitialized() && Client().Tutorial->TutorialCompleted().Value();
    const WebContent::Districts* district = _takeRewardDistrict.Value();
    // A district with a reward comes first. The current one is asked for only when there is none,
    // the goals are initialized and the tutorial is over.
    if (!district && mayLook)
        district = goals.CurrentDistrict();
    if (!district)
    {
        GetNotificationWindow()->InfoNotifier("goals_none_ready");
        return;
    }
    ClickSound::Play();
    Client().WindowManager->Show<DistrictProgressWindow>({district}).AddTo(Disposables());
}

void DistrictGoalInHudPanel::ShowProgress(const DistrictGoalSystem::Progress& progress)
{
    const WebContent::Goals& goal = *progress.Goal;
    const UserDistrictGoals& goals = Client().User->DistrictGoals();
    _districtGoalListItem->Show(goal, progress.Total, goals.GetGoalMaxProgress(goal.DistrictId, goal.Id),
                                goals.CheckGoalCompleted(goal.DistrictId, goal.Id));
    // The item is filled already and only its animation waits. Of several goals that come forward
    // during the tutorial, the last one is therefore played, once.
    _isAwaiting = !Client().Tutorial->TutorialCompleted().Value();
    if (!_isAwaiting)
        PlayProgress();
}

void DistrictGoalInHudPanel::PlayProgress()
{
    // The old run's handler must go first, or its end could lower the flag in the middle of the
    // new run. When a second goal interrupts the first, the flag stays true until the second has
    // finished.
    _animation.Clear();
    _isAnimationActive.SetValue(true);
    _animation = RestartAsObservable(_goalProgressState).Subscribe([this] { _isAnimationActive.SetValue(false); });
}

// The first match in the order of the available districts wins; null means that no reward is
// ready.
const WebContent::Districts* DistrictGoalInHudPanel::DistrictWithReward() const
{
    const UserDistrictGoals& goals = Client().User->DistrictGoals();
    for (const auto& district : goals.AvailableDistricts())
        if (goals.CanTakeRewardInDistrict(district->Id()))
            return goals.GetDistrict(district->Id());
    return nullptr;
}
}
