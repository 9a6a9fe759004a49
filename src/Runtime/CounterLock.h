#pragma once

#include "Runtime/Game.h"

namespace Game
{
/// Counts holds, such as those of the cars on a waypoint. Releasing more often than locking drives it below zero.
class CounterLock
{
public:
    /// Dropping it releases nothing. It must not outlive its lock.
    class Handle
    {
    public:
        explicit Handle(CounterLock& lock) : _lock(&lock) {}
        void Dispose() { _lock->Release(); }

    private:
        CounterLock* _lock;
    };

    bool IsLocked() const { return _counter > 0; }
    Handle Lock()
    {
        ++_counter;
        return Handle(*this);
    }
    void Release() { --_counter; }
    void Dispose() { Release(); }

private:
    int _counter = 0;
};
}
