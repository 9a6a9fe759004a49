#pragma once

#include "Client/Scenes/ClientInitializationSceneParams.h"
#include "Client/Scenes/WorldEntryPointParams.h"
#include "Engine/Tasks/Task.h"

#include <optional>

namespace Engine
{
class Scene;
}

namespace Game
{
enum class LoadingStep;

/// Loads the client's scenes beside the boot scene: the initialisation scene, the garage and one world. It knows their
/// roots only as components that take their record, initialises them, and disposes them before their scenes go.
/// A load fails if the scene cannot be read or has no such root. Unloading what is not loaded does nothing.
class ScenesLoader final : public Object
{
public:
    static constexpr const char* ClientSceneAddress = "ClientInitializationScene";
    static constexpr const char* GarageSceneAddress = "GarageRoomScene";

    explicit ScenesLoader(Ref<LoadingScreen> loadingScreen) : _loadingScreen(loadingScreen) {}

    /// Empty without a world.
    std::string CurrentWorldSceneName() const;
    void SetLoadingStep(LoadingStep step);

    /// Unloads first. The initialisation sequence is started and not waited for.
    Task<> LoadClient(ClientInitializationSceneParams clientParams);
    /// The world, the garage and the client scene, in that order; then the assets that nothing uses any more.
    void UnloadClient();

    /// Unloads the present world. The new one stays inactive until `FinishWorldLoading`, which also tells of a
    /// failure. The task lasts as long as the reading, and need not be waited for.
    Task<> StartWorldLoading(std::string worldSceneAddress);
    /// Waits for the world and for the garage. `worldLoaded` runs once the scene is active.
    Task<> FinishWorldLoading(WorldEntryPointParams worldParams, std::function<void()> worldLoaded = nullptr);
    void UnloadWorld(bool unloadResources);

private:
    Task<> LoadGarage();
    void UnloadClientScene();

    Ref<LoadingScreen> _loadingScreen;
    Ref<Scene> _currentClient;
    Ref<Scene> _garageScene;
    Ref<Scene> _currentWorld;
    Ref<GarageRoom> _garageWindow;
    std::optional<Task<Ref<Scene>>> _beingLoadedWorld;
    /// The last part of `LoadClient`, which ends with the garage.
    Task<> _garageLoading;
};
}
