#pragma once

#include "Runtime/Game.h"

#include <memory>

namespace Game
{
/// Counts holds, such as those of the cars on a waypoint.
class CounterLock
{
public:
    /// One hold. It ends with `Dispose` or with the handle, so no path can leak it, and it may outlive its lock.
    class [[nodiscard]] Handle
    {
    public:
        /// Holds nothing.
        Handle() = default;
        Handle(Handle&&) = default;
        Handle& operator=(Handle&&) = default;

        void Dispose() { _share.reset(); }

    private:
        friend class CounterLock;

        std::shared_ptr<void> _share;
    };

    bool IsLocked() const { return !_holds.expired(); }
    int Count() const { return static_cast<int>(_holds.use_count()); }
    Handle Lock()
    {
        Handle handle;
        _holds = handle._share = IsLocked() ? _holds.lock() : std::make_shared<char>();
        return handle;
    }

private:
    std::weak_ptr<void> _holds;
};
}
