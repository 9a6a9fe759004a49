#pragma once

#include "Client/Tutorial/TutorialHardHandlerBase.h"

namespace Game
{
/// Out of the garage, where the game begins.
class TutorialHardHandlerGarageExit final : public TutorialHardHandlerBase
{
public:
    explicit TutorialHardHandlerGarageExit(TutorialGuide& guide)
        : TutorialHardHandlerBase(guide, TutorialSteps::GarageExit)
    {
    }

private:
    Task<> PlayTutorial(bool firstRun, int progress) override;
};
}
