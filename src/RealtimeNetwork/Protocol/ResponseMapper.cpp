#include "RealtimeNetwork/Protocol/ResponseMapper.h"

namespace Game
{
void ResponseMapper::Receive(std::string_view bytes)
{
    try
    {
        NetworkBinaryReader reader(bytes);
        if (const auto handler = _handlers.find(reader.GetMessageType()); handler != _handlers.end())
            handler->second(reader);
        else
            ++_droppedCount;
    }
    catch (const Realtime::MessageError&)
    {
        ++_droppedCount;
    }
}
}
