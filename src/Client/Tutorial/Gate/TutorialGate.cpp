/*
 * Keeps the step that the tutorial is at and tells others whether a given step is open, at once or
 * as a signal.
 */
#include "Client/Tutorial/Gate/TutorialGate.h"

#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
bool TutorialGate::IsAllowedOnStep(int index) const
{
    // Without a step the index is compared with itself and passes. For index 6, step 4 is refused,
    // while 6 and 8 are allowed.
    return _tutorialCompleted.Value() || _step.Value().value_or(index) >= index;
}

Observable<> TutorialGate::UnblockOnStep(int index) const
{
    const auto isOpen = [gate = Ref(this), index] { return gate->IsAllowedOnStep(index); };
    const Observable<> opened = _step.First(isOpen).AsUnit();
    return Streams::FrameTimer(1).SwitchToLatest([opened] { return opened; });
}

void TutorialGate::Begin()
{
    _timeFreeze.SetValue(false);
    _tutorialCompleted.SetValue(false);
    SetStep(std::nullopt);
}

void TutorialGate::Finish()
{
    // UnblockOnStep listens to the step alone, so clearing it is what wakes those who still wait.
    SetStep(std::nullopt);
    _tutorialCompleted.SetValue(true);
    _timeFreeze.SetValue(false);
}
}
