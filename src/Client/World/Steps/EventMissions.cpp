#include "Client/World/Steps/EventMissions.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Events/Views/EventMassDeliveryMissionUI.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMissionPoint.h"
#include "Client/Missions/Event/Mastery/EventMasteryMissionPoint.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Reactive/Streams.h"

namespace Game::Steps
{
EventWorld EventWorldOf(WorldServices& world)
{
    const ClientServices& client = world.Client;
    return {.User = client.User,
            .Content = client.Content,
            .Player = &*world.Riding.LocalPlayer,
            .Realtime = client.RealtimeClient,
            .Observer = &*world.Missions.Observer,
            .Tutorial = client.Tutorial,
            .Windows = client.WindowManager,
            .Storage = client.LocalDataStorage};
}

void InitMassDeliverySystem(WorldServices& world)
{
    const auto& points = world.City.Graph->EventMassDeliveryMissionStartPoints();
    world.Events.MassDelivery
        .Make(EventMassDeliveryMissionSystem::Params{.World = EventWorldOf(world),
                                                     .StartPoints = {points.begin(), points.end()},
                                                     .CargoSystem = &*world.Missions.Cargo,
                                                     .MarkerPointTracker = &world.Missions.Tracker,
                                                     .Ui = world.Scene.MassDeliveryDisplay})
        .Init()
        .AddTo(world.Disposables);
}

void InitMassDeliveryUi(WorldServices& world)
{
    world.Scene.MassDeliveryDisplay->Init({}).AddTo(world.Disposables);
}

void InitMasterySystem(WorldServices& world)
{
    const auto& points = world.City.Graph->EventMasteryMissionStartPoints();
    world.Events.Mastery
        .Make(EventMasteryMissionSystem::Params{.World = EventWorldOf(world),
                                                .StartPoints = {points.begin(), points.end()},
                                                .StuntsSystem = &*world.Stunts.System,
                                                .StuntsModel = &world.Stunts.Model,
                                                .Ui = world.Scene.MasteryDisplay})
        .Init()
        .AddTo(world.Disposables);
}

void InitEventMissionSystems(WorldServices& world)
{
    EventServices& events = world.Events;
    std::vector<Ref<IMissionsSystem>> systems{&*events.MassDelivery, &*events.Mastery, &*events.RaceCity,
                                              &*events.RaceTrack};
    for (TournamentEventSystem& tournament : events.Tournaments)
        systems.push_back(&tournament);
    events.Front.Make(EventMissionSystems::Params{EventWorldOf(world), systems, world.Scene.EventNotice});
    // Before the windows close, or the one of a reward would make way for the next.
    world.Ending.Subscribe([&events] { events.Front->Dispose(); }).AddTo(world.Disposables);
}

void AskEventRewardsOnRideOut(WorldServices& world)
{
    EventMissionSystems& events = *world.Events.Front;
    world.Riding.LocalPlayer->UserActiveState()
        .Pairwise()
        .First([](const ValuePair<UserActiveState>& state) {
            return state.Previous == UserActiveState::InGarage && state.Current == UserActiveState::InCity;
        })
        .Filter([&events] { return !events.HasActiveEvent(); })
        .Subscribe([&events] { events.AskShowRewards(); })
        .AddTo(world.Disposables);
}

/// The events may become known after the bike has come into the city, or before.
void RestoreMassDelivery(WorldServices& world)
{
    EventMassDeliveryMissionSystem& system = *world.Events.MassDelivery;
    Streams::Merge(world.Riding.LocalPlayer->Bike(), system.ChangedCountMissions())
        .SampleAtEndOfFrame()
        .Subscribe([&system] { system.AskRestoreActiveMission(); })
        .AddTo(world.Disposables);
}
}
