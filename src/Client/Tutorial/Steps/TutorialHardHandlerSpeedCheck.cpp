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
Task<> TutorialHardHandlerSpeedCheck::PlayTutorial(bool firstRun, int /*progress*/)
{
    TutorialGuide& guide = Guide();
    const TutorialSystemParams& world = guide.World();
    const std::string code(guide.Client().Content->NewTutorialSettings->TutorialSpeedCheckCode);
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
    const auto hasUsedTheWayBack = std::make_shared<bool>();
    world.Hud->BikeUiProvider()
        .BikeInputUi()
        .BackToGarageButton()
        .Subscribe([hasUsedTheWayBack] { *hasUsedTheWayBack = true; })
        .AddTo(shown);
    guide.ShowHintView("tutorial_306_text_7", {"Up", "Nitro"}).AddTo(shown);
    guide.SendTutorial("306_16_speedchekplot");
    guide.EnlargeGPSMark().AddTo(shown);
    world.AddSpeedCheck(code);
    guide.ShowGPSArrow(code, (*gate)->GetTransform().Position()).AddTo(shown);

    const Task<> pass =
        WaitUntil([user = guide.Client().User, code] { return user->SpeedChecks().GetCurrentProgress(code) > 0; });
    co_await pass;
    guide.SendTutorial("306_17_speedchekfail", true);
    guide.SendTutorial("306_18_speedchekwin");
    guide.SendTutorial("306_19_garageteleportbtn", !*hasUsedTheWayBack);
}
}
