#pragma once

// A remote call on the player's state is a name with the record of its parameters. The client sends through these
// constants and the local realm hangs its rules on them, so the two cannot disagree. Fields are spelled like their JSON
// members.

#include "Engine/Base/RecordDesc.h"
#include "Shared/Link/CallEnvelope.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game
{
template <class Parameters>
struct RemoteCall
{
    std::string_view Name;
};

struct EmptyRpcParameters
{
    RECORD(EmptyRpcParameters)
};

struct MissionIdRpcParameters
{
    RECORD(MissionIdRpcParameters)
    std::string missionId;
};
}
