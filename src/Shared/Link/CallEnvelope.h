#pragma once

#include "Engine/Base/RecordDesc.h"

namespace Game
{
/// A client sends no more unanswered calls again than this, and the server knows that many again by their envelopes.
inline constexpr int MostOverdueCalls = 32;

/// In bytes. A server closes the socket at a longer message from a client.
inline constexpr size_t MaxSocketMessageSize = 4096;

/// Stands in the protocol's error for a call that was not applied because the server could not store it.
inline constexpr std::string_view CannotSaveError = "The server cannot save";

/// What travels as the payload of every remote call.
struct CallEnvelope
{
    RECORD(CallEnvelope)

    int32_t RpcId = 0;
    /// The parameter record as JSON text.
    std::string Data;
};
}
