#include "Client/World/WorldSteps.h"

#include "Analytics/IAnalytics.h"
#include "Client/Loading/LoadingScreen.h"

namespace Game
{
namespace
{
void PrewarmAssets(WorldServices& world)
{
    world.Preloader.PreloadAssets(world.Client.TemplatePool, world.Scene.PrewarmedAssetsSettings)
        .AddTo(world.Disposables);
}

void HideLoadingScreen(WorldServices& world)
{
    world.Client.Analytics->SendTechnical("step_name_11_tech_apploading_finish");
    world.Params.LoadingScreen->SetCurrentStep(LoadingStep::Loaded);
}

constexpr WorldStep Steps[] = {
    {"!!!!! 3.1. Asset Preloader Prewarm Assets.", PrewarmAssets},
    {"!!!!! 3.40. Garage System Initialize.", HideLoadingScreen},
};
}

std::span<const WorldStep> WorldSteps()
{
    return Steps;
}
}
