#pragma once

#include "Client/Markers/MarkerStorage.h"
#include "Engine/Base/Object.h"

#include <memory>
#include <vector>

namespace Game
{
/// Knows for one family of items which deserve a "new" badge. It listens between a parse and a dump.
class IMarkerHandler
{
public:
    virtual ~IMarkerHandler() = default;

    virtual void Parse(const IMarkerStorage& storage) = 0;
    virtual void Dump(IMarkerStorage& storage) = 0;
};

/// Remembers on this device what the player has looked at.
class MarkerSystem final : public Object
{
public:
    explicit MarkerSystem(std::unique_ptr<IMarkerStorage> storage) : _storage(std::move(storage)) {}

    /// Replaces the handlers; at most one of each class.
    void InjectMarkerHandler(std::vector<std::shared_ptr<IMarkerHandler>> handlers) { _handlers = std::move(handlers); }
    /// Loads every handler's model and lets it listen.
    void Parse();
    /// Stores every handler's model and stops it. It goes on answering from that model.
    void Dump();

    /// Throws `std::logic_error` if none of that class was injected.
    template <class HandlerType>
    HandlerType& GetHandler() const
    {
        for (const std::shared_ptr<IMarkerHandler>& handler : _handlers)
            if (auto* wanted = dynamic_cast<HandlerType*>(handler.get()))
                return *wanted;
        throw std::logic_error("A marker handler was asked for that the world has not injected.");
    }

private:
    std::unique_ptr<IMarkerStorage> _storage;
    std::vector<std::shared_ptr<IMarkerHandler>> _handlers;
};
}
