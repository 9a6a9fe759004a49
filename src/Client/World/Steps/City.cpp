#include "Client/World/Steps/City.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Environment/EnvironmentView.h"
#include "Client/Player/Bike/Effects/Skidmarks.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/SessionServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Terrain/Terrain.h"

namespace Game::Steps
{
namespace
{
/// Cells of the city's map around the camera in which fixed billboards are turned.
constexpr int BillboardBorder = 3;

Observable<Ref<Transform>> Rider(WorldServices& world)
{
    return world.Riding.LocalPlayer->Character().Map(
        [](Ref<PlayerCharacter> rider) { return Ref(rider ? &rider->GetTransform() : nullptr); });
}

/// The faster the bike, the further ahead of it.
Vector3 PointAheadOfRider(WorldServices& world, const SectorLoadSettings& settings)
{
    const IPlayer& player = *world.Riding.LocalPlayer;
    const Ref<PlayerBike> bike = player.Bike().Value();
    if (!bike)
        return player.WorldPosition();
    const float ahead = settings.SpeedPreloadCurve.Evaluate(bike->Physics().SpeedKilometersPerHour());
    return player.WorldPosition() + bike->GetTransform().Forward() * ahead;
}

void InitPreloading(WorldServices& world)
{
    CityServices& city = world.City;
    city.Graph->SpacialMap().AddLightsToSector(Scene::FindAllAnywhere<TrafficLight>());
    const auto settings = Catalogue::Get<SectorLoadSettings>("settings/SectorLoadSettings");
    city.Sectors.Init({city.Graphics.CurrentGraphicSetting().Value()->GraphicType, &city.Meshes, settings})
        .AddTo(world.Disposables);
    city.Sectors.SwitchTarget([start = world.Scene.Start->Position()] { return start; });
    const auto followRider = [&world, settings] {
        world.City.Sectors.SwitchTarget([&world, settings] { return PointAheadOfRider(world, *settings); });
    };
    const IPlayer& player = *world.Riding.LocalPlayer;
    Streams::Merge(player.WaitUntilBikeAndCharacterReady(), player.Respawned())
        .Subscribe(followRider)
        .AddTo(world.Disposables);
}
}

void FindCity(WorldServices& world)
{
    world.City.Graph = Scene::FindAnywhere<ZeltGraph>();
}

void FindEnvironment(WorldServices& world)
{
    if (!world.City.Graph)
        throw std::runtime_error("Can't find ZeltGraph in scene");
    world.City.Environment = Scene::FindAnywhere<EnvironmentView>();
}

void SetUpTrafficState(WorldServices& world)
{
    world.City.TrafficState.Make(world.Riding.TimeProvider, world.City.Graph->TrafficCity());
}

void InitTrafficLights(WorldServices& world)
{
    world.City.TrafficLights.Init({&*world.City.TrafficState, &*world.City.Graph, Rider(world)})
        .AddTo(world.Disposables);
}

void FixTerrainPosition(WorldServices& world)
{
    constexpr float Gap = 0.05f;
    for (SceneObject* root : world.Scene.Start->GetSceneObject().GetScene()->Roots())
        if (root->Find<Terrain>())
            root->GetTransform().SetPosition(root->GetTransform().Position() - Vector3::Up * Gap);
}

void InitDistricts(WorldServices& world)
{
    const auto follow = [&world](Ref<Transform> rider) {
        const auto position = [&world] { return world.Riding.LocalPlayer->WorldPosition(); };
        if (rider)
            world.City.Districts.Init({position, world.Scene.DistrictsConfig});
    };
    world.City.Districts.AddTo(world.Disposables);
    world.Session.AnalyticsWorld.DistrictCode = [&world] {
        return world.City.Districts.CurrentDistrictCode().Value().value_or("");
    };
    if (world.Scene.DistrictsConfig)
        Rider(world).Subscribe(follow).AddTo(world.Disposables);
}

void InitGraphics(WorldServices& world)
{
    world.City.Graphics
        .Init({.GaragesSystem = &world.Garage.GaragesSystem,
               .LocalDataStorage = world.Client.LocalDataStorage,
               .Presets = Catalogue::Get<GraphicSettings>("settings/GraphicSettings")})
        .AddTo(world.Disposables);
    const auto limitSkidmarks = [&world](const GraphicSettingsAssociator* preset) {
        if (!preset)
            return;
        world.Scene.LocalSkidmarks->SetMaxValue(preset->MaxLocalSkidmarks);
        world.Scene.NetworkSkidmarks->SetMaxValue(preset->MaxNetworkSkidmarks);
    };
    world.City.Graphics.CurrentGraphicSetting().Subscribe(limitSkidmarks).AddTo(world.Disposables);
}

void InitBillboards(WorldServices& world)
{
    const auto camera = [] { return Ref(Camera::Main() ? &Camera::Main()->GetTransform() : nullptr); };
    const auto cells = Catalogue::Get<SpacialMapSettings>(SpacialMapSettings::DefaultAddress);
    world.City.Billboards
        .Init({.UserActiveState = world.Riding.LocalPlayer->UserActiveState(),
               .CameraAnchor = Streams::Watch(camera),
               .Grid = {.SpacialMapSettings = cells, .Border = BillboardBorder}})
        .AddTo(world.Disposables);
}

void InitEnvironment(WorldServices& world)
{
    const Ref<EnvironmentView> environment = world.City.Environment;
    if (!environment)
        throw std::runtime_error("Can't find Environment in scene");
    environment->Init({}).AddTo(world.Disposables);

    const auto hasPreset = [&world] {
        return world.City.Graphics.CurrentGraphicSetting().First([](auto* preset) { return preset != nullptr; });
    };
    (environment->IsLoaded() ? Streams::Return() : environment->Loaded().First())
        .ContinueWith(hasPreset)
        .Subscribe([&world] { InitPreloading(world); })
        .AddTo(world.Disposables);
}
}
