/*
 * Declares the step of the speed check, which carries one fact from PlayTutorial over to Conclude.
 */
#pragma once

#include "Client/Tutorial/TutorialHardHandlerBase.h"

namespace Game
{
/// Fast enough through the gate of a speed check.
class TutorialHardHandlerSpeedCheck final : public TutorialHardHandlerBase
{
public:
    explicit TutorialHardHandlerSpeedCheck(TutorialGuide& guide)
        : TutorialHardHandlerBase(guide, TutorialSteps::SpeedCheck)
    {
    }

private:
    std::string GateCode() const;
    bool IsDone(int progress) const override;
    Task<> PlayTutorial(bool firstRun, int progress) override;
    Task<> Conclude(int progress) override;

    // Set by a press during PlayTutorial and never reset, so it covers later runs too.
    bool _hasUsedTheWayBack = false;
};
}
