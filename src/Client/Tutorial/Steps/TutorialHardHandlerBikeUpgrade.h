#pragma once

#include "Client/Tutorial/TutorialHardHandlerBase.h"
#include "Client/UI/Windows/WindowLease.h"

namespace Game
{
class UpgradeBikeInGarageWindow;

/// Back to the garage, and one upgrade of the bike.
class TutorialHardHandlerBikeUpgrade final : public TutorialHardHandlerBase
{
public:
    explicit TutorialHardHandlerBikeUpgrade(TutorialGuide& guide)
        : TutorialHardHandlerBase(guide, TutorialSteps::BikeUpgrade)
    {
    }

private:
    Task<> GetStartConditions() override;
    bool IsDone(int progress) const override;
    Task<> PlayTutorial(bool firstRun, int progress) override;
    Task<> Conclude(int progress) override;
    /// False if the window has gone before.
    Task<bool> BuyUpgrade(WindowLease<UpgradeBikeInGarageWindow> window);
};
}
