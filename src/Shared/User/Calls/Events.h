#pragma once

// Timed events.

#include "Shared/User/Calls/RemoteCall.h"

namespace Game
{
namespace Calls
{
inline constexpr RemoteCall<EmptyRpcParameters> GetEventCycleData{"get_event_cycle_data", Patience::Long};
}
}
