/*
 * Sees the player from the garage into the city and reports the stages on the way. Progress 0
 * lasts until the garage is no longer open, and later progress until the player is ready in the
 * city.
 */
#include "Client/Tutorial/Steps/TutorialHardHandlerGarageExit.h"

#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
Task<> TutorialHardHandlerGarageExit::PlayTutorial(bool firstRun, int progress)
{
    TutorialGuide& guide = Guide();
    if (firstRun)
        guide.BindWindowExitButton<GarageMainWindow>().AddTo(Bindings());
    if (progress == 0)
    {
        // A player without a garage begins on the street.
        const int street = co_await FirstOf(guide.WaitForWindowOpen<GarageMainWindow>(), guide.WaitForPlayerReady());
        // The result is 0 if the garage window came first, so its loading is not reported for a
        // start on the street.
        if (!street)
            guide.SendTutorial("306_02_garageloading");
        const Task<> leaving = WaitUntil([&guide] { return !guide.IsGarageOpen(); });
        co_await leaving;
        guide.SendTutorial("306_03_garageexitbtn");
    }
    else
    {
        co_await guide.WaitForPlayerReady();
        guide.SendTutorial("306_04_cityloading");
    }
}
}
