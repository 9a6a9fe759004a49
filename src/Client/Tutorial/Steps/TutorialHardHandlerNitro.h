#pragma once

#include "Client/Tutorial/TutorialHardHandlerBase.h"

namespace Game
{
/// A first burst of nitro, from a full tank.
class TutorialHardHandlerNitro final : public TutorialHardHandlerBase
{
public:
    explicit TutorialHardHandlerNitro(TutorialGuide& guide) : TutorialHardHandlerBase(guide, TutorialSteps::Nitro) {}

private:
    /// Some has been burned, here or on an earlier ride.
    bool IsDone(int progress) const override;
    Task<> PlayTutorial(bool firstRun, int progress) override;
    /// Lets the burst end, and tells how the tank fills.
    Task<> Conclude(int progress) override;
    /// Who has just stopped at a door may face its house.
    Task<> WaitForFreeRoad();
    bool IsRoadFree() const;
};
}
