#pragma once

#include "RealtimeNetwork/Protocol/NetworkBinaryReader.h"

#include <functional>
#include <map>

namespace Game
{
/// Hands each received message to the handler of its type.
class ResponseMapper
{
public:
    using Handler = std::function<void(NetworkBinaryReader&)>;

    void Map(Realtime::MessageType type, Handler handler) { _handlers[type] = std::move(handler); }

    /// Drops what is no message, has no handler, or makes its handler throw `Realtime::MessageError`. JSON that cannot
    /// be read is logged too, but only once a minute: anyone in the room can send it, and it does not tell who did.
    void Receive(std::string_view bytes);
    int64_t DroppedCount() const { return _droppedCount; }

private:
    std::map<Realtime::MessageType, Handler> _handlers;
    int64_t _droppedCount = 0;
    /// Real seconds.
    double _nextReportTime = 0;
};
}
