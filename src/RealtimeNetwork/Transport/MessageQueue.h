#pragma once

#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game::Tidewire
{
enum class EventType : uint8_t
{
    Connected,
    Data,
    Disconnected,
    Error,
};

struct Message
{
    EventType Type = EventType::Data;
    /// The payload, or the text of an error.
    std::string_view Data;
};

/// Carries events from the socket's thread to the main loop. One batch fills while the other is read, so once they
/// have grown nothing is allocated, and the reader takes the lock once a batch.
class MessageQueue
{
public:
    /// Any thread. Gives the bytes that now wait in the filling batch.
    size_t Enqueue(EventType type, std::string_view data = {});
    /// One thread only. The data is valid until the next call.
    std::optional<Message> TryDequeue();

private:
    struct Batch
    {
        struct Entry
        {
            EventType Type;
            size_t Start;
            size_t Size;
        };

        std::vector<Entry> Entries;
        std::string Bytes;
    };

    std::mutex _mutex;
    Batch _filling; ///< guarded
    Batch _reading;
    size_t _readCount = 0;
};
}
