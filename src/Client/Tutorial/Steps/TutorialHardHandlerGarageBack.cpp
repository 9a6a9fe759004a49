/*
 * Holds the player at this step until neither the upgrade window nor the window for changing bikes
 * is open. IsDone is both the answer for a restarted game and the condition that PlayTutorial
 * waits for.
 */
#include "Client/Tutorial/Steps/TutorialHardHandlerGarageBack.h"

#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/Garage/ChangingBikeInGarageWindow.h"
#include "Client/UI/Garage/UpgradeBikeInGarageWindow.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
bool TutorialHardHandlerGarageBack::IsDone(int /*progress*/) const
{
    const IWindowManager& windows = *Guide().Client().WindowManager;
    return !windows.IsWindowOpened<UpgradeBikeInGarageWindow>() &&
           !windows.IsWindowOpened<ChangingBikeInGarageWindow>();
}

Task<> TutorialHardHandlerGarageBack::PlayTutorial(bool /*firstRun*/, int /*progress*/)
{
    TutorialGuide& guide = Guide();
    // Ends with this scope, so the hint and the bindings go as soon as both windows are closed.
    DisposableGroup shown;
    guide.BindWindowExitButton<UpgradeBikeInGarageWindow>().AddTo(shown);
    guide.BindWindowExitButton<ChangingBikeInGarageWindow>().AddTo(shown);
    guide.ShowHintView("tutorial_306_text_11", {"Cancel"}).AddTo(shown);
    const Task<> leaving = WaitUntil([this] { return IsDone(0); });
    co_await leaving;
}
}
