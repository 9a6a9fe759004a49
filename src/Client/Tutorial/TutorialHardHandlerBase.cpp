/*
 * Runs one step as a loop of passes, where a pass is led until it is done, concluded, and reported
 * until the stored number rises. That number is the only progress kept. It is read from the user's
 * data each time, so a step resumes at the first pass not yet stored.
 */
#include "Client/Tutorial/TutorialHardHandlerBase.h"

#include "Client/Tutorial/TutorialGuide.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Parts/UserTutorial.h"
#include "Shared/User/User.h"

namespace Game
{
namespace
{
/// Seconds before a report that was not accepted is made again.
constexpr float PauseAfterRefusal = 2;
}

int TutorialHardHandlerBase::GetCurrentProgress() const
{
    const auto& steps = _guide.Client().User->Tutorial().HardSteps();
    return steps.Contains(Code()) ? steps.At(Code())->Progress().Value() : 0;
}

Task<> TutorialHardHandlerBase::Handle()
{
    co_await GetStartConditions();
    for (bool firstRun = true; !IsCompleted(); firstRun = false)
    {
        // Read once, so that leading and concluding speak of the same pass even if the stored
        // number changes meanwhile.
        const int progress = GetCurrentProgress();
        co_await LeadUntilDone(firstRun, progress);
        co_await Conclude(progress);
        co_await IncrementProgress();
    }
}

Task<> TutorialHardHandlerBase::LeadUntilDone(bool firstRun, int progress)
{
    // A pass already done is not played, but Handle still concludes and reports it.
    if (IsDone(progress))
        co_return;
    const Task<> doing = WaitUntil([this, progress] { return IsDone(progress); });
    co_await FirstOf(PlayTutorial(firstRun, progress), doing);
}

/// A refused pass is played again. One that the server has not heard of is only reported again.
Task<> TutorialHardHandlerBase::IncrementProgress()
{
    // With 1 stored, this asks for 2. If the number stays at 1 without a refusal, it asks again
    // after the pause.
    const int progress = GetCurrentProgress() + 1;
    bool isRefused = false;
    while (!isRefused && GetCurrentProgress() < progress)
    {
        const RpcResult result = co_await _guide.Client().User->Tutorial().ReportHardProgress(Code(), progress);
        isRefused = result.Outcome == RpcOutcome::Refused;
        if (GetCurrentProgress() < progress)
            co_await RealDelay(PauseAfterRefusal);
    }
}

Task<> TutorialHardHandlerBase::SetComplete()
{
    co_await WhenEnded(_guide.Client().User->Tutorial().ReportHardProgress(Code(), _terms.Total));
}
}
