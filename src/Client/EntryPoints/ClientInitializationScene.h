#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Scenes/ClientInitializationSceneParams.h"
#include "Client/Scenes/WorldEntryPointParams.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
class AppMetricaAnalytics;
class BuildInfoSettings;
class EnvironmentData;
class ServerTimeSystem;
class WindowPool;
struct RoomInfo;
enum class ClientErrorType : int32_t;

/// The root of its scene. It takes the client from nothing to a loaded world, and owns the services it makes on the
/// way: sign-in, game data, the player's state, the room.
class ClientInitializationScene final : public ClientInitializableComponent<ClientInitializationSceneParams>
{
    GAME_COMPONENT(ClientInitializationScene, ClientInitializationSceneParams)

    ClientInitializationScene();
    ~ClientInitializationScene() override;

    void Dispose() override;

private:
    struct Player;
    struct Services;

    void Init() override;
    void OnApplicationQuitting() override;

    Task<> InitOrOfferRestart();
    Task<> InitAsync();
    void Run(const char* label, void (Self::*step)());
    Task<> Run(const char* label, Task<> (Self::*step)());
    /// Runs a step that the game cannot go on without. The status window says so if it keeps failing.
    Task<> RunUntilDone(const char* label, Task<> (Self::*step)(), ClientErrorType whileFailing);

    // The steps, in their order.
    Task<> LoadBuildInfo();
    void InitAnalytics();
    Task<> Authorize();
    Task<> LoadContent();
    Task<> ConnectNakama();
    Task<> LoadUser();
    Task<> InitAdvertSystem();
    Task<> InitLocalServices();
    Task<> SyncServerTime();
    void InitBank();
    void PublishServices();
    Task<> StartWorldLoading();
    void InitLocalization();
    Task<> GetRealtimeRegionConfig();
    void GetEventCycleData();
    void ReportRealtimeReady();
    Task<> LoadWorldScenes();
    Task<> ConnectToGame();
    Task<> ConnectToLocalGameServer();

    Task<> JoinRoom(std::string roomId);
    Task<> RefuseWorldOf(RoomInfo room);
    Task<std::vector<std::string>> GetAuthUrls();
    Disposable SendTechnicalOn(const Observable<>& milestone, const char* stepName);
    void ReportStatusWindow();
    void ReportLinkErrors();
    /// Tells of a failure that nothing else would mend or tell the player of.
    Task<> OfferRestart(ClientErrorType type);
    WorldEntryPointParams WorldParams() const;
    LoadingScreen& Screen() const { return *InputParams().LoadingScreen; }
    AuthStatusWindow& StatusWindow() const { return *InputParams().AuthStatusWindow; }

    Ref<BuildInfoSettings> _buildInfoSettings;
    Ref<EnvironmentData> _environmentData;
    Ref<TemplatePool> _templatePool;
    Ref<WindowPool> _windowPool;
    Ref<LocalizationSystem> _localizationSystem;
    Ref<AudioSystem> _audioSystem;
    Ref<RealtimeClient> _realtimeClient;
    Ref<AppMetricaAnalytics> _appMetricaAnalytics;
    Ref<ServerTimeSystem> _serverTimeSystem;

    std::unique_ptr<Services> _services;
    DisposableSlot _sequence;
};
}
