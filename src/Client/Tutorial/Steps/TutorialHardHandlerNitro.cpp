#include "Client/Tutorial/Steps/TutorialHardHandlerNitro.h"

#include "Client/Nitro/NitroRuntimeModel.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Stunts/Views/StuntControlView.h"
#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Layers.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
namespace
{
/// Metres to a wall that the bike faces. Further on, the trees and lamps of any bend would count as one.
constexpr float FreeRoad = 12;
/// Metres above the bike's origin, over kerbs and gentle slopes.
constexpr float EyeHeight = 1;
}

bool TutorialHardHandlerNitro::IsDone(int /*progress*/) const
{
    const NitroRuntimeModel& nitro = *Guide().World().Nitro;
    return nitro.CurrentFuel().Value() < nitro.Capacity();
}

Task<> TutorialHardHandlerNitro::PlayTutorial(bool firstRun, int /*progress*/)
{
    TutorialGuide& guide = Guide();
    if (firstRun)
        guide.BindWindowExitButton<GarageMainWindow>().AddTo(Bindings());
    co_await guide.WaitForPlayerReady();
    co_await WaitForFreeRoad();

    const Ref<NitroRuntimeModel> nitro = guide.World().Nitro;
    DisposableGroup shown;
    guide.ShowHintView("tutorial_306_text_6", {"Nitro"}).AddTo(shown);
    // Anew whenever the player comes out of the garage, where the tank is loaded as it was stored.
    const auto fill = [nitro] { nitro->SetFuelAmount(nitro->Capacity()); };
    Streams::Watch([&guide] { return guide.IsPlayerReady(); }).When(true).Subscribe(fill).AddTo(shown);
    guide.PointAtControl(guide.World().StuntControls->NitroTutorialTarget()).AddTo(shown);

    const Task<> start = WaitUntil([nitro] { return nitro->IsActive().Value(); });
    co_await start;
}

Task<> TutorialHardHandlerNitro::Conclude(int /*progress*/)
{
    Guide().SendTutorial("306_15_nitrobtn");
    const Ref<NitroRuntimeModel> nitro = Guide().World().Nitro;
    const Task<> end = WaitUntil([nitro] { return !nitro->IsActive().Value(); });
    co_await end;
    co_await Guide().ShowHintWindowAutoClose("tutorial_306_text_6_fill");
}

bool TutorialHardHandlerNitro::IsRoadFree() const
{
    static const LayerMask houses = LayerMask::FromStored({"Building"});
    const Ref<PlayerBike> bike = Guide().World().Player->Bike().Value();
    if (!bike)
        return false;
    const Transform& place = bike->GetTransform();
    return !Physics::CastRay({place.Position() + Vector3::Up * EyeHeight, place.Forward()}, FreeRoad,
                             {.Layers = houses});
}

Task<> TutorialHardHandlerNitro::WaitForFreeRoad()
{
    if (IsRoadFree())
        co_return;
    DisposableSlot hint;
    hint = Guide().ShowHintView("tutorial_306_text_5");
    const Task<> turning = WaitUntil([this] { return IsRoadFree(); });
    co_await turning;
}
}
