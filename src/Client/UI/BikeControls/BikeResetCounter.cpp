/*
 * Counts down on a label by calling itself once a second with one less, replaying the tween at
 * each number. One slot holds the pending tick, so stopping needs only to clear it.
 */
#include "Client/UI/BikeControls/BikeResetCounter.h"

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(BikeResetCounter, Component, FIELD(_tweenAnimation), FIELD(_counterText));

void BikeResetCounter::Init()
{
    AtDispose([this] { StopCounter(); });
}

void BikeResetCounter::StartCounter(float counter)
{
    // Fractions are cut off: 2.5 shows 2, then 1, and at 0.5 the label goes blank.
    if (counter < 1)
        return StopCounter();
    _nextTick = Streams::Timer(1).Subscribe([this, counter] { StartCounter(counter - 1); });
    _counterText->SetText(std::to_string(Math::TruncateToInt(counter)));
    RestartSafe(_tweenAnimation);
}

void BikeResetCounter::StopCounter()
{
    _nextTick.Clear();
    _counterText->SetText({});
}
}
