/*
 * Sends the player through one chosen speed check and waits until the user's progress there is
 * above zero. PlayTutorial looks up the gate, puts up hint and arrow and notes whether the way
 * back to the garage was used meanwhile. Conclude turns that into the reports, and IsDone serves
 * as start check, wait condition and guard alike.
 */
#include "Client/Tutorial/Steps/TutorialHardHandlerSpeedCheck.h"

#include "Client/Stunts/Checks/SpeedCheck.h"
#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserSpeedChecks.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
std::string TutorialHardHandlerSpeedCheck::GateCode() const
{
    return std::string(Guide().Client().Content->NewTutorialSettings->TutorialSpeedCheckCode);
}

bool TutorialHardHandlerSpeedCheck::IsDone(int /*progress*/) const
{
    return Guide().Client().User->SpeedChecks().GetCurrentProgress(GateCode()) > 0;
}

Task<> TutorialHardHandlerSpeedCheck::PlayTutorial(bool firstRun, int /*progress*/)
{
    TutorialGuide& guide = Guide();
    const TutorialSystemParams& world = guide.World();
    const std::string code = GateCode();
    // Compares the code of each gate with the one from the settings.
    const auto gate = std::ranges::find(world.SpeedChecks, code, &SpeedCheck::Code);
    if (gate == world.SpeedChecks.end())
    {
        Log::Error(Format("The tutorial's speed check '{0}' has no gate in this world", code));
        co_return;
    }
    if (firstRun)
        guide.BindWindowExitButton<GarageMainWindow>().AddTo(Bindings());
    co_await guide.WaitForPlayerReady();

    DisposableGroup shown;
    // Listens only while the hint is shown, as the subscription belongs to the same group.
    world.Hud->BikeUiProvider()
        .BikeInputUi()
        .BackToGarageButton()
        .Subscribe([this] { _hasUsedTheWayBack = true; })
        .AddTo(shown);
    guide.ShowHintView("tutorial_306_text_7", {"Up", "Nitro"}).AddTo(shown);
    guide.SendTutorial("306_16_speedchekplot");
    guide.EnlargeGPSMark().AddTo(shown);
    world.AddSpeedCheck(code);
    guide.ShowGPSArrow(code, (*gate)->GetTransform().Position()).AddTo(shown);

    const Task<> pass = WaitUntil([this] { return IsDone(0); });
    co_await pass;
}

Task<> TutorialHardHandlerSpeedCheck::Conclude(int /*progress*/)
{
    // PlayTutorial also returns when the world has no such gate, and then there is no pass to
    // report.
    if (!IsDone(0))
        co_return;
    Guide().SendTutorial("306_17_speedchekfail", true);
    Guide().SendTutorial("306_18_speedchekwin");
    // Sent as "1" if the way back was not used during the step, otherwise as "0".
    Guide().SendTutorial("306_19_garageteleportbtn", !_hasUsedTheWayBack);
}
}
