/*
 * Builds a world and keeps its systems alive. Init creates all service groups at once, still to be
 * filled, then walks the table of steps and hands each function the same WorldServices, through
 * which later steps find what earlier ones made. The ending signal and the closing of windows are
 * registered before the first step. Quitting the application also sends the ending signal, so its
 * subscribers can act while the systems still stand.
 */
#include "Client/World/WorldEntryPoint.h"

#include "Client/Audio/BackgroundSound.h"
#include "Client/CameraSystem/WorldCamera.h"
#include "Client/Events/Views/EventMassDeliveryMissionUI.h"
#include "Client/Events/Views/EventMasteryMissionUI.h"
#include "Client/Events/Views/EventNotices.h"
#include "Client/Events/Views/EventRaceMissionUI.h"
#include "Client/Events/Views/TournamentEventMissionView.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/Navigation/Navigator.h"
#include "Client/Player/Bike/Effects/Skidmarks.h"
#include "Client/Stunts/Checks/StuntCheckSequenceViews.h"
#include "Client/Stunts/Views/StuntControlView.h"
#include "Client/Stunts/Views/StuntWatcherView.h"
#include "Client/Traffic/CarSpawnSettings.h"
#include "Client/UI/Garage/Stunts/StuntDemoAnimation.h"
#include "Client/UI/Hud/GarageUiProvider.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/EventServices.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/GoalServices.h"
#include "Client/World/Services/InterfaceServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/SessionServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/Services/TrafficServices.h"
#include "Client/World/WorldServices.h"
#include "Client/World/WorldSteps.h"

namespace Game
{
// Ties the fields of the scene record to their names, so a new field of WorldScene needs an entry
// here as well.
DESCRIBE(WorldScene, FIELD(PrewarmedAssetsSettings), FIELD(DistrictsConfig), FIELD(Start), FIELD(Camera),
         FIELD(CarSpawnSettings), FIELD(CarsRoot), FIELD(PedestrianSpawnSettings), FIELD(PedestriansRoot),
         FIELD(Navigator), FIELD(LocalSkidmarks), FIELD(NetworkSkidmarks), FIELD(StuntControls), FIELD(StuntScore),
         FIELD(StuntCheckGroundView), FIELD(StuntCheckAirView), FIELD(StuntCheckResultView), FIELD(Hud),
         FIELD(GarageHud), FIELD(Music), FIELD(Ambience), FIELD(StuntDemo), FIELD(EventNotice),
         FIELD(TournamentDisplay), FIELD(MasteryDisplay), FIELD(MassDeliveryDisplay), FIELD(RaceDisplay));
DESCRIBE_TYPE(WorldEntryPoint, Component, FIELD(_scene));

/// A group may lean on those above it.
struct WorldEntryPoint::Systems
{
    // The values fill WorldServices by position, so they must keep the order in which its members
    // are declared.
    explicit Systems(WorldEntryPoint& world)
        : All{Client(),      world.InputParams(),
              world._scene,  world.Disposables(),
              world._ending, Session,
              City,          Riding,
              Traffic,       Garage,
              Stunts,        Missions,
              Events,        Goals,
              Interface}
    {
    }

    SessionServices Session;
    CityServices City;
    RidingServices Riding;
    TrafficServices Traffic;
    GarageServices Garage;
    StuntServices Stunts;
    MissionServices Missions;
    EventServices Events;
    GoalServices Goals;
    InterfaceServices Interface;
    // Declared last, so it is built after the groups it refers to and destroyed before them. The
    // groups themselves go in reverse order, from Interface up to Session, so a group can count on
    // those above it even in its destructor.
    WorldServices All;
};

// Both are defined here because Systems is incomplete in the header, and unique_ptr needs the
// whole type to delete it.
WorldEntryPoint::WorldEntryPoint() = default;
WorldEntryPoint::~WorldEntryPoint() = default;

void WorldEntryPoint::Init()
{
    // A further Init builds a new set before the old one is destroyed, so a reference taken from
    // Services() doesn't outlast it.
    _systems = std::make_unique<Systems>(*this);
    AtDispose([this] { _ending.Execute(); });
    // Before any system, as windows hold on to the systems.
    AtDispose([] {
        if (Client().WindowManager)
            Client().WindowManager->CloseAllWindowsImmediately();
    });

    LoadScheduler& scheduler = InputParams().LoadingScreen->LoadScheduler();
    for (const WorldStep& step : WorldSteps())
    {
        // std::ref keeps each step on the one shared WorldServices; bind_front would otherwise
        // store a copy.
        const auto action = std::bind_front(step.Function, std::ref(_systems->All));
        // The trigger function itself is called during this walk through the table, so it may use
        // only what is there by then. Its step then runs at each value, until Disposables ends the
        // subscription.
        if (step.Trigger)
            scheduler.Subscribe(step.Label, step.Trigger(_systems->All), action, Disposables());
        else
            scheduler.Run(step.Label, action);
    }
}

const WorldServices& WorldEntryPoint::Services() const
{
    return _systems->All;
}
}
