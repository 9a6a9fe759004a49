#include "Client/World/WorldEntryPoint.h"

#include "Client/Loading/LoadingScreen.h"
#include "Client/Player/FreeRide.h"
#include "Client/Room/OwnRiderSender.h"
#include "Client/Room/RemoteRiders.h"
#include "Client/Room/RoomChat.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Client/World/WorldSteps.h"

namespace Game
{
DESCRIBE(WorldScene, FIELD(PrewarmedAssetsSettings), FIELD(Start), FIELD(Ride), FIELD(Sender), FIELD(Others), FIELD(Chat));
DESCRIBE_TYPE(WorldEntryPoint, Component, FIELD(_scene));

WorldEntryPoint::WorldEntryPoint() = default;
WorldEntryPoint::~WorldEntryPoint() = default;

void WorldEntryPoint::Init()
{
    _services.reset(new WorldServices{Client(), InputParams(), _scene, Disposables()});
    LoadScheduler& scheduler = InputParams().LoadingScreen->LoadScheduler();
    for (const WorldStep& step : WorldSteps())
    {
        const auto action = std::bind_front(step.Function, std::ref(*_services));
        if (step.Trigger)
            scheduler.Subscribe(step.Label, step.Trigger(*_services), action, Disposables());
        else
            scheduler.Run(step.Label, action);
    }
}

void WorldEntryPoint::Dispose()
{
    if (Client().WindowManager)
        Client().WindowManager->CloseAllWindowsImmediately();
    ClientInitializableComponent::Dispose();
}
}
