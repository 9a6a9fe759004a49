#pragma once

#include "Runtime/Game.h"

#include <functional>

namespace Game
{
/// Something whose next `Dispose` a third party, above all a pool, can hear of.
class ICustomDisposable
{
public:
    virtual void Dispose() = 0;

    /// Runs once, at the end of the next `Dispose`. It is emptied before it runs, so it may set a new one.
    virtual const std::function<void()>& OnDispose() const = 0;
    virtual void SetOnDispose(std::function<void()> callback) = 0;

protected:
    ~ICustomDisposable() = default;
};
}
