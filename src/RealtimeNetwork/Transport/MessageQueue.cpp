/*
 * Appends the bytes of each event to one string and notes their start and size, so entries stay
 * right when the string reallocates.
 */
#include "RealtimeNetwork/Transport/MessageQueue.h"

namespace Game::Tidewire
{
size_t MessageQueue::Enqueue(EventType type, std::string_view data)
{
    const std::lock_guard lock(_mutex);
    _filling.Entries.push_back({type, _filling.Bytes.size(), data.size()});
    _filling.Bytes += data;
    return _filling.Bytes.size();
}

std::optional<Message> MessageQueue::TryDequeue()
{
    if (_readCount == _reading.Entries.size())
    {
        // Clearing before the swap hands the writers an empty batch; it also ends the views given
        // out from the batch just read.
        _readCount = 0;
        _reading.Entries.clear();
        _reading.Bytes.clear();
        const std::lock_guard lock(_mutex);
        std::swap(_reading, _filling);
    }
    if (_reading.Entries.empty())
        return std::nullopt;
    const Batch::Entry& entry = _reading.Entries[_readCount++];
    return Message{entry.Type, std::string_view(_reading.Bytes).substr(entry.Start, entry.Size)};
}
}
