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
    Task<> PlayTutorial(bool firstRun, int progress) override;
};
}
