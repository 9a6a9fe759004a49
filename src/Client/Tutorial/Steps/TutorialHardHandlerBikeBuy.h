#pragma once

#include "Client/Tutorial/TutorialHardHandlerBase.h"
#include "Client/UI/Windows/WindowLease.h"

namespace Game
{
class ChangingBikeInGarageWindow;
class GarageMainWindow;

/// The second bike: bought, and put under the player.
class TutorialHardHandlerBikeBuy final : public TutorialHardHandlerBase
{
public:
    TutorialHardHandlerBikeBuy(TutorialGuide& guide, int targetBikeId)
        : TutorialHardHandlerBase(guide, TutorialSteps::BikeBuy), _targetBikeId(targetBikeId)
    {
    }

private:
    Task<> GetStartConditions() override;
    bool IsDone(int progress) const override;
    Task<> PlayTutorial(bool firstRun, int progress) override;
    /// The tutorial's last word: out of the garage, and what is open now.
    Task<> Conclude(int progress) override;
    Task<> Buy();
    /// Leads from the garage's main window to the list of bikes.
    Task<> OpenList(WindowLease<GarageMainWindow> room);
    Task<bool> PickInList(WindowLease<ChangingBikeInGarageWindow> bikes);
    Task<> BuyInList(WindowLease<ChangingBikeInGarageWindow> bikes);
    /// A player who goes elsewhere need not.
    Task<> Equip();
    bool IsBikeBought() const;

    int _targetBikeId;
    bool _isLed = false;
};
}
