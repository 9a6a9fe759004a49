#pragma once

#include "Client/Tutorial/TutorialHardHandlerBase.h"

namespace Game
{
/// Out of the windows about the bike.
class TutorialHardHandlerGarageBack final : public TutorialHardHandlerBase
{
public:
    explicit TutorialHardHandlerGarageBack(TutorialGuide& guide)
        : TutorialHardHandlerBase(guide, TutorialSteps::GarageBack)
    {
    }

private:
    /// Also for a player who restarts the game here.
    bool IsDone(int progress) const override;
    Task<> PlayTutorial(bool firstRun, int progress) override;
};
}
