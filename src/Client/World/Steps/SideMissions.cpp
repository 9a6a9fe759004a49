#include "Client/World/Steps/SideMissions.h"

#include "Client/Audio/AudioLayer.h"
#include "Client/Audio/AudioSlot.h"
#include "Client/City/ZeltGraph.h"
#include "Client/FastTrackMissions/FastTrackPoints.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Catalogue.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/User.h"

namespace Game::Steps
{
namespace
{
void ChimeAt(const Observable<>& checkpoints, WorldServices& world)
{
    const auto chime = [] {
        if (const Ref<AudioLayer> layer = FindAudioLayer(AudioTypes::UISound))
            layer->Play(Catalogue::Get<AudioClip>("sounds/ui/Reward"), {});
    };
    checkpoints.Subscribe(chime).AddTo(world.Disposables);
}
}

void InitFastTracks(WorldServices& world)
{
    const ClientServices& client = world.Client;
    MissionServices& missions = world.Missions;
    FastTrackMissionsSystem& system = missions.FastTracks;
    const auto& roots = world.City.Graph->FastTrackMissionStartPoints();
    system
        .Init({.Roots = roots,
               .User = client.User,
               .Content = client.Content,
               .ServerTimeSystem = world.Params.ServerTimeSystem,
               .ActiveMissionObserver = &missions.Observer.value(),
               .Points = &missions.Points.value(),
               .Tracker = &missions.Tracker})
        .AddTo(world.Disposables);
    missions.FastTrackOffers.Init({&client, &system, roots, &*missions.Observer}).AddTo(world.Disposables);
    missions.FastTrackRewards.Init({&client, &system, &world.Scene.Hud->MoneyViews()}).AddTo(world.Disposables);
    client.Tutorial->UnblockOnStep(TutorialIndex::BikeCollect)
        .Subscribe([&system] { system.OpenStartPoints(); })
        .AddTo(world.Disposables);

    const auto reached = [](const Ref<IFastTrackRun>& run) {
        return run ? run->PointsReachedCount().SkipCurrent().AsUnit() : Streams::Never();
    };
    ChimeAt(system.RunningMission().SwitchToLatest(reached), world);
}
}
