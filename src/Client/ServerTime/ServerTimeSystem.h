#pragma once

#include "Engine/Tasks/Task.h"
#include "Runtime/InitializableComponent.h"
#include "Shared/User/IServerTimeSystem.h"

namespace Game
{
class UserDiffHandler;

struct ServerTimeSystemParams
{
    Ref<UserDiffHandler> Client;
};

/// The meta server's clock: asked once, then carried on by the real time since the start, which the player cannot set.
class ServerTimeSystem final : public InitializableComponent<ServerTimeSystemParams>, public IServerTimeSystem
{
    GAME_COMPONENT(ServerTimeSystem, ServerTimeSystemParams)

    /// Fails, and changes nothing, if the call does.
    Task<> SyncTime();
    /// Gives only the uptime until the first `SyncTime` has succeeded.
    int64_t GetTimeSec() const override { return GetLocalTimeSec() + _syncServerTimeSec - _syncLocalTimeSec; }
    /// Whole seconds since the start.
    static int64_t GetLocalTimeSec();

private:
    int64_t _syncServerTimeSec = 0;
    int64_t _syncLocalTimeSec = 0;
};
}
