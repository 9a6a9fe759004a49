// The steps that take the player out of the garage.

#include "Workshop/Script/GarageVerbs.h"

#include "Client/GarageRoom/GarageRoom.h"
#include "Client/World/WorldServices.h"
#include "Engine/Scene/Scene.h"
#include "Workshop/Script/ObjectName.h"
#include "Workshop/Script/ScriptPlayer.h"

namespace Game
{
namespace
{
// A step in the script's own language, so that the C++ code waits just as a written script would.
constexpr const char* UntilLoaded = "wait no LoadingScreen within 60";

void AwaitGone(const ScriptPlayer& player, const char* window)
{
    // `wait no` would take a window that is still opening for gone.
    const ObjectName name(window);
    // An empty text ends the wait; any other says what is still missing, should the time run out.
    player.Await(ScriptPlayer::UsualTimeLimit,
                 [&] { return name.FindAll().empty() ? "" : name.ToText() + " is still there"; });
}

const Verb skip("skip", [](StepText& text) -> Verb::Action {
    if (!text.TakeIf("garage"))
        throw std::invalid_argument("expected \"skip garage\"");
    return [](ScriptPlayer& player) {
        // The loading must be over first, since SkipGarage looks for the world's entry point in
        // the scene.
        player.Play(Script(UntilLoaded));
        SkipGarage();
        AwaitGone(player, "CityLoadingWindow");
    };
});
}

void RideOutOfGarage(ScriptPlayer& player)
{
    player.Play(Script(UntilLoaded));
    player.Play(Script("click GarageMainWindow/Ride"));
    AwaitGone(player, "GarageMainWindow");
    // This window does not always come. It is looked for only after the main window has gone, when
    // the ride's click has taken effect.
    if (!ObjectName("MapExitFromGarageWindow").FindAll().empty())
    {
        player.Play(Script("click MapExitFromGarageWindow/Ride"));
        AwaitGone(player, "MapExitFromGarageWindow");
    }
    AwaitGone(player, "CityLoadingWindow");
}

void SkipGarage()
{
    const WorldServices& world = Ref(Scene::FindAnywhere<WorldEntryPoint>())->Services();
    // The player appears at the start's position, facing the way it faces.
    world.Params.GarageRoom->CloseGarage({world.Scene.Start->Position(), world.Scene.Start->Forward()});
}
}
