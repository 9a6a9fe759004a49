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
    Task<> PlayTutorial(bool firstRun, int progress) override;
};
}
