#pragma once

#include "Engine/Base/RecordDesc.h"

namespace Game
{
/// What travels as the payload of every remote call.
struct CallEnvelope
{
    RECORD(CallEnvelope)

    int32_t RpcId = 0;
    /// The parameter record as JSON text.
    std::string Data;
};
}
