#pragma once

#include "Client/Tutorial/TutorialHardHandlerBase.h"

namespace Game
{
/// Money for a second bike, in a city that is now open and has other riders in it.
class TutorialHardHandlerBikeCollect final : public TutorialHardHandlerBase
{
public:
    TutorialHardHandlerBikeCollect(TutorialGuide& guide, int targetBikeId)
        : TutorialHardHandlerBase(guide, TutorialSteps::BikeCollect), _targetBikeId(targetBikeId)
    {
    }

    /// Shows the player's money against the bike's price until it is enough, and the player is free to go and buy.
    static Task<> CollectMoney(TutorialGuide& guide, int bikeId);

private:
    /// With this step the city opens, also to who has the bike already.
    Task<> GetStartConditions() override;
    bool IsDone(int progress) const override;
    Task<> PlayTutorial(bool firstRun, int progress) override;

    int _targetBikeId;
};
}
