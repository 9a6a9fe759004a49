#include "Client/World/WorldSteps.h"

#include "Client/World/Steps/Display.h"
#include "Client/World/Steps/Loading.h"
#include "Client/World/Steps/Players.h"
#include "Client/World/Steps/Room.h"

namespace Game
{
namespace
{
using namespace Steps;

// The numbers leave room for the systems that are still to come.
constexpr WorldStep Table[] = {
    {"!!!!! 3.1. Asset Preloader Prewarm Assets.", PrewarmAssets},
    {"!!!!! 3.7. TimeProvider Setup.", SetRoomClock, RoomJoined},
    {"!!!!! 3.14. Local Player Setup.", InitLocalPlayer},
    {"!!!!! 3.21. Network Initialize.", InitNetwork},
    {"!!!!! 3.40. Player Ready.", HideLoadingScreen, PlayerReady},
    {"!!!!! 3.54. Marker System Initialize.", InitMarkerSystem},
};
}

std::span<const WorldStep> WorldSteps()
{
    return Table;
}
}
