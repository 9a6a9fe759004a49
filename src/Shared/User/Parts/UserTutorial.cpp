/*
 * Keeps the tutorial steps that the server has reported and sends the player's progress to it.
 * Reporting does not change a step here; the value moves when a diff names that step.
 */
#include "Shared/User/Parts/UserTutorial.h"

#include "Shared/User/Calls/Profile.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"

namespace Game
{
UserTutorial::UserTutorial(const UserServices& services) : UserPart(services, &Diff::tutorial) {}

void UserTutorial::Apply(const TutorialDiff& section)
{
    // A step becomes an object the first time a diff names it. Later diffs set the value on that
    // same object, so subscriptions to its property go on working.
    Upsert(
        _hardSteps, section.hardSteps, &TutorialDiff::HardStep::step,
        [](const auto& entry) { return std::make_shared<TutorialHardStep>(entry.step); },
        [](const auto& step, const auto& entry) { step->_progress.SetValue(entry.progress); });
    Upsert(
        _softSteps, section.softSteps, &TutorialDiff::SoftStep::step,
        [](const auto& entry) { return std::make_shared<TutorialSoftStep>(entry.step); },
        [](const auto& step, const auto& entry) { step->_complete.SetValue(entry.complete); });
    _updated.Execute();
}

RpcCall UserTutorial::ReportHardProgress(const std::string& step, int progress)
{
    return Call(Calls::TutorialProgress, {step, progress});
}

RpcCall UserTutorial::ReportSoftComplete(const std::string& step)
{
    return Call(Calls::TutorialComplete, {step});
}
}
