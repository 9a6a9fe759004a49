#pragma once

#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"
#include "Shared/TutorialSteps.h"

namespace Game
{
class TutorialGuide;

/// A step of the chain that leads every new player. It is played in passes, and the server stores each that is done.
class TutorialHardHandlerBase : public Object
{
public:
    TutorialHardHandlerBase(TutorialGuide& guide, const TutorialStepTerms& terms) : _guide(guide), _terms(terms) {}

    const char* Code() const { return _terms.Code; }
    int Index() const { return _terms.Index; }
    int GetCurrentProgress() const;
    bool IsCompleted() const { return GetCurrentProgress() >= _terms.Total; }

    /// Plays the passes that are missing.
    Task<> Handle();
    /// Has the server store it as done. Ends when that has answered, whatever it says.
    Task<> SetComplete();
    /// Undoes what the step has changed.
    void Dispose() { _bindings.Clear(); }

protected:
    TutorialGuide& Guide() const { return _guide; }
    /// What lasts from one pass to the next, until the step ends.
    DisposableGroup& Bindings() { return _bindings; }

    /// Ends when the step may begin.
    virtual Task<> GetStartConditions() { return {}; }
    /// Whether the player's state shows that pass as done, wherever and whenever the player did it. Asked before the
    /// pass and in every frame of it, which is cut as soon as this is true. A pass that only waits needs no other
    /// answer than its own end.
    virtual bool IsDone(int /*progress*/) const { return false; }
    /// Leads the player, and ends when that is done. `progress` is what the server has stored; `firstRun` is true once
    /// in each game.
    virtual Task<> PlayTutorial(bool firstRun, int progress) = 0;
    /// What follows a pass, however it came to be done: reports, and a last word.
    virtual Task<> Conclude(int /*progress*/) { return {}; }

private:
    Task<> LeadUntilDone(bool firstRun, int progress);
    Task<> IncrementProgress();

    TutorialGuide& _guide;
    TutorialStepTerms _terms;
    DisposableGroup _bindings;
};
}
