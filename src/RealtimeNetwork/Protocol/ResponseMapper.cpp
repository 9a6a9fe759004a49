/*
 * Looks up a message's handler by type and turns whatever is malformed or unhandled into a count
 * of drops, so that one bad message does not end the stream.
 */
#include "RealtimeNetwork/Protocol/ResponseMapper.h"

#include "Engine/Base/Time.h"
#include "RealtimeNetwork/Protocol/ControlMessages.h"
#include "Runtime/Log.h"

namespace Game
{
namespace
{
/// Real seconds.
constexpr double ReportPause = 60;
}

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
    catch (const Realtime::UnreadableJson& error)
    {
        // This handler has to stand before that of its base class `MessageError`, which would
        // otherwise catch the error unlogged.
        ++_droppedCount;
        if (Time::RealNow() < _nextReportTime)
            return;
        _nextReportTime = Time::RealNow() + ReportPause;
        Log::Error(error.what());
    }
    catch (const Realtime::MessageError&)
    {
        ++_droppedCount;
    }
}
}
