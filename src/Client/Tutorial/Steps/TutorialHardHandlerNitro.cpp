#include "Client/Tutorial/Steps/TutorialHardHandlerNitro.h"

#include "Client/Nitro/NitroRuntimeModel.h"
#include "Client/Stunts/Views/StuntControlView.h"
#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
Task<> TutorialHardHandlerNitro::PlayTutorial(bool firstRun, int /*progress*/)
{
    TutorialGuide& guide = Guide();
    if (firstRun)
        guide.BindWindowExitButton<GarageMainWindow>().AddTo(Bindings());
    co_await guide.WaitForPlayerReady();

    const Ref<NitroRuntimeModel> nitro = guide.World().Nitro;
    DisposableGroup shown;
    guide.ShowHintView("tutorial_306_text_6", {"Nitro"}).AddTo(shown);
    // Anew whenever the player comes out of the garage, where the tank is loaded as it was stored.
    const auto fill = [nitro] { nitro->SetFuelAmount(nitro->Capacity()); };
    Streams::Watch([&guide] { return guide.IsPlayerReady(); }).When(true).Subscribe(fill).AddTo(shown);
    guide.PointAtControl(guide.World().StuntControls->NitroTutorialTarget()).AddTo(shown);

    const Task<> start = WaitUntil([nitro] { return nitro->IsActive().Value(); });
    co_await start;
    guide.SendTutorial("306_15_nitrobtn");
    shown.Clear();
    const Task<> end = WaitUntil([nitro] { return !nitro->IsActive().Value(); });
    co_await end;
}
}
