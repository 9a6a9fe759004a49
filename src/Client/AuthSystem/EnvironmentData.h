#pragma once

#include "Engine/Scene/Asset.h"
#include "MetaNetwork/MetaLinkSettings.h"
#include "RealtimeNetwork/Protocol/RoomRequests.h"

namespace Game
{
struct LocalGameServerPorts
{
    RECORD(LocalGameServerPorts)

    int RealtimePort = Realtime::LocalRealtimePort;
    int WWWPort = Realtime::LocalWWWPort;
};

/// How a build deals with its servers. The shipped one is "settings/EnvironmentData".
class EnvironmentData : public Engine::Asset
{
    OBJECT_TYPE(EnvironmentData)

    MetaLinkSettings MetaLink;
    /// For work on a room server: the game joins the one on this machine, whatever the regions are.
    std::optional<LocalGameServerPorts> LocalGameServer;
    /// For work on what offers adverts: each is paid after a second, and none is shown.
    bool SkipsAdverts = false;
};
}
