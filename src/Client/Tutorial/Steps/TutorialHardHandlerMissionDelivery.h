#pragma once

#include "Client/Tutorial/TutorialHardHandlerBase.h"

namespace Game
{
class DeliveryMission;

/// The first ride: a delivery of its own, whose cargo cannot be lost.
class TutorialHardHandlerMissionDelivery final : public TutorialHardHandlerBase
{
public:
    explicit TutorialHardHandlerMissionDelivery(TutorialGuide& guide)
        : TutorialHardHandlerBase(guide, TutorialSteps::MissionDelivery)
    {
    }

private:
    bool IsDone(int progress) const override;
    Task<> PlayTutorial(bool firstRun, int progress) override;
    Task<> AcceptDelivery();
    Task<> TakeReward();
    /// Until the bike moves off, only the throttle can be pressed on the screen.
    Task<> AddAccelerationHint();
    /// Whenever the player is riding none, one is on offer. It does not end.
    Task<> KeepDeliveryOnOffer();
    std::shared_ptr<DeliveryMission> AddTutorialDeliveryMission();

    Task<> _offering;
    /// The ride has begun, and ends with the first reward.
    bool _isRiding = false;
};
}
