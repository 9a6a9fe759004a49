#pragma once

#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
class TutorialGuide;

/// A hint beside the steps. It waits for its moment, is shown once, and the server stores that.
class TutorialSoftHandlerBase : public Object
{
public:
    TutorialSoftHandlerBase(TutorialGuide& guide, std::string code) : _guide(guide), _code(std::move(code)) {}

    bool IsCompleted() const;
    Task<> Handle();

protected:
    TutorialGuide& Guide() const { return _guide; }
    /// Ends when the hint may be shown.
    virtual Task<> GetStartConditions() = 0;
    /// Ends when it has been read.
    virtual Task<> PlayTutorial() = 0;

private:
    TutorialGuide& _guide;
    std::string _code;
};

/// In the order in which they begin to wait.
std::vector<std::unique_ptr<TutorialSoftHandlerBase>> MakeTutorialSoftHandlers(TutorialGuide& guide);

// Moments for hints in the list of bikes.

/// Ends after the first mission.
Task<> UpgradeSoftConditions(TutorialGuide& guide);
/// Ends after the second mission, but not before `upgradeHint`, if there is one, has been shown.
Task<> CustomisationSoftConditions(TutorialGuide& guide, const TutorialSoftHandlerBase* upgradeHint = nullptr);
}
