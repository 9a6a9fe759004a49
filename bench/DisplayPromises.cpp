#include "Promise.h"

#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/Loading/TermsOfUseWindow.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Windows/CityLoadingWindow.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Scene/Scene.h"
#include "LocalRealm/Realm.h"
#include "WebContent/WebContentStorage.h"
#include "Workshop/Script/GarageVerbs.h"

#include <filesystem>
#include <unistd.h>
#include <unordered_set>

namespace
{
using namespace Game;

constexpr float FrameSeconds = 1.0f / 60;
constexpr int RideFrames = 1200;

/// The whole game, with a player who is alone and rides in circles.
class Ride
{
public:
    Ride()
    {
        Paths::SetUserData(_folder);
        TermsOfUseWindow::SetAccepted(true);
        BuildInfoSettings::LoadInstance()->StartLocalRealm = [this] { return _realm.AuthUrl(); };
        Scene::LoadNow("Boot").Activate();
        const LoadingScreen& loading = *Scene::FindAnywhere<LoadingScreen>(Inactive::Include);
        while (loading.CurrentStep() != LoadingStep::Loaded)
            Loop::RunFrame(0);
        SkipGarage();
        while (Scene::FindAnywhere<CityLoadingWindow>())
            Loop::RunFrame(FrameSeconds);
        Display = &Scene::FindAnywhere<WorldUiProvider>(Inactive::Include)->GetSceneObject();
        Input::Send::Press("Up");
        Input::Send::Press("Left");
        for (int frame = 0; frame < RideFrames / 10; ++frame)
            TimeOneFrame();
    }

    ~Ride()
    {
        Loop::Reset();
        Files::Remove(_folder);
    }

    /// Processor seconds, up to the triangles of the interface.
    static double TimeOneFrame()
    {
        const double start = Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID);
        Loop::RunFrame(FrameSeconds);
        benchmark::DoNotOptimize(OverlaySource::CollectAll());
        return Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID) - start;
    }

    Ref<SceneObject> Display;

private:
    const std::string _folder = std::filesystem::temp_directory_path() / Format("display-promises-{0}", getpid());
    LocalRealm::Realm _realm{{.ContentFolder = WebContentConsts::EmbeddedContentFolderPath()}};
};

/// It is shown and hidden in turns, so that both halves meet the same ride. The keys work either way.
double MillisecondsAddedToAFrame()
{
    constexpr int FramesInATurn = 30;
    const Ride ride;
    double added = 0;
    for (int frame = 0; frame < RideFrames; ++frame)
    {
        const bool isShown = frame / FramesInATurn % 2 == 0;
        ride.Display->SetActive(isShown);
        added += Ride::TimeOneFrame() * (isShown ? 1 : -1);
    }
    return added / (RideFrames / 2) * 1000;
}

double ObjectsMadeWhileRiding()
{
    const Ride ride;
    std::unordered_set<Ref<Transform>> seen;
    const auto countNew = [&] {
        const auto present = Scene::FindAllAnywhere<UiRect>(Inactive::Include);
        return std::ranges::count_if(present,
                                     [&](const auto& rect) { return seen.insert(&rect->GetTransform()).second; });
    };
    // Once before, in which the pools get what a coin on the way needs.
    for (int frame = 0; frame < RideFrames; ++frame)
        Ride::TimeOneFrame();
    countNew();
    double made = 0;
    for (int frame = 0; frame < RideFrames; ++frame)
    {
        Ride::TimeOneFrame();
        made += static_cast<double>(countNew());
    }
    return made;
}

const auto added =
    Bench::Promise::Amount("Display: added to a frame while riding", MillisecondsAddedToAFrame, 0.3, "ms");
const auto made = Bench::Promise::Amount("Display: objects made while riding", ObjectsMadeWhileRiding, 0, "");
}
