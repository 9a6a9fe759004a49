/*
 * Prepares the stage for stunt demos and opens the shop window that uses it.
 */
#include "Client/World/Steps/StuntShop.h"

#include "Client/UI/Garage/Stunts/GarageStuntWindow.h"
#include "Client/UI/Garage/Stunts/StuntDemoAnimation.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"

namespace Game::Steps
{
void InitStuntDemo(WorldServices& world)
{
    const auto hideHud = [hud = world.Scene.Hud] {
        // A HUD that is already hidden gets an empty Disposable, so the end of the demo doesn't
        // bring it up. Otherwise disposing the result shows the HUD again, provided it still
        // exists.
        if (!hud->BikeUiProvider().GetSceneObject().IsActiveInScene())
            return Disposable();
        hud->HideHUDWindow();
        return Disposable::FromAction([hud] {
            if (hud)
                hud->ShowHUDWindow();
        });
    };
    world.Scene.StuntDemo->Init({&*world.Riding.LocalPlayer, &*world.Riding.Factories, hideHud})
        .AddTo(world.Disposables);
}

WindowLease<> OpenStuntShop(const WorldServices& world, std::shared_ptr<UserStuntChecks::StuntCheck> check)
{
    return world.Client.WindowManager->Show<GarageStuntWindow>({std::move(check), world.Scene.StuntDemo});
}
}
