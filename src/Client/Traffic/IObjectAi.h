#pragma once

#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

namespace Game
{
/// A car or a pedestrian, as its spawner sees it.
class IObjectAi
{
public:
    virtual Vector3 Position() const = 0;
    /// Whether this client moves it.
    virtual bool IsMy() const = 0;
    virtual bool IsVisible() const = 0;
    virtual void Dispose() = 0;

protected:
    ~IObjectAi() = default;
};
}
