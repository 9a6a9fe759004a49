#include "Client/Tutorial/Steps/TutorialHardHandlerGarageBack.h"

#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/Garage/ChangingBikeInGarageWindow.h"
#include "Client/UI/Garage/UpgradeBikeInGarageWindow.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
Task<> TutorialHardHandlerGarageBack::PlayTutorial(bool /*firstRun*/, int /*progress*/)
{
    TutorialGuide& guide = Guide();
    const Ref<IWindowManager> windows = guide.Client().WindowManager;
    const auto isOut = [windows] {
        return !windows->IsWindowOpened<UpgradeBikeInGarageWindow>() &&
               !windows->IsWindowOpened<ChangingBikeInGarageWindow>();
    };
    // As for a player who restarts the game here.
    if (isOut())
        co_return;

    DisposableGroup shown;
    guide.BindWindowExitButton<UpgradeBikeInGarageWindow>().AddTo(shown);
    guide.BindWindowExitButton<ChangingBikeInGarageWindow>().AddTo(shown);
    guide.ShowHintView("tutorial_306_text_11", {"Cancel"}).AddTo(shown);
    const Task<> leaving = WaitUntil(isOut);
    co_await leaving;
}
}
