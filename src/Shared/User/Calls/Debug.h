#pragma once

// What only the debug tools ask for. A server that allows no cheats refuses it.

#include "Shared/User/Calls/RemoteCall.h"

namespace Game::Calls
{
/// The reply's custom data names the room by its "roomId".
inline constexpr RemoteCall<EmptyRpcParameters> GetTrackRoom{"get_track_room"};
}
