#include "Client/World/Steps/Display.h"

#include "Client/Markers/BikeMarkerHandlers.h"
#include "Client/World/WorldServices.h"
#include "Shared/User/User.h"

namespace Game::Steps
{
void InitMarkerSystem(WorldServices& world)
{
    const Ref<MarkerSystem> markers = world.Client.MarkerSystem;
    const User& user = *world.Client.User;
    markers->InjectMarkerHandler(
        {std::make_shared<BikesMarkerHandler>(user), std::make_shared<BikesSlotsMarkerHandler>(user)});
    markers->Parse();
    Disposable::FromAction([markers] {
        if (markers)
            markers->Dump();
    }).AddTo(world.Disposables);
}
}
