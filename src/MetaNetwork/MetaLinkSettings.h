#pragma once

#include "Engine/Base/RecordDesc.h"

namespace Game
{
struct MetaLinkSettings
{
    RECORD(MetaLinkSettings)

    /// Seconds between two keep-alive pings of the socket.
    int SocketPingDelaySec = 2;
    /// How long a call waits for its reply, in real time.
    int SocketRetriesCooldownMs = 1000;
    /// How often a call leaves if the socket is lost under it.
    int SocketRetriesCount = 3;
};
}
