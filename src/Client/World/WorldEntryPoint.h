#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Scenes/WorldEntryPointParams.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game
{
class BackgroundSound;
class CarSpawnSettings;
class DistrictsConfig;
class EventMassDeliveryMissionUI;
class EventMasteryMissionUI;
class EventRaceMissionUI;
class EventStartAttentionInHUDView;
class GarageUiProvider;
class Navigator;
class PedestrianSpawnSettings;
class PrewarmedAssetsSettings;
class Skidmarks;
class StuntCheckSequenceAirView;
class StuntCheckSequenceGroundView;
class StuntCheckSequenceResultView;
class StuntControlView;
class StuntDemoAnimation;
class StuntWatcherView;
class TournamentEventMissionView;
class WorldCamera;
class WorldUiProvider;
struct WorldServices;

/// What the world's scene file gives to the steps: settings, and the systems that stand in the scene.
struct WorldScene
{
    RECORD(WorldScene)

    Ref<Game::PrewarmedAssetsSettings> PrewarmedAssetsSettings;
    /// None in a world without districts.
    Ref<Game::DistrictsConfig> DistrictsConfig;
    Ref<Transform> Start;
    Ref<WorldCamera> Camera;
    Ref<Game::CarSpawnSettings> CarSpawnSettings;
    Ref<SceneObject> CarsRoot;
    Ref<Game::PedestrianSpawnSettings> PedestrianSpawnSettings;
    Ref<SceneObject> PedestriansRoot;
    Ref<Game::Navigator> Navigator;
    Ref<StuntDemoAnimation> StuntDemo;
    Ref<Skidmarks> LocalSkidmarks;
    Ref<Skidmarks> NetworkSkidmarks;
    Ref<StuntControlView> StuntControls;
    Ref<StuntWatcherView> StuntScore;
    Ref<StuntCheckSequenceGroundView> StuntCheckGroundView;
    Ref<StuntCheckSequenceAirView> StuntCheckAirView;
    Ref<StuntCheckSequenceResultView> StuntCheckResultView;
    Ref<EventStartAttentionInHUDView> EventNotice;
    Ref<TournamentEventMissionView> TournamentDisplay;
    Ref<EventMasteryMissionUI> MasteryDisplay;
    Ref<EventMassDeliveryMissionUI> MassDeliveryDisplay;
    Ref<EventRaceMissionUI> RaceDisplay;

    Ref<WorldUiProvider> Hud;
    Ref<GarageUiProvider> GarageHud;
    Ref<BackgroundSound> Music;
    Ref<BackgroundSound> Ambience;
};

/// The root of a world. It builds the world's systems by the table of WorldSteps.cpp, and owns them.
class WorldEntryPoint final : public ClientInitializableComponent<WorldEntryPointParams>
{
    GAME_COMPONENT(WorldEntryPoint, WorldEntryPointParams)

    WorldEntryPoint();
    ~WorldEntryPoint() override;

    /// Exist from the first `Init` on.
    const WorldServices& Services() const;

private:
    struct Systems;

    void Init() override;
    void OnApplicationQuitting() override { _ending.Execute(); }

    WorldScene _scene;
    ReactiveCommand<> _ending;
    std::unique_ptr<Systems> _systems;
};
}
