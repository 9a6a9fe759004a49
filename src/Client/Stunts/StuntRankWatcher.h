#pragma once

#include "Client/Stunts/StuntResults.h"
#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game
{
class UserDiffHandler;

/// Asks the server for the reward of each ranked jump and each near miss, once the display has celebrated it.
class StuntRankWatcher final : public Object
{
public:
    /// Seconds.
    static constexpr float StuntDelay = 6;
    static constexpr float DangerousDelay = 1.3f;

    StuntRankWatcher(Ref<UserDiffHandler> client, const Observable<StuntsResult>& jumps,
                     const Observable<DangerousResult>& nearMisses);
    /// What is still waiting is not sent.
    void Dispose() { _controllerDisposable.Clear(); }

private:
    DisposableGroup _controllerDisposable;
};
}
