/*
 * Boots the whole game inside the benchmark process against a local realm and steps it by hand, so
 * that single frames can be measured. The constructor gives the process its own data folder,
 * boots, leaves the garage and returns once the world's services can be had. `RunUntil` does the
 * waiting between these stages, and `RunFrame` is the step to measure. The destructor resets the
 * loop before it deletes the folder.
 */
#include "WholeGame.h"

#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/UI/Windows/CityLoadingWindow.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Scene/Scene.h"
#include "LocalRealm/Rules/PreparedPlayer.h"
#include "Promise.h"
#include "WebContent/WebContentStorage.h"
#include "Workshop/Script/GarageVerbs.h"

#include <filesystem>
#include <thread>
#include <unistd.h>

using namespace Game;

namespace Bench
{
WholeGame::WholeGame(int riders, const std::optional<std::string>& world, const Surroundings& surroundings)
    : _folder(std::filesystem::temp_directory_path() / ("measured-game-" + std::to_string(getpid()))),
      _realm({.ContentFolder = WebContentConsts::EmbeddedContentFolderPath(),
              .HasEvents = surroundings.HasEvents,
              // Past the tutorial, which keeps most of the game shut.
              .PrepareNewPlayer = [](auto& player) { LocalRealm::PreparedPlayer().ApplyTo(player); },
              .Rooms = {.World = world.value_or(BuildInfoSettings::LoadInstance()->World),
                        .Riders = riders,
                        .SilenceSeconds = surroundings.SilenceSeconds}})
{
    _quietLog = LogSink::Redirect([](LogLevel level, std::string_view line) {
        if (level != LogLevel::Info)
            std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
    });
    // Folder, world and realm are set before the boot scene is activated, so whatever the start
    // reads already finds them.
    Paths::SetUserData(_folder);
    BuildInfoSettings& settings = *BuildInfoSettings::LoadInstance();
    settings.World = world.value_or(settings.World);
    settings.StartLocalRealm = [this] { return _realm.AuthUrl(); };
    Scene::LoadNow("Boot").Activate();
    RunUntil(
        [] { return Scene::FindAnywhere<LoadingScreen>(Inactive::Include)->CurrentStep() == LoadingStep::Loaded; });
    SkipGarage();
    // The loading screen's last step is not the end: the city's window stays longer, and the
    // services are fetched once it has gone.
    RunUntil([] { return !Scene::FindAnywhere<CityLoadingWindow>(); });
    _world = &Scene::FindAnywhere<WorldEntryPoint>()->Services();
}

WholeGame::~WholeGame()
{
    Loop::Reset();
    std::filesystem::remove_all(_folder);
}

void WholeGame::RunFrame()
{
    // Last of all, but before a simulation lets the servers work and waits for the workers: the game does neither.
    DisposableSlot drawing;
    // The slot is local, so the subscription ends with this call and the frames of `RunUntil`
    // build no draw list.
    drawing = Loop::Subscribe(Phase::Destruction, [this] {
        _drawList.Build(*Camera::Main(), PictureQuality());
        benchmark::DoNotOptimize(OverlaySource::CollectAll());
    });
    Loop::RunFrame(FrameSeconds);
}

void WholeGame::RunUntil(const std::function<bool()>& isSo)
{
    // At frame 0 the condition is not asked, so at least one frame runs.
    for (int frame = 0; frame == 0 || !isSo(); ++frame)
    {
        // The limit counts frames, not clock time: 60 / (1/60) is about 3600.
        if (frame > 60 / FrameSeconds)
            throw std::runtime_error("Expected the game to get on within a minute");
        Loop::RunFrame(FrameSeconds);
        // Without a simulated clock, real time has to pass between frames as well.
        if (!SimulatedClock::Current())
            std::this_thread::sleep_for(std::chrono::duration<float>(FrameSeconds));
    }
}
}
