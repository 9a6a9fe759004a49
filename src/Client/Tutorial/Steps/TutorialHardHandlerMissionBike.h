#pragma once

#include "Client/Tutorial/TutorialHardHandlerBase.h"

namespace Game
{
class BikeDeliveryMissionStartPoint;

/// One ride on a bike that is to be delivered, whichever way it ends.
class TutorialHardHandlerMissionBike final : public TutorialHardHandlerBase
{
public:
    explicit TutorialHardHandlerMissionBike(TutorialGuide& guide)
        : TutorialHardHandlerBase(guide, TutorialSteps::MissionBike)
    {
    }

private:
    Task<> GetStartConditions() override;
    /// The ride has been, and only the game ended before that was noted.
    bool IsDone(int progress) const override;
    Task<> PlayTutorial(bool firstRun, int progress) override;
    /// Has the next offer drawn, once the ride's result could be read.
    Task<> Conclude(int progress) override;
    std::string MissionCode() const;
    /// Has the server's offer give way to the tutorial's until the handle ends.
    Disposable AddTutorialMission(const BikeDeliveryMissionStartPoint& point, const std::string& code);
};
}
