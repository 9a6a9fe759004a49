/*
 * Shows the state of a pursuit on two progress bars, a bonus label and a timer. It works nothing
 * out itself: the values are pushed in through the setters, except the time left, which the timer
 * asks of a function given to it. Init shows the scene object and puts all but the timer at
 * starting values, and the end of that use hides the object again.
 */
#include "Client/Missions/Follow/CurrentFollowMissionUi.h"

#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Client/UI/Widgets/ProgressBars.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(CurrentFollowMissionInfoUi, Component, FIELD(_dataTimer), FIELD(_bonusLabel));
DESCRIBE_TYPE(CurrentFollowMissionUi, Component, FIELD(_infoUi), FIELD(_detectionProgressBar),
              FIELD(_looseTargetProgressBar));

void CurrentFollowMissionInfoUi::Init()
{
    SetBonus(0);
}

void CurrentFollowMissionInfoUi::SetBonus(int bonus) const
{
    _bonusLabel->SetText(AmountText(bonus));
}

void CurrentFollowMissionInfoUi::SetTimeResolver(std::function<double()> secondsLeft)
{
    // The timer's earlier use ends first, so that a second call replaces the function instead of
    // adding to it.
    _dataTimer->Dispose();
    _dataTimer->Init({std::move(secondsLeft)}).AddTo(Disposables());
}

void CurrentFollowMissionUi::Init()
{
    GetSceneObject().SetActive(true);
    AtDispose([this] { GetSceneObject().SetActive(false); });
    _infoUi->Init({}).AddTo(Disposables());
    SetDetectionPercent(0);
    SetLooseTargetPercent(0);
    SetState(FollowState::InFollowArea);
}

void CurrentFollowMissionUi::SetState(FollowState state) const
{
    // At most one bar shows at a time; in InFollowArea both are hidden.
    _detectionProgressBar->SetVisible(state == FollowState::InDetectionArea);
    _looseTargetProgressBar->SetVisible(state == FollowState::OutOfFollowArea);
}

void CurrentFollowMissionUi::SetDetectionPercent(float fraction) const
{
    _detectionProgressBar->SetPercent(fraction);
}

void CurrentFollowMissionUi::SetLooseTargetPercent(float fraction) const
{
    _looseTargetProgressBar->SetPercent(fraction);
}
}
