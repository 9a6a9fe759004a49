/*
 * Shows the time left of a delivery and plays a flicker each second near its end; without a limit
 * it hides itself and subscribes to nothing.
 */
#include "Client/UI/Missions/CurrentMissionTimer.h"

#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/UI/Widgets/ProgressBars.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(CurrentMissionTimer, Component, FIELD(_timeBeginningFlickering), FIELD(_dataTimer),
              FIELD(_fillProgressBar), FIELD(_flickeringTween));

void CurrentMissionTimer::Init()
{
    const DeliveryTerms& terms = InputParams()->Terms();
    // A required time of 0 counts as no limit, which also keeps UpdateUi from dividing by zero.
    const bool hasLimit = terms.HasTimer() && terms.RequiredTime > 0;
    GetSceneObject().SetActive(hasLimit);
    if (!hasLimit)
        return;

    _dataTimer->Init({[mission = InputParams()] { return std::ceil(mission->RequiredTimeLeft()); }})
        .AddTo(Disposables());
    // StartWith fills the bar at once instead of after the first second.
    Streams::Interval(1).StartWith().Subscribe([this] { UpdateUi(); }).AddTo(Disposables());
}

// By the mission's own clock, as a delivery that is taken up again has used some of its time.
void CurrentMissionTimer::UpdateUi() const
{
    const double secondsLeft = InputParams()->RequiredTimeLeft();
    _fillProgressBar->SetPercent(static_cast<float>(secondsLeft / InputParams()->Terms().RequiredTime));
    // Compares the rounded figure that the player reads: with 10, 9.4 seconds show as 10 and do
    // not flicker, while 9.0 do. At 0 it stops.
    if (secondsLeft > 0 && std::ceil(secondsLeft) < _timeBeginningFlickering)
        _flickeringTween->Restart();
}
}
