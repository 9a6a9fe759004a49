#pragma once

namespace Game
{
struct WorldServices;

/// What the debug window is told as the game starts and ends. There is one only where debug tools were asked for.
class IDebugWindow
{
public:
    /// The client's services stand: at the start, and again after every restart.
    virtual void OnClientInitialized() = 0;
    /// The world can be used until `OnWorldUnloaded`.
    virtual void OnWorldLoaded(const WorldServices& world) = 0;
    virtual void OnWorldUnloaded() = 0;

protected:
    ~IDebugWindow() = default;
};
}
